import { useState } from 'react'
import type { KitsOrStaff } from '../../core/teams/team-model.ts'
import { sharedKitsFlags, useTeamStore } from '../../core/teams/team-store.ts'
import { messageOf, useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { SwitchRow } from '../../shell/controls/switch.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { popOutcome, popWarning } from '../../shell/dialogs/toast.ts'
import { LinkButton } from '../controls/buttons.tsx'
import { PART_WORDS, teamsInWords } from './part-words.ts'
import { copyToTeams, type KitsTeam, replacesOtherKits, setPartShared } from './team-kits.ts'

interface CopyBarProps {
  part: KitsOrStaff
  source: KitsTeam
  targets: readonly KitsTeam[]
  onEnd: () => void
}

/** Leads through copying a team's kits or staff to the teams that are picked. */
export function CopyBar({ part, source, targets, onEnd }: CopyBarProps) {
  const [asking, setAsking] = useState(false)
  const task = useTask()
  const { article, withArticle } = PART_WORDS[part]
  const from = `«${source.n}»`
  const names = targets.map(({ n }) => `«${n}»`).join(', ')

  async function copy() {
    const failure = await copyToTeams(
      part,
      source.id,
      targets.map(({ id }) => id),
    )
    popOutcome(failure, `Copiado de «${source.n}» a ${teamsInWords(targets)}`)
    if (!failure) onEnd()
  }

  return (
    <div className="team-lists-copy">
      <p role="status">{`Pulsa las pestañas de los equipos a los que quieres copiar ${withArticle} de ${from}.`}</p>
      <Button tipo="acento" disabled={!targets.length} onClick={() => setAsking(true)}>
        {targets.length ? `Copiar a ${teamsInWords(targets)}` : 'Copiar'}
      </Button>
      <LinkButton onClick={onEnd}>Cancelar</LinkButton>
      {asking && (
        <CopyQuestion
          titulo={`¿Copiar ${withArticle} de ${from}?`}
          texto={`Se sustituye ${withArticle} de ${names} por ${article} de ${from}. «${source.n}» y lo demás de los otros equipos no cambia.`}
          ok="Copiar"
          busy={task.busy}
          onOk={() => task.run(copy, messageOf)}
          onClose={() => setAsking(false)}
        />
      )}
    </div>
  )
}

/** Gives all club teams the kits of this one. The switch turns off as soon as one team's kits are changed. */
export function SharingSwitch({ source }: { source: KitsTeam }) {
  const isShared = useTeamStore(() => sharedKitsFlags().kits)
  const [asking, setAsking] = useState(false)
  const task = useTask()

  async function share() {
    const failure = await setPartShared('kits', true, source.id)
    setAsking(false)
    popOutcome(failure, 'Equipación copiada a todos los equipos')
  }
  async function toggle() {
    const outcome = isShared ? await setPartShared('kits', false) : await replacesOtherKits(source.id)
    // `true` means that other kits would be replaced; a text says what has failed.
    if (outcome === true) setAsking(true)
    else if (outcome === false) await share()
    else if (outcome) popWarning(outcome)
  }

  return (
    <div className="kcard team-lists-sharing">
      <SwitchRow
        titulo="Misma equipación para todos los equipos"
        on={isShared}
        disabled={task.busy}
        onClick={() => task.run(toggle, messageOf)}
      />
      {asking && (
        <CopyQuestion
          titulo="¿Copiar a todos los equipos?"
          texto={`Algunos equipos ya tienen otras equipaciones. Si sigues, se sustituyen por las de «${source.n}». Después, si cambias la equipación de un equipo, el interruptor se apaga y solo cambia ese.`}
          ok="Copiar a todos"
          busy={task.busy}
          onOk={() => task.run(share, messageOf)}
          onClose={() => setAsking(false)}
        />
      )}
    </div>
  )
}

interface CopyQuestionProps {
  titulo: string
  texto: string
  ok: string
  busy: boolean
  onOk: () => void
  onClose: () => void
}

function CopyQuestion({ ok, busy, onOk, ...dialog }: CopyQuestionProps) {
  return (
    <ConfirmDialog
      {...dialog}
      fixed={busy}
      botones={
        <>
          <Button tipo="acento" disabled={busy} onClick={onOk}>
            {busy ? 'Copiando…' : ok}
          </Button>
          <Button disabled={busy} onClick={dialog.onClose}>
            Cancelar
          </Button>
        </>
      }
    />
  )
}

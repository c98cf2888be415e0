import { useState } from 'react'
import './new-season-dialog.css'
import { counted } from '../../core/base/text.ts'
import { shortDateLabel } from '../../core/time/dates.ts'
import { type Season, seasonBounds, seasonChoices, seasonStartYear } from '../../core/time/seasons.ts'
import { messageOf, useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { Select } from '../../shell/controls/select.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import type { DraftTeam } from '../base/club-draft.ts'
import { archivedSeasonsOf } from '../base/season-archive.ts'
import { nextSeasonContent, nextSeasonLabel, type SeasonCopy } from '../base/season-rules.ts'
import { CardGroup, Warning } from './card-parts.tsx'
import { longSpan } from './season-texts.ts'

interface NewSeasonDialogProps {
  team: DraftTeam
  savedName: string
  /** Returns an empty text, or why the season was not created. */
  onCreate: (season: Season) => Promise<string>
  onClose: () => void
}

export function NewSeasonDialog({ team: shown, savedName, onCreate, onClose }: NewSeasonDialogProps) {
  // Both stay as they were when the dialog opened: while the new season is being saved, `shown` and the archive have it.
  const [team] = useState(shown)
  const [usedLabels] = useState(() => [team, ...archivedSeasonsOf(savedName)].map(({ t }) => t))
  const proposed = firstFreeLabel(team.t, usedLabels)
  const [label, setLabel] = useState(proposed)
  const [mode, setMode] = useState<SeasonCopy>('all')
  const { busy, error, setError, run } = useTask()
  const [first, last] = seasonBounds(label)
  const overlaps = first <= team.tb && seasonStartYear(label) > seasonStartYear(team.t)

  async function create() {
    // Another device may have created the same season meanwhile.
    const failure = [shown, ...archivedSeasonsOf(savedName)].some(({ t }) => t === label)
      ? `Este equipo ya tiene la temporada ${label}. Elige otra.`
      : await onCreate(nextSeasonContent(team, label, mode))
    if (failure) setError(failure)
    else onClose()
  }

  return (
    <Modal onClose={onClose} fixed={busy} avisa={() => label !== proposed || mode !== 'all'}>
      <h3>Nueva temporada · {savedName}</h3>
      <p className="svm">
        Se crea la temporada <b>{label}</b> ({longSpan(first, last)}). La {team.t} se guarda y podrás
        consultarla.
      </p>
      <div className="team-stack">
        <CardGroup title="Temporada">
          <Select
            label="Temporada nueva"
            value={label}
            options={seasonChoices(proposed).map(v =>
              usedLabels.includes(v) ? { v, l: `${v} · ya existe`, disabled: true } : { v, l: v },
            )}
            onChange={chosen => {
              setLabel(chosen)
              setError('')
            }}
          />
        </CardGroup>
        {overlaps && (
          <Warning>
            Esta temporada empieza antes de que acabe la {team.t} ({shortDateLabel(team.tb)}): se solaparán
            unos días. Puedes crearla igualmente.
          </Warning>
        )}
        <CardGroup title="Qué copiar">
          <CopyModes team={team} mode={mode} onChange={setMode} />
        </CardGroup>
      </div>
      <ErrorLine>{error}</ErrorLine>
      <div className="nmbtns">
        <Button tipo="acento" disabled={busy} onClick={() => run(create, messageOf)}>
          {busy ? 'Guardando…' : 'Crear temporada'}
        </Button>
        <Button disabled={busy} onClick={onClose}>
          Cancelar
        </Button>
      </div>
    </Modal>
  )
}

function firstFreeLabel(after: string, used: readonly string[]): string {
  const label = nextSeasonLabel(after)
  return used.includes(label) ? firstFreeLabel(label, used) : label
}

interface CopyModesProps {
  team: Season
  mode: SeasonCopy
  onChange: (mode: SeasonCopy) => void
}

function CopyModes({ team, mode, onChange }: CopyModesProps) {
  const left = team.s.filter(({ d, m }) => d.length && m.length).length
  const option = (value: SeasonCopy, title: string, text: string, loss?: string) => (
    <RadioButton clase="chip" on={mode === value} onClick={() => onChange(value)}>
      <b>{title}</b>
      <small>{text}</small>
      {loss && <em>{loss}</em>}
    </RadioButton>
  )
  return (
    <RadioGroup clase="season-copy-modes" etiqueta="Qué copiar">
      {option(
        'all',
        `Copiar horarios y mesociclos de ${team.t}`,
        'Las mismas sesiones de cada mesociclo y los mesociclos, movidos un año. Luego ajustas lo que cambie.',
      )}
      {option(
        'days',
        'Copiar solo los horarios',
        'Los mesociclos los creas tú de cero.',
        left ? counted(left, 'sesión de mesociclos no se copia', 'sesiones de mesociclos no se copian') : '',
      )}
      {option('blank', 'Empezar en blanco', 'Sin horarios ni mesociclos.')}
    </RadioGroup>
  )
}

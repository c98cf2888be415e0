import { type Ref, useImperativeHandle, useState } from 'react'
import './mesocycle-form.css'
import { stableJson } from '../../core/base/stable-json.ts'
import { freeMesocycleName, MESOCYCLE_NAME_LENGTH } from '../../core/teams/team-model.ts'
import type { Mesocycle } from '../../core/time/seasons.ts'
import { classes } from '../../shell/base/classes.ts'
import { Button } from '../../shell/controls/button.tsx'
import { CheckBox } from '../../shell/controls/check-box.tsx'
import { ErrorLine, TextField } from '../../shell/controls/field.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { useUnsavedGuard } from '../../shell/dialogs/edit-guard.tsx'
import { FloatingOkCancel } from '../../shell/dialogs/floating-ok-cancel.tsx'
import { type DraftTeam, seenTeam, syncDraftLists } from '../base/club-draft.ts'
import { MesocycleSwatches } from '../base/colour-swatches.tsx'
import { deleteMesocycle, takeSeasonSlots } from '../base/season-rules.ts'
import { IconButton, LinkButton } from '../controls/buttons.tsx'
import { CardGroup, Note } from './card-parts.tsx'
import { DateRangeFields } from './date-range-fields.tsx'
import { hasOtherSlots, proposedNames, slotsSummary, takePhase, validateMesocycle } from './mesocycles.ts'
import { clearMessage, type TeamEditing } from './team-editing.ts'
import { slotsOf, takeOwnSlots } from './timetable.ts'

/** Closes the form and calls `then`. If there are unsaved changes, it asks first, and the user may stay. */
export type LeaveForm = (then: () => void) => void

interface MesocycleFormProps extends TeamEditing {
  ref: Ref<LeaveForm>
  cycle: Mesocycle
  onDates: (first: string, last: string) => void
  onDelete: () => void
  onTimetable: () => void
}

type CycleChange = (cycle: Mesocycle, team: DraftTeam) => void

const DATE_LABELS = { a: ['Desde', 'Fecha de inicio'], b: ['Hasta', 'Fecha de fin'] } as const

export function MesocycleForm({
  ref,
  team,
  edit,
  cycle,
  onDates,
  onDelete,
  onTimetable,
}: MesocycleFormProps) {
  const seen = seenTeam(team)
  const [baseline, setBaseline] = useState({ seen, cycle, slots: team.s })
  // Until something is changed here, the team takes over what other devices save. The baseline has to follow.
  if (baseline.seen !== seen) setBaseline({ seen, cycle, slots: team.s })
  const [error, setError] = useState('')
  const isNew = !baseline.cycle.n
  const name = cycle.n.trim()

  const editCycle = (change: CycleChange) => edit(edited => change(edited.ms[edited.sh!]!, edited))
  const changed = () => stableJson([cycle, team.s]) !== stableJson([baseline.cycle, baseline.slots])

  function rename(change: CycleChange) {
    setError('')
    editCycle(change)
  }

  function save(): boolean {
    const message = validateMesocycle(team, cycle)
    setError(message)
    if (message) return false
    editCycle((saved, edited) => {
      // The list holds the mesocycle as it was, so that only a changed name gets a number if another mesocycle has it.
      saved.n = freeMesocycleName(edited.ms.with(edited.sh!, baseline.cycle), { id: saved.id, n: name })
      edited.sh = undefined
      clearMessage(edited, /mesociclo/i)
    })
    return true
  }

  function discard() {
    edit(edited => {
      edited.s = baseline.slots
      if (isNew) deleteMesocycle(edited, cycle)
      else edited.ms[edited.sh!] = baseline.cycle
      edited.sh = undefined
    })
    syncDraftLists()
  }

  const { zona, aviso, salir } = useUnsavedGuard({
    activo: true,
    cambiado: changed,
    guardar: save,
    descartar: discard,
    que: name ? `«${name}»` : 'el mesociclo nuevo',
    tambien: '.timeline',
  })
  useImperativeHandle(ref, () => salir)

  return (
    <div ref={zona} className="team-stack mesocycle-form">
      <div className="mesocycle-name">
        <TextField
          label="Nombre del mesociclo"
          placeholder="Ej. 1ª vuelta"
          maxLength={MESOCYCLE_NAME_LENGTH}
          autoFocus={isNew}
          value={cycle.n}
          onChange={({ target }) => rename(edited => Object.assign(edited, { n: target.value }))}
        />
        {!isNew && <IconButton k="tr" label="Eliminar el mesociclo" onClick={onDelete} />}
      </div>
      <ProposedNames
        names={proposedNames(team, cycle)}
        current={cycle.n}
        onChoose={phase => rename((edited, season) => takePhase(season, edited, phase))}
      />
      <DateRangeFields
        a={cycle.a}
        b={cycle.b}
        labels={DATE_LABELS}
        min={team.ta}
        max={team.tb}
        onChange={onDates}
      />
      <CardGroup title="Color en el calendario">
        <MesocycleSwatches
          value={cycle.c}
          onChange={c => editCycle(edited => Object.assign(edited, { c }))}
        />
      </CardGroup>
      <div>
        <SeasonSlotsSwitch team={team} cycle={cycle} editCycle={editCycle} />
        <div className="mesocycle-slots">
          <Note>{slotsSummary(team, cycle)}</Note>
          {!isNew && <LinkButton onClick={() => salir(onTimetable)}>Ver en Horarios ›</LinkButton>}
        </div>
      </div>
      <ErrorLine>{error}</ErrorLine>
      <FloatingOkCancel ok="Guardar mesociclo" cambiado={changed} onOk={save} onCancel={discard} />
      {aviso}
    </div>
  )
}

interface ProposedNamesProps {
  names: readonly string[]
  current: string
  onChoose: (name: string) => void
}

function ProposedNames({ names, current, onChoose }: ProposedNamesProps) {
  if (!names.length) return null
  return (
    <CardGroup title="Nombres propuestos">
      <div className="team-chips">
        {names.map(name => (
          <button
            key={name}
            type="button"
            className={classes('chip', name === current && 'on')}
            aria-pressed={name === current}
            onClick={() => onChoose(name)}
          >
            {name}
          </button>
        ))}
      </div>
    </CardGroup>
  )
}

interface SeasonSlotsSwitchProps {
  team: DraftTeam
  cycle: Mesocycle
  editCycle: (change: CycleChange) => void
}

function SeasonSlotsSwitch({ team, cycle, editCycle }: SeasonSlotsSwitchProps) {
  const [asking, setAsking] = useState(false)
  const own = slotsOf(team, cycle).length

  function shareSlots() {
    setAsking(false)
    editCycle((edited, season) => takeSeasonSlots(season, edited))
  }

  function change(on: boolean) {
    if (!on) editCycle((edited, season) => takeOwnSlots(season, edited))
    else if (hasOtherSlots(team, cycle)) setAsking(true)
    else shareSlots()
  }

  return (
    <>
      <CheckBox checked={!!cycle.gen} onChange={change}>
        Usar las sesiones de «Toda la temporada»
      </CheckBox>
      {asking && (
        <ConfirmDialog
          titulo="¿Usar las sesiones de «Toda la temporada»?"
          texto={
            own === 1
              ? 'La sesión propia de este mesociclo se quitará.'
              : `Las ${own} sesiones propias de este mesociclo se quitarán.`
          }
          onClose={() => setAsking(false)}
          botones={
            <>
              <Button peligro onClick={shareSlots}>
                Usar las generales
              </Button>
              <Button onClick={() => setAsking(false)}>Cancelar</Button>
            </>
          }
        />
      )}
    </>
  )
}

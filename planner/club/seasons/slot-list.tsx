import { type ComponentProps, useState } from 'react'
import './slot-list.css'
import { MAX_SLOTS } from '../../core/teams/team-model.ts'
import { DAY_LETTERS, DAY_NAMES_SHORT } from '../../core/time/dates.ts'
import type { Mesocycle, TimetableSlot } from '../../core/time/seasons.ts'
import { classes } from '../../shell/base/classes.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Select } from '../../shell/controls/select.tsx'
import { popToast } from '../../shell/dialogs/toast.ts'
import type { DraftTeam } from '../base/club-draft.ts'
import { mesocycleName, setSlotTime } from '../base/season-rules.ts'
import { TimeFields } from '../base/time-fields.tsx'
import { type TimeSide, timeBeingTyped, typedTime } from '../base/times.ts'
import { RemoveButton } from '../controls/buttons.tsx'
import { useCardCloser } from '../controls/entry-card.tsx'
import { Note } from './card-parts.tsx'
import { clearMessage, type TeamEditing } from './team-editing.ts'
import {
  addSlot,
  removeSlot,
  type SlotRow,
  slotForEditing,
  toggleWeekday,
  WHOLE_SEASON,
} from './timetable.ts'

interface SlotListProps extends TeamEditing {
  /** Absent for the sessions of the whole season. */
  cycle: Mesocycle | undefined
  rows: readonly SlotRow[]
  fields: readonly string[]
}

export function SlotList({ team, edit, cycle, rows, fields }: SlotListProps) {
  const group = cycle?.id ?? WHOLE_SEASON

  const editGroup: TeamEditing['edit'] = change =>
    edit(edited => {
      change(edited)
      const isOwnNow = cycle?.gen && !edited.ms.some(({ id, gen }) => id === group && gen)
      if (isOwnNow) popToast(`«${mesocycleName(cycle)}» ya tiene sus propias sesiones`)
    })

  return (
    <div className="slot-list">
      {cycle?.gen && (
        <Note>
          Usa las sesiones de «Toda la temporada». Si cambias algo aquí, este mesociclo se queda con su propia
          copia.
        </Note>
      )}
      {rows.map((row, i) => (
        <SlotEditor key={row.key} row={row} number={i + 1} group={group} fields={fields} edit={editGroup} />
      ))}
      {team.s.length < MAX_SLOTS && (
        <Button tipo="contorno" onClick={() => editGroup(edited => addSlot(edited, group))}>
          + Añadir sesión
        </Button>
      )}
    </div>
  )
}

interface SlotEditorProps extends Pick<TeamEditing, 'edit'> {
  row: SlotRow
  number: number
  group: string
  fields: readonly string[]
}

function SlotEditor({ row: { slot, index }, number, group, fields, edit }: SlotEditorProps) {
  const [typed, setTyped] = useState<{ side: TimeSide; text: string }>()

  const editSlot = (change: (slot: TimetableSlot, team: DraftTeam) => void) =>
    edit(team => {
      const edited = slotForEditing(team, group, index)
      if (edited) change(edited, team)
    })
  const showError = (err: string) => edit(team => Object.assign(team, { err }))

  const setTime = (side: TimeSide, time: string) =>
    editSlot((edited, team) => {
      setSlotTime(team, edited, side, time)
      clearMessage(team, /^Hora no/)
    })

  function takeTyped() {
    if (!typed) return
    setTyped(undefined)
    const time = typedTime(typed.text)
    if (time === undefined) showError('Hora no válida. Escribe por ejemplo 18:30.')
    else if (time !== slot[typed.side]) setTime(typed.side, time)
  }

  // While a time is typed, this counts as an open card, so the list doesn't change: each row knows its session by position.
  useCardCloser(!!typed, takeTyped)

  const input = (side: TimeSide): ComponentProps<'input'> => ({
    value: typed?.side === side ? typed.text : slot[side],
    onChange: event => setTyped({ side, text: timeBeingTyped(event.target.value) }),
    onBlur: takeTyped,
    onKeyDown: event => event.key === 'Enter' && event.currentTarget.blur(),
  })

  return (
    <fieldset className="slot-editor" aria-label={`Sesión ${number}`}>
      <div className="slot-days">
        <span>Días</span>
        {DAY_LETTERS.map((letter, day) => (
          <button
            key={letter}
            type="button"
            className={classes('chip', slot.d.includes(day) && 'on')}
            aria-label={DAY_NAMES_SHORT[day]}
            aria-pressed={slot.d.includes(day)}
            onClick={() => editSlot(edited => toggleWeekday(edited, day))}
          >
            {letter}
          </button>
        ))}
      </div>
      <TimeFields
        a={slot.a}
        b={slot.b}
        input={input}
        onTime={setTime}
        onEnd={end =>
          editSlot((edited, team) => {
            edited.b = end
            team.err = undefined
          })
        }
        onError={showError}
      />
      {(fields.length > 0 || slot.c) && (
        <div className="time-choice slot-field">
          <span aria-hidden="true">Campo</span>
          <Select
            label="Campo"
            value={slot.c}
            text={slot.c || '—'}
            options={[{ v: '', l: 'Sin campo' }, ...fields.map(name => ({ v: name, l: name }))]}
            // Choosing the same field again removes it.
            onChange={name =>
              (name || slot.c) &&
              editSlot(edited => Object.assign(edited, { c: name === slot.c ? '' : name }))
            }
          />
        </div>
      )}
      <RemoveButton
        label={`Quitar sesión ${number}`}
        title="Quitar sesión"
        onRemove={() => editSlot((edited, team) => removeSlot(team, group, edited))}
      />
    </fieldset>
  )
}

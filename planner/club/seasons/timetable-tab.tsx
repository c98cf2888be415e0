import { useState } from 'react'
import './timetable-tab.css'
import { DAY_LETTERS, DAY_NAMES_SHORT, slotTimeText } from '../../core/time/dates.ts'
import type { Mesocycle } from '../../core/time/seasons.ts'
import { classes } from '../../shell/base/classes.ts'
import { Badge } from '../../shell/controls/badge.tsx'
import { ColourDot } from '../../shell/controls/colour-dot.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { mesocycleName } from '../base/season-rules.ts'
import { Note } from './card-parts.tsx'
import { hasDates } from './mesocycles.ts'
import { shortSpan } from './season-texts.ts'
import { SlotList } from './slot-list.tsx'
import type { TeamEditing } from './team-editing.ts'
import { currentGroups, faultyGroups, groupRows, type SlotRow, WHOLE_SEASON } from './timetable.ts'

interface TimetableTabProps extends TeamEditing {
  /** The names of the club's practice fields. */
  fields: readonly string[]
  /** The mesocycle whose group is open at first. */
  first: string | undefined
}

export function TimetableTab({ team, edit, fields, first }: TimetableTabProps) {
  const [open, setOpen] = useState(() => (first ? [first] : currentGroups(team)))
  const faulty = /hora de fin/i.test(team.err ?? '') ? faultyGroups(team) : []
  if (faulty.some(group => !open.includes(group))) setOpen([...open, ...faulty])

  return (
    <>
      {!fields.length && (
        <Note>
          Los campos los añade el club en Configuración → Club → Instalaciones. Cuando haya alguno, podrás
          elegirlo aquí.
        </Note>
      )}
      <div>
        {[undefined, ...team.ms].map(cycle => {
          const group = cycle?.id ?? WHOLE_SEASON
          const rows = groupRows(team, cycle)
          const isOpen = open.includes(group)
          const name = cycle ? mesocycleName(cycle) : 'Toda la temporada'
          return (
            <section key={group} className="timetable-group" aria-label={name}>
              <button
                type="button"
                className="timetable-head"
                title={isOpen ? 'Minimizar' : 'Abrir'}
                aria-expanded={isOpen}
                onClick={() => setOpen(isOpen ? open.filter(other => other !== group) : [...open, group])}
              >
                <span className="timetable-title">
                  <b>
                    {cycle && <ColourDot colour={cycle.c} />}
                    {name}
                  </b>
                  <small>{periodOf(cycle, team.ms)}</small>
                  {cycle?.gen && <Badge>Como toda la temporada</Badge>}
                </span>
                <WeekStrip rows={rows} />
                <Icon k="cd" z={20} />
              </button>
              {isOpen && <SlotList team={team} edit={edit} cycle={cycle} rows={rows} fields={fields} />}
            </section>
          )
        })}
      </div>
    </>
  )
}

function periodOf(cycle: Mesocycle | undefined, all: readonly Mesocycle[]): string {
  if (!cycle) return all.length ? 'Fuera de los mesociclos' : ''
  return hasDates(cycle) ? shortSpan(cycle.a, cycle.b) : ''
}

function WeekStrip({ rows }: { rows: readonly SlotRow[] }) {
  const sorted = rows.map(({ slot }) => slot).sort((one, other) => one.a.localeCompare(other.a))
  return (
    <span className="week-strip">
      {DAY_NAMES_SHORT.map((name, day) => {
        const slots = sorted.filter(({ d }) => d.includes(day))
        const times = slots.map(slot => slotTimeText(slot) || 'sin hora').join(' · ') || 'sin entrenamiento'
        return (
          <span
            key={name}
            role="img"
            className={classes(slots[0] && 'on')}
            title={`${name}: ${times}`}
            aria-label={`${name} ${times}`}
          >
            <small>
              {DAY_LETTERS[day]}
              {slots.length > 1 && ` +${slots.length - 1}`}
            </small>
            {slots[0] ? slots[0].a || '--:--' : '–'}
          </span>
        )
      })}
    </span>
  )
}

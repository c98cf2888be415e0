import type { KeyboardEvent } from 'react'
import { addDays, DAY_LETTERS, monthNames, weekStart } from '../../core/time/dates.ts'
import { isShortcut } from '../base/arrow-keys.ts'
import { classes } from '../base/classes.ts'

interface MonthDaysProps {
  /** YYYY-MM */
  month: string
  today: string
  /** What is chosen: one day or the days from start to end. */
  start: string
  end: string
  isAllowed: (day: string) => boolean
  onPress: (day: string) => void
}

/** Six weeks, from the Monday of the week in which the month begins. */
export function MonthDays({ month, today, start, end, isAllowed, onPress }: MonthDaysProps) {
  const first = weekStart(`${month}-01`)
  const days = Array.from({ length: 42 }, (_, place) => addDays(first, place))
  // The Tab key reaches only one of the days; the arrow keys lead to the others.
  const tabStop = [start, end, today, ...days].find(day => day.startsWith(month) && isAllowed(day))
  return (
    <>
      <div className="date-picker-weekdays" aria-hidden="true">
        {DAY_LETTERS.map(letter => (
          <span key={letter}>{letter}</span>
        ))}
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: only moves the focus among its buttons */}
      <div className="date-picker-days" onKeyDown={moveByDays}>
        {days.map(day => (
          <button
            key={day}
            type="button"
            tabIndex={day === tabStop ? 0 : -1}
            disabled={!isAllowed(day)}
            aria-label={`${Number(day.slice(8))} de ${monthNames[Number(day.slice(5, 7)) - 1]} de ${day.slice(0, 4)}`}
            aria-pressed={day === start || day === end}
            aria-current={day === today ? 'date' : undefined}
            className={classes(
              !day.startsWith(month) && 'fuera',
              day === today && 'hoy',
              (day === start || day === end) && 'on',
              start && end && day > start && day < end && 'entre',
              day === start && end > start && 'desde',
              day === end && start && start < end && 'hasta',
            )}
            onClick={() => onPress(day)}
          >
            <span>{Number(day.slice(8))}</span>
          </button>
        ))}
      </div>
    </>
  )
}

const STEPS = new Map([
  ['ArrowLeft', -1],
  ['ArrowRight', 1],
  ['ArrowUp', -7],
  ['ArrowDown', 7],
])

function moveByDays(event: KeyboardEvent<HTMLElement>) {
  const step = STEPS.get(event.key)
  if (!step || isShortcut(event)) return
  event.preventDefault()
  const days = [...event.currentTarget.children] as HTMLElement[]
  days[days.indexOf(event.target as HTMLElement) + step]?.focus()
}

import { type KeyboardEvent, type PointerEvent, useRef } from 'react'
import { clamp } from '../../../common/clamp.ts'
import './season-timeline.css'
import type { Team } from '../../core/teams/team-model.ts'
import { addDays } from '../../core/time/dates.ts'
import { contains, daysBetween } from '../model/periods.ts'
import { shortDayMonth } from '../model/texts.ts'
import { mesocycleColour } from './mesocycle-dialogs.tsx'

interface SeasonTimelineProps {
  team: Team
  date: string
  onDate: (date: string) => void
}

export const ARROW_STEPS: Readonly<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 }

/** The season with its mesocycles, and a pin on the day that the menu is about. */
export function SeasonTimeline({ team, date, onDate }: SeasonTimelineProps) {
  const track = useRef<HTMLDivElement>(null)
  const season = { a: team.ta, b: team.tb }
  const days = Math.max(1, daysBetween(season.a, season.b))
  const percentAt = (day: string) => clamp((100 * daysBetween(season.a, day)) / days, 0, 100)
  const mesocycles = team.ms.toSorted((one, other) => one.a.localeCompare(other.a))

  function moveTo(day: string) {
    if (day !== date && contains(season, day)) onDate(day)
  }

  function drag(event: PointerEvent) {
    if (!event.currentTarget.hasPointerCapture(event.pointerId)) return
    const { left, width } = track.current!.getBoundingClientRect()
    moveTo(addDays(season.a, Math.round(clamp((event.clientX - left) / Math.max(1, width), 0, 1) * days)))
  }

  function press(event: KeyboardEvent) {
    const step = ARROW_STEPS[event.key]
    if (!step) return
    event.preventDefault()
    moveTo(addDays(date, step))
  }

  return (
    <div className="season-line">
      <div ref={track} className="season-line-track">
        {mesocycles.map((cycle, at) => (
          <i
            key={cycle.id}
            title={cycle.n}
            // Mesocycles that overlap take turns in two lanes.
            data-lower={mesocycles.slice(0, at).filter(({ b }) => b >= cycle.a).length % 2 === 1 || undefined}
            style={{
              left: `${percentAt(cycle.a)}%`,
              width: `${Math.max(1.5, percentAt(cycle.b) - percentAt(cycle.a))}%`,
              background: mesocycleColour(cycle),
            }}
          />
        ))}
        {contains(season, date) && (
          <div
            className="season-line-pin"
            style={{ left: `${percentAt(date)}%` }}
            role="slider"
            tabIndex={0}
            aria-label="Día de la temporada"
            aria-valuemin={0}
            aria-valuemax={days}
            aria-valuenow={daysBetween(season.a, date)}
            aria-valuetext={shortDayMonth(date)}
            onPointerDown={event => event.currentTarget.setPointerCapture(event.pointerId)}
            onPointerMove={drag}
            onKeyDown={press}
          >
            <b>{shortDayMonth(date)}</b>
          </div>
        )}
      </div>
      <p>
        <span>{shortDayMonth(season.a)}</span>
        <span>Temporada {team.t}</span>
        <span>{shortDayMonth(season.b)}</span>
      </p>
    </div>
  )
}

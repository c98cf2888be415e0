import type { CSSProperties } from 'react'
import './mesocycle-timeline.css'
import { dayLabel, todayIso } from '../../core/time/dates.ts'
import { dayNumber, dayToIso } from '../../core/time/day-numbers.ts'
import type { Mesocycle } from '../../core/time/seasons.ts'
import { classes } from '../../shell/base/classes.ts'
import { ColourDot } from '../../shell/controls/colour-dot.tsx'
import { mesocycleName } from '../base/season-rules.ts'
import {
  type DayRange,
  holdsDay,
  lanesOf,
  monthCells,
  movedRange,
  percentAt,
  type RangePart,
  rangeOf,
  yearCells,
} from './day-scale.ts'
import { DayHandle, DayTrack, HandleHint, Scale } from './day-track.tsx'
import { byStart } from './mesocycles.ts'
import { longSpan, shortSpan } from './season-texts.ts'

const LANE_HEIGHT = 52

interface MesocycleTimelineProps {
  start: string
  end: string
  /** Mesocycles that have both a first and a last day. */
  cycles: readonly Mesocycle[]
  /** The id of the mesocycle whose form is open. */
  open: string | undefined
  onOpen: (id: string) => void
  onMove: (first: string, last: string) => void
}

export function MesocycleTimeline({ start, end, cycles, open, onOpen, onMove }: MesocycleTimelineProps) {
  const track = rangeOf(start, end)
  const today = dayNumber(todayIso())
  const isRunning = holdsDay(track, today)
  const lanes = lanesOf(cycles.map(({ a, b }) => rangeOf(a, b)))

  return (
    <div className="day-control timeline">
      <Scale {...track} cellsOf={yearCells} minLabelWidth={7} />
      <Scale {...track} cellsOf={monthCells} minLabelWidth={4} today={isRunning ? today : undefined} />
      <DayTrack track={track} today={today} height={LANE_HEIGHT * (Math.max(0, ...lanes) + 1) + 12}>
        {cycles.map((cycle, i) => {
          const style = barStyle(track, cycle, lanes[i]!)
          if (cycle.id === open)
            return <OpenBar key={cycle.id} cycle={cycle} track={track} style={style} onMove={onMove} />
          const label = `${mesocycleName(cycle)}: ${longSpan(cycle.a, cycle.b)}`
          return (
            <button
              key={cycle.id}
              type="button"
              className={classes('timeline-bar', open && 'timeline-bar-other')}
              style={style}
              title={label}
              aria-label={label}
              onClick={() => onOpen(cycle.id)}
            >
              <BarText cycle={cycle} />
            </button>
          )
        })}
        {isRunning && (
          <b className="timeline-today" style={{ left: `${percentAt(track, today)}%` }}>
            Hoy
          </b>
        )}
      </DayTrack>
      <div className="timeline-legend">
        {byStart(cycles).map(cycle => (
          <button
            key={cycle.id}
            type="button"
            aria-pressed={cycle.id === open}
            onClick={() => cycle.id !== open && onOpen(cycle.id)}
          >
            <ColourDot colour={cycle.c} />
            <span>
              <b>{mesocycleName(cycle)}</b> <small>{shortSpan(cycle.a, cycle.b)}</small>
            </span>
          </button>
        ))}
      </div>
      <div className="day-hints">
        <HandleHint>
          {open ? 'Arrastra el bloque para moverlo o tira de sus extremos' : 'Toca un bloque para editarlo'}
        </HandleHint>
        <p>Sin color: valen los horarios de «Toda la temporada»</p>
      </div>
    </div>
  )
}

function barStyle(track: DayRange, { a, b, c }: Mesocycle, lane: number): CSSProperties {
  const left = percentAt(track, dayNumber(a))
  const width = Math.max(1, percentAt(track, dayNumber(b) + 1) - left)
  return { top: 8 + LANE_HEIGHT * lane, left: `${left}%`, width: `${width}%`, background: c }
}

interface OpenBarProps extends Pick<MesocycleTimelineProps, 'onMove'> {
  cycle: Mesocycle
  track: DayRange
  style: CSSProperties
}

function OpenBar({ cycle, track, style, onMove }: OpenBarProps) {
  const range = rangeOf(cycle.a, cycle.b)
  const name = mesocycleName(cycle)
  const handle = (part: RangePart, day: number) => ({
    track,
    day,
    text: dayLabel(day),
    onGrab: () => (days: number) => {
      const { first, last } = movedRange(range, part, days, track)
      onMove(dayToIso(first), dayToIso(last))
    },
  })

  return (
    <div className="timeline-bar timeline-bar-open" style={style}>
      <DayHandle
        {...handle('body', range.first)}
        label={`Mover ${name}`}
        className="timeline-body"
        text={longSpan(cycle.a, cycle.b, ' a ')}
        bubble={longSpan(cycle.a, cycle.b)}
      >
        <BarText cycle={cycle} />
      </DayHandle>
      <DayHandle
        {...handle('start', range.first)}
        label={`Inicio de ${name}`}
        className="day-grip timeline-start"
      />
      <DayHandle {...handle('end', range.last)} label={`Fin de ${name}`} className="day-grip timeline-end" />
    </div>
  )
}

function BarText({ cycle }: { cycle: Mesocycle }) {
  return (
    <span className="timeline-text">
      <b>
        <span>{mesocycleName(cycle)}</span>
      </b>
      <small>
        <span>{shortSpan(cycle.a, cycle.b)}</span>
      </small>
    </span>
  )
}

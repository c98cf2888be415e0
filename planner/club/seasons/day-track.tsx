import { type CSSProperties, memo, type PointerEvent, type ReactNode, useRef } from 'react'
import './day-track.css'
import { isShortcut } from '../../shell/base/arrow-keys.ts'
import { classes } from '../../shell/base/classes.ts'
import { type Cell, type DayRange, dayCount, holdsDay, monthCells, percentAt } from './day-scale.ts'

/** What the season's slider and its timeline are made of. */

const ARROWS_HINT = 'Muévelo con las flechas ← → (con Mayúsculas, de semana en semana)'

interface ScaleProps extends DayRange {
  cellsOf: (track: DayRange) => Cell[]
  /** The width, in percent of the track, that a cell must exceed to have room for its label. */
  minLabelWidth: number
  today?: number
}

/** The months or years above a track. A drag doesn't change them, hence `memo`. */
export const Scale = memo(function Scale({ cellsOf, minLabelWidth, today, ...track }: ScaleProps) {
  const cells = cellsOf(track)
  return (
    <div className={classes('day-scale', cells.length > 12 && 'day-scale-small')} aria-hidden="true">
      {cells.map(cell => (
        <span
          key={cell.first}
          className={classes(today !== undefined && holdsDay(cell, today) && 'on')}
          style={{ width: `${cell.width}%` }}
        >
          {cell.width > minLabelWidth && cell.label}
        </span>
      ))}
    </div>
  )
})

const MonthLines = memo(function MonthLines(track: DayRange) {
  return monthCells(track)
    .slice(1)
    .map(({ first, left }) => <i key={first} className="day-track-month" style={{ left: `${left}%` }} />)
})

interface DayTrackProps {
  track: DayRange
  today: number
  height: number
  children: ReactNode
}

export function DayTrack({ track, today, height, children }: DayTrackProps) {
  return (
    <div className="day-track" style={{ height }}>
      <MonthLines {...track} />
      {children}
      {holdsDay(track, today) && (
        <i className="day-track-today" title="Hoy" style={{ left: `${percentAt(track, today)}%` }} />
      )}
    </div>
  )
}

interface DayHandleProps {
  label: string
  track: DayRange
  day: number
  /** What screen readers say. While the handle is in use, it also shows in a bubble, unless `bubble` has another text. */
  text: string
  bubble?: string
  className: string
  style?: CSSProperties
  /** Called when a move begins. The returned function gets the days moved since then. */
  onGrab: () => (days: number) => void
  children?: ReactNode
}

const ARROW_DAYS = new Map([
  ['ArrowLeft', -1],
  ['ArrowRight', 1],
])

/** A handle on a `DayTrack`. It is dragged, or moved with the arrow keys, by whole days. */
export function DayHandle(props: DayHandleProps) {
  const { label, track, day, text, bubble = text, className, style, onGrab, children } = props
  const drag = useRef<(x: number) => void>(undefined)

  function press({ currentTarget: handle, pointerId, clientX, button }: PointerEvent<HTMLElement>) {
    if (button) return
    const width = Math.max(1, handle.closest('.day-track')!.getBoundingClientRect().width)
    const move = onGrab()
    let moved = 0
    drag.current = x => {
      const days = Math.round(((x - clientX) / width) * dayCount(track))
      if (days !== moved) move(days)
      moved = days
    }
    handle.focus({ preventScroll: true })
    handle.setPointerCapture(pointerId)
  }

  return (
    <div
      role="slider"
      tabIndex={0}
      className={classes('day-handle', className)}
      style={style}
      title={`${label}: ${text}`}
      aria-label={label}
      aria-valuemin={track.first}
      aria-valuemax={track.last}
      aria-valuenow={day}
      aria-valuetext={text}
      onPointerDown={press}
      onPointerMove={event => drag.current?.(event.clientX)}
      onLostPointerCapture={() => {
        drag.current = undefined
      }}
      onKeyDown={event => {
        const days = ARROW_DAYS.get(event.key)
        if (!days || isShortcut(event)) return
        event.preventDefault()
        onGrab()(event.shiftKey ? 7 * days : days)
      }}
    >
      {children}
      <span className="day-handle-bubble" style={{ '--at': `${percentAt(track, day)}%` } as CSSProperties}>
        {bubble}
      </span>
    </div>
  )
}

/** Says how to drag a handle or, while one in the same `day-control` has the focus, how to move it with the keys. */
export function HandleHint({ children }: { children: ReactNode }) {
  return (
    <p>
      <span className="day-hint-drag">{children}</span>
      <span className="day-hint-keys">{ARROWS_HINT}</span>
    </p>
  )
}

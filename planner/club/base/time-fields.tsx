import { type ComponentProps, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import './time-fields.css'
import { selectText } from '../../../common/select-text.ts'
import { pad2 } from '../../core/time/dates.ts'
import { moveByArrows } from '../../shell/base/arrow-keys.ts'
import { classes } from '../../shell/base/classes.ts'
import { useBackStep } from '../../shell/base/use-back-step.ts'
import { Field } from '../../shell/controls/field.tsx'
import { Select } from '../../shell/controls/select.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import {
  DEFAULT_START,
  durationOf,
  isTime,
  proposedTime,
  SESSION_DURATIONS,
  type TimeSide,
  type Times,
  timeAfter,
} from './times.ts'

const LABELS = { a: 'Inicio', b: 'Fin' } as const
const HOURS = Array.from({ length: 24 }, (_, hour) => pad2(hour))
const MINUTES = Array.from({ length: 12 }, (_, step) => pad2(step * 5))

interface TimeFieldsProps extends Times {
  /** The value and handlers of a side's text field: the parent decides how typed times are read. */
  input: (side: TimeSide) => ComponentProps<'input'>
  /** A time was picked from the list, or proposed for an empty field. */
  onTime: (side: TimeSide, time: string) => void
  /** A duration was chosen: the session now ends at `time`. */
  onEnd: (time: string) => void
  onError: (message: string) => void
  /** One more field of the row. */
  children?: ReactNode
}

/** Start, duration and end of a session; times are typed, or picked from a list below the row. */
export function TimeFields({ input, onTime, onEnd, onError, children, ...times }: TimeFieldsProps) {
  const row = useRef<HTMLDivElement>(null)
  const [openSide, setOpenSide] = useState<TimeSide>()
  const close = () => setOpenSide(undefined)
  useBackStep(!!openSide, close)

  // Closes the list on a click elsewhere. Closing it when the press begins would move what is being pressed.
  useEffect(() => {
    if (!openSide) return
    const click = (event: Event) => {
      const part = (event.target as Element).closest('.time-field, .time-list')
      if (!row.current?.contains(part)) setOpenSide(undefined)
    }
    document.addEventListener('click', click, true)
    return () => document.removeEventListener('click', click, true)
  }, [openSide])

  function toggleList(side: TimeSide) {
    if (openSide === side) return close()
    if (!times[side]) onTime(side, proposedTime(times, side))
    setOpenSide(side)
  }

  const duration = durationOf(times)
  function chooseDuration(minutes: number) {
    if (!isTime(times.a)) onError('Elige antes la hora de inicio.')
    else if (minutes !== duration) onEnd(timeAfter(times.a, minutes))
  }

  const field = (side: TimeSide) => (
    <Field label={LABELS[side]} className="time-field">
      {links => (
        <div>
          <input
            {...links}
            className="field-input"
            aria-label={`${LABELS[side]} (escribe por ejemplo 18:30)`}
            placeholder="--:--"
            inputMode="numeric"
            autoComplete="off"
            maxLength={5}
            onFocus={selectText}
            {...input(side)}
          />
          <button
            type="button"
            title="Elegir de una lista"
            aria-label={`Elegir ${LABELS[side].toLowerCase()} de una lista`}
            aria-expanded={openSide === side}
            onClick={() => toggleList(side)}
          >
            <Icon k="cd" z={18} />
          </button>
        </div>
      )}
    </Field>
  )

  return (
    <div ref={row} className="time-fields">
      {field('a')}
      <div className="time-choice">
        <span aria-hidden="true">Duración</span>
        <Select
          label="Duración"
          value={duration}
          text={duration ? undefined : '—'}
          options={[...new Set([...SESSION_DURATIONS, duration])]
            .filter(Boolean)
            .map(v => ({ v, l: `${v} min` }))}
          onChange={chooseDuration}
        />
      </div>
      {field('b')}
      {openSide && (
        <TimeList
          label={`Hora de ${LABELS[openSide].toLowerCase()}`}
          time={isTime(times[openSide]) ? times[openSide] : ''}
          onPick={time => time !== times[openSide] && onTime(openSide, time)}
          onDone={close}
        />
      )}
      {children}
    </div>
  )
}

interface TimeListProps {
  label: string
  time: string
  onPick: (time: string) => void
  onDone: () => void
}

function TimeList({ label, time, onPick, onDone }: TimeListProps) {
  const list = useRef<HTMLFieldSetElement>(null)
  const [hour, minute] = (time || DEFAULT_START).split(':')
  useEffect(() => void list.current!.scrollIntoView({ block: 'nearest' }), [])
  return (
    <fieldset ref={list} className="time-list" aria-label={label}>
      <Column label="Horas" values={HOURS} current={time && hour} onPick={to => onPick(`${to}:${minute}`)} />
      <Column
        label="Minutos"
        values={MINUTES}
        current={time && minute}
        onPick={to => {
          onPick(`${hour}:${to}`)
          onDone()
        }}
      />
    </fieldset>
  )
}

interface ColumnProps {
  label: string
  values: readonly string[]
  current: string | undefined
  onPick: (value: string) => void
}

function Column({ label, values, current, onPick }: ColumnProps) {
  const column = useRef<HTMLDivElement>(null)
  const place = values.indexOf(current ?? '')
  useLayoutEffect(() => {
    const list = column.current!
    const entry = list.children[place] as HTMLElement | undefined
    if (entry) list.scrollTop = entry.offsetTop - (list.clientHeight - entry.offsetHeight) / 2
  }, [place])

  return (
    <div ref={column} role="listbox" aria-label={label} onKeyDown={event => moveByArrows(event, 'button')}>
      {values.map((value, i) => (
        <button
          key={value}
          type="button"
          role="option"
          aria-selected={i === place}
          tabIndex={i === Math.max(0, place) ? 0 : -1}
          className={classes(i === place && 'on')}
          onClick={() => onPick(value)}
        >
          {value}
        </button>
      ))}
    </div>
  )
}

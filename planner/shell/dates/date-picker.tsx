import { type ReactNode, useState } from 'react'
import './date-picker.css'
import { selectText } from '../../../common/select-text.ts'
import { capitalize, MONTH_ABBR, monthNames, todayIso } from '../../core/time/dates.ts'
import { classes } from '../base/classes.ts'
import { isCoarse, isPhone } from '../base/screen.ts'
import { Button } from '../controls/button.tsx'
import { ErrorLine } from '../controls/field.tsx'
import { Modal } from '../dialogs/modal.tsx'
import { Icon } from '../pictures/icons.tsx'
import { DatePanel } from './date-panel.tsx'
import {
  beginChoice,
  changesOneEnd,
  type DateChoice,
  type DateOutcome,
  type DateRules,
  isAllowed,
  pressDay,
  shownEnd,
  typeDate,
  typedFault,
} from './date-range.ts'
import { stepMonth } from './date-text.ts'
import { MonthDays } from './month-days.tsx'

/** Dates are texts YYYY-MM-DD, empty for none. */
interface DatePickerProps {
  /** A start and an end, or one date. */
  range?: boolean
  a: string
  b?: string
  /** 0 to choose the start, 1 the end, 2 when both are chosen. */
  step?: 0 | 1 | 2
  /** Changes only this end of a range that has both. */
  single?: 'a' | 'b'
  min?: string
  max?: string
  /** The accessible name. */
  label: string
  onSet?: (a: string, b: string) => void
  onClear?: () => void
  /** The owner then stops rendering the picker. */
  onClose: () => void
  onStep?: (step: 0 | 1 | 2) => void
  /** Leaves out the button "Borrar". */
  sinBorrar?: boolean
  /** Chooses a month, YYYY-MM, in place of a date. */
  soloMes?: (month: string) => void
}

/** A dialog on phones; elsewhere a panel by the control that opened it. */
export function DatePicker(props: DatePickerProps) {
  const { a, b = '', step = 0, label, onClose, soloMes } = props
  const rules: DateRules = {
    range: !!props.range,
    single: props.single,
    min: props.min ?? '',
    max: props.max ?? '',
  }
  const today = todayIso()
  const [phone] = useState(isPhone)
  const [choice, setChoice] = useState(() => beginChoice(a, b, step, rules, today))
  const [isEnding, setIsEnding] = useState(false)
  /** While this is set, the picker shows the months of that year in place of the days of a month. */
  const [year, setYear] = useState(() => (soloMes ? Number((a || today).slice(0, 4)) : undefined))

  function take({ choice: next, set, close }: DateOutcome) {
    setChoice(next)
    if (set) props.onSet?.(...set)
    if (next.step !== choice.step && rules.range) props.onStep?.(next.step)
    if (close) onClose()
  }

  /** Closes the picker or, if a typed date can't be used, shows why. */
  function end() {
    if (typedFault(choice, rules)) setIsEnding(true)
    else onClose()
  }

  function showMonth(month: string) {
    setChoice({ ...choice, month })
    setYear(undefined)
  }

  function pickMonth(month: string) {
    if (!soloMes) return showMonth(month)
    soloMes(month)
    onClose()
  }

  function pressToday() {
    if (soloMes) pickMonth(today.slice(0, 7))
    else if (!rules.range && isAllowed(today, rules)) take(pressDay(choice, today, rules))
    else showMonth(today.slice(0, 7))
  }

  const content = (
    <>
      {year === undefined ? (
        <>
          <Head
            previous="Mes anterior"
            next="Mes siguiente"
            onStep={months => setChoice({ ...choice, month: stepMonth(choice.month, months) })}
          >
            <button
              type="button"
              className="date-picker-title"
              aria-label="Elegir mes y año"
              onClick={() => setYear(Number(choice.month.slice(0, 4)))}
            >
              {monthTitle(choice.month)}
            </button>
            {/* For screen readers: the button's own name doesn't say the month. */}
            <span className="visually-hidden" aria-live="polite">
              {monthTitle(choice.month)}
            </span>
          </Head>
          <TypedDates
            choice={choice}
            range={rules.range}
            onType={(end, text) => take(typeDate(choice, end, text, rules))}
            onEnter={end}
          />
          <ErrorLine>{typedFault(choice, rules, !isEnding)}</ErrorLine>
          <MonthDays
            month={choice.month}
            today={today}
            start={choice.a}
            end={shownEnd(choice, rules)}
            isAllowed={day => isAllowed(day, rules)}
            onPress={day => take(pressDay(choice, day, rules))}
          />
          {rules.range && <p className="date-picker-hint">{hint(choice, rules)}</p>}
        </>
      ) : (
        <MonthGrid year={year} shown={choice.month} onYear={setYear} onPick={pickMonth} />
      )}
      <div className="date-picker-footer">
        {!props.sinBorrar && (
          <button
            type="button"
            className="date-picker-clear"
            onClick={() => {
              props.onClear?.()
              onClose()
            }}
          >
            Borrar
          </button>
        )}
        <Button type="button" onClick={pressToday}>
          Hoy
        </Button>
        <Button type="button" tipo="acento" onClick={end}>
          Listo
        </Button>
      </div>
    </>
  )

  if (phone)
    return (
      <Modal onClose={onClose} cls="drov" label={label}>
        <div className="drp">{content}</div>
      </Modal>
    )
  return (
    <DatePanel label={label} onClose={onClose} contentKey={`${year === undefined} ${choice.step}`}>
      {content}
    </DatePanel>
  )
}

function monthTitle(month: string): string {
  return `${capitalize(monthNames[Number(month.slice(5)) - 1]!)} ${month.slice(0, 4)}`
}

function hint(choice: DateChoice, rules: DateRules): string {
  if (changesOneEnd(choice, rules) && choice.step !== 2)
    return 'Toca otro día o escribe la fecha (día/mes/año) para cambiarla'
  return [
    'Elige el día de inicio',
    'Ahora elige el día de fin',
    'Fechas guardadas · toca un día para elegir otras',
  ][choice.step]!
}

interface MonthGridProps {
  year: number
  /** YYYY-MM */
  shown: string
  onYear: (year: number) => void
  onPick: (month: string) => void
}

function MonthGrid({ year, shown, onYear, onPick }: MonthGridProps) {
  return (
    <>
      <Head previous="Año anterior" next="Año siguiente" onStep={years => onYear(year + years)}>
        <span className="date-picker-title" aria-live="polite">
          {year}
        </span>
      </Head>
      <div className="date-picker-months">
        {MONTH_ABBR.map((name, index) => {
          const month = `${year}-${String(index + 1).padStart(2, '0')}`
          return (
            <Button
              key={name}
              type="button"
              tipo={month === shown ? 'acento' : 'secundario'}
              aria-pressed={month === shown}
              // Takes over the focus from the button that opened this view, which is no longer shown.
              autoFocus={month === shown}
              onClick={() => onPick(month)}
            >
              {name}
            </Button>
          )
        })}
      </div>
    </>
  )
}

interface HeadProps {
  previous: string
  next: string
  onStep: (by: 1 | -1) => void
  children: ReactNode
}

function Head({ previous, next, onStep, children }: HeadProps) {
  return (
    <div className="date-picker-head">
      <button type="button" className="date-picker-step" aria-label={previous} onClick={() => onStep(-1)}>
        <Icon k="cl" z={22} />
      </button>
      {children}
      <button type="button" className="date-picker-step" aria-label={next} onClick={() => onStep(1)}>
        <Icon k="cr" z={22} />
      </button>
    </div>
  )
}

interface TypedDatesProps {
  choice: DateChoice
  range: boolean
  onType: (end: 'a' | 'b', text: string) => void
  onEnter: () => void
}

function TypedDates({ choice, range, onType, onEnter }: TypedDatesProps) {
  const [typesAtOnce] = useState(() => !isCoarse())
  const field = (end: 'a' | 'b', caption: string) => {
    const active = !range || choice.step === (end === 'a' ? 0 : 1)
    return (
      <label>
        {caption}
        <input
          className={classes('field-input', active && 'on')}
          aria-label={`${caption} (día/mes/año)`}
          placeholder="dd/mm/aaaa"
          maxLength={10}
          inputMode="numeric"
          autoComplete="off"
          // biome-ignore lint/a11y/noAutofocus: whoever opens the picker with a mouse may go on by typing
          autoFocus={active && typesAtOnce}
          value={end === 'a' ? choice.textA : choice.textB}
          onChange={event => onType(end, event.target.value)}
          onFocus={selectText}
          onKeyDown={event => event.key === 'Enter' && onEnter()}
        />
      </label>
    )
  }
  return (
    <div className="date-picker-inputs">
      {field('a', range ? 'Inicio' : 'Fecha')}
      {range && (
        <>
          <span aria-hidden="true">→</span>
          {field('b', 'Fin')}
        </>
      )}
    </div>
  )
}

import { type ComponentProps, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import './date-picker.css'
import { capitalize, MONTH_ABBR, monthNames, todayIso } from '../core/dates.ts'
import { Button } from './button.tsx'
import { classes } from './classes.ts'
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
} from './date-range.ts'
import { stepMonth } from './date-text.ts'
import { keepTabInside, useFocusScope } from './focus-scope.ts'
import { Icon } from './icons.tsx'
import { Modal } from './modal.tsx'
import { MonthDays } from './month-days.tsx'
import { placeUnder } from './picker-placement.ts'
import { isCoarse, isPhone, pageZoom } from './screen.ts'
import { useBackStep } from './use-back-step.ts'

/** Dates are texts YYYY-MM-DD, empty for none. */
interface DatePickerProps {
  /** A start and an end, or one date. */
  range?: boolean
  a: string
  b?: string
  /** 0 to choose the start, 1 the end, 2 when both are chosen. */
  step?: 0 | 1 | 2
  /** Of a range that has both, only this end is being changed. */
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
  /** Without "Borrar". */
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
  const [year, setYear] = useState(() => (soloMes ? Number((a || today).slice(0, 4)) : undefined))

  function take({ choice: next, set, close }: DateOutcome) {
    setChoice(next)
    if (set) props.onSet?.(...set)
    if (next.step !== choice.step && rules.range) props.onStep?.(next.step)
    if (close) onClose()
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
            back="Mes anterior"
            on="Mes siguiente"
            onStep={months => setChoice({ ...choice, month: stepMonth(choice.month, months) })}
          >
            <button
              type="button"
              className="drpt"
              aria-label="Elegir mes y año"
              onClick={() => setYear(Number(choice.month.slice(0, 4)))}
            >
              {capitalize(monthNames[Number(choice.month.slice(5)) - 1]!)} {choice.month.slice(0, 4)}
            </button>
          </Head>
          <TypedDates
            choice={choice}
            range={rules.range}
            onType={(end, text) => take(typeDate(choice, end, text, rules))}
            onEnter={onClose}
          />
          <MonthDays
            month={choice.month}
            today={today}
            start={choice.a}
            end={shownEnd(choice, rules)}
            isAllowed={day => isAllowed(day, rules)}
            onPress={day => take(pressDay(choice, day, rules))}
          />
          {rules.range && <p className="drph">{hint(choice, rules)}</p>}
        </>
      ) : (
        <>
          <Head back="Año anterior" on="Año siguiente" onStep={years => setYear(year + years)}>
            <span className="drpt">{year}</span>
          </Head>
          <div className="drpm">
            {MONTH_ABBR.map((name, index) => {
              const month = `${year}-${String(index + 1).padStart(2, '0')}`
              return (
                <Button
                  key={name}
                  type="button"
                  tipo={month === choice.month ? 'acento' : 'secundario'}
                  aria-pressed={month === choice.month}
                  onClick={() => pickMonth(month)}
                >
                  {name}
                </Button>
              )
            })}
          </div>
        </>
      )}
      <div className="drpf">
        {!props.sinBorrar && (
          <button
            type="button"
            className="drpx"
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
        <Button type="button" tipo="acento" onClick={onClose}>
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
    <FloatingPanel label={label} onClose={onClose} contentKey={`${year === undefined} ${choice.step}`}>
      {content}
    </FloatingPanel>
  )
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

interface HeadProps {
  back: string
  on: string
  onStep: (by: 1 | -1) => void
  children: ReactNode
}

function Head({ back, on, onStep, children }: HeadProps) {
  return (
    <div className="drpc">
      <button type="button" className="drps" aria-label={back} onClick={() => onStep(-1)}>
        <Icon k="cl" z={22} />
      </button>
      {children}
      <button type="button" className="drps" aria-label={on} onClick={() => onStep(1)}>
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
          className={classes('kfld', active && 'on')}
          aria-label={`${caption} (día/mes/año)`}
          placeholder="dd/mm/aaaa"
          maxLength={10}
          inputMode="numeric"
          autoComplete="off"
          // biome-ignore lint/a11y/noAutofocus: whoever opens the picker with a mouse may go on by typing
          autoFocus={active && typesAtOnce}
          value={end === 'a' ? choice.textA : choice.textB}
          onChange={event => onType(end, event.target.value)}
          onFocus={event => event.target.select()}
          onKeyDown={event => event.key === 'Enter' && onEnter()}
        />
      </label>
    )
  }
  return (
    <div className="drpi">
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

interface FloatingPanelProps {
  label: string
  onClose: () => void
  /** Changes whenever the content may have another height. */
  contentKey: string
  children: ReactNode
}

function FloatingPanel({ label, onClose, contentKey, children }: FloatingPanelProps) {
  const panel = useRef<HTMLDivElement>(null)
  const scrolledAnchor = useRef(false)
  const [anchor] = useState(lastPressedControl)
  const [compact, setCompact] = useState(false)
  const [place, setPlace] = useState<ComponentProps<'div'>['style']>({ opacity: 0 })
  useBackStep(true, onClose)
  useFocusScope(panel)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another content is placed anew
  useLayoutEffect(() => {
    function settle() {
      const zoom = pageZoom()
      const size = {
        width: (panel.current?.offsetWidth || 340) * zoom,
        height: (panel.current?.scrollHeight || 380) * zoom,
      }
      const screen = { width: window.innerWidth, height: window.innerHeight }
      const box = anchor?.isConnected ? anchor.getBoundingClientRect() : undefined
      const room = screen.height - (box ? box.bottom + 8 : 16)
      if (size.height > room && !compact) return setCompact(true)
      if (size.height > room && box && !scrolledAnchor.current) {
        scrolledAnchor.current = true
        anchor!.scrollIntoView({ block: 'start' })
        return settle()
      }
      const { left, top } = placeUnder(box, size, screen)
      setPlace({ left: left / zoom, top: top / zoom })
    }
    settle()
    window.addEventListener('resize', settle)
    window.addEventListener('scroll', settle, true)
    return () => {
      window.removeEventListener('resize', settle)
      window.removeEventListener('scroll', settle, true)
    }
  }, [anchor, compact, contentKey])

  return createPortal(
    <>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a large place to tap; the keyboard has Escape */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the same */}
      <div
        className="drx"
        onClick={event => {
          event.stopPropagation()
          onClose()
        }}
      />
      <div className="drpw" style={place}>
        <div
          ref={panel}
          className={classes('drp', compact && 'drpk')}
          role="dialog"
          aria-label={label}
          tabIndex={-1}
          onKeyDown={keepTabInside}
        >
          {children}
        </div>
      </div>
    </>,
    document.body,
  )
}

let pressed: Element | null = null

/** The control whose press is being answered, or was last. */
function lastPressedControl(): Element | null {
  return pressed
}

if (typeof document !== 'undefined')
  document.addEventListener(
    'click',
    event => {
      pressed = (event.target as Element).closest?.('button, input, select') ?? null
    },
    true,
  )

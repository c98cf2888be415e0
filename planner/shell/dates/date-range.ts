import { formatDateDMY } from '../../core/time/dates.ts'
import { maskDmy, parseDmy } from './date-text.ts'

/** What may be chosen. Dates are texts YYYY-MM-DD; an empty `min` or `max` sets no limit. */
export interface DateRules {
  /** Whether a start and an end are chosen, rather than one date. */
  readonly range: boolean
  /** Changes only this end of a range that has both. */
  readonly single?: 'a' | 'b' | undefined
  readonly min: string
  readonly max: string
}

export interface DateChoice {
  /** The start, or the one date. */
  readonly a: string
  readonly b: string
  /** 0: the start comes next; 1: the end; 2: both are chosen. */
  readonly step: 0 | 1 | 2
  /** The month shown, YYYY-MM. */
  readonly month: string
  /** What the two fields hold. */
  readonly textA: string
  readonly textB: string
  /** Only with `single` "a": the start has been changed. If an end is chosen as well, the picker closes. */
  readonly movedStart: boolean
}

export interface DateOutcome {
  readonly choice: DateChoice
  /** The dates for the picker's `onSet`. */
  readonly set?: readonly [a: string, b: string]
  readonly close?: boolean
}

export function beginChoice(
  a: string,
  b: string,
  step: 0 | 1 | 2,
  rules: DateRules,
  today: string,
): DateChoice {
  const shown = (step === 1 && b) || a || (isOutsideBoth(today, rules) ? rules.min : today)
  const choice: DateChoice = {
    a,
    b,
    step,
    month: shown.slice(0, 7),
    textA: formatDateDMY(a),
    textB: '',
    movedStart: false,
  }
  return { ...choice, textB: formatDateDMY(shownEnd(choice, rules)) }
}

/** The end to show: none while a new range has only its start. */
export function shownEnd(choice: DateChoice, rules: DateRules): string {
  return choice.step === 1 && !changesOneEnd(choice, rules) ? '' : choice.b
}

export function changesOneEnd({ a, b }: DateChoice, { single }: DateRules): boolean {
  return !!single && !!a && !!b
}

export function isAllowed(date: string, { min, max }: DateRules): boolean {
  return (!min || date >= min) && (!max || date <= max)
}

export function pressDay(choice: DateChoice, day: string, rules: DateRules): DateOutcome {
  const { a, b, step, movedStart } = choice
  if (!rules.range) return { choice: withStart(choice, day), set: [day, ''], close: true }

  if (changesOneEnd(choice, rules) && !movedStart) {
    if (rules.single === 'a' && day <= b)
      return { choice: { ...withStart(choice, day), movedStart: true, step: 1 }, set: [day, b] }
    if (rules.single === 'b' && day >= a) return { choice: withEnd(choice, day), set: [a, day], close: true }
  }
  // Unless the end is still missing, the press begins a new range.
  if (step !== 1) return { choice: { ...withStart(choice, day), b: '', textB: '', step: 1 } }
  if (day < a) return { choice: withStart(choice, day) }
  return { choice: withEnd(choice, day), set: [a, day], close: movedStart }
}

/** Typing never closes the picker; a text that is no date within the limits changes nothing but its field. */
export function typeDate(choice: DateChoice, end: 'a' | 'b', typed: string, rules: DateRules): DateOutcome {
  const text = maskDmy(typed)
  const date = parseDmy(text)
  const held = { ...choice, [end === 'a' ? 'textA' : 'textB']: text }
  if (!date || !isAllowed(date, rules)) return { choice: held }

  const shown = { ...held, month: date.slice(0, 7) }
  if (!rules.range) return { choice: { ...shown, a: date }, set: [date, ''] }
  if (end === 'b' && choice.a && date >= choice.a)
    return { choice: withEnd(shown, date), set: [choice.a, date] }
  if (end === 'a' && choice.b && date <= choice.b)
    return { choice: { ...shown, a: date, step: 2 }, set: [date, choice.b] }
  return { choice: { ...withStart(shown, date), b: '', textB: '', step: 1 } }
}

/** Why a typed date is refused; empty if it isn't. With `mayGoOn`, an incomplete date is no fault yet. */
export function typedFault(
  { a, b, textA, textB }: DateChoice,
  { min, max }: DateRules,
  mayGoOn = false,
): string {
  const fields = [
    [textA, a],
    [textB, b],
  ] as const
  const [typed = ''] = fields.find(([text, date]) => text && text !== formatDateDMY(date)) ?? []
  if (!typed || (mayGoOn && typed.length < 10)) return ''
  if (!parseDmy(typed)) return 'Esa fecha no vale. Escribe día/mes/año.'
  if (!max) return `Elige una fecha desde el ${formatDateDMY(min)}.`
  return `Elige una fecha ${min ? `del ${formatDateDMY(min)} al` : 'hasta el'} ${formatDateDMY(max)}.`
}

function withStart(choice: DateChoice, day: string): DateChoice {
  return { ...choice, a: day, textA: formatDateDMY(day) }
}

function withEnd(choice: DateChoice, day: string): DateChoice {
  return { ...choice, b: day, textB: formatDateDMY(day), step: 2 }
}

/** Whether today lies outside the two limits. With only one limit, the picker opens on today's month in any case. */
function isOutsideBoth(today: string, rules: DateRules): boolean {
  return !!rules.min && !!rules.max && !isAllowed(today, rules)
}

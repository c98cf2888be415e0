import { recordOf } from '../base/stored.ts'

/** The look and content of the PDF reports. */
export interface ReportOptions extends Readonly<Choices> {
  /** One complex exercise puts the whole report in landscape. */
  readonly cxh: boolean
  readonly hd: Readonly<Record<keyof typeof reportHeaderFields, boolean>>
  readonly ex: Readonly<Record<keyof typeof reportExerciseFields, boolean>>
  readonly sm: Readonly<Record<keyof typeof reportSummaryFields, boolean>>
}

type Choices = { [K in keyof typeof CHOICES]: (typeof CHOICES)[K][number] }

/** The first of each is the default. */
const CHOICES = {
  /** Colours; "auto" takes the club's where it has a crest. */
  style: ['auto', 'club', 'velmar', 'sobrio', 'alto'],
  /** How the parts are marked. */
  bar: ['full', 'line', 'tag'],
  /** Sizes of pictures and text. */
  img: ['s', 'm', 'l'],
  font: ['n', 'g', 'x'],
  /** Upright, or two exercises a sheet in landscape. */
  orient: ['v', 'h'],
} as const

export const reportHeaderFields = {
  crest: 'Escudo del club',
  team: 'Equipo',
  title: 'Nombre de la sesión',
  season: 'Temporada y mesociclo',
  date: 'Fecha',
  time: 'Hora',
  camp: 'Campo',
  total: 'Duración total',
} as const

export const reportExerciseFields = {
  cats: 'Categorías',
  min: 'Minutos',
  part: 'Participantes',
  setup: 'Disposición inicial (con su texto)',
  vars: 'Repeticiones y variantes',
  mats: 'Materiales',
} as const

export const reportSummaryFields = {
  on: 'Resumen final',
  total: 'Duración total',
  types: 'Minutos por parte',
  mats: 'Materiales utilizados',
} as const

export function normalizeReportOptions(value: unknown): ReportOptions {
  const stored = recordOf(value)
  return {
    style: chosen(CHOICES.style, stored.style),
    bar: chosen(CHOICES.bar, stored.bar),
    img: chosen(CHOICES.img, stored.img),
    font: chosen(CHOICES.font, stored.font),
    orient: chosen(CHOICES.orient, stored.orient),
    cxh: stored.cxh === true,
    hd: switches(reportHeaderFields, stored.hd),
    ex: switches(reportExerciseFields, stored.ex),
    sm: switches(reportSummaryFields, stored.sm),
  }
}

function chosen<T>(choices: readonly [T, ...T[]], value: unknown): T {
  return choices.find(choice => choice === value) ?? choices[0]
}

/** Every field is on unless it was switched off. Only `setup` is off at first. */
function switches<K extends string>(fields: Readonly<Record<K, string>>, value: unknown): Record<K, boolean> {
  const stored = recordOf(value)
  const keys = Object.keys(fields) as K[]
  return Object.fromEntries(
    keys.map(key => [key, typeof stored[key] === 'boolean' ? stored[key] : key !== 'setup']),
  ) as Record<K, boolean>
}

let current = normalizeReportOptions(undefined)

/** The options of the profile whose preferences apply now. */
export function getReportOptions(): ReportOptions {
  return current
}

export function setReportOptions(value: unknown): void {
  current = normalizeReportOptions(value)
}

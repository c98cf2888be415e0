import { flagOf, numberOf, recordOf, textOf, textsOf, withoutEmpty } from '../base/stored.ts'
import { type Block, shownBlock } from '../blocks/block.ts'
import { type BlockType, topCategories } from '../blocks/catalogues.ts'
import { type CardMarks, cardMarksOf } from '../lists/card-marks.ts'

/** What the lists, the calendar and the reports know of a saved session without reading its blocks. */
export interface SessionSummary extends Omit<SessionFigures, 'cx' | 'tmin' | 'matl'>, CardMarks {
  /** Absent, like `tmin` and `matl`, in summaries of earlier versions until they are completed. */
  cx?: number
  tmin?: PartFigures
  matl?: SessionFigures['matl']
  /** Start and end time, in summaries of earlier versions. */
  ts?: string
  te?: string
  /** Written by earlier versions. A session keeps it, its copies don't. */
  hand?: unknown
  /** The session that this copy for a team folder was made from. */
  tcopy?: string
}

/** The computed part of a summary. A save leaves team, season, mesocycle and date empty: the calendar stores them. */
interface SessionFigures {
  /** How many complex exercises. */
  cx: number
  title: string
  /** The title, or "Entrenamiento" and the date. */
  name: string
  team: string
  ses: string
  mes: string
  date: string
  savedAt: number
  count: number
  /** Minutes. */
  total: number
  gk: number
  aux: number
  cats: string[]
  /** How many blocks each part has. */
  types: PartFigures
  /** How many different materials. */
  mats: number
  /** The largest count of each material in any one block. Don't look up names in it: coaches may type "constructor". */
  matl: Readonly<Record<string, number>>
  /** Minutes of each part. */
  tmin: PartFigures
  /** Made from the calendar, outside the timetable. */
  extra?: true
}

/** Physical preparation is there only when the session has some. */
type PartFigures = Readonly<Record<Exclude<BlockType, 'fisico'>, number> & { fisico?: number }>

interface SessionHeader {
  readonly title?: string
  readonly team?: string
  readonly ses?: string
  readonly mes?: string
  readonly date?: string
}

export function buildSessionSummary(
  blocks: readonly Block[],
  { title = '', team = '', ses = '', mes = '', date = '' }: SessionHeader,
  options: { fdate?: (date: string) => string; now?: number; newx?: boolean } = {},
): SessionFigures {
  const { fdate = String, now = Date.now(), newx } = options
  const largest = (figure: (block: Block) => number) => Math.max(0, ...blocks.map(figure))
  const materials = largestCounts(blocks)
  return {
    cx: countComplex(blocks),
    title,
    name: title || `Entrenamiento ${fdate(date)}`,
    team,
    ses,
    mes,
    date,
    savedAt: now,
    count: blocks.length,
    total: blocks.reduce((minutes, block) => minutes + block.dur, 0),
    gk: largest(block => block.gk),
    aux: largest(block => block.aux),
    cats: topCategories(blocks.flatMap(block => block.cats)),
    types: partFigures(blocks, () => 1),
    mats: materials.size,
    matl: Object.fromEntries(materials),
    tmin: minutesByPart(blocks),
    ...withoutEmpty({ extra: flagOf(newx) }),
  }
}

export function countComplex(blocks: readonly Block[]): number {
  return blocks.filter(block => shownBlock(block).cx).length
}

export function minutesByPart(blocks: readonly Block[]): PartFigures {
  return partFigures(blocks, block => block.dur)
}

function partFigures(blocks: readonly Block[], figure: (block: Block) => number): PartFigures {
  const sums: Record<string, number> = { calentamiento: 0, principal: 0, calma: 0 }
  for (const block of blocks) sums[block.type] = (sums[block.type] ?? 0) + figure(block)
  return sums as PartFigures
}

export function largestCounts(blocks: readonly Block[]): Map<string, number> {
  const counts = new Map<string, number>()
  for (const { name, n = 1 } of blocks.flatMap(block => block.mats))
    counts.set(name, Math.max(counts.get(name) ?? 0, n))
  return counts
}

/** A stored summary. Fields that this version doesn't know stay: summaries are written back whole. */
export function normalizeSessionSummary(data: unknown): SessionSummary {
  const stored = recordOf(data)
  return {
    ...stored,
    ...cardMarksOf(stored),
    cx: typeof stored.cx === 'number' ? stored.cx : undefined,
    title: textOf(stored.title),
    name: textOf(stored.name),
    team: textOf(stored.team),
    ses: textOf(stored.ses),
    mes: textOf(stored.mes),
    date: textOf(stored.date),
    savedAt: numberOf(stored.savedAt),
    count: numberOf(stored.count),
    total: numberOf(stored.total),
    gk: numberOf(stored.gk),
    aux: numberOf(stored.aux),
    cats: textsOf(stored.cats),
    types: storedFigures(stored.types),
    mats: numberOf(stored.mats),
    matl: stored.matl ? numbersOf(stored.matl) : undefined,
    tmin: stored.tmin ? storedFigures(stored.tmin) : undefined,
    extra: flagOf(stored.extra),
  }
}

function storedFigures(value: unknown): PartFigures {
  return { calentamiento: 0, principal: 0, calma: 0, ...numbersOf(value) }
}

function numbersOf(value: unknown): Record<string, number> {
  return Object.fromEntries(Object.entries(recordOf(value)).map(([key, number]) => [key, numberOf(number)]))
}

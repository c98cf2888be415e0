import { FIELD_VIEWS } from '../../model/catalog.ts'
import type { Board } from '../../model/types.ts'

/** What the library shows of its boards, and in which order. */
export interface LibraryFilter {
  /** Keys of field views; if there are none, boards of all views are shown. */
  campo: ReadonlySet<string>
  /** When a board was last changed. */
  mod: '' | 'hoy' | 'semana' | 'mes'
  /** What a board must contain, all of it. */
  cont: ReadonlySet<string>
  ord: 'rec' | 'ant' | 'az'
}

export type FilterGroup = keyof LibraryFilter

export const noFilter: LibraryFilter = { campo: new Set(), mod: '', cont: new Set(), ord: 'rec' }

export const FILTER_LABELS: Record<FilterGroup, Readonly<Record<string, string>>> = {
  campo: Object.fromEntries(Object.entries(FIELD_VIEWS).map(([key, { n }]) => [key, n])),
  mod: { '': 'Cualquiera', hoy: 'Hoy', semana: 'Esta semana', mes: 'Este mes' },
  cont: { sk: 'Dibujo a mano alzada', cono: 'Cono de tiro', pos: 'Varias posiciones' },
  ord: { rec: 'Más recientes', ant: 'Más antiguas', az: 'Nombre A-Z' },
}

/** One active filter. An order other than the newest first counts as one. */
export interface Criterion {
  group: FilterGroup
  value: string
}

export function activeCriteria({ campo, mod, cont, ord }: LibraryFilter): Criterion[] {
  return [
    ...[...campo].map(value => ({ group: 'campo', value }) as const),
    ...(mod ? [{ group: 'mod', value: mod } as const] : []),
    ...[...cont].map(value => ({ group: 'cont', value }) as const),
    ...(ord === 'rec' ? [] : [{ group: 'ord', value: ord } as const]),
  ]
}

export function isChosen(filter: LibraryFilter, { group, value }: Criterion): boolean {
  const chosen = filter[group]
  return typeof chosen === 'string' ? chosen === value : chosen.has(value)
}

/** Switches an option on or off. Several field views and contents can be on at once, but only one period and one order. */
export function choose(filter: LibraryFilter, { group, value }: Criterion): LibraryFilter {
  const chosen = filter[group]
  if (typeof chosen === 'string') return { ...filter, [group]: value }
  const others = new Set(chosen)
  if (!others.delete(value)) others.add(value)
  return { ...filter, [group]: others }
}

export function dismiss(filter: LibraryFilter, { group, value }: Criterion): LibraryFilter {
  const isOneOfSeveral = typeof filter[group] !== 'string'
  return isOneOfSeveral ? choose(filter, { group, value }) : { ...filter, [group]: noFilter[group] }
}

/** The boards that pass, in the order asked for. */
export function filterBoards(boards: readonly Board[], filter: LibraryFilter): Board[] {
  const { campo, mod, cont, ord } = filter
  const since = mod && SINCE[mod](new Date())
  return boards
    .filter(
      board =>
        (!campo.size || campo.has(board.view)) &&
        (!since || (board.updated || 0) >= since) &&
        [...cont].every(key => CONTAINS[key]!(board)),
    )
    .sort(ORDERS[ord])
}

const DAY = 86_400_000

const SINCE: Record<Exclude<LibraryFilter['mod'], ''>, (now: Date) => number> = {
  hoy: now => new Date(now).setHours(0, 0, 0, 0),
  semana: now => now.getTime() - 7 * DAY,
  mes: now => now.getTime() - 30 * DAY,
}

const CONTAINS: Readonly<Record<string, (board: Board) => boolean>> = {
  sk: ({ sk }) => !!sk?.s.length,
  cono: ({ items }) => items.some(({ t }) => t === 'cone'),
  pos: ({ items }) => items.some(item => item.t === 'tok' && item.pg),
}

const byName = new Intl.Collator('es')

export const newestFirst = (a: Board, b: Board) => (b.updated || 0) - (a.updated || 0)

const ORDERS: Record<LibraryFilter['ord'], (a: Board, b: Board) => number> = {
  rec: newestFirst,
  ant: (a, b) => newestFirst(b, a),
  az: (a, b) => byName.compare(a.title, b.title),
}

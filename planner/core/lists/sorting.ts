import { foldText } from '../../../common/text.ts'
import { recordOf, textOf } from '../base/stored.ts'

/** How the lists of sessions, exercises and favourites are sorted. */
export type SortState = Readonly<Record<SortedList, ListSort>>
export type SortedList = 'tr' | 'ex' | 'fv'

export interface ListSort {
  /** The `k` of one of the list's `sortKeys`. */
  readonly k: string
  readonly d: 'asc' | 'desc'
  /** Stored by earlier versions; no list looks at it. */
  readonly f: boolean
}

const BY_HAND = { k: 'manual', label: 'Mi orden' }
const BY_CHANGE = { k: 'mod', label: 'Última modificación' }
const BY_NAME = { k: 'name', label: 'Nombre' }

export const sortKeys: Readonly<Record<SortedList, readonly { k: string; label: string }[]>> = {
  tr: [
    BY_HAND,
    BY_CHANGE,
    { k: 'date', label: 'Fecha' },
    BY_NAME,
    { k: 'team', label: 'Equipo' },
    { k: 'total', label: 'Duración' },
    { k: 'count', label: 'Nº de ejercicios' },
  ],
  ex: [BY_HAND, BY_CHANGE, BY_NAME, { k: 'dur', label: 'Duración' }],
  fv: [BY_HAND, BY_CHANGE, BY_NAME],
}

export function defaultSort(): SortState {
  return {
    tr: { k: 'manual', d: 'asc', f: true },
    ex: { k: 'manual', d: 'asc', f: true },
    fv: { k: 'manual', d: 'asc', f: false },
  }
}

export function normalizeSort(stored: unknown): SortState {
  const lists = recordOf(stored)
  const { tr, ex, fv } = defaultSort()
  return { tr: listSort(lists.tr, tr), ex: listSort(lists.ex, ex), fv: listSort(lists.fv, fv) }
}

function listSort(stored: unknown, initial: ListSort): ListSort {
  const { k, d, f } = recordOf(stored)
  return {
    k: textOf(k) || initial.k,
    d: d === 'desc' ? 'desc' : 'asc',
    f: typeof f === 'boolean' ? f : initial.f,
  }
}

export interface Sortable {
  readonly savedAt?: number
  readonly mo?: number
  readonly name?: string
  readonly team?: string
  readonly date?: string
  readonly total?: number
  readonly count?: number
  readonly dur?: number
}

/** A new list in the order asked for; equal items come with the most recently saved first. */
export function sortItems<T extends Sortable>(sort: Pick<ListSort, 'k' | 'd'>, items: readonly T[]): T[] {
  if (sort.k === 'manual') return items.toSorted(byHand)
  const direction = sort.d === 'desc' ? -1 : 1
  return items
    .map(item => ({ item, value: sortValue(sort.k, item) }))
    .sort((a, b) => direction * compare(a.value, b.value) || newestFirst(a.item, b.item))
    .map(({ item }) => item)
}

function sortValue(key: string, item: Sortable): string | number {
  switch (key) {
    case 'name':
      return foldText(item.name ?? '')
    case 'team':
      // In ascending order, items without a team come last.
      return item.team ? foldText(item.team) : '\uffff'
    case 'date':
      return item.date ?? ''
    case 'total':
    case 'count':
    case 'dur':
      return item[key] ?? 0
    default:
      return item.savedAt ?? 0
  }
}

/** Items without a position come first. */
function byHand(a: Sortable, b: Sortable): number {
  if (a.mo === undefined || b.mo === undefined)
    return Number(a.mo !== undefined) - Number(b.mo !== undefined) || newestFirst(a, b)
  return a.mo - b.mo
}

function newestFirst(a: Sortable, b: Sortable): number {
  return (b.savedAt ?? 0) - (a.savedAt ?? 0)
}

const spanish = new Intl.Collator('es')

function compare(a: string | number, b: string | number): number {
  return typeof a === 'number' ? a - Number(b) : spanish.compare(a, String(b))
}

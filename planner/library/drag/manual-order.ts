import { longestRise } from '../../core/base/longest-rise.ts'
import { eachOf, sleep, taskQueue } from '../../core/base/pace.ts'
import { isRecord } from '../../core/base/stored.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { updateDoc } from '../../core/cloud/update-doc.ts'
import { exerciseStore, getExerciseStore } from '../../core/exercises/exercise-store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import { type Sortable, type SortedList, sortItems } from '../../core/lists/sorting.ts'
import { getSessionStore, sessionStore, setListSort } from '../../core/sessions/session-store.ts'

type Ordered = Sortable & { readonly id: string }

/**
 * The places in "Mi orden" that change when the listed items take a new order. A dragged item goes next to its new
 * neighbour. As few others as possible move, so that they stay beside items that this list doesn't show.
 */
function manualPlaces(
  items: readonly Ordered[],
  order: readonly string[],
  dragged: readonly string[],
): Map<string, number> {
  const sorted = sortItems({ k: 'manual', d: 'asc' }, items)
  const before = new Map(sorted.map(({ id }, i) => [id, i]))
  const listed = order.filter(id => before.has(id))
  const others = listed.filter(id => !dragged.includes(id))
  const staying = new Set(longestRise(others, id => before.get(id)!))
  const moved = new Set(listed.filter(id => !staying.has(id)))

  const ids = sorted.map(({ id }) => id).filter(id => !moved.has(id))
  // A moved item goes behind the one before it in the new order. If there is none, it goes before the first that stays.
  const first = listed.find(id => !moved.has(id))
  for (const [i, id] of listed.entries()) {
    const place = i ? ids.indexOf(listed[i - 1]!) + 1 : first ? ids.indexOf(first) : 0
    if (moved.has(id)) ids.splice(place, 0, id)
  }
  return newPlaces(ids, id => (moved.has(id) ? undefined : sorted[before.get(id)!]!.mo))
}

/** Gives the moved items places between those that stay, so that few documents change. */
function newPlaces(ids: readonly string[], placeOf: (id: string) => number | undefined): Map<string, number> {
  const placed = ids.map(placeOf)
  const places = new Map<string, number>()
  // `from` and `to` are neighbours among the items that stay: those between them are spread evenly. Beyond the first and the
  // last one that stay, the steps are 1.
  let from = -1
  for (let to = 0; to <= ids.length; to++) {
    const end = placed[to]
    if (to < ids.length && end === undefined) continue
    const count = to - from
    const start = placed[from] ?? (end ?? count - 1) - count
    const step = ((end ?? start + count) - start) / count
    // No room is left: everything gets a new place.
    if (count > 1 && step < 1e-9) return new Map(ids.map((id, place) => [id, place]))
    for (let i = 1; i < count; i++) places.set(ids[from + i]!, start + i * step)
    from = to
  }
  return places
}

/** Shows the new order at once and sorts the list by it; the writes follow, and their failures are ignored. */
export function applyManualOrder(
  store: CloudStore,
  tree: string,
  kind: ListKind,
  list: SortedList,
  order: readonly string[],
  dragged: readonly string[] = [],
): Promise<void> {
  const items: readonly Ordered[] = kind === 'ex' ? getExerciseStore().exs : getSessionStore().saved
  const places = manualPlaces(items, order, dragged)
  const written = writePlaces(store, `${tree}/${kind === 'ex' ? 'ex' : 'saved'}`, places)
  const withNewPlace = <T extends Ordered>(item: T) => {
    const mo = places.get(item.id) ?? item.mo
    return mo === item.mo ? item : { ...item, mo }
  }
  // Another device may have put some of them in the trash, which keeps their place.
  if (kind === 'ex')
    exerciseStore.show(
      tree,
      ({ exs, trash }) => ({ exs: exs.map(withNewPlace), trash: trash.map(withNewPlace) }),
      written,
    )
  else
    sessionStore.show(
      tree,
      ({ saved, trash }) => ({ saved: saved.map(withNewPlace), trash: trash.map(withNewPlace) }),
      written,
    )
  setListSort(list, { k: 'manual' })
  return written
}

/** The new order is painted before the writes begin. */
const PAINT_MS = 150

/** A second new order waits until the first is written: otherwise, late writes of the first could replace it. */
const inTurn = taskQueue()

/**
 * Writes the documents directly: the first reorder changes every item, and each patch would render the list twice. The last
 * item is written first: items without a place sort before the others, so the list is in order at any moment.
 */
function writePlaces(
  store: CloudStore,
  collection: string,
  places: ReadonlyMap<string, number>,
): Promise<void> {
  return inTurn(async () => {
    await sleep(PAINT_MS)
    await eachOf([...places].reverse(), 8, async ([id, mo]) => {
      const place = (stored: unknown) => (isRecord(stored) ? { ...stored, mo } : undefined)
      await updateDoc(store, `${collection}/${id}`, place).catch(() => {})
    })
  })
}

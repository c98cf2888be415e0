import { eachOf, sleep } from '../../core/base/pace.ts'
import { isRecord } from '../../core/base/stored.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { updateDoc } from '../../core/cloud/update-doc.ts'
import { exerciseStore, getExerciseStore } from '../../core/exercises/exercise-store.ts'
import type { FolderKind } from '../../core/folders/folder-tree.ts'
import { type Sortable, type SortedList, sortItems } from '../../core/lists/sorting.ts'
import { getSessionStore, sessionStore, setListSort } from '../../core/sessions/session-store.ts'

type Ordered = Sortable & { readonly id: string }

/**
 * The places in "Mi orden" that change when some of the items take a new order among themselves. The others, in other
 * folders or hidden by a search, stay where they were put by hand, whatever the list is sorted by just now.
 */
function manualPlaces(items: readonly Ordered[], order: readonly string[]): Map<string, number> {
  const sorted = sortItems({ k: 'manual', d: 'asc' }, items)
  const before = new Map(sorted.map(item => [item.id, item.mo]))
  const moved = new Set(order.filter(id => before.has(id)))
  const next = moved.values()
  const ids = sorted.map(({ id }) => (moved.has(id) ? next.next().value! : id))
  return new Map(ids.flatMap((id, place) => (before.get(id) === place ? [] : [[id, place]])))
}

/** Shows the new order at once and sorts the list by it; the writes follow, and their failures are ignored. */
export function applyManualOrder(
  store: CloudStore,
  tree: string,
  kind: FolderKind,
  list: SortedList,
  order: readonly string[],
): Promise<void> {
  const items: readonly Ordered[] = kind === 'ex' ? getExerciseStore().exs : getSessionStore().saved
  const show = (places: ReadonlyMap<string, number>) => {
    const placed = <T extends Ordered>(item: T) => {
      const mo = places.get(item.id) ?? item.mo
      return mo === item.mo ? item : { ...item, mo }
    }
    if (kind === 'ex') exerciseStore.show(tree, ({ exs }) => ({ exs: exs.map(placed) }))
    else sessionStore.show(tree, ({ saved }) => ({ saved: saved.map(placed) }))
  }
  const places = manualPlaces(items, order)
  show(places)
  setListSort(list, { k: 'manual' })
  // Another device's changes may have had the list read again before the writes.
  return writePlaces(store, `${tree}/${kind === 'ex' ? 'ex' : 'saved'}`, places).then(show)
}

/** The new order is painted before the writes begin. */
const PAINT_MS = 150

/** The newest place of each document still to be written: a second drop may overtake the writes of the first. */
const unwritten = new Map<string, number>()

/**
 * Straight to the documents: a first reorder changes every item, and each patch would render the list twice. Answers the
 * places that were written and still hold.
 */
async function writePlaces(
  store: CloudStore,
  collection: string,
  places: ReadonlyMap<string, number>,
): Promise<ReadonlyMap<string, number>> {
  const written = new Map<string, number>()
  for (const [id, place] of places) unwritten.set(`${collection}/${id}`, place)
  await sleep(PAINT_MS)
  await eachOf([...places.keys()], 8, async id => {
    const path = `${collection}/${id}`
    const mo = unwritten.get(path)
    if (mo === undefined) return
    unwritten.delete(path)
    written.set(id, mo)
    await updateDoc(store, path, stored => (isRecord(stored) ? { ...stored, mo } : undefined)).catch(() => {})
  })
  return new Map([...written].filter(([id]) => !unwritten.has(`${collection}/${id}`)))
}

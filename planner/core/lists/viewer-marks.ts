import { isHexColour } from '../../../common/text.ts'
import { recordOf, textOf } from '../base/stored.ts'
import type { CloudStore } from '../cloud/store.ts'
import { updateDoc } from '../cloud/update-doc.ts'

/**
 * A guest's own favourites, tags and card colours for a coach's sessions and exercises. They are stored in `opts/gprefs` of
 * the guest's tree, and shown in place of the coach's own marks, which a guest can't change.
 */
export interface ViewerMarks {
  readonly fav?: boolean
  readonly tag?: string
  readonly ccol?: string
}

export type MarkedKind = 'tr' | 'ex'

/** By the item's kind and id. */
type Marks = ReadonlyMap<string, ViewerMarks>

/** Set while a guest's profile is open. */
let guest: Guest | undefined

interface Guest {
  readonly tree: string
  /** Absent until they have been read. */
  marks?: Marks
}

/** Marks that are still being saved, the latest last. They are shown on top of the stored ones. */
let unsaved: readonly { readonly tree: string; readonly key: string; readonly marks: ViewerMarks }[] = []

let reading = Promise.resolve()

/** Switches to the marks that are stored in a guest's `tree`, or if `on` is false back to the coach's own. */
export function loadViewerMarks(store: CloudStore, tree: string, on: boolean): Promise<void> {
  guest = on ? { tree } : undefined
  return reloadViewerMarks(store)
}

export function reloadViewerMarks(store: CloudStore): Promise<void> {
  reading = guest ? readMarks(store, guest) : Promise.resolve()
  return reading
}

async function readMarks(store: CloudStore, guest: Guest): Promise<void> {
  const document = await store.doc(marksPath(guest.tree)).get()
  guest.marks = marksOf(document.data())
}

/** Settles once the marks have been read, or couldn't be. Lists wait for it, as their items show the marks. */
export const viewerMarksRead = (): Promise<void> => reading.catch(() => {})

export function viewerMarksAreOn(): boolean {
  return guest !== undefined
}

export function viewerMarksAreUnread(): boolean {
  return guest !== undefined && !guest.marks
}

/** The item with the guest's own marks. Without a guest, it stays as it is. */
export function applyViewerMarks<T extends { readonly id: string }>(kind: MarkedKind, item: T): T {
  if (!guest) return item
  const { tree, marks } = guest
  const key = kind + item.id
  const own = unsaved.filter(mark => mark.tree === tree && mark.key === key).map(mark => mark.marks)
  const { fav = false, tag = '', ccol = '' }: ViewerMarks = Object.assign({}, marks?.get(key), ...own)
  return { ...item, fav, tag, ccol }
}

/** Saves a guest's marks of one item. Those of other items stay as stored, even if they could not be read before. */
export async function saveViewerMarks(
  store: CloudStore,
  kind: MarkedKind,
  id: string,
  marks: ViewerMarks,
): Promise<void> {
  if (!guest) return
  const { tree } = guest
  const key = kind + id
  const mark = { tree, key, marks }
  unsaved = [...unsaved, mark]
  try {
    const saved = await updateDoc(store, marksPath(tree), stored => {
      const all = new Map(marksOf(stored))
      return storedMarks(all.set(key, { ...all.get(key), ...marks }))
    })
    // A new object, since a read that began earlier may lack the mark: it still writes its answer into the old object.
    if (guest?.tree === tree) guest = { tree, marks: marksOf(saved) }
  } finally {
    unsaved = unsaved.filter(other => other !== mark)
  }
}

function marksPath(tree: string): string {
  return `${tree}/opts/gprefs`
}

function marksOf(document: unknown): Marks {
  const { fav, tag, col } = recordOf(document)
  const marks = new Map<string, ViewerMarks>()
  const add = (stored: unknown, markOf: (value: unknown) => ViewerMarks) => {
    for (const [key, value] of Object.entries(recordOf(stored)))
      marks.set(key, { ...marks.get(key), ...markOf(value) })
  }
  add(fav, value => ({ fav: value === true }))
  add(tag, value => ({ tag: textOf(value) }))
  add(col, value => ({ ccol: isHexColour(value) ? value : '' }))
  return marks
}

/** As the document stores them: by kind of mark, without empty ones. */
function storedMarks(marks: Marks) {
  const mapOf = (mark: keyof ViewerMarks) =>
    Object.fromEntries([...marks].flatMap(([key, { [mark]: value }]) => (value ? [[key, value]] : [])))
  return { fav: mapOf('fav'), tag: mapOf('tag'), col: mapOf('ccol') }
}

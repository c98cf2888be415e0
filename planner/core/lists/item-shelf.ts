import type { CloudStore, DocWrite } from '../cloud/store.ts'
import { type HowToUpdate, isChanging, updateDoc, updateShown } from '../cloud/update-doc.ts'
import { type ItemLists, type Listed, withItem, withoutItem } from './item-lists.ts'
import { isExpired } from './trash.ts'
import {
  applyViewerMarks,
  type MarkedKind,
  saveViewerMarks,
  type ViewerMarks,
  viewerMarksAreOn,
} from './viewer-marks.ts'

/** The two places of the items of one kind: their documents in the cloud (`collection`), and the lists on the screen. */
interface Shelf<T extends Listed> {
  readonly kind: MarkedKind
  readonly collection: string
  itemOf(id: string, stored: unknown): T
  lists(): ItemLists<T>
  show(tree: string, change: (lists: ItemLists<T>) => ItemLists<T>, written?: Promise<unknown>): void
  assertWritable(tree: string): void
}

/**
 * Returns the functions that change saved sessions, or exercises of the library, in the cloud and on the screen. Their
 * parameter `tree` is the path of the profile's data in the cloud.
 */
export function itemShelf<T extends Listed & ViewerMarks>(shelf: Shelf<T>) {
  const { kind, collection, itemOf, lists, show } = shelf
  const find = (id: string) => lists().live.find(item => item.id === id)
  const pathOf = (tree: string, id: string) => `${tree}/${collection}/${id}`
  const put = (tree: string, item: T, written?: Promise<unknown>) =>
    show(tree, lists => withItem(lists, item), written)

  /** Writes a whole item, be it new or not. The documents that belong to it, `parts`, are written in the same commit. */
  async function write(
    store: CloudStore,
    tree: string,
    item: T,
    parts: readonly DocWrite[] = [],
  ): Promise<void> {
    await store.writeDocs([...parts, [pathOf(tree, item.id), documentOf(item)]])
    put(tree, item)
  }

  /**
   * Writes what `change` makes of the stored item, or of an empty one if another device has deleted it. This reads only the
   * device's copy: the caller must have asked the server for the item just before.
   */
  async function replace(
    store: CloudStore,
    tree: string,
    id: string,
    change: (stored: T) => T,
    parts?: readonly DocWrite[],
  ): Promise<void> {
    const next = (stored: unknown) => documentOf(change(itemOf(id, stored)))
    const document = await updateDoc(store, pathOf(tree, id), next, { isNew: true, isAsked: true, parts })
    put(tree, { ...document!, id } as T)
  }

  /**
   * Changes fields of an item of the shown profile, unless it is in the trash. What another device has changed in it stays.
   * If another device has deleted the item, it disappears from the lists of this device, too.
   */
  async function patch(store: CloudStore, tree: string, id: string, fields: Partial<T>): Promise<void> {
    shelf.assertWritable(tree)
    const item = find(id)
    if (!item) return
    // Shows the result. Without a document, another device has deleted the item.
    const shown = (document?: Omit<T, 'id'>, written?: Promise<unknown>) =>
      document ? put(tree, { ...document, id } as T, written) : remove(tree, id)
    await updateShown(
      store,
      pathOf(tree, id),
      { seen: documentOf(item), made: documentOf({ ...item, ...fields }), show: shown },
      stored => (stored === undefined ? undefined : documentOf({ ...itemOf(id, stored), ...fields })),
    )
  }

  /** The same for work in the background, even if the item isn't shown. `change` gets the stored item. */
  async function update(
    store: CloudStore,
    tree: string,
    id: string,
    change: (item: T) => T,
    how?: HowToUpdate,
  ): Promise<void> {
    const path = pathOf(tree, id)
    const next = (stored: unknown) =>
      stored === undefined ? undefined : documentOf(change(itemOf(id, stored)))
    const document = await updateDoc(store, path, next, how)
    // While the user's own change is still being written, the stored item would undo it on the screen.
    if (document && !isChanging(path)) put(tree, { ...document, id } as T)
  }

  /**
   * Adds fields that earlier versions of the app didn't save, in one step on the server: an item that is deleted meanwhile,
   * on this or another device, must not come back.
   */
  async function complete(store: CloudStore, tree: string, id: string, fields: Partial<T>): Promise<void> {
    shelf.assertWritable(tree)
    const { exists } = await store.doc(pathOf(tree, id)).transact(
      stored => (stored === undefined ? undefined : documentOf({ ...itemOf(id, stored), ...fields })),
      // The store needn't report this change to the page, as `changeShown` shows it.
      true,
    )
    if (exists) changeShown(tree, id, item => ({ ...item, ...fields }))
  }

  /** Sets an item's favourite, tag or card colour. A guest's are kept apart from the coach's own. */
  async function mark(store: CloudStore, tree: string, id: string, marks: ViewerMarks): Promise<void> {
    if (!viewerMarksAreOn()) return patch(store, tree, id, marks as Partial<T>)
    const showMarks = () => changeShown(tree, id, item => applyViewerMarks(kind, item))
    const saving = saveViewerMarks(store, kind, id, marks)
    showMarks()
    await saving.finally(showMarks)
  }

  function changeShown(tree: string, id: string, next: (item: T) => T): void {
    show(tree, lists => {
      const item = lists.live.find(item => item.id === id)
      return item ? withItem(lists, next(item)) : lists
    })
  }

  /** Removes an item from the lists on the screen. It doesn't delete the document. */
  function remove(tree: string, id: string): void {
    show(tree, lists => withoutItem(lists, id))
  }

  /**
   * Deletes for good what was in the trash long enough; what can't be deleted now waits for another time. The lists may
   * come from an older copy: the server is asked whether somebody has taken the item out again.
   */
  async function purge(
    store: CloudStore,
    tree: string,
    expired: readonly T[],
    deleteItem: (id: string) => Promise<void>,
  ): Promise<void> {
    for (const { id } of expired) {
      const answer = await store
        .doc(pathOf(tree, id))
        .getToldByServer()
        .catch(() => undefined)
      if (answer?.exists && isExpired(itemOf(id, answer.data()))) await deleteItem(id).catch(() => {})
    }
  }

  return { write, replace, patch, update, complete, mark, remove, purge }
}

/** A document's id is in its path, not in its content. */
function documentOf<T extends Listed>({ id, ...document }: T): Omit<T, 'id'> {
  return document
}

import type { CloudStore } from './store.ts'

/** The last change of each document that is still under way. */
const underWay = new Map<string, Promise<unknown>>()

/**
 * Changes a document that several screens and devices write: reads it anew, changes that and writes it whole, one
 * change after the other. `change` gets `undefined` for a missing document and writes nothing by answering
 * `undefined`. A document that can't be read is not written.
 */
export function updateDoc<T extends object>(
  store: CloudStore,
  path: string,
  change: (document: unknown) => T | undefined,
): Promise<T | undefined> {
  const doc = store.doc(path)
  const update = async () => {
    const next = change((await doc.get()).data())
    if (next) await doc.set(next)
    return next
  }
  const turn = (underWay.get(path) ?? Promise.resolve()).then(update, update)
  underWay.set(path, turn)
  const end = () => {
    if (underWay.get(path) === turn) underWay.delete(path)
  }
  turn.then(end, end)
  return turn
}

import { localKeys, readLocalJson, removeLocal } from '../../../common/local-storage.ts'
import { isRecord, numberOf, recordOf } from '../base/stored.ts'
import { changeWorks, type WorkKey } from './device-work.ts'
import { type EditorKind, newWorkKey } from './editor-handover.ts'

/**
 * Earlier versions kept unsaved work in local storage. A killed browser loses or brings back the last minute of that, so
 * beside it, in the device's database, lay copies, the times at which work had ended, and states that were too large.
 */
const EDITORS = 'velmar-norba-rec-'
const PROFILES = 'velmar-norba-unsaved-'
const COPIES: WorkKey = ['velmar-norba-rec', '', 'copies']
const ENDS: WorkKey = ['velmar-norba-rec', '', '']

/** Takes over what is left of that. To be called before anything asks for unsaved work. */
export async function takeEarlierWork(): Promise<void> {
  const keys = localKeys(key => key.startsWith(EDITORS) || key.startsWith(PROFILES))
  const found = new Map(keys.map(key => [key, recordOf(readLocalJson(key))]))
  const isDone = await changeWorks(async works => {
    const copies = Object.entries(recordOf(await works.get(COPIES)))
    for (const [key, copy] of copies) if (isLater(copy, found.get(key))) found.set(key, recordOf(copy))
    if (!found.size) return

    const ends = { ...(await works.get(ENDS)) }
    for (const [key, work] of found) {
      if (key.startsWith(PROFILES)) {
        const kept: WorkKey = [key.slice(PROFILES.length), '', 'profiles']
        if (isLater(work, await works.get(kept))) await works.put(work, kept)
        continue
      }
      const state = work.isApart ? await works.get([key, '', '']) : work.state
      const isUnsaved = isRecord(state) && isLater(work, { at: ends[key] ?? -1 })
      if (isUnsaved) await works.put({ ...work, state }, keyByNow(key))
      await works.delete([key, '', ''])
      // Local storage may bring it back once more.
      ends[key] = Date.now()
    }
    await works.put(ends, ENDS)
    await works.delete(COPIES)
  })
  if (isDone) keys.forEach(removeLocal)
}

const isLater = (one: unknown, other: unknown) => numberOf(recordOf(one).at) > numberOf(recordOf(other).at)

/** The kind of editor, the tree and mostly an id made up a key. */
function keyByNow(key: string): WorkKey {
  const kind = key.slice(EDITORS.length, EDITORS.length + 2) as EditorKind
  const tree = key
    .slice(EDITORS.length + 3)
    .split('/', 4)
    .join('/')
  return newWorkKey(kind, tree, key)
}

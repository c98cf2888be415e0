import { localKeys, readLocalJson, removeLocal } from '../../../common/local-storage.ts'
import { isRecord } from '../base/stored.ts'
import { changeWorks, type WorkKey } from './device-work.ts'
import { type EditorKind, newWorkKey } from './editor-handover.ts'

/** Keys in local storage under which earlier versions kept editors' unsaved work, and unsaved changes of the profiles. */
const KEY = /^velmar-norba-(?:rec-(tr|ex)-(data\/users\/[^/]+\/[^/]+)|unsaved-(.+))/

/** Moves the unsaved work of earlier versions to where it is kept now. To be called before anything asks for it. */
export async function takeEarlierWork(): Promise<void> {
  const keys = localKeys(key => KEY.test(key))
  const isDone = await changeWorks(async works => {
    for (const key of keys) {
      const [, kind, tree, uid] = KEY.exec(key)!
      const newKey: WorkKey = uid ? [uid, '', 'profiles'] : newWorkKey(kind as EditorKind, tree!, key)
      const stored = readLocalJson(key)
      const work = uid ? { edits: stored } : stored
      // After a crash, local storage may hold again what was taken over before: the newer work must stay.
      if (isRecord(work) && !(await works.getKey(newKey))) await works.put(work, newKey)
    }
  })
  if (isDone) keys.forEach(removeLocal)
}

import { localKeys, readLocalJson, removeLocal } from '../../../common/local-storage.ts'
import { isRecord } from '../base/stored.ts'
import { changeWorks, type WorkKey } from './device-work.ts'
import { type EditorKind, newWorkKey } from './editor-handover.ts'

/** Earlier versions kept in local storage what was unsaved in an editor, and what was still to be written of the profiles. */
const KEY = /^velmar-norba-(?:rec-(tr|ex)-(data\/users\/[^/]+\/[^/]+)|unsaved-(.+))/

/** Takes over what is left of that. To be called before anything asks for unsaved work. */
export async function takeEarlierWork(): Promise<void> {
  const keys = localKeys(key => KEY.test(key))
  const isDone = await changeWorks(async works => {
    for (const key of keys) {
      const [, kind, tree, uid] = KEY.exec(key)!
      const byNow: WorkKey = uid ? [uid, '', 'profiles'] : newWorkKey(kind as EditorKind, tree!, key)
      const stored = readLocalJson(key)
      const work = uid ? { edits: stored } : stored
      // A killed browser may bring back what was taken over before: the profiles have gone on since.
      if (isRecord(work) && !(await works.getKey(byNow))) await works.put(work, byNow)
    }
  })
  if (isDone) keys.forEach(removeLocal)
}

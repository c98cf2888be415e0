import { readLocal, writeLocal } from '../../../common/local-storage.ts'
import { openModal } from '../../editor/dialogs/modal-store.ts'
import { versionNotes } from './version-notes.ts'

/** The board app's version as coaches read it: without a last ".0". */
export const appVersion = '1.1.11'

const SEEN = 'velmar-tesel-ver'

/** Shows once on each device what is new in the running version; nothing at the app's very first start there. */
export function checkVersionNews(): void {
  const seen = readLocal(SEEN)
  writeLocal(SEEN, appVersion)
  const notes = versionNotes.find(({ v }) => v === appVersion)
  if (seen && seen !== appVersion && notes) void openModal('news', { ver: appVersion, items: notes.items })
}

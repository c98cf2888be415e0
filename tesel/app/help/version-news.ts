import { readLocal, writeLocal } from '../../../common/local-storage.ts'
import { openModal } from '../../editor/dialogs/modal-store.ts'
import { versionNotes } from './version-notes.ts'

/** The board app's version as coaches read it: without a last ".0". */
export const appVersion = '1.1.11'

const SEEN = 'velmar-tesel-ver'

/** Shows what is new in the running version, once on each device, but not when the app starts there for the first time. */
export function checkVersionNews(): void {
  const seen = readLocal(SEEN)
  writeLocal(SEEN, appVersion)
  const notes = versionNotes.find(({ v }) => v === appVersion)
  if (seen && seen !== appVersion && notes) void openModal('news', { ver: appVersion, items: notes.items })
}

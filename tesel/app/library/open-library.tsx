import { session } from '../../model/session.ts'
import { openSheet } from '../sheets/open-sheet.tsx'
import { LibraryPanel } from './library-panel.tsx'
import { libraryLoaded } from './loading.ts'
import { createPanel, type Panel } from './panel.ts'
import { confirmLeftOut } from './save-board.ts'

/** Shows the boards of this device. */
export function openLibrary(): void {
  open(null)
}

/** Lets the coach choose what goes into a backup file; `done` is called when one was saved. */
export async function openBackupLibrary(done: () => void): Promise<void> {
  await libraryLoaded()
  if (await confirmLeftOut()) open({ done })
}

function open(backup: Panel['backup']): void {
  void openSheet('boards', close => {
    const panel = createPanel(backup, session.saved.keys(), () => close())
    return <LibraryPanel panel={panel} />
  })
}

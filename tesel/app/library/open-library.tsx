import { openSheet } from '../sheets/open-sheet.tsx'
import { LibraryPanel } from './library-panel.tsx'
import { libraryLoaded } from './loading.ts'
import { createPanel, type Panel } from './panel.ts'
import { drawnLibrary } from './save-board.ts'

/** Shows the boards of this device. */
export function openLibrary(): void {
  open(null)
}

/** Lets the coach choose what goes into a backup file; `done` is called when one was saved. */
export async function openBackupLibrary(done: () => void): Promise<void> {
  await libraryLoaded()
  open({ done, boards: await drawnLibrary() })
}

function open(backup: Panel['backup']): void {
  void openSheet('boards', close => {
    const panel = createPanel(backup, () => close())
    return <LibraryPanel panel={panel} />
  })
}

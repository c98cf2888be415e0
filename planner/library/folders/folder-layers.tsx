import { FolderDialogs } from './folder-dialogs.tsx'
import { NavSheet } from './nav-sheet.tsx'
import { SelectionToolbar } from './selection-toolbar.tsx'

/** What the folders show in front of the screens. */
export function FolderLayers() {
  return (
    <>
      <SelectionToolbar />
      <FolderDialogs />
      <NavSheet />
    </>
  )
}

import './folder-dialogs.css'
import { getFolderStore, patchFolderStore, useFolderStore } from '../../core/folders/folder-store.ts'
import { DeleteFolderDialog } from './delete-folder-dialog.tsx'
import { NewFolderDialog } from './new-folder-dialog.tsx'
import { MoveSelectionDialog, TrashSelectionDialog } from './selection-dialogs.tsx'

/** The dialog that the folder store asks for. */
export function FolderDialogs() {
  const request = useFolderStore(state => state.dlg)
  const selection = useFolderStore(state => state.msel)
  if (!request) return null
  // The dialog that deletes a folder disappears at once, but calls this after the write: another may be open by then.
  const close = () => {
    if (getFolderStore().dlg === request) patchFolderStore({ dlg: undefined })
  }
  const { k, w = 'tr', parent, fid = '' } = request
  if (k === 'new') return <NewFolderDialog w={w} parent={parent} onClose={close} />
  if (k === 'del') return <DeleteFolderDialog key={fid} w={w} id={fid} onClose={close} />
  const Dialog = k === 'selmove' ? MoveSelectionDialog : TrashSelectionDialog
  return selection && <Dialog selection={selection} onClose={close} />
}

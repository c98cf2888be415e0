import { useState } from 'react'
import {
  changeFolders,
  getFolderStore,
  itemsOfKind,
  showFolderNote,
  trashItems,
} from '../../core/folders/folder-store.ts'
import { findFolder, type ListKind, parentIdOf } from '../../core/folders/folder-tree.ts'
import { useApp } from '../../core/profile/context.ts'
import { placesOfSession } from '../../core/sessions/session-store.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { useFolderTree } from '../../shell/views/nav-lists.ts'
import { branchOf, folderFinder, withFolderDissolved, withoutBranch } from './folder-rules.ts'
import { contentsTexts } from './folder-texts.ts'
import { openFolder } from './open-folder.ts'

interface DeleteFolderDialogProps {
  w: ListKind
  id: string
  onClose: () => void
}

export function DeleteFolderDialog({ w, id, onClose }: DeleteFolderDialogProps) {
  const { store, dataPath } = useApp()
  const folders = useFolderTree()
  const [busy, setBusy] = useState(false)
  const folder = findFolder(folders, w, id)
  if (!folder) return null

  const branch = branchOf(folders, w, id)
  const folderOf = folderFinder(folders, w)
  const items = itemsOfKind(w)
    .map(item => item.id)
    .filter(item => branch.has(folderOf(item)))
  const isSubfolder = !!parentIdOf(folders, w, folder)
  const days = new Set(w === 'tr' ? items.flatMap(placesOfSession).map(({ date }) => date) : [])

  async function remove(work: (tree: string) => Promise<void>) {
    setBusy(true)
    try {
      await work(dataPath())
      if (getFolderStore().fo?.id === id) openFolder(w, undefined)
    } catch {
      showFolderNote('No se pudo eliminar la carpeta.')
    }
    onClose()
  }
  const removeAlone = () => remove(tree => changeFolders(store, tree, all => withFolderDissolved(all, w, id)))
  const removeWithContents = () =>
    remove(async tree => {
      await trashItems(store, tree, w, items)
      await changeFolders(store, tree, all => withoutBranch(all, w, id))
    })

  return (
    <Modal cls="delete-folder" onClose={onClose}>
      <h3>¿Eliminar «{folder.name}»?</h3>
      {items.length > 0 || branch.size > 1 ? (
        <>
          {contentsTexts(w, items.length, branch.size - 1, days.size, isSubfolder).map(text => (
            <p key={text} className="svm">
              {text}
            </p>
          ))}
          <Button disabled={busy} onClick={removeAlone}>
            Eliminar solo la carpeta
          </Button>
          <Button tipo="acento" peligro disabled={busy} onClick={removeWithContents}>
            Eliminar también el contenido
          </Button>
        </>
      ) : (
        <>
          <p className="svm">La carpeta está vacía.</p>
          <Button tipo="acento" peligro disabled={busy} onClick={removeAlone}>
            Eliminar carpeta
          </Button>
        </>
      )}
      <Button onClick={onClose}>Cancelar</Button>
    </Modal>
  )
}

import { counted } from '../../core/base/text.ts'
import { type CardSelection, selectedIds, trashSelection } from '../../core/folders/folder-store.ts'
import {
  type FolderTree,
  flattenFolders,
  folderOfItem,
  type ListKind,
} from '../../core/folders/folder-tree.ts'
import { useApp } from '../../core/profile/context.ts'
import { useSessionStore } from '../../core/sessions/session-store.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { folderColourStyle } from '../../shell/display/folder-look.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { useFolderTree } from '../../shell/views/nav-lists.ts'
import { folderDestinations } from './folder-rules.ts'
import { countedItems, topLevelLabel, trashWarning } from './folder-texts.ts'
import { dropInFolder } from './moves.ts'

interface SelectionDialogProps {
  selection: CardSelection
  onClose: () => void
}

export function MoveSelectionDialog({ selection, onClose }: SelectionDialogProps) {
  const { store, dataPath } = useApp()
  const tree = useFolderTree()
  const ids = selectedIds()
  const { what, folders, outside, nowhere } = (selection.f ? folderChoices : itemChoices)(
    tree,
    selection.w,
    ids,
  )

  const move = (destinationId: string) => {
    onClose()
    void dropInFolder(store, dataPath(), selection, ids, destinationId)
  }

  return (
    <Modal onClose={onClose}>
      <h3>Mover {what} a…</h3>
      {!folders.length && !outside && <p className="svm">{nowhere}</p>}
      <div className="move-choices">
        {folders.map(({ folder, depth }) => (
          <Button
            key={folder.id}
            tipo="menu"
            style={{ ...folderColourStyle(folder), paddingInlineStart: 12 + 18 * depth }}
            onClick={() => move(folder.id)}
          >
            <Icon k="fo" z={20} cls="folder-mark" />
            {folder.name}
          </Button>
        ))}
        {outside && (
          <Button tipo="menu" onClick={() => move('')}>
            <Icon k="x" z={20} />
            {outside}
          </Button>
        )}
      </div>
      <Button onClick={onClose}>Cancelar</Button>
    </Modal>
  )
}

function folderChoices(tree: FolderTree, kind: ListKind, ids: readonly string[]) {
  const { folders, topLevel } = folderDestinations(tree, kind, ids)
  return {
    what: counted(ids.length, 'carpeta', 'carpetas'),
    folders,
    outside: topLevel ? topLevelLabel(kind) : '',
    nowhere: `No hay ninguna otra carpeta donde se ${ids.length === 1 ? 'pueda meter' : 'puedan meter'}.`,
  }
}

function itemChoices(tree: FolderTree, kind: ListKind, ids: readonly string[]) {
  return {
    what: countedItems(kind, ids.length),
    folders: flattenFolders(tree, kind),
    outside: ids.some(id => folderOfItem(tree, kind, id)) ? 'Sin carpeta' : '',
    nowhere: 'Aún no tienes carpetas. Crea una con el botón «Nueva carpeta» y vuelve a intentarlo.',
  }
}

export function TrashSelectionDialog({ selection: { w, ids }, onClose }: SelectionDialogProps) {
  const { store, dataPath } = useApp()
  const places = useSessionStore(state =>
    w === 'tr' ? state.places.filter(place => ids.has(place.tid)).length : 0,
  )
  const trash = () => {
    onClose()
    void trashSelection(store, dataPath())
  }
  return (
    <ConfirmDialog
      titulo={`¿Eliminar ${countedItems(w, selectedIds().length)}?`}
      texto={trashWarning(places)}
      botones={
        <Button tipo="acento" peligro onClick={trash}>
          Eliminar
        </Button>
      }
      segunda={<Button onClick={onClose}>Cancelar</Button>}
      onClose={onClose}
    />
  )
}

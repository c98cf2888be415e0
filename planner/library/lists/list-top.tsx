import './list.css'
import { patchFolderStore } from '../../core/folders/folder-store.ts'
import type { Folder, ListKind } from '../../core/folders/folder-tree.ts'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { FolderGroup } from '../folders/folder-group.tsx'
import { FolderHeader } from '../folders/folder-header.tsx'
import { LIST_TEXTS } from './list-texts.ts'

interface ListTopProps {
  w: ListKind
  favOnly: boolean
  folder: Folder | undefined
  showsFolders: boolean
  message: string
  onNew: () => void
}

/** What stands above a list's cards: the open folder, the buttons for new things, the message line, the folders. */
export function ListTop({ w, favOnly, folder, showsFolders, message, onNew }: ListTopProps) {
  const canEdit = !isViewer(useApp().prof)
  const { create } = LIST_TEXTS[w]
  const newFolder = folder ? 'Nueva subcarpeta' : 'Nueva carpeta'
  return (
    <>
      {folder && <FolderHeader key={folder.id} w={w} f={folder} canEdit={canEdit} />}
      {canEdit && !favOnly && (
        <div className="list-new">
          <Button tipo="acento" aria-label={create} onClick={onNew}>
            <Icon k="pl" z={20} />
            {create.replace('+ ', '')}
          </Button>
          <Button
            tipo="contorno"
            title={newFolder}
            aria-label={newFolder}
            onClick={() => patchFolderStore({ dlg: { k: 'new', w, parent: folder?.id } })}
          >
            <Icon k="fp" z={21} />
          </Button>
        </div>
      )}
      <ErrorLine>{message}</ErrorLine>
      {showsFolders && !favOnly && (
        <FolderGroup key={`in ${folder?.id}`} w={w} parent={folder} canEdit={canEdit} />
      )}
    </>
  )
}

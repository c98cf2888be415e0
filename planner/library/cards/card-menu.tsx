import { Download } from 'lucide'
import { type ComponentProps, useState } from 'react'
import './card-menu.css'
import { moveItemsToFolder } from '../../core/folders/folder-store.ts'
import { folderAncestry, folderOfItem, type ListKind, subfolders } from '../../core/folders/folder-tree.ts'
import { useApp } from '../../core/profile/context.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { popToast } from '../../shell/dialogs/toast.ts'
import { folderColourStyle } from '../../shell/display/folder-look.ts'
import { Icon, SvgIcon } from '../../shell/pictures/icons.tsx'
import { useFolderTree } from '../../shell/views/nav-lists.ts'
import { downloadItemBackup } from '../backup/download-item.ts'
import { moveSessions } from '../filing/session-copies.ts'
import { Dropdown } from '../folders/dropdown.tsx'
import { Branches } from '../folders/folder-tree-view.tsx'
import { ITEM_KINDS } from './item-kinds.ts'

export interface DeleteEntry {
  readonly texto: string
  onClick(): void
}

interface CardMenuProps {
  w: ListKind
  id: string
  card: HTMLElement
  borrar: DeleteEntry | undefined
  onClose: () => void
}

/** A card's menu "Ajustes". If an action fails, the menu stays open and says so. */
export function CardMenu({ w, id, card, borrar, onClose }: CardMenuProps) {
  const folders = useFolderTree()
  const [isMoving, setMoving] = useState(false)
  const { busy, error, isDownloading, duplicate, download, move } = useMenuActions(w, id, onClose)
  const current = folderOfItem(folders, w, id)

  return (
    <Dropdown
      from=".card-settings"
      within={card}
      align="right"
      clase="card-menu"
      role="menu"
      aria-label="Ajustes"
      aria-busy={busy}
      onClose={onClose}
    >
      {/* The same button opens and closes the list of folders, so that it keeps the focus. */}
      {subfolders(folders, w, '').length > 0 && (
        <Entry onClick={() => setMoving(!isMoving)}>
          <Icon k={isMoving ? 'cl' : 'fo'} z={20} />
          Mover a
        </Entry>
      )}
      {isMoving ? (
        <Destinations
          w={w}
          current={current}
          onChoose={folderId => (folderId === current ? onClose() : move(folderId))}
        />
      ) : (
        <>
          <Entry onClick={duplicate}>
            <Icon k="cp" z={20} />
            Duplicar
          </Entry>
          <Entry onClick={download}>
            <SvgIcon d={Download} size={20} />
            {isDownloading ? 'Preparando…' : 'Descargar'}
          </Entry>
          {borrar && (
            <>
              <hr className="menu-rule" />
              <Entry peligro onClick={borrar.onClick}>
                <Icon k="tr" z={20} />
                {borrar.texto}
              </Entry>
            </>
          )}
        </>
      )}
      <ErrorLine>{error}</ErrorLine>
    </Dropdown>
  )
}

function useMenuActions(w: ListKind, id: string, onDone: () => void) {
  const app = useApp()
  const { store, dataPath, view } = app
  const { busy, error, run } = useTask()
  const [isDownloading, setDownloading] = useState(false)
  const attempt = async (work: () => Promise<unknown>, textOf: (failure: unknown) => string) => {
    if (await run(work, textOf)) onDone()
  }

  async function download() {
    setDownloading(true)
    const { ok, msg } = await downloadItemBackup(app, w, id)
    setDownloading(false)
    if (!ok) throw new Error(msg)
    if (msg) popToast(msg)
  }

  async function move(folderId: string) {
    if (w === 'ex' || !folderId) return moveItemsToFolder(store, dataPath(), w, [id], folderId)
    const { cab } = await moveSessions(store, dataPath(), [id], folderId)
    if (cab) popToast(cab)
  }

  const duplicate = () => ITEM_KINDS[w].duplicate(store, dataPath(), id, view === 'favs')
  return {
    busy,
    error,
    isDownloading,
    duplicate: () => attempt(duplicate, () => 'No se pudo duplicar.'),
    download: () => attempt(download, failure => (failure as Error).message),
    move: (folderId: string) =>
      attempt(
        () => move(folderId),
        () => 'No se pudo mover.',
      ),
  }
}

interface DestinationsProps {
  w: ListKind
  current: string
  onChoose: (folderId: string) => void
}

function Destinations({ w, current, onChoose }: DestinationsProps) {
  const folders = useFolderTree()
  const choice = (id: string, name: string) => (
    <Entry role="menuitemradio" aria-checked={id === current} onClick={() => onChoose(id)}>
      {id ? <Icon k="fo" z={20} cls="folder-mark" /> : <Icon k="x" z={20} />}
      <span>{name}</span>
      {id === current && <Icon k="ck" z={20} />}
    </Entry>
  )
  return (
    <>
      <hr className="menu-rule" />
      <div className="card-menu-folder">{choice('', 'Sin carpeta')}</div>
      <Branches w={w} expanded={() => new Set(folderAncestry(folders, w, current).map(folder => folder.id))}>
        {({ folder, depth, hasFolders, isExpanded, toggle }) => (
          <div
            className="card-menu-folder"
            style={{ ...folderColourStyle(folder), marginInlineStart: 18 * depth }}
          >
            {choice(folder.id, folder.name)}
            {hasFolders && (
              <button
                type="button"
                role="menuitem"
                className="branch-toggle"
                aria-expanded={isExpanded}
                aria-label={`${isExpanded ? 'Cerrar' : 'Abrir'} ${folder.name}`}
                onClick={toggle}
              >
                <Icon k="cr" z={18} />
              </button>
            )}
          </div>
        )}
      </Branches>
    </>
  )
}

function Entry(props: ComponentProps<typeof Button>) {
  return <Button tipo="menu" role="menuitem" {...props} />
}

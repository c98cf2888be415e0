import { type CSSProperties, Fragment } from 'react'
import { getFolderStore, patchFolderStore, useFolderStore } from '../../core/folders/folder-store.ts'
import { type Folder, type ListKind, subfolders } from '../../core/folders/folder-tree.ts'
import { useApp, type View } from '../../core/profile/context.ts'
import { classes } from '../base/classes.ts'
import { AUTO_FOLDER_ICONS, AUTO_FOLDER_TITLES, folderColourStyle } from '../display/folder-look.ts'
import { Icon } from '../pictures/icons.tsx'
import { useFolderTree } from '../views/nav-lists.ts'
import { tapOrDoubleTap } from './double-tap.ts'
import { guardPickLeave } from './pick-guard.tsx'

interface FolderList {
  kind: ListKind
  /** The view that lists what is in the folders, and whether it is the one shown. */
  view: View
  isActive: boolean
  onChosen: () => void
}

interface FolderRowsProps {
  list: FolderList
  parentId?: string
  depth?: number
}

/** The folders in `parentId`, or the outermost ones. An unfolded folder is followed by the folders in it. */
export function FolderRows({ list, parentId = '', depth = 0 }: FolderRowsProps) {
  const tree = useFolderTree()
  const unfolded = useFolderStore(state => state.navx)
  const parents = new Set(tree.fd[list.kind].map(folder => folder.parent))
  return subfolders(tree, list.kind, parentId).map(folder => {
    const hasFolders = parents.has(folder.id)
    const isUnfolded = hasFolders && unfolded.has(folder.id)
    return (
      <Fragment key={folder.id}>
        <FolderRow
          list={list}
          folder={folder}
          depth={depth}
          hasFolders={hasFolders}
          isUnfolded={isUnfolded}
        />
        {isUnfolded && <FolderRows list={list} parentId={folder.id} depth={depth + 1} />}
      </Fragment>
    )
  })
}

interface FolderRowProps {
  list: FolderList
  folder: Folder
  depth: number
  hasFolders: boolean
  isUnfolded: boolean
}

function FolderRow({ list, folder, depth, hasFolders, isUnfolded }: FolderRowProps) {
  const { go } = useApp()
  const isOpen = useFolderStore(state => state.fo?.w === list.kind && state.fo.id === folder.id)
  const open = () =>
    guardPickLeave(list.view, () => {
      patchFolderStore({ fo: { w: list.kind, id: folder.id } })
      go(list.view)
      list.onChosen()
    })
  const fold = () => toggleFolder(folder.id)
  const verb = isUnfolded ? 'Cerrar' : 'Abrir'

  return (
    <div
      className={classes('nav-row', isOpen && list.isActive && 'on')}
      style={{ ...folderColourStyle(folder), '--depth': depth } as CSSProperties}
    >
      <button
        type="button"
        className="nav-row-button"
        title={hasFolders ? `Doble clic: ${verb.toLowerCase()} las subcarpetas` : undefined}
        onClick={() => tapOrDoubleTap(folder.id, hasFolders, open, fold)}
      >
        <Icon k="fo" z={16} />
        <span className="nav-row-name">{folder.name}</span>
        {folder.auto && (
          <span className="nav-row-auto" title={AUTO_FOLDER_TITLES[folder.auto]}>
            <Icon k={AUTO_FOLDER_ICONS[folder.auto]} z={14} />
          </span>
        )}
      </button>
      {hasFolders && (
        <button
          type="button"
          className={classes('knx', isUnfolded && 'op')}
          aria-expanded={isUnfolded}
          aria-label={`${verb} las subcarpetas de ${folder.name}`}
          title={`${verb} subcarpetas`}
          onClick={fold}
        >
          <Icon k="cd" z={14} />
        </button>
      )}
    </div>
  )
}

function toggleFolder(id: string) {
  const unfolded = new Set(getFolderStore().navx)
  if (!unfolded.delete(id)) unfolded.add(id)
  patchFolderStore({ navx: unfolded })
}

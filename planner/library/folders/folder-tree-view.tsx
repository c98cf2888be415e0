import { Fragment, type ReactNode, useEffect, useState } from 'react'
import './folder-tree-view.css'
import { type Folder, type ListKind, subfolders } from '../../core/folders/folder-tree.ts'
import { classes } from '../../shell/base/classes.ts'
import { useHold } from '../../shell/base/use-hold.ts'
import { folderColourStyle } from '../../shell/display/folder-look.ts'
import { forgetTap, tapOrDoubleTap } from '../../shell/frame/double-tap.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { pathToOpenFolder, useFolderTree } from '../../shell/views/nav-lists.ts'
import { AutoMark } from './auto-mark.tsx'
import { useItemCounts, useOpenFolder } from './open-folder.ts'

interface Branch {
  readonly folder: Folder
  readonly depth: number
  readonly hasFolders: boolean
  readonly isExpanded: boolean
  toggle(): void
}

interface BranchesProps {
  w: ListKind
  /** The folders that are expanded at first. */
  expanded: () => ReadonlySet<string>
  children: (branch: Branch) => ReactNode
}

/** A row for each top-level folder and for each folder in an expanded one. */
export function Branches({ w, expanded: initial, children: row }: BranchesProps) {
  const tree = useFolderTree()
  const [expanded, setExpanded] = useState(initial)
  const toggle = (id: string) =>
    setExpanded(before => {
      const ids = new Set(before)
      return ids.delete(id) ? ids : ids.add(id)
    })
  const rows = (folders: readonly Folder[], depth: number): ReactNode =>
    folders.map(folder => {
      const below = subfolders(tree, w, folder.id)
      const isExpanded = expanded.has(folder.id)
      return (
        <Fragment key={folder.id}>
          {row({ folder, depth, hasFolders: below.length > 0, isExpanded, toggle: () => toggle(folder.id) })}
          {isExpanded && rows(below, depth + 1)}
        </Fragment>
      )
    })
  return rows(subfolders(tree, w, ''), 0)
}

/** A tap chooses a folder; a double tap or a long press expands it. */
export function FolderTreeView({ w, sel }: { w: ListKind; sel: (folderId: string) => void }) {
  const open = useOpenFolder(w)
  const { direct } = useItemCounts(w)
  const hold = useHold(10)
  useEffect(() => forgetTap, [])

  const row = ({ folder, depth, hasFolders, isExpanded, toggle }: Branch) => (
    <div className={classes('nav-sheet-row', folder === open && 'on')} style={folderColourStyle(folder)}>
      <button
        type="button"
        role="menuitem"
        style={{ paddingInlineStart: 16 + 24 * depth }}
        {...hold(
          () => {
            forgetTap()
            toggle()
          },
          () => hasFolders,
        )}
        onContextMenu={event => event.preventDefault()}
        onClick={() => tapOrDoubleTap(folder.id, hasFolders, () => sel(folder.id), toggle)}
      >
        <Icon k="fo" z={21} cls="folder-mark" />
        <span className="nav-sheet-name">{folder.name}</span>
        <AutoMark folder={folder} size={16} />
        <small>{direct.get(folder.id) ?? 0}</small>
      </button>
      {hasFolders && (
        <button
          type="button"
          role="menuitem"
          className="branch-toggle"
          aria-expanded={isExpanded}
          aria-label={`${isExpanded ? 'Cerrar' : 'Abrir'} las subcarpetas de ${folder.name}`}
          onClick={toggle}
        >
          <Icon k="cr" z={20} />
        </button>
      )}
    </div>
  )
  return (
    <Branches w={w} expanded={pathToOpenFolder}>
      {row}
    </Branches>
  )
}

import { iconSvg, UI_ICONS } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { boardFolderColors } from '../../editor/dialogs/boxes.ts'
import type { BoardFolder } from '../../model/types.ts'
import { bumpRev, useRev } from '../../model/ui-store.ts'
import { foldedTreeFolders } from './folded.ts'
import { boardChildFolders, folderBoardCount } from './folders.ts'
import './folder-tree.css'

interface TreeProps {
  /** The folder marked as current; null is the root, undefined none. */
  current: string | null | undefined
  /** Folders that can't be chosen. */
  off?: ReadonlySet<string>
  /** Cards can be dropped on the rows. */
  drops?: boolean
  onPick: (folder: string | null) => void
}

/** All folders, each below the one that holds it. */
export function FolderTree(props: TreeProps) {
  useRev()
  return (
    <ul className="tree">
      <li>
        <Row {...props} folder={null} />
        <Branch {...props} parent={null} />
      </li>
    </ul>
  )
}

function Branch({ parent, ...props }: TreeProps & { parent: string | null }) {
  const children = boardChildFolders(parent)
  if (!children.length) return null
  return (
    <ul>
      {children.map(folder => (
        <li key={folder.id}>
          <Row {...props} folder={folder} />
          {!foldedTreeFolders.has(folder.id) && <Branch {...props} parent={folder.id} />}
        </li>
      ))}
    </ul>
  )
}

function Row({ folder, current, off, drops, onPick }: TreeProps & { folder: BoardFolder | null }) {
  const id = folder?.id ?? null
  return (
    <div className="tree-row">
      {folder && boardChildFolders(id).length > 0 && <Caret folder={folder} />}
      <button
        type="button"
        disabled={!!id && off?.has(id)}
        aria-current={id === current}
        data-drop={drops ? (id ?? '') : undefined}
        onClick={() => onPick(id)}
      >
        <span className="icons" style={{ color: folderColor(folder) }}>
          <InlineSvg html={iconSvg(folder ? 'carpeta' : 'casa')} />
        </span>
        <span className="name">{folder?.name ?? 'Inicio'}</span>
        <small>{folderBoardCount(id)}</small>
      </button>
    </div>
  )
}

function Caret({ folder: { id, name } }: { folder: BoardFolder }) {
  const folded = foldedTreeFolders.has(id)
  return (
    <button
      type="button"
      className="caret"
      aria-label={`${folded ? 'Desplegar' : 'Plegar'} ${name}`}
      aria-expanded={!folded}
      onClick={() => {
        foldedTreeFolders.toggle(id)
        bumpRev()
      }}
    >
      <InlineSvg html={UI_ICONS.chevR} />
    </button>
  )
}

/** A folder's own colour; the root has that of the text. */
export function folderColor(folder: BoardFolder | null): string | undefined {
  return folder ? (folder.color ?? boardFolderColors[0]) : undefined
}

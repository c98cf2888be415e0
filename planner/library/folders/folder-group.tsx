import { memo, useEffect, useMemo } from 'react'
import './folder-group.css'
import { patchFolderStore, useFolderStore } from '../../core/folders/folder-store.ts'
import { type Folder, type ListKind, subfolders } from '../../core/folders/folder-tree.ts'
import { allTeams, useTeamStore } from '../../core/teams/team-store.ts'
import { useFolderTree } from '../../shell/views/nav-lists.ts'
import { FolderCard } from './folder-card.tsx'
import { GroupHeader } from './group-header.tsx'
import { useItemCounts } from './open-folder.ts'
import { useScreenfulFirst } from './screenful.ts'
import { listedCards } from './selection.ts'

interface FolderGroupProps {
  w: ListKind
  /** The open folder; without one, the top level. */
  parent: Folder | undefined
  canEdit: boolean
}

/** The row of folders above a list: the automatic ones first. */
export const FolderGroup = memo(({ w, parent, canEdit }: FolderGroupProps) => {
  const tree = useFolderTree()
  const folded = useFolderStore(state => state.folded)
  const { total } = useItemCounts(w)
  const folders = useMemo(() => subfolders(tree, w, parent?.id ?? ''), [tree, w, parent])
  // Renders again when a team changes: automatic folders take its colour.
  useTeamStore(allTeams)
  useEffect(() => {
    listedCards.folders = folders
    return () => {
      listedCards.folders = []
    }
  }, [folders])
  const shown = useScreenfulFirst(folders.toSorted((a, b) => Number(!a.auto) - Number(!b.auto)))
  if (!folders.length) return null

  const key = w + (parent ? 's' : 'f')
  const card = (f: Folder) => (
    <FolderCard key={f.id} w={w} f={f} count={total.get(f.id) ?? 0} canEdit={canEdit} />
  )
  const automatic = shown.filter(folder => folder.auto)
  const plain = shown.filter(folder => !folder.auto)
  return (
    <section className="folder-group">
      <GroupHeader
        count={folders.length}
        isOpen={!folded[key]}
        onToggle={() => patchFolderStore({ folded: { ...folded, [key]: !folded[key] } })}
      >
        {parent ? 'Mis subcarpetas' : 'Mis carpetas'}
      </GroupHeader>
      {!folded[key] && (
        <div className="folder-group-row">
          {automatic.map(card)}
          {automatic.length > 0 && plain.length > 0 && <i className="folder-group-rule" />}
          {plain.map(card)}
        </div>
      )}
    </section>
  )
})

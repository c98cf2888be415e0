import './favourites-header.css'
import { useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { patchFolderStore, useFolderStore } from '../../core/folders/folder-store.ts'
import { folderOfItem, isHiddenFolder } from '../../core/folders/folder-tree.ts'
import { useSessionStore } from '../../core/sessions/session-store.ts'
import { Tabs } from '../controls/tabs.tsx'
import { useFolderTree } from '../views/nav-lists.ts'

/** Chooses between the favourite sessions and the favourite exercises, and counts both. */
export function FavouritesHeader() {
  const tab = useFolderStore(state => state.favt)
  const folders = useFolderTree()
  const isHidden = (id: string) => isHiddenFolder(folders, folderOfItem(folders, 'tr', id))
  const sessions = useSessionStore(state => state.saved.filter(({ id, fav }) => fav && !isHidden(id)).length)
  const exercises = useExerciseStore(state => state.exs.filter(({ fav }) => fav).length)
  return (
    <div className="favourites-header">
      <h2 className="kh">Favoritos</h2>
      <Tabs
        etiqueta="Favoritos"
        pestanas={[
          ['tr', withCount('Entrenamientos', sessions)],
          ['ex', withCount('Ejercicios', exercises)],
        ]}
        actual={tab}
        onCambia={favt => patchFolderStore({ favt })}
      />
    </div>
  )
}

function withCount(label: string, count: number) {
  return (
    <>
      {label} <small>{count}</small>
    </>
  )
}

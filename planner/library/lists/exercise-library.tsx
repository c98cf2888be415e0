import { useMemo } from 'react'
import { patchExerciseStore, useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { patchFolderStore } from '../../core/folders/folder-store.ts'
import { type SortedList, sortItems } from '../../core/lists/sorting.ts'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { EmptyBox, LoadingRows } from '../../shell/controls/placeholders.tsx'
import { endPick } from '../../shell/frame/pick-guard.tsx'
import { useFolderTree } from '../../shell/views/nav-lists.ts'
import { Cards } from '../cards/cards.tsx'
import { ExerciseGroups, Exercises } from './exercise-groups.tsx'
import { ExercisePickBanner, useExercisePick } from './exercise-pick.tsx'
import { emptyText } from './list-texts.ts'
import { ListTop } from './list-top.tsx'
import { exerciseLister, type ListedExercise } from './listed-exercises.ts'
import { useListed, useListUpkeep } from './use-list.ts'

/** The library's exercises by part. The session editor also opens it to let the coach choose an exercise. */
export function ExerciseLibrary({ favOnly = false }: { favOnly?: boolean }) {
  const { go, prof } = useApp()
  const message = useExerciseStore(state => state.xmsg)
  const isLoaded = useExerciseStore(state => state.loaded)
  const isUnread = useExerciseStore(state => state.isUnread)
  const query = useExerciseStore(state => state.xq)
  const all = useSortedExercises(favOnly ? 'fv' : 'ex')
  const { folder, scope, listed, isEmpty } = useListed('ex', all, query, favOnly)
  const { pick, question } = useExercisePick(favOnly)
  const isSearching = scope.words.length > 0
  useListUpkeep('ex', isLoaded, all.length, say)

  const from = favOnly ? 'favs' : 'exlist'
  const edit = (id: string) => go('exedit', { from, id })
  const create = () => {
    // A search that has found nothing would hide the new exercise, too.
    patchExerciseStore({ xq: '' })
    // Opens the folder again: the end of a pick closes it.
    patchFolderStore({ fo: folder && { w: 'ex', id: folder.id } })
    go('exedit', { from, folder: scope.folderId })
  }

  return (
    <Cards w="ex" words={scope.words} count={listed.length} pick={pick} onOpen={edit} onFailure={say}>
      {pick && <ExercisePickBanner />}
      <ListTop
        w="ex"
        favOnly={favOnly}
        folder={folder}
        showsFolders={!isSearching}
        message={message}
        // During a pick, the session editor is still open below, and may have to ask about unsaved changes.
        onNew={pick ? () => endPick(create) : create}
      />
      {(isEmpty || isUnread) && isLoaded && (
        <EmptyBox k={favOnly ? 'ht' : 'fo'}>
          {emptyText('ex', scope, all, { isUnread, isGuest: isViewer(prof) })}
        </EmptyBox>
      )}
      {listed.length > 0 &&
        (favOnly ? (
          <div className="list-width">
            <Exercises exercises={listed} list="fv" />
          </div>
        ) : (
          <ExerciseGroups exercises={listed} isSearching={isSearching} />
        ))}
      {!isLoaded && !message && <LoadingRows />}
      {question}
    </Cards>
  )
}

function say(xmsg: string) {
  patchExerciseStore({ xmsg })
}

function useSortedExercises(list: SortedList): ListedExercise[] {
  const exercises = useExerciseStore(state => state.exs)
  const sort = useExerciseStore(state => state.sort[list])
  const tree = useFolderTree()
  const lister = useMemo(() => exerciseLister(tree), [tree])
  return useMemo(() => sortItems(sort, exercises.map(lister)), [sort, exercises, lister])
}

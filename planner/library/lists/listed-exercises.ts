import { foldText } from '../../../common/text.ts'
import { blockTypeLabels } from '../../core/blocks/catalogues.ts'
import type { LibraryExercise } from '../../core/exercises/exercise-store.ts'
import type { FolderTree } from '../../core/folders/folder-tree.ts'
import { folderFinder } from '../folders/folder-rules.ts'
import { type Findable, memoized } from './list-scope.ts'

export type ListedExercise = LibraryExercise & Findable

/** Adds to an exercise what its list needs: a name, its folder, and the text that is searched. */
export function exerciseLister(tree: FolderTree): (exercise: LibraryExercise) => ListedExercise {
  const folderOf = folderFinder(tree, 'ex')
  return memoized(exercise => {
    const { id, name, tag, type, cats, mats } = exercise
    return {
      ...exercise,
      name: name || 'Ejercicio',
      folderId: folderOf(id),
      text: foldText([name, tag, blockTypeLabels[type], ...cats, ...mats].join(' ')),
    }
  })
}

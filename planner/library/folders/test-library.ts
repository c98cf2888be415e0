import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { loadExercises } from '../../core/exercises/exercise-store.ts'
import { loadFolders } from '../../core/folders/folder-store.ts'
import { loadSessions } from '../../core/sessions/session-store.ts'
import { showTree } from '../../core/shown-tree.ts'

export const TREE = 'data/users/u1/a_u1_plan'

/** For tests: makes the stores show a profile with these documents. Their keys are the paths below the profile's own. */
export async function showLibrary(documents: Record<string, object>) {
  const server = new MemoryServer()
  for (const [path, document] of Object.entries(documents)) server.write(`${TREE}/${path}`, document)
  const { store } = server.device()
  showTree('')
  showTree(TREE)
  await Promise.all([loadSessions, loadExercises, loadFolders].map(load => load(store, TREE)))
  return { server, store }
}

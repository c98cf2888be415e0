import { signInWithEmailAndPassword } from 'firebase/auth'
import { encodeCloudDoc } from '../../planner/core/cloud/encode.ts'
import * as signedIn from '../../planner/core/cloud/signed-in.ts'
import { getExerciseStore, loadExercises } from '../../planner/core/exercises/exercise-store.ts'
import { makeThumbnail } from '../../planner/core/exercises/thumbnail.ts'
import { sortItems } from '../../planner/core/lists/sorting.ts'
import { wipeProfileData } from '../../planner/core/profile/account-docs.ts'
import { loadSessionBlocks } from '../../planner/core/sessions/session-blocks.ts'
import { getSessionStore, loadSessions } from '../../planner/core/sessions/session-store.ts'
import { showTree } from '../../planner/core/shown-tree.ts'

/** For tests: the planner's data without its screens, read and written with the cloud's real client library. */
const tools = {
  ...signedIn,
  wipeProfileData,
  encodeCloudDoc,
  sortItems,
  makeThumbnail,
  loadSessionBlocks,
  loadSessions,
  loadExercises,
  sessions: getSessionStore,
  exercises: getExerciseStore,
  showTree,
  /** The paths that the cloud has reported as changed elsewhere. */
  synced: [] as string[],

  async signIn(email: string, password: string): Promise<void> {
    await signInWithEmailAndPassword(signedIn.cloudAuth, email, password)
    await signedIn.openCloud()
  },

  /** The outcome of a call and how long it took. */
  async timed(call: () => Promise<unknown>): Promise<{ result: unknown; ms: number }> {
    const start = performance.now()
    const result = await call().catch(error => error.code ?? String(error))
    return { result, ms: performance.now() - start }
  },
}

signedIn.onCloudEvent('velmar-cloud-synced', ({ path }) => tools.synced.push(path))

export type Planner = typeof tools
declare global {
  var planner: Planner
}
globalThis.planner = tools

import { eachOf, nextTask } from '../../core/base/pace.ts'
import { sameJson } from '../../core/base/same-json.ts'
import type { CloudStore, DocWrite } from '../../core/cloud/store.ts'
import { exerciseStore, getExerciseStore, writeExercise } from '../../core/exercises/exercise-store.ts'
import { changeFolders, folderStore, getFolderStore } from '../../core/folders/folder-store.ts'
import { fileItems, folderOfItem } from '../../core/folders/folder-tree.ts'
import { readSessionBlocks } from '../../core/sessions/session-blocks.ts'
import { getSessionStore, sessionStore, writeWholeSession } from '../../core/sessions/session-store.ts'
import { reloadLists } from '../../core/shown-tree.ts'
import { teamStore } from '../../core/teams/team-store.ts'
import { queueForTree } from '../../shell/frame/follow-teams.ts'
import { pathMaker } from '../filing/folder-paths.ts'
import { needSeparateSessions, reconcileTeamPlacements } from '../filing/placements.ts'
import type { BackupEntry, PlannerBackup } from './backup-file.ts'
import type { ImportDialogue, OwnItem } from './import-clashes.ts'
import { addOwnLists } from './import-lists.ts'
import {
  type PlannedExercise,
  type PlannedFolder,
  type PlannedSession,
  pathFinder,
  planBackupImport,
} from './import-plan.ts'
import { withPresentTeams } from './present-teams.ts'
import { hasSameContent } from './same-content.ts'
import { assertComplete } from './write-backup.ts'

export interface ImportResult {
  readonly ok: boolean
  readonly text: string
}

/** Writing an item waits several times for the device's busy storage. Items that are written at once share these waits. */
const ITEMS_AT_ONCE = 20

/** Adds a backup to the shown profile. `cancel` stops it before its next items; what is written by then stays. */
export async function importBackup(
  store: CloudStore,
  tree: string,
  backup: PlannerBackup,
  dialogue: ImportDialogue,
  cancel: AbortSignal,
): Promise<ImportResult> {
  let total = 0
  let done = 0
  try {
    const existing = await readExisting(store, tree, cancel)
    const plan = await planBackupImport(await withPresentTeams(store, tree, backup), existing, dialogue)
    const writes = [
      ...plan.newExercises.map(exercise => () => addExercise(store, tree, exercise)),
      ...plan.newTrainings.map(session => () => addSession(store, tree, session)),
    ]
    total = writes.length
    cancel.throwIfAborted()
    // Folders come first: if the page is closed halfway, what was imported by then is already in its folder.
    await addFolders(store, tree, plan.folders)
    let begun = 0
    let failure: unknown
    await eachOf(writes, ITEMS_AT_ONCE, async write => {
      if (failure || cancel.aborted) return
      dialogue.progress(`Importando ${++begun} de ${total}…`)
      await write().then(
        () => done++,
        error => {
          failure ??= error
        },
      )
      // If the write queue is only in memory, writing never gives the page time to show the progress or react to "Cancelar".
      await nextTask()
    })
    // A session's days may lie in different mesocycles of this profile: then each further mesocycle gets a copy of it.
    void queueForTree(store, tree, () => reconcileTeamPlacements(store, tree, needSeparateSessions)).catch(
      () => {},
    )
    if (done < total) throw failure ?? cancel.reason
    await addOwnLists(store, tree, backup.lists)
    return { ok: true, text: plan.message }
  } catch (error) {
    const kept = total
      ? `Se importaron ${done} de ${total}; lo ya importado se conserva.`
      : 'Lo ya importado se conserva.'
    const isCancelled = cancel.aborted && error === cancel.reason
    const text = isCancelled
      ? `Importación cancelada. ${kept}`
      : `La importación se interrumpió. ${kept} Puedes volver a intentarlo.`
    return { ok: false, text }
  }
}

async function readExisting(store: CloudStore, tree: string, cancel: AbortSignal) {
  // Without the profile's lists, no name clash would be found.
  for (const list of [sessionStore, exerciseStore, folderStore]) {
    if (!list.getState().loaded) await list.load(tree, store)
    list.assertWritable(tree)
  }
  const readItems = async () => {
    const ids = await idsInUse(store, tree)
    // Another device may have deleted items that the lists still show, or renamed teams: days are compared by team name.
    await reloadLists(store)
    assertComplete(tree)
    const { saved, places } = getSessionStore()
    return { tr: saved, ex: getExerciseStore().exs, places, ids }
  }
  const items = await readItems()
  teamStore.assertWritable(tree)
  return {
    ...items,
    folders: getFolderStore(),
    readItems,
    hasSameContent(entry: BackupEntry, own: OwnItem) {
      cancel.throwIfAborted()
      return hasSameContent(store, tree, entry, own)
    },
  }
}

/**
 * Makes the server refuse a new item, and all that is written with it, if it has the item already. If the app ends during an
 * import, its next start sends the last items: by then, the coach may have imported and edited them on another device.
 * `firestore.rules` take this document for the mark of a repeated deletion.
 */
function onlyIfMissing(tree: string, path: string): DocWrite {
  return [`${tree}/opts/imported`, { velmarSent: 1, path: `${tree}/${path}`, deletes: true }]
}

async function addExercise(store: CloudStore, tree: string, { isNew, summary, body }: PlannedExercise) {
  const { id } = summary
  const condition = isNew ? [onlyIfMissing(tree, `ex/${id}`)] : []
  await writeExercise(store, tree, summary, [[`${tree}/exb/${id}`, body], ...condition])
}

async function addSession(store: CloudStore, tree: string, session: PlannedSession) {
  const { isNew, summary, blocks, places } = session
  const contents = new Map<string, object | undefined>(blocks.map(({ id, data }) => [id, data]))
  if (!isNew) {
    const old = await readSessionBlocks(store, tree, summary.id)
    for (const { id } of old.docs) if (!contents.has(id)) contents.set(id, undefined)
    // What the server already has needs no writing, and pictures are heavy.
    for (const doc of old.fromCache ? [] : old.docs)
      if (sameJson(doc.data(), contents.get(doc.id))) contents.delete(doc.id)
  }
  const condition = isNew ? [onlyIfMissing(tree, `saved/${summary.id}`)] : []
  await writeWholeSession(store, tree, summary, contents, places, condition)
}

async function idsInUse(store: CloudStore, tree: string): Promise<ReadonlySet<string> | undefined> {
  const read = (collection: string) => store.doc(tree).collection(collection).getToldByServer()
  const answers = await Promise.all(['saved', 'ex'].map(read)).catch(() => undefined)
  return answers && new Set(answers.flatMap(({ docs }) => docs.map(doc => doc.id)))
}

async function addFolders(store: CloudStore, tree: string, planned: readonly PlannedFolder[]) {
  if (!planned.length) return
  const makePath = { tr: pathMaker('tr'), ex: pathMaker('ex') }
  await changeFolders(store, tree, stored => {
    const foldersAt = { tr: pathFinder(stored, 'tr'), ex: pathFinder(stored, 'ex') }
    // Parents first: a folder that is only made as part of another one's path gets no colour.
    const fromTheTop = planned.toSorted((one, other) => one.path.length - other.path.length)
    return fromTheTop.reduce((folders, { w, path, items }) => {
      const existingIds = foldersAt[w](path).map(folder => folder.id)
      const target = existingIds[0] ? { tree: folders, id: existingIds[0] } : makePath[w](folders, path)
      const itemsElsewhere = items.filter(item => !existingIds.includes(folderOfItem(stored, w, item)))
      return fileItems(target.tree, w, itemsElsewhere, target.id)
    }, stored)
  })
}

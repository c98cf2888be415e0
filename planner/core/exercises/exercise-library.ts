import { newBlockId, newExerciseId } from '../base/ids.ts'
import { eachOf, pacedWork } from '../base/pace.ts'
import { isRecord, numberOf, recordOf, textOf } from '../base/stored.ts'
import { type Block, normalizeBlocks, serializeBlock } from '../blocks/block.ts'
import { seenBlock } from '../blocks/seen-block.ts'
import { isChanged } from '../blocks/shared-fields.ts'
import { latestOf, readToOpen, readToSave } from '../cloud/patient-read.ts'
import type { CloudStore, DocSnapshot, DocWrite, FoundDoc } from '../cloud/store.ts'
import { changesMade, updateDoc } from '../cloud/update-doc.ts'
import { inTime } from '../cloud/waiting-times.ts'
import { blocksOf, openSessionBlocks, readKnownBlocks } from '../sessions/session-blocks.ts'
import { type SavedSession, updateSession } from '../sessions/session-store.ts'
import { buildSessionSummary, normalizeSessionSummary } from '../sessions/session-summary.ts'
import { formatDateDMY } from '../time/dates.ts'
import { mergeFields } from '../trees/list-changes.ts'
import {
  completeExercise,
  getExerciseStore,
  type LibraryExercise,
  normalizeExerciseSummary,
  patchExercise,
  replaceExercise,
  writeExercise,
} from './exercise-store.ts'
import { makeThumbnail, THUMBNAIL_VERSION } from './thumbnail.ts'

/** An exercise's body, as a block that belongs to no session yet. */
export async function loadExerciseBody(store: CloudStore, tree: string, id: string): Promise<Block> {
  const body = store.doc(`${tree}/exb/${id}`)
  return bodyOf(await latestOf(await readToOpen(body), body, store.doc(`${tree}/ex/${id}`)))
}

/**
 * The exercise of a stored body. Its name and part come from its entry in the library (`entry`, else the listed one), as
 * the body may lack their latest change.
 */
export function bodyOf(body: DocSnapshot, entry?: DocSnapshot): Block {
  const [block] = normalizeBlocks(body.exists ? [{ id: newBlockId(), data: body.data() }] : [])
  if (!block) throw new Error('sin ejercicio')
  const listed = getExerciseStore().exs.find(({ id }) => id === body.id)
  const { name, type } = (entry?.exists ? normalizeExerciseSummary(entry.data()) : listed) ?? block
  return { ...block, name, type }
}

/**
 * Makes the changes from `seen` to `made` in the stored exercise. The exercise keeps its marks (favourite, colour, tag), and
 * is restored if it was deleted meanwhile. Returns the saved exercise, or `undefined` if `stays` is true for the stored one,
 * which is then left alone.
 */
export async function saveExerciseChange(
  store: CloudStore,
  tree: string,
  id: string,
  seen: Block,
  made: Block,
  stays?: (stored: Block) => boolean,
): Promise<Block | undefined> {
  const read = (path: string) => readToSave(store.doc(path)).catch(() => undefined)
  const entryPath = `${tree}/ex/${id}`
  const [body, entry] = await Promise.all([
    read(`${tree}/exb/${id}`),
    // Waits for a new name that is still being written. Reading the entry also brings marks that other devices have set
    // into the device's copy, on which `replaceExercise` builds.
    changesMade(entryPath).then(() => read(entryPath)),
  ])
  const stored = body?.exists ? bodyOf(body, entry) : seen
  if (stays?.(stored)) return undefined
  const block = mergeFields({ ...stored, id: made.id }, seenBlock(seen, stored, made), made)
  const th = await makeThumbnail(block.img)
  const saved = ({ delAt, ...kept }: LibraryExercise) => ({ ...kept, ...entryFieldsOf(block, th) })
  await replaceExercise(store, tree, id, saved, [bodyWrite(tree, id, block)])
  return block
}

/** Saves a block in the library, over the exercise that it is linked to or as a new one. Returns the exercise's id. */
export async function saveBlockAsExercise(
  store: CloudStore,
  tree: string,
  { xid, ...block }: Block,
  sessionId = '',
): Promise<string> {
  const entry = {
    id: xid || newExerciseId(),
    ...entryFieldsOf(block, await makeThumbnail(block.img)),
    ...{ fav: false, ccol: '', tag: '' },
    ...(sessionId && { src: sessionId }),
  }
  await writeExercise(store, tree, entry, [bodyWrite(tree, entry.id, block)])
  return entry.id
}

function bodyWrite(tree: string, id: string, block: Block): DocWrite {
  return [`${tree}/exb/${id}`, serializeBlock(block, 0)]
}

/** An exercise's entry in the library, without its marks. */
function entryFieldsOf(block: Block, th: string) {
  return {
    name: block.name,
    type: block.type,
    dur: block.dur,
    cats: block.cats,
    mats: block.mats.map(material => material.name),
    savedAt: Date.now(),
    th,
    thv: THUMBNAIL_VERSION,
    cx: !!block.cx,
  }
}

/** Changes an exercise's name or part, in its entry and in its body. */
export async function changeExercise(
  store: CloudStore,
  tree: string,
  id: string,
  fields: Partial<Pick<LibraryExercise, 'name' | 'type'>>,
): Promise<void> {
  await patchExercise(store, tree, id, fields)
  const body = updateDoc(store, `${tree}/exb/${id}`, stored =>
    isRecord(stored) ? { ...stored, ...fields } : undefined,
  )
  // A failure does no harm: the library takes name and part from the entry.
  await body.catch(() => {})
}

/** A block of a saved session that came from the library. */
export interface ExerciseUse {
  readonly tid: string
  readonly tname: string
  readonly bid: string
  readonly xid: string
  /** The exercise as that session has it. */
  readonly block: Block
}

/** How long a small document may take before the search for uses counts the connection as slow, and as silent. */
const QUICK_MS = 2000
const SILENT_MS = 6000

/**
 * Finds the blocks of saved sessions that are linked to these exercises. The server is asked once for all of them, and only
 * blocks that the device's copy lacks are read. Offline, on a slow connection, and for a session that isn't uploaded yet,
 * that copy is searched first.
 */
export async function findExerciseUses(
  store: CloudStore,
  tree: string,
  exerciseIds: readonly string[],
  exceptSessionId = '',
): Promise<ExerciseUse[]> {
  const { docs } = await store.doc(tree).collection('saved').get()
  const sessions = docs
    .map(doc => ({
      ...normalizeSessionSummary(doc.data()),
      ...{ id: doc.id, isUploaded: doc.stamp > 0, uses: [] as ExerciseUse[] },
    }))
    .filter(session => !session.delAt && session.id !== exceptSessionId)
  const serverAnswer = store.doc(tree).getToldByServer(SILENT_MS)
  const isQuick = await inTime(serverAnswer, QUICK_MS).then(
    () => true,
    () => false,
  )
  const read = async ({ path, stamp }: FoundDoc) => {
    const known = await store
      .doc(path)
      .getFromCache()
      .catch(() => undefined)
    return known?.stamp === stamp ? known : store.doc(path).getToldByServer()
  }
  let found: Promise<FoundDoc[]> | undefined
  const askServer = async (id: string) => {
    found ??= store.doc(tree).findBelow('blocks', 'xid', exerciseIds)
    const own = (await found).filter(({ path }) => path.startsWith(`${tree}/saved/${id}/`))
    return { docs: await Promise.all(own.map(read)) }
  }
  // Fails if the device's copy lacks a session and the server is silent.
  const searchCopyFirst = (id: string) =>
    readKnownBlocks(store, tree, id).catch(() => serverAnswer.then(() => askServer(id)))
  await eachOf(sessions, 8, async session => {
    const { docs } = await (isQuick && session.isUploaded ? askServer : searchCopyFirst)(session.id)
    const linked = docs.filter(doc => exerciseIds.includes(textOf(recordOf(doc.data()).xid)))
    session.uses = blocksOf(linked).map(block => ({
      ...{ tid: session.id, tname: session.name || 'Entrenamiento' },
      ...{ bid: block.id, xid: block.xid!, block },
    }))
  })
  return sessions.flatMap(({ uses }) => uses)
}

interface ExerciseEdit {
  /** The exercise as it is now. */
  readonly b: Block
  readonly xid: string
  /** The uses as the coach has seen them. Blocks that were changed since then are left alone. */
  readonly targets: readonly ExerciseUse[]
}

/**
 * Writes changed exercises into sessions that use them. The sessions keep their own minutes and repetitions. Sessions and
 * blocks that were deleted meanwhile aren't restored. Returns the uses whose blocks were changed meanwhile, and left alone.
 */
export async function pushExerciseEdits(
  store: CloudStore,
  tree: string,
  edits: readonly ExerciseEdit[],
): Promise<ExerciseUse[]> {
  const kept: ExerciseUse[] = []
  const sessionIds = new Set(edits.flatMap(edit => edit.targets.map(target => target.tid)))
  await eachOf([...sessionIds], 8, async sessionId => {
    kept.push(...(await pushInto(store, tree, sessionId, edits)))
  })
  return kept
}

async function pushInto(store: CloudStore, tree: string, sessionId: string, edits: readonly ExerciseEdit[]) {
  const session = store.doc(`${tree}/saved/${sessionId}`)
  const [summary, { docs }] = await Promise.all([
    readToOpen(session),
    openSessionBlocks(store, tree, sessionId),
  ])
  if (!summary.exists || normalizeSessionSummary(summary.data()).delAt) return []

  const blocks = new Map(docs.map(doc => [doc.id, doc.data()]))
  const stored = new Map(blocksOf(docs).map(block => [block.id, block]))
  const kept: ExerciseUse[] = []
  const changed = edits.flatMap(({ b, xid, targets }) =>
    targets.flatMap(use => {
      const { tid, bid, block } = use
      if (tid !== sessionId || !stored.has(bid)) return []
      if (!isChanged(block, stored.get(bid)))
        return [{ bid, document: adaptToSession(b, xid, blocks.get(bid)) }]
      kept.push(use)
      return []
    }),
  )
  if (!changed.length) return kept
  for (const { bid, document } of changed) blocks.set(bid, document)

  const content = normalizeBlocks([...blocks].map(([id, data]) => ({ id, data })))
  const withFigures = (summary: SavedSession): SavedSession => {
    const figures = buildSessionSummary(content, summary, { fdate: formatDateDMY })
    // Without a title, the name has a date that the summary itself may lack: it stays as it was.
    return { ...summary, ...figures, name: summary.title ? figures.name : summary.name }
  }
  const parts = changed.map(({ bid, document }) => [`${session.path}/blocks/${bid}`, document] as const)
  await updateSession(store, tree, sessionId, withFigures, { isAsked: true, parts })
  return kept
}

function adaptToSession(exercise: Block, xid: string, storedBlock: unknown) {
  const { ord, dur, vars, name } = recordOf(storedBlock)
  return serializeBlock(
    {
      ...exercise,
      xid,
      name: exercise.name || textOf(name),
      dur: typeof dur === 'number' ? dur : exercise.dur,
      vars: typeof vars === 'string' ? vars : exercise.vars,
    },
    numberOf(ord),
  )
}

const renewThumbnails = pacedWork<LibraryExercise>(350)

/** Renews old thumbnails, and adds a missing `cx`, in one exercise after the other. */
export function refreshThumbnails(store: CloudStore, tree: string): Promise<void> {
  const { exs } = getExerciseStore()
  return renewThumbnails(
    exs.filter(exercise => exercise.thv !== THUMBNAIL_VERSION || exercise.cx === undefined),
    () => getExerciseStore().tree === tree,
    async ({ id, thv }) => {
      const body = await loadExerciseBody(store, tree, id)
      const th = thv === THUMBNAIL_VERSION ? '' : await makeThumbnail(body.img)
      await completeExercise(store, tree, id, { ...(th && { th }), thv: THUMBNAIL_VERSION, cx: !!body.cx })
    },
  )
}

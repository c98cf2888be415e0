import { taskQueue } from '../../../core/base/pace.ts'
import { sameJson } from '../../../core/base/same-json.ts'
import { type Block, serializeBlock } from '../../../core/blocks/block.ts'
import { todayIso } from '../../../core/time/dates.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import { emptySession, type SessionEditorState } from './session-state.ts'

const DRAFT_DELAY = 700

/** The working copy in the cloud: the header in the tree's own document, the blocks in its collection `blocks`. */
export function createCloudDraft({ store, tree }: EditorHost, onRefused: (error: unknown) => void) {
  const inTurn = taskQueue()
  const blockPath = (id: string) => `${tree}/blocks/${id}`
  /** Blocks carry pictures: only what differs from these is written. */
  const written = new Map<string, { block: Block; ord: number }>()
  let writtenHeader: object | undefined
  let pause: ReturnType<typeof setTimeout> | undefined

  async function writeHeader({ title, team, cur, date, ses, mes }: SessionEditorState) {
    const header = { title, team, cur, date, ses, mes }
    if (!sameJson(header, writtenHeader)) await store.doc(tree).set(header)
    writtenHeader = header
  }

  async function writeBlocks(blocks: readonly Block[]) {
    await Promise.all(
      blocks.map(async (block, ord) => {
        if (!sameJson({ block, ord }, written.get(block.id)))
          await store.doc(blockPath(block.id)).set(serializeBlock(block, ord))
        written.set(block.id, { block, ord })
      }),
    )
    const gone = [...written.keys()].filter(id => !blocks.some(block => block.id === id))
    await store.deleteDocs(gone.map(blockPath))
    for (const id of gone) written.delete(id)
  }

  async function writeCloudDraft(state: SessionEditorState) {
    await writeHeader(state)
    await writeBlocks(state.blocks)
  }

  const cancel = () => clearTimeout(pause)

  function write(state: SessionEditorState): void {
    cancel()
    inTurn(() => writeCloudDraft(state)).catch(onRefused)
  }

  return {
    cancel,
    write,

    /** Writes the state after a pause, unless another one comes before. */
    schedule(state: SessionEditorState): void {
      cancel()
      pause = setTimeout(() => write(state), DRAFT_DELAY)
    },

    /** For a new session: what earlier ones have left goes. Nobody waits for it. */
    reset({ team, date }: SessionEditorState): void {
      inTurn(async () => {
        const { docs } = await store.doc(tree).collection('blocks').get()
        await store.deleteDocs(docs.map(doc => blockPath(doc.id)))
        await writeHeader({ ...emptySession(), team, date })
      }).catch(() => {})
    },

    discard(): void {
      cancel()
      inTurn(() => writeCloudDraft({ ...emptySession(), date: todayIso() })).catch(() => {})
    },
  }
}

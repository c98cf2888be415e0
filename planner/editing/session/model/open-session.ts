import { newPlaceId } from '../../../core/base/ids.ts'
import { sameJson } from '../../../core/base/same-json.ts'
import { recordOf, textOf } from '../../../core/base/stored.ts'
import { type Block, sortBlocksByPart } from '../../../core/blocks/block.ts'
import { readToOpen } from '../../../core/cloud/patient-read.ts'
import type { WorkKey } from '../../../core/profile/device-work.ts'
import { newWorkKey } from '../../../core/profile/editor-handover.ts'
import { blocksOf, openSessionBlocks } from '../../../core/sessions/session-blocks.ts'
import {
  buildSessionSummary,
  normalizeSessionSummary,
  type SessionSummary,
} from '../../../core/sessions/session-summary.ts'
import { chainOfFolder, folderOfSession } from '../../../library/filing/chains.ts'
import { type EditorHost, loadMissingLists } from '../../editor/editor-host.ts'
import type { Versions } from '../../editor/working-copy.ts'
import { mergeRecoveredWork, recoveredVersions } from './recovered-work.ts'
import { sessionOfDay, withCurrentHeader } from './session-day.ts'
import { filingTeam } from './session-filing.ts'
import { emptySession, type SessionContent, type SessionEditorState } from './session-state.ts'

export interface OpenedSession extends Versions<SessionEditorState> {
  readonly outcome: 'new' | 'loaded' | 'failed'
  /** What is stored of the session, as far as known; for recovered work, what an interrupted save may have stored. */
  readonly seen: SessionEditorState | undefined
  /** Where the device keeps its unsaved work. */
  readonly key: WorkKey
  /** Whether the server may have a later version. */
  readonly isFromCache?: boolean
}

/** What the editor begins with: a saved session or a new one, or the unsaved work on either. */
export async function openSession(host: EditorHost): Promise<OpenedSession> {
  const { id: opened = '', pid = '', date = '', from, folder } = host.opening
  const { key = newWorkKey('tr', host.tree), state: recovered } = host.opening.recovered ?? {}
  const onDay = from === 'cal'
  // If the user is coming back from the editor's settings, another device may have given the day another session since.
  const id = sessionOfDay({ cur: opened, pid, onDay })
  const [stored] = await Promise.all([
    id ? readSession(host, id) : ('missing' as const),
    loadMissingLists(host),
  ])

  if (typeof stored === 'string') {
    // Unsaved work still belongs to its session if that exists, but can't be read now.
    const cur = stored === 'unreadable' ? id : ''
    const outcome = id ? 'failed' : 'new'
    if (!recovered) {
      const state = initialSessionState(host, folder)
      return { state, clean: undefined, outcome, seen: undefined, key }
    }
    const work = recoveredVersions(recovered, cur)
    // Without `clean`, nothing is known of a saved session's exercises. Of a new session, an interrupted first save may have
    // stored all of the work.
    const seen = work.clean ?? (cur ? { ...work.state, blocks: [] } : work.state)
    return { ...work, outcome, seen, key }
  }
  const { isFromCache, ...read } = stored
  const day = { pid: pid || textOf(recordOf(recovered).pid), date, onDay }
  const requested = { ...emptySession(), ...chainOfFolder(folderOfSession(id)), ...day, cur: id }
  const loaded = { ...withCurrentHeader(host, requested), ...read }
  if (!recovered) return { state: loaded, clean: loaded, outcome: 'loaded', seen: loaded, key, isFromCache }
  const work = mergeRecoveredWork(recovered, loaded)
  // `isFromCache` makes the editor look for changes at once: the day may have changed since the work was interrupted.
  return { ...work, outcome: 'loaded', seen: work.clean, key, isFromCache: true }
}

/** A new session: for the day that was pressed in the calendar, else for the folder's team, else for the preferred team. */
export function initialSessionState({ prefs, opening }: EditorHost, folder = ''): SessionEditorState {
  const { from, spot } = opening
  const session = { ...emptySession(), onDay: from === 'cal' }
  // `pid` is the calendar place that the first save will write. Without it, the save would take this team for the preferred
  // one, which counts less than a chosen folder.
  if (spot) return { ...session, team: spot.team, date: spot.iso, sj: textOf(spot.sj), pid: newPlaceId() }
  return { ...session, team: filingTeam({ team: textOf(prefs?.team) }), ...chainOfFolder(folder) }
}

async function readSession(host: EditorHost, id: string) {
  const { store, tree } = host
  const session = store.doc(`${tree}/saved/${id}`)
  const [document, stored] = await Promise.allSettled([
    readToOpen(session),
    openSessionBlocks(store, tree, id),
  ])
  if (document.status === 'fulfilled' && !document.value.exists) return 'missing'
  if (document.status === 'rejected' || stored.status === 'rejected') return 'unreadable'
  const summary = normalizeSessionSummary(document.value.data())
  const blocks = sortBlocksByPart(blocksOf(stored.value.docs))
  if (!stored.value.fromCache) void mendSummary(host, id, summary, blocks)
  const isFromCache = document.value.fromCache || stored.value.fromCache
  const content: SessionContent = { title: summary.title, blocks }
  return { ...content, isFromCache }
}

/**
 * Corrects the summary of a session that a device has saved without knowing what others had changed or deleted. With a count
 * that is too high, nobody could open the session offline.
 */
export async function mendSummary(
  { store, tree, readOnly }: EditorHost,
  id: string,
  read: SessionSummary,
  blocks: readonly Block[],
): Promise<void> {
  if (readOnly || !mendedSummary(read, blocks)) return
  // In one step, since another device may be correcting or saving the session at the same time.
  const mend = (stored: unknown) => {
    const session = normalizeSessionSummary(stored)
    // If the session has been saved since then, its summary is new.
    return stored && session.savedAt === read.savedAt ? mendedSummary(session, blocks) : undefined
  }
  await store
    .doc(`${tree}/saved/${id}`)
    .transact(mend)
    .catch(() => {})
}

/** The corrected summary; nothing if `session` is right. It keeps the save's time, so no editor takes it for a new save. */
function mendedSummary(session: SessionSummary, blocks: readonly Block[]): SessionSummary | undefined {
  const figures = buildSessionSummary(blocks, session, { now: session.savedAt })
  const mended = { ...session, ...figures, name: session.name }
  // Summaries of earlier versions lack some figures.
  const isRight = session.matl
    ? sameJson(mended, session)
    : mended.count === session.count && mended.total === session.total
  return isRight ? undefined : mended
}

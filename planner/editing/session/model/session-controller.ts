import { stableJson } from '../../../core/base/stable-json.ts'
import type { Block } from '../../../core/blocks/block.ts'
import { readNews } from '../../../core/cloud/patient-read.ts'
import { editorLeaveHook } from '../../../core/profile/editor-handover.ts'
import { getSessionStore, sessionStore } from '../../../core/sessions/session-store.ts'
import { onTeamRenames } from '../../../core/teams/team-store.ts'
import { type EditorHost, leaveEditor } from '../../editor/editor-host.ts'
import { followNews } from '../../editor/follow-news.ts'
import { createRecovery } from '../../editor/recovery.ts'
import { createWorkingCopy } from '../../editor/working-copy.ts'
import { drawingCount, drawingEnded } from '../../frames/drawing.ts'
import { mergedSession } from './merged-session.ts'
import { initialSessionState, mendSummary, type OpenedSession, openSession } from './open-session.ts'
import { workToRecover } from './recovered-work.ts'
import { createSaveFlow } from './save-flow.ts'
import { noteOfLostDay, sessionOfDay } from './session-day.ts'
import { createSessionSaver, withSaveResults } from './session-saver.ts'
import { createSessionScreen } from './session-screen.ts'
import {
  headerOfPlace,
  isSessionDirty,
  type SessionEditorState,
  sessionChangeLabel,
} from './session-state.ts'
import { readStoredSession } from './write-session.ts'

/** What the session editor holds and does, apart from its components. */
export type SessionController = ReturnType<typeof createSessionController>

export async function openSessionEditor(host: EditorHost): Promise<SessionController> {
  return createSessionController(host, await openSession(host))
}

function createSessionController(host: EditorHost, opened: OpenedSession) {
  const { outcome, ...first } = opened
  const copy = createWorkingCopy(first, sessionChangeLabel, host.readOnly)
  const screen = createSessionScreen({
    note:
      outcome === 'failed'
        ? 'No se pudo abrir el entrenamiento.'
        : noteOfLostDay(first.state, host.opening.date),
    targetFolder: host.opening.folder ?? '',
    addMenuOpen: outcome === 'new' || (outcome === 'loaded' && !first.state.blocks.length),
  })
  const recovery = createRecovery(opened.key, () => {
    const { cur, title } = copy.get()
    // A new session is kept even while it is empty: without it, a drawing for its exercise couldn't be recovered.
    if (!isDirty() && (cur || !drawingCount.getState())) return undefined
    return {
      id: cur,
      name: title || 'Entrenamiento sin nombre',
      state: workToRecover(copy.versions.getState()),
      folder: screen.getState().targetFolder,
      spot: host.opening.spot,
      by: host.by,
    }
  })
  let isOpen = true

  copy.versions.subscribe(({ state, clean }, { clean: before }) => {
    if (!clean || clean.cur !== before?.cur || !clean.date === !before.date) return
    // The session has a day now: remove the note about a lost one.
    if (clean.date) screen.setNote('')
    else if (state.date === before.date) screen.setNote(noteOfLostDay({ ...state, date: '' }, state.date))
  })

  function isDirty(): boolean {
    return !host.readOnly && (isSessionDirty(copy.versions.getState()) || hasRecoveredBlock())
  }

  /**
   * Whether a session that was never saved has a block of recovered work. Even if the block is empty, the device may have a
   * drawing for it, which could never be found again if the session were lost.
   */
  function hasRecoveredBlock(): boolean {
    const { cur, blocks } = copy.get()
    const recovered = host.opening.recovered ? first.state.blocks : []
    return !cur && blocks.some(({ id }) => recovered.some(block => block.id === id))
  }

  /** Changes when the session is saved or renamed, or when one of its days changes. */
  function listedVersion({ tree, saved, trash, places }: ReturnType<typeof getSessionStore>): string {
    const { cur, pid } = copy.get()
    const session = [...saved, ...trash].find(({ id }) => id === cur)
    const days = places.filter(({ id, tid }) => id === pid || tid === cur)
    return tree === host.tree && session ? stableJson([session.savedAt, session.title, days]) : ''
  }

  async function readLatest(clean: SessionEditorState): Promise<SessionEditorState | undefined> {
    const cur = sessionOfDay(clean)
    const stored = await readStoredSession(host, { ...clean, cur }, readNews)
    // A save that is under way writes the summary itself.
    if (stored?.summary && !screen.getState().saving)
      void mendSummary(host, cur, stored.summary, stored.state.blocks)
    if (cur !== clean.cur && stored?.summary) screen.setNote(`Este día tiene ahora «${stored.summary.name}».`)
    return stored?.state
  }

  /** If another device has given the day a copy of the session, adds what was saved here offline to that copy. */
  function withOwnSaves(clean: SessionEditorState, latest: SessionEditorState): SessionEditorState {
    const own = new Set(clean.blocks.map(({ id }) => id))
    const isCopy = latest.cur !== clean.cur && latest.blocks.some(({ id }) => own.has(id))
    if (!isCopy || first.clean?.cur !== clean.cur) return latest
    // Both the copy and the saves made here go back to the session as it was opened, `first.clean`.
    return { ...latest, blocks: mergedSession(clean, first.clean, latest).blocks }
  }

  function requestLeave(): void {
    if (screen.getState().saving) screen.setState({ leaving: true })
    else if (drawingCount.getState()) void drawingEnded().then(requestLeave)
    else if (isDirty()) screen.openDialog({ k: 'leave' })
    else discardAndLeave()
  }

  function discardAndLeave(): void {
    // A save may end after the editor was left some other way.
    if (!isOpen) return
    isOpen = false
    recovery.clear()
    leaveEditor(host)
  }

  function updateBlocks(update: (blocks: readonly Block[]) => readonly Block[]): void {
    copy.edit(state => ({ ...state, blocks: update(state.blocks) }))
  }

  return {
    ...createSaveFlow({
      host,
      copy,
      screen,
      write: createSessionSaver(host, opened),
      recovery,
      requestLeave,
      discardAndLeave,
    }),
    host,
    copy,
    screen,
    recovery,
    isDirty,
    requestLeave,
    discardAndLeave,
    updateSessionState: copy.edit,
    updateBlocks,

    updateBlock(id: string, update: (block: Block) => Block): void {
      updateBlocks(blocks => blocks.map(block => (block.id === id ? update(block) : block)))
    },

    start(): () => void {
      const endKeeping = recovery.follow(copy.versions)
      const endNews = followNews(host, {
        copy,
        screen,
        lists: sessionStore,
        listedVersion,
        isFromCache: opened.isFromCache,
        readLatest,
        follow: (clean, latest) => withSaveResults(clean, withOwnSaves(clean, latest)),
      })
      // A session that was never saved has no calendar place from which it would get the team's new name.
      const endRenames = onTeamRenames(newNameOf => {
        const { spot } = host.opening
        if (spot) host.opening = { ...host.opening, spot: { ...spot, team: newNameOf(spot.team) } }
        copy.history.amend(state => (state.cur ? state : { ...state, team: newNameOf(state.team) }))
      })
      return () => {
        isOpen = false
        endRenames()
        endKeeping()
        endNews()
      }
    },

    /** Shows another day of the same session. That doesn't count as a change. */
    pickPlaceDate(placeId: string): void {
      const place = getSessionStore().places.find(({ id }) => id === placeId)
      if (!place || host.readOnly) return
      const { state, clean } = copy.versions.getState()
      const header = { ...headerOfPlace(place), team: place.team || state.team }
      copy.edit(state => ({ ...state, ...header }))
      if (clean?.cur === state.cur) copy.setClean({ ...clean, ...header })
    },

    /** "Nuevo": a change like any other, which can be undone. */
    resetToNewSession(): void {
      copy.edit(() => initialSessionState(host, screen.getState().targetFolder))
      screen.setState({ addMenuOpen: true, folded: new Set() })
    },

    openSettings(): void {
      editorLeaveHook.dest = () => {
        // Read this late, because a new session may have been saved on the way out.
        const { state, clean } = copy.versions.getState()
        const { cur: id, pid } = state
        host.go('setaj', { from: host.opening.from, id, pid, date: clean?.date })
      }
      requestLeave()
    },
  }
}

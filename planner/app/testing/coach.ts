import { expect } from 'vitest'
import { sleep } from '../../core/base/pace.ts'
import type { Block } from '../../core/blocks/block.ts'
import type { EditorOpening } from '../../core/profile/editor-opening.ts'
import type { CalendarPlace } from '../../core/sessions/session-store.ts'
import { withBlocks } from '../../editing/session/model/block-list.ts'
import { noOwnSlot } from '../../editing/session/model/session-state.ts'
import type { Plan, PlannedSession } from './plan.ts'
import { startPlanner, TREE } from './planner.ts'
import type { Chance } from './screens.ts'

/** For tests: a coach who reuses his sessions and exercises, on a device of his own. */
export type Coach = Awaited<ReturnType<typeof startCoach>>

export async function startCoach() {
  const planner = await startPlanner()
  return {
    ...planner,
    ...(await import('../../calendar/actions/session-actions.ts')),
    ...(await import('../../calendar/model/history.ts')),
    ...(await import('../../calendar/model/pick.ts')),
    ...(await import('../../club/base/season-change.ts')),
    ...(await import('../../core/exercises/exercise-library.ts')),
    ...(await import('../../core/profile/editor-handover.ts')),
    ...(await import('../../editing/editor/library-sync.ts')),
    ...(await import('../../editing/session/header/header-rules.ts')),
    ...(await import('../../editing/session/model/recovered-work.ts')),
    ...(await import('../../library/backup/import-backup.ts')),
    ...(await import('../../library/backup/write-backup.ts')),
    ...(await import('../../library/filing/chains.ts')),
    ...(await import('../../library/filing/removal-choices.ts')),
    ...(await import('../../library/filing/remove-folders.ts')),
    ...(await import('../../library/folders/moves.ts')),
    /** The backup that the coach has saved last. */
    backup: undefined as Blob | undefined,
    /** The editor that the coach has left open. */
    open: undefined as OpenEditor | undefined,
    /** What the plan was before the calendar's last step, as long as nobody has done anything else. */
    undoable: undefined as Plan | undefined,
  }
}

/** Thrown by a step that has nothing to work on. */
export const IMPOSSIBLE = new Error('nothing to do')

export const TEAMS = ['Juvenil', 'Cadete'].map((n, k) => ({
  id: `q${k}`,
  n,
  k,
  ...{ t: '2025-26', ta: '2025-07-01', tb: '2026-06-30' },
  s: [{ d: [0, 1, 2, 3, 4], a: '18:00', b: '19:30', c: '', m: [] }],
  ms: [
    { id: `m${k}1`, n: 'Uno', a: '2026-03-02', b: '2026-03-15', c: '#bfd9f2', gen: true },
    { id: `m${k}2`, n: 'Dos', a: '2026-03-16', b: '2026-03-31', c: '#bfd9f2', gen: true },
  ],
}))
interface Saving {
  readonly asCopy?: boolean
  readonly folder?: string
}

export interface OpenEditor {
  add(blocks: readonly Block[]): void
  /** Writes another text in one of the exercises. */
  write(): void
  /** Moves the session to another day, or gives it a further one. */
  moveTo(date: string, team?: string, isFurther?: boolean): void
  undo(): void
  /** The session of `plan` that the editor shows. */
  shown(plan: Plan): PlannedSession | undefined
  /** Returns the session as saved. In `plan`, it updates only the library and the other sessions that saving changes. */
  save(plan: Plan, options?: Saving): Promise<PlannedSession>
  close(): void
  /** Closes the editor with its page, which leaves its unsaved work on the device. */
  kill(): void
  /** The editor as it was left open or, after `kill`, a new one that goes on with the unsaved work. */
  comeBack(): Promise<OpenEditor>
}

export const hostOf = ({ store }: Coach) => ({
  store,
  tree: TREE,
  readOnly: false,
  prefs: undefined,
  go() {},
})

/** Opens sessions in the editor, and answers what it asks. */
export function editorsOf(coach: Coach, { pick, below, word }: Chance) {
  const { store, sessionEditor } = coach
  const host = hostOf(coach)

  return async function edit(
    id: string | undefined,
    opening: Partial<EditorOpening> = {},
    changed = new Set<string>(),
  ): Promise<OpenEditor> {
    const editor = await sessionEditor.openSessionEditor({
      ...host,
      opening: { from: 'cal', id, ...opening },
    })
    const end = editor.start()
    /** The blocks' texts when they came into this editor, or were last taken over by the library. */
    const agreed = new Map<string, string>()
    const agree = (blocks: readonly Block[]) => {
      for (const { id, text } of blocks) agreed.set(id, text)
    }
    agree(editor.copy.get().blocks.filter(({ id }) => !changed.has(id)))
    let work: object | undefined

    /** The library and other sessions may take over only what was changed here, and only if the coach says so. */
    async function answerAboutLibrary(plan: Plan): Promise<void> {
      const { dialog } = editor.screen.getState()
      if (dialog?.k !== 'sync') return
      const others = dialog.items.filter(({ b }) => !changed.has(b.id) || b.text === agreed.get(b.id))
      expect(
        others.map(({ nn }) => nn),
        'asks about exercises that nobody has changed',
      ).toEqual([])
      if (below(2)) {
        const items = await coach.withUses(store, TREE, dialog.items, editor.copy.get().cur)
        await coach.updateLibrary(store, TREE, dialog.items)
        for (const { xid, b } of dialog.items) plan.library.set(xid, b.text)
        dialog.onUpdated(dialog.items)
        agree(dialog.items.map(({ b }) => b))
        if (below(2)) {
          await coach.updateSessions(store, TREE, items)
          for (const { xid, b } of items) rewriteUses(plan, xid, b.text)
        }
      }
      dialog.onDone()
    }

    return {
      undo: () => editor.copy.history.controls.getState().undo(),
      shown({ days, sessions }) {
        const { pid, cur, date } = editor.copy.get()
        const session = days.get(pid)?.session ?? sessions.get(cur)
        // If its day was deleted, what is written here must not go into a session that other days still use.
        const isOthers =
          !!pid &&
          !(date && !work) &&
          !days.has(pid) &&
          [...days.values()].some(day => day.session === session)
        return isOthers ? { exercises: [] } : session
      },
      add(blocks: readonly Block[]) {
        agree(blocks)
        editor.updateBlocks(all => withBlocks(all, blocks))
      },
      write() {
        const { id } = pick(editor.copy.get().blocks) ?? {}
        if (!id) return impossible()
        changed.add(id)
        const text = word()
        editor.updateBlock(id, block => ({ ...block, text }))
      },
      moveTo(date: string, team = editor.copy.get().team, isFurther = false) {
        const place = isFurther ? { ...noOwnSlot, pid: '' } : {}
        editor.updateSessionState(state => ({ ...state, ...coach.changeTeamOrDate(team, date), ...place }))
      },
      async save(plan, options = {}) {
        const endAnswers = editor.screen.subscribe(({ dialog }) => {
          if (dialog?.k === 'move') dialog.answer(below(2) ? 'move' : 'copy')
        })
        const isSaved = await editor.saveSession(options)
        endAnswers()
        expect(isSaved, editor.screen.getState().note).toBe(true)
        const { blocks } = editor.copy.get()
        // A copy's exercises are new in the library.
        if (options.asCopy) agree(blocks)
        const saved = { exercises: blocks.map(({ xid, text }) => ({ xid, text })) }
        await answerAboutLibrary(plan)
        return saved
      },
      close: end,
      kill() {
        work = structuredClone(coach.workToRecover(editor.copy.versions.getState()))
        end()
      },
      async comeBack(this: OpenEditor) {
        if (!work) return this
        const { cur: id } = editor.copy.get()
        const recovered = await edit(
          id,
          { from: 'dash', recovered: { key: coach.newWorkKey('tr', TREE), state: work } },
          changed,
        )
        await sleep(1000)
        return recovered
      },
    }
  }
}

/** Days of different mesocycles that share one session: a change for one day would change the others. */
export function sharedTooWidely({ sessions, teams, teamChainNames }: Coach): string[] {
  const first = new Map<string, CalendarPlace>()
  const chainOf = ({ team, date }: CalendarPlace) => JSON.stringify([team, teamChainNames(team, date)])
  return sessions.getSessionStore().places.flatMap(place => {
    if (!teams.visibleTeams().some(({ n }) => n === place.team)) return []
    const other = first.get(place.tid) ?? place
    first.set(place.tid, other)
    const isShared = chainOf(other) !== chainOf(place)
    return isShared ? `${place.team} ${place.date} has the session of ${other.team} ${other.date}` : []
  })
}

export function impossible(): never {
  throw IMPOSSIBLE
}

/** Changes an exercise's text wherever sessions use it. */
export function rewriteUses(plan: Plan, xid: string, text: string): void {
  const sessions = new Set([...plan.sessions.values(), ...[...plan.days.values()].map(day => day.session)])
  for (const session of sessions)
    session.exercises = session.exercises.map(exercise =>
      exercise.xid === xid ? { ...exercise, text } : exercise,
    )
}

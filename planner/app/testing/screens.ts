import type { ClubDraft, DraftTeam } from '../../club/base/club-draft.ts'
import { MAX_PRACTICE_FIELDS } from '../../club/base/documents.ts'
import { nextSeasonContent, nextSeasonLabel } from '../../club/base/season-rules.ts'
import { sleep } from '../../core/base/pace.ts'
import { type Block, newBlock } from '../../core/blocks/block.ts'
import { folderOfItem, type ListKind } from '../../core/folders/folder-tree.ts'
import type { CalendarPlace } from '../../core/sessions/session-store.ts'
import { type KitsAndStaff, MAX_MESOCYCLES, normalizeKit } from '../../core/teams/team-model.ts'
import { withBlockMoved, withBlocks, withCopy } from '../../editing/session/model/block-list.ts'
import { type Planner, TREE } from './planner.ts'
import { drop, putBlocks, putBody, putClub, putKitsOrStaff, putPlace, putTeam, type Shown } from './shown.ts'

/** For tests: a screen that is open, with what a coach does there. */
export interface Screen {
  readonly name: string
  /** Replaces the stored values in `shown` by those that the open screen shows. */
  show?(shown: Shown): void
  readonly steps: Readonly<Record<string, () => unknown>>
  /** Saves what is open, which stays open. */
  save?(): Promise<unknown>
  close?(): unknown
}

/** Random choices, and new texts. */
export interface Chance {
  /** A whole number from 0 to `limit` - 1: `below(2)` tosses a coin. */
  below(limit: number): number
  pick<T>(list: readonly T[]): T | undefined
  /** A text that no other call returns. */
  word(): string
}

const host = ({ store }: Planner, id: string) => ({
  store,
  tree: TREE,
  readOnly: false,
  prefs: undefined,
  opening: { from: 'dash', id } as const,
  go() {},
})

/** A session without exercises can't be saved: `save` gives it one, whose id begins with this. */
export const ONLY_ONE = 'only-'

export async function sessionEditor(planner: Planner, chance: Chance, id: string): Promise<Screen> {
  const editor = await planner.sessionEditor.openSessionEditor(host(planner, id))
  const end = editor.start()
  const endDialog = editor.screen.subscribe(({ dialog }) => dialog?.k === 'move' && dialog.answer('move'))
  const blocks = () => editor.copy.get().blocks
  const block = () => chance.pick(blocks())?.id ?? ''
  const set = (fields: object) => editor.updateSessionState(state => ({ ...state, ...fields }))
  const change = (fields: Partial<Block>) => editor.updateBlock(block(), block => ({ ...block, ...fields }))
  const placed = (fields: () => object) => () =>
    editor.copy.get().pid && editor.copy.get().date && set(fields())
  return {
    name: `session ${id}`,
    show(shown) {
      const state = editor.copy.get()
      const path = `session ${state.cur}`
      if (state.title) shown.set(`${path}.name`, state.title)
      putBlocks(shown, path, state.blocks)
      if (!state.pid || !state.date) return
      drop(shown, `place ${state.pid}`)
      putPlace(shown, planner, { ...state, id: state.pid, tid: state.cur })
    },
    steps: {
      title: () => set({ title: chance.word() }),
      date: placed(() => ({ date: aDay(chance) })),
      team: placed(() => ({ team: chance.pick(planner.teams.visibleTeams())!.n })),
      time: placed(() => ({ ts: aTime(chance) })),
      field: placed(() => ({ fc: chance.word() })),
      text: () => change({ text: chance.word() }),
      minutes: () => change({ dur: 1 + chance.below(500) }),
      name: () => change({ name: chance.word() }),
      vars: () => change({ vars: chance.word() }),
      add: () =>
        editor.updateBlocks(blocks =>
          withBlocks(blocks, [{ ...newBlock('principal', 5), id: chance.word(), name: chance.word() }]),
        ),
      copy: () => editor.updateBlocks(blocks => withCopy(blocks, block(), chance.word())),
      remove: () =>
        blocks().length > 1 &&
        editor.updateBlocks(blocks => blocks.toSpliced(chance.below(blocks.length), 1)),
      move: () => {
        const [id, target] = [block(), block()]
        if (id !== target)
          editor.updateBlocks(blocks => withBlockMoved(blocks, id, { id: target, before: !chance.below(2) }))
      },
      undo: () => editor.copy.history.controls.getState().undo(),
    },
    async save() {
      while (editor.screen.getState().saving) await sleep(100)
      if (!editor.isDirty()) return
      if (!blocks().length)
        editor.updateBlocks(() => [
          { ...newBlock('principal', 5), id: ONLY_ONE + chance.word(), name: chance.word() },
        ])
      if (!(await editor.saveSession({ quiet: true })))
        throw new Error(`not saved: ${editor.screen.getState().note}`)
    },
    close() {
      end()
      endDialog()
    },
  }
}

export async function exerciseEditor(planner: Planner, chance: Chance, id: string): Promise<Screen> {
  const editor = await planner.exerciseEditor.openExerciseEditor(host(planner, id))
  const end = editor.start()
  const set = (fields: Partial<Block>) => editor.copy.edit(block => ({ ...block, ...fields }))
  return {
    name: `exercise ${id}`,
    show(shown) {
      const block = editor.copy.get()
      for (const field of ['name', 'type', 'dur'] as const) shown.set(`exercise ${id}.${field}`, block[field])
      putBody(shown, id, block)
    },
    steps: {
      text: () => set({ text: chance.word() }),
      name: () => set({ name: chance.word() }),
      vars: () => set({ vars: chance.word() }),
      setup: () => set({ setup: chance.word() }),
      minutes: () => set({ dur: 1 + chance.below(500) }),
      type: () => set({ type: chance.pick(['calentamiento', 'principal', 'calma'] as const)! }),
    },
    async save() {
      while (editor.screen.getState().saving) await sleep(100)
      if (editor.isDirty()) await editor.save()
      if (editor.screen.getState().note) throw new Error(`not saved: ${editor.screen.getState().note}`)
    },
    close: end,
  }
}

/** A device adds no more than half of what can be stored, so that there is room for what both devices add. */
const [FIELDS, MESOCYCLES] = [MAX_PRACTICE_FIELDS / 2, MAX_MESOCYCLES / 2]
const COLOURS = ['#E8601C', '#C62828', '#AD1457', '#6A1B9A', '#1565C0']

export function lists(planner: Planner, chance: Chance): Screen {
  const { store, sessions, exercises, folders, items, order, trash } = planner
  const session = () => chance.pick(sessions.getSessionStore().saved.filter(({ tcopy }) => !tcopy))
  const exercise = () => chance.pick(exercises.getExerciseStore().exs)
  const folder = (kind: ListKind) =>
    chance.pick(folders.getFolderStore().fd[kind].filter(({ auto }) => !auto))
  const changeFolder = (kind: ListKind, fields: object) => {
    const id = folder(kind)?.id
    return folders.changeFolders(store, TREE, tree => ({
      ...tree,
      fd: {
        ...tree.fd,
        [kind]: tree.fd[kind].map(folder => (folder.id === id ? { ...folder, ...fields } : folder)),
      },
    }))
  }
  const otherThan = (colour = '') => chance.pick(COLOURS.filter(other => other !== colour))!
  const shuffled = <T extends { id: string }>(list: readonly T[]) => {
    const ids = list.map(({ id }) => id)
    ids.push(...ids.splice(chance.below(ids.length), 1))
    return ids
  }
  return {
    name: 'lists',
    steps: {
      star() {
        const item = session()
        if (item) return sessions.markSession(store, TREE, item.id, { fav: !item.fav })
      },
      colour() {
        const item = session()
        if (item) return sessions.patchSession(store, TREE, item.id, { ccol: otherThan(item.ccol) })
      },
      rename() {
        const item = session()
        if (item) return items.renameSession(store, TREE, item, chance.word())
      },
      starExercise() {
        const item = exercise()
        if (item) return exercises.markExercise(store, TREE, item.id, { fav: !item.fav })
      },
      colourExercise() {
        const item = exercise()
        if (item) return exercises.patchExercise(store, TREE, item.id, { ccol: otherThan(item.ccol) })
      },
      renameExercise() {
        const item = exercise()
        if (item) return items.renameExercise(store, TREE, item, chance.word())
      },
      order: () =>
        order.applyManualOrder(store, TREE, 'tr', 'tr', shuffled(sessions.getSessionStore().saved)),
      orderExercises: () =>
        order.applyManualOrder(store, TREE, 'ex', 'ex', shuffled(exercises.getExerciseStore().exs)),
      newFolder() {
        const [id, name] = [chance.word(), chance.word()]
        return folders.changeFolders(store, TREE, tree => ({
          ...tree,
          fd: { ...tree.fd, ex: [...tree.fd.ex.filter(folder => folder.id !== id), { id, name }] },
        }))
      },
      renameFolder: () => changeFolder('ex', { name: chance.word() }),
      colourFolder: () => changeFolder('tr', { col: otherThan(folder('tr')?.col) }),
      fileExercise() {
        const item = exercise()
        const to = folder('ex')?.id ?? ''
        // In the app, choosing the folder that already holds the exercise changes nothing.
        if (!item || to === folderOfItem(folders.getFolderStore(), 'ex', item.id)) return
        return folders.moveItemsToFolder(store, TREE, 'ex', [item.id], to)
      },
      trash() {
        const item = chance.below(3) ? undefined : session()
        if (item) return folders.trashItems(store, TREE, 'tr', [item.id])
      },
      trashExercise() {
        const item = chance.below(2) ? undefined : exercise()
        if (item) return folders.trashItems(store, TREE, 'ex', [item.id])
      },
      restore() {
        const item = chance.pick(sessions.getSessionStore().trash)
        if (item) return trash.restoreItem(store, TREE, 'tr', item.id)
      },
      restoreExercise() {
        const item = chance.pick(exercises.getExerciseStore().trash)
        if (item) return trash.restoreItem(store, TREE, 'ex', item.id)
      },
    },
  }
}

export function calendar(planner: Planner, chance: Chance): Screen {
  const { store, sessions, teams, edits, goals } = planner
  const place = () => chance.pick(sessions.getSessionStore().places)
  const team = () => chance.pick(teams.visibleTeams())!
  const change = (fields: () => Partial<CalendarPlace>) => () => {
    const seen = place()
    if (seen) return sessions.savePlace(store, TREE, { ...seen, ...fields() })
  }
  return {
    name: 'calendar',
    steps: {
      time: change(() => ({ ts: aTime(chance) })),
      end: change(() => ({ te: aTime(chance) })),
      field: change(() => ({ fc: chance.word() })),
      date: change(() => ({ date: aDay(chance) })),
      clear() {
        const seen = place()
        if (seen) return sessions.deletePlace(store, TREE, seen.id)
      },
      plan() {
        const { saved, places } = sessions.getSessionStore()
        const free = chance.pick(
          saved.filter(({ id, tcopy }) => !tcopy && !places.some(({ tid }) => tid === id)),
        )
        if (free)
          return sessions.savePlace(store, TREE, {
            id: chance.word(),
            tid: free.id,
            team: team().n,
            date: aDay(chance),
          })
      },
      note() {
        const key = goals.goalKey(team().n, '2026-03-02')
        const seen = planner.calendar.getCalendarStore().wk.get(key) ?? ''
        const lines = seen ? seen.split('\n') : []
        const made = chance.below(3) ? [...lines, chance.word()] : lines.slice(1)
        return goals.saveWeekGoal(store, TREE, key, made.join('\n'), seen)
      },
      dayOff: () => edits.toggleDayOff(team().n, `2026-04-1${chance.below(5)}`),
      newMesocycle() {
        const month = 1 + chance.below(5)
        const { n, ms } = team()
        if (ms.length >= MESOCYCLES) return
        return edits.createMesocycleOnCalendar(n, `2026-0${month}-01`, `2026-0${month}-20`, chance.word(), '')
      },
      renameMesocycle() {
        const { n, ms } = team()
        return ms.length && edits.renameMesocycleOnCalendar(n, chance.pick(ms)!.id, chance.word(), '')
      },
      removeMesocycle() {
        const { n, ms } = team()
        return ms.length > 1 && edits.deleteMesocycleOnCalendar(n, chance.pick(ms)!.id)
      },
    },
  }
}

/** A team's card on the club's page. */
export function teamCard(planner: Planner, chance: Chance, id: string): Screen {
  const { draft, cards } = planner
  draft.openClubDraft()
  cards.openTeamCard(id)
  const index = () => draft.clubDraftInfo().eq!.findIndex(team => team.id === id)
  const edit = (change: (team: DraftTeam) => unknown) => () =>
    draft.clubDraftInfo().eq![index()]?.ed && cards.editDraftTeam(index(), team => void change(team))
  const remove = (list: unknown[]) => list.length > 1 && list.splice(chance.below(list.length), 1)
  return {
    name: `card ${id}`,
    show(shown) {
      for (const team of draft.clubDraftInfo().eq!) {
        drop(shown, `team ${team.id}`)
        putTeam(shown, team)
      }
    },
    steps: {
      name: edit(team => Object.assign(team, { n: chance.word() })),
      keepers: edit(team => Object.assign(team, { p: `${1 + chance.below(9)}` })),
      colour: edit(team => Object.assign(team, { k: chance.below(8) })),
      mesocycle: edit(({ ms, ta }) => {
        if (ms.length >= MESOCYCLES) return
        const [a, b] = [ta, ta.replace(/\d\d$/, '20')]
        ms.push({ id: chance.word(), n: chance.word(), a, b, c: '#bfd9f2', gen: true })
      }),
      renameMesocycle: edit(({ ms }) => Object.assign(chance.pick(ms) ?? {}, { n: chance.word() })),
      removeMesocycle: edit(({ ms }) => remove(ms)),
      slot: edit(({ s }) =>
        s.push({ d: [chance.below(7)], a: aTime(chance), b: '', c: chance.word(), m: [] }),
      ),
      moveSlot: edit(({ s }) => Object.assign(chance.pick(s) ?? {}, { a: aTime(chance) })),
      removeSlot: edit(({ s }) => remove(s)),
      newSeason() {
        const team = draft.clubDraftInfo().eq![index()]!
        if (!chance.below(3))
          return cards.changeSeason(index(), nextSeasonContent(team, nextSeasonLabel(team.t), 'all'))
      },
    },
    async save() {
      const failure = cards.acceptTeamCard(index())
      if (failure) throw new Error(failure)
      await planner.store.flush()
      cards.openTeamCard(id)
    },
    close: draft.closeClubDraft,
  }
}

/** The club's own page, which saves by itself. */
export function clubPage(planner: Planner, chance: Chance): Screen {
  const { draft, clubSaving } = planner
  draft.openClubDraft()
  const edit = (change: (draft: ClubDraft) => unknown) => () =>
    draft.updateClubDraft(draft => void change(draft))
  const typeInto = (field: 'sg' | 'web' | 'en') =>
    edit(({ info }) => Object.assign(info, { [field]: chance.word() }))
  return {
    name: 'club',
    show(shown) {
      const now = draft.clubDraft()!
      drop(shown, 'club')
      putClub(shown, now, now.info)
    },
    steps: {
      name: edit(draft => Object.assign(draft, { name: chance.word() })),
      colour: edit(draft => Object.assign(draft, { c1: chance.pick(COLOURS) })),
      second: edit(draft => Object.assign(draft, { c2: chance.pick(COLOURS) })),
      initials: typeInto('sg'),
      web: typeInto('web'),
      stadium: typeInto('en'),
      field: edit(
        ({ info: { cp = [] } }) =>
          cp.length < FIELDS && cp.push({ n: chance.word(), s: '', m: '', gk: false }),
      ),
      measures: edit(({ info: { cp = [] } }) => Object.assign(chance.pick(cp) ?? {}, { m: chance.word() })),
      removeField: edit(({ info: { cp = [] } }) => cp.length > 1 && cp.splice(chance.below(cp.length), 1)),
    },
    async save() {
      if (!(await clubSaving.autosaveClub())) throw new Error(planner.messages.at(-1))
    },
    close: draft.closeClubDraft,
  }
}

/** A team's kits or staff, which save by themselves. */
export async function kitsOrStaff(
  planner: Planner,
  chance: Chance,
  part: 'kits' | 'ct',
  id: string,
): Promise<Screen> {
  const editor = planner.kits.teamListEditor<'kits' | 'ct'>(part, id)
  const end = editor.show()
  await editor.load()
  const change = (edit: (list: object[]) => unknown) => () =>
    editor.change(list => {
      const next = structuredClone(list) as KitsAndStaff['kits' & 'ct']
      edit(next)
      return next
    })
  const entry = () =>
    part === 'kits'
      ? normalizeKit({ n: chance.word() })
      : { n: chance.word(), r: chance.word(), t: '', e: '' }
  // The first kit always stays.
  const kept = part === 'kits' ? 1 : 0
  const edited = () => (part === 'kits' ? { c2: chance.pick(COLOURS)!.toLowerCase() } : { r: chance.word() })
  return {
    name: `${part} ${id}`,
    show: shown => putKitsOrStaff(shown, `${part} ${id}`, editor.state.getState().list ?? []),
    steps: {
      add: change(list => list.length < 3 && list.push(entry())),
      edit: change(list => Object.assign(chance.pick(list) ?? {}, edited())),
      remove: change(list => list.length > 1 && list.splice(kept + chance.below(list.length - kept), 1)),
    },
    async save() {
      const failure = await editor.flush()
      if (failure) throw new Error(failure)
    },
    close: end,
  }
}

function aTime(chance: Chance): string {
  return `${10 + chance.below(10)}:${10 + chance.below(50)}`
}

function aDay(chance: Chance): string {
  return `2026-0${1 + chance.below(5)}-${10 + chance.below(18)}`
}

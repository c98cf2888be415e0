import { expect } from 'vitest'
import { deleteMesocycle, nextSeasonContent, nextSeasonLabel } from '../../club/base/season-rules.ts'
import type { Block } from '../../core/blocks/block.ts'
import type { Folder } from '../../core/folders/folder-tree.ts'
import type { CalendarPlace } from '../../core/sessions/session-store.ts'
import { aBlock } from '../../editing/widgets/test-blocks.ts'
import { readBackup } from '../../library/backup/backup-file.ts'
import type { TeamRemoval } from '../../library/filing/removal-choices.ts'
import { withFolderDissolved } from '../../library/folders/folder-rules.ts'
import { type Coach, editorsOf, hostOf, impossible, type OpenEditor, rewriteUses, TEAMS } from './coach.ts'
import { dayOf, type Plan, type PlannedSession } from './plan.ts'
import { TREE } from './planner.ts'
import type { Chance } from './screens.ts'

/** Two days in each mesocycle, and one after the last. */
const DATES = ['2026-03-03', '2026-03-10', '2026-03-17', '2026-03-24', '2026-04-07']
const BOUNDARIES = ['2026-03-02', '2026-03-09', '2026-03-16', '2026-03-23', '2026-04-12']
const TEAM_NAMES = ['Juvenil', 'Cadete', 'Infantil', 'Alevín']
const MESOCYCLES = ['Uno', 'Dos', 'Tres']
const REMOVALS: readonly TeamRemoval[] = ['days', 'keep', 'all']

/** All that the coach does. Each step also changes `plan` to what he expects afterwards. */
export function stepsOf(coach: Coach, chance: Chance, plan: Plan): Record<string, () => Promise<unknown>> {
  const { store, sessions, exercises, folders, teams, cards, saving, edits, items } = coach
  const { below, word } = chance
  const host = hostOf(coach)
  const app = { ...host, dataPath: () => TREE, prof: undefined }
  const edit = editorsOf(coach, chance)

  const pickOne = <T>(list: readonly T[]): T => chance.pick(list) ?? impossible()
  const byId = <T extends { readonly id: string }>(list: readonly T[]) =>
    list.toSorted((a, b) => (a.id < b.id ? -1 : 1))
  const aTeam = () => pickOne(teams.visibleTeams())
  const aSession = (isMeant: (id: string) => boolean = () => true) =>
    pickOne(byId(sessions.getSessionStore().saved).filter(({ id }) => isMeant(id)))
  const isPlanned = (id: string) => sessions.placesOfSession(id).length > 0
  /** A planned day that the calendar shows. */
  const aDay = (isMeant: (place: CalendarPlace) => boolean = () => true) =>
    pickOne(
      byId(sessions.getSessionStore().places).filter(
        place => (!place.team || teams.visibleTeams().some(({ n }) => n === place.team)) && isMeant(place),
      ),
    )
  const aFolder = (): Folder => pickOne(byId(folders.getFolderStore().fd.tr))
  const aMesocycle = (team = aTeam()) => ({ team, cycle: pickOne(team.ms) })

  const idOf = (name: string) => teams.allTeams().find(({ n }) => n === name)?.id
  const day = (team: string, date: string) => dayOf(idOf(team), date)
  const sessionsOn = (team: string, date: string) =>
    [...plan.days.values()].filter(other => other.day === day(team, date)).map(({ session }) => session)
  const planSession = (team: string, date: string, session: PlannedSession) =>
    plan.days.set(word(), { day: day(team, date), session: { ...session } })
  const sessionOn = ({ id }: CalendarPlace) => plan.days.get(id)?.session ?? impossible()
  const textsOf = ({ exercises }: PlannedSession) => exercises.map(({ text }) => text).join()

  function forgetTeamDays(id: string): void {
    plan.trashes = true
    for (const [place, { day }] of plan.days) if (day.startsWith(`${id} `)) plan.days.delete(place)
  }

  /**
   * An old backup may bring back days of a removed team. They know only its name, so they belong to the next team that gets
   * this name, be it new or renamed.
   */
  function inheritDays(name: string): void {
    const shown = day(name, '')
    for (const [place, { day, session }] of plan.days)
      plan.days.set(place, { day: day.replace(`(${name}) `, shown), session })
  }

  /** An exercise that the coach writes himself, and often one of the library, too. */
  async function newExercises(): Promise<Block[]> {
    const own = aBlock({ id: word(), name: word(), text: word() })
    const known = byId(exercises.getExerciseStore().exs)
    if (!known.length || below(2)) return [own]
    const { id: xid } = pickOne(known)
    const body = await coach.loadExerciseBody(store, TREE, xid)
    return [own, { ...body, id: word(), xid }]
  }

  async function planNew(team: string, date: string, options = {}): Promise<void> {
    const editor = await edit(undefined, { spot: { team, iso: date, sj: team ? 0 : undefined } })
    editor.add(await newExercises())
    planSession(team, date, await editor.save(plan, options))
    editor.close()
  }

  /** Opens the session of a day from the calendar, and puts what was made of it into the plan. */
  async function rewrite(place: CalendarPlace, work: (editor: OpenEditor) => Promise<PlannedSession>) {
    const session = sessionOn(place)
    const editor = await edit(place.tid, { pid: place.id })
    session.exercises = (await work(editor)).exercises
    editor.close()
  }

  async function importBackup(act: 'add' | 'replace' | 'skip'): Promise<void> {
    const file = await readBackup(coach.backup ?? impossible())
    const answers = { ask: async () => ({ act, all: true }), progress() {} }
    const { ok, text } = await coach.importBackup(store, TREE, file, answers, new AbortController().signal)
    expect(ok, text).toBe(true)
  }

  return {
    async plan() {
      await planNew(aTeam().n, pickOne(DATES))
    },
    async planForNobody() {
      await planNew('', pickOne(DATES))
    },
    async planInFolder() {
      await planNew(aTeam().n, pickOne(DATES), { folder: aFolder().id })
    },
    /** Makes a session that may have a date, but has no team. */
    async writeWithoutTeam() {
      const editor = await edit(undefined, { from: 'dash' })
      editor.add(await newExercises())
      const date = below(2) ? pickOne(DATES) : ''
      editor.moveTo(date)
      const session = await editor.save(plan)
      if (date) planSession('', date, session)
      editor.close()
    },

    /** The session that was on that day stays until the new one is saved. */
    async replaceByNew() {
      const { id: pid, team, date, sj } = aDay()
      const editor = await edit(undefined, { spot: { team, iso: date, sj, old: pid } })
      if (below(2)) {
        editor.add(await newExercises())
        const session = await editor.save(plan)
        plan.days.delete(pid)
        planSession(team, date, session)
      }
      editor.close()
    },
    async pickReadyOne() {
      const [{ n: team }, iso, { id }] = [aTeam(), pickOne(DATES), aSession()]
      const session = plan.sessions.get(id)!
      if (sessionsOn(team, iso).some(other => textsOf(other) === textsOf(session))) impossible()
      coach.calendar.patchCalendarStore({ cpick: { iso, team, sj: 0 } })
      await coach.placePickedSession(app, id)
      planSession(team, iso, session)
    },
    async pickForNobody() {
      const [iso, { id }] = [pickOne(DATES), aSession()]
      if (sessions.placesOfSession(id).some(place => place.date === iso)) impossible()
      coach.calendar.patchCalendarStore({ cpick: { iso, team: '' } })
      await coach.placePickedSession(app, id)
      planSession('', iso, plan.sessions.get(id)!)
    },
    async giveDay() {
      const { id } = aSession(id => !isPlanned(id))
      const chain = coach.chainOfFolder(coach.folderOfSession(id))
      const team = chain?.team ?? aTeam().n
      // An old backup may have brought back the folders of a removed team.
      if (!idOf(team)) impossible()
      // All dates lie between '' and '9'.
      const [from, to] = coach.teamFolderDateRange(chain) ?? ['', '9']
      const date = pickOne(DATES.filter(date => from <= date && date <= to))
      if (sessionsOn(team, date).some(other => textsOf(other) === textsOf(plan.sessions.get(id)!)))
        impossible()
      const editor = await edit(id, { from: 'dash' })
      editor.moveTo(date, team)
      planSession(team, date, await editor.save(plan))
      editor.close()
    },

    async change() {
      await rewrite(aDay(), async editor => {
        editor.write()
        return editor.save(plan)
      })
    },
    async changeFromList() {
      const { id } = aSession()
      const editor = await edit(id, { from: 'dash' })
      editor.write()
      plan.sessions.get(id)!.exercises = (await editor.save(plan)).exercises
      editor.close()
    },
    async changeTwice() {
      await rewrite(aDay(), async editor => {
        editor.write()
        await editor.save(plan)
        editor.write()
        return editor.save(plan)
      })
    },
    async changeAndUndo() {
      const place = aDay()
      const before = textsOf(sessionOn(place))
      await rewrite(place, async editor => {
        editor.write()
        await editor.save(plan)
        editor.undo()
        return editor.save(plan)
      })
      expect(textsOf(sessionOn(place))).toBe(before)
    },

    async moveDay() {
      const [place, date] = [aDay(), pickOne(DATES)]
      const days = sessions.placesOfSession(place.tid).filter(({ team }) => team === place.team)
      if (days.some(other => other.date === date)) impossible()
      // If the session is on several days, the header adds a further one instead of moving it.
      const isFurther = !!place.team && days.length > 1
      const session = sessionOn(place)
      const editor = await edit(place.tid, { pid: place.id })
      editor.moveTo(date, place.team, isFurther)
      await editor.save(plan)
      if (!isFurther) plan.days.delete(place.id)
      const moved = isFurther ? { ...session } : session
      // Not under the place's own id: in another mesocycle the day may share a session, which `joinedDays` would report.
      plan.days.set(place.id + isFurther, { day: day(place.team, date), session: moved })
      if (!isFurther && below(2)) {
        editor.write()
        moved.exercises = (await editor.save(plan)).exercises
      }
      editor.close()
    },
    async moveDayAndUndo() {
      const [place, date] = [aDay(({ tid }) => sessions.placesOfSession(tid).length === 1), pickOne(DATES)]
      if (date === place.date) impossible()
      await rewrite(place, async editor => {
        editor.moveTo(date)
        await editor.save(plan)
        editor.undo()
        return editor.save(plan)
      })
    },

    /** The copy takes the original's place on that day. */
    async saveCopy() {
      const place = aDay()
      const editor = await edit(place.tid, { pid: place.id })
      editor.write()
      const session = await editor.save(plan, { asCopy: true })
      plan.days.set(place.id, { day: day(place.team, place.date), session })
      if (below(2)) {
        editor.undo()
        session.exercises = (await editor.save(plan)).exercises
      }
      editor.close()
    },
    /** A copy made from a list has no day. */
    async saveCopyFromList() {
      const editor = await edit(aSession().id, { from: 'dash' })
      editor.write()
      await editor.save(plan, { asCopy: true })
      editor.close()
    },
    /** The copy gets another day, at once or with the next save. The original keeps its day. */
    async saveCopyForOtherDay() {
      const place = aDay(({ tid, team }) => sessions.placesOfSession(tid).every(other => other.team === team))
      const date = pickOne(DATES)
      if (sessions.placesOfSession(place.tid).some(other => other.date === date)) impossible()
      const editor = await edit(place.tid, { pid: place.id })
      const isAtOnce = !!below(2)
      if (!isAtOnce) await editor.save(plan, { asCopy: true })
      editor.write()
      editor.moveTo(date)
      planSession(place.team, date, await editor.save(plan, { asCopy: isAtOnce }))
      editor.close()
    },

    async copyDay() {
      const [{ team, date }, to] = [aDay(({ team }) => !!team), pickOne(DATES)]
      const there = sessionsOn(team, to).map(textsOf)
      const copied = sessionsOn(team, date)
      if (to === date || copied.some(session => there.includes(textsOf(session)))) impossible()
      await coach.copyDayPlacements(app, { team, iso: date }, to)
      for (const session of copied) planSession(team, to, session)
    },
    async takeOff() {
      const place = aDay()
      await coach.unassign(app, place)
      plan.days.delete(place.id)
    },

    async duplicate() {
      await items.duplicateSession(store, TREE, aSession().id, false)
    },
    async file() {
      const { id } = aSession()
      await coach.sessionCopies.moveSessions(store, TREE, [id], aFolder().id)
    },
    async trash() {
      const { id } = aSession()
      for (const place of sessions.placesOfSession(id)) plan.days.delete(place.id)
      plan.sessions.delete(id)
      await folders.trashItems(store, TREE, 'tr', [id])
    },
    async restore() {
      await coach.trash.restoreItem(store, TREE, 'tr', pickOne(byId(sessions.getSessionStore().trash)).id)
    },
    async newFolder() {
      const [id, name] = [word(), pickOne([...MESOCYCLES, ...TEAM_NAMES])]
      const parent = below(2) ? aFolder().id : undefined
      const folder = { id, name, ...(parent && { parent }) }
      await folders.changeFolders(store, TREE, tree => {
        const tr = [...tree.fd.tr.filter(other => other.id !== id), folder]
        return { ...tree, fd: { ...tree.fd, tr } }
      })
    },
    async moveFolder() {
      await coach.dropInFolder(store, TREE, { w: 'tr', f: true }, [aFolder().id], aFolder().id)
    },
    async dissolveFolder() {
      const { id } = aFolder()
      await folders.changeFolders(store, TREE, tree => withFolderDissolved(tree, 'tr', id))
    },
    async backUp() {
      const [tr, ex] = [sessions.getSessionStore().saved, exercises.getExerciseStore().exs]
      const all = { tr: new Set(tr.map(({ id }) => id)), ex: new Set(ex.map(({ id }) => id)) }
      const { blob } = await coach.backUpSelection(store, TREE, 'Ana', all)
      coach.backup = blob
      await importBackup(pickOne(['replace', 'skip'] as const))
    },
    /** The backup may be old. What was changed since then stays, beside what the backup brings back. */
    async importBackup() {
      await importBackup(pickOne(['add', 'skip'] as const))
      plan.gains = true
    },

    async improveExercise() {
      const { id } = pickOne(byId(exercises.getExerciseStore().exs))
      const opening = { from: 'exlist', id } as const
      const editor = await coach.exerciseEditor.openExerciseEditor({ ...host, opening })
      const end = editor.start()
      const text = word()
      editor.copy.edit(block => ({ ...block, text }))
      await editor.save()
      plan.library.set(id, text)
      const { dialog } = editor.screen.getState()
      if (dialog?.k === 'sync' && below(2)) {
        await coach.updateSessions(store, TREE, dialog.items)
        rewriteUses(plan, id, text)
      }
      end()
    },

    async renameTeam() {
      const { id } = aTeam()
      const n = pickOne(TEAM_NAMES.filter(name => !idOf(name)))
      await saving.saveOwnTeams(teams.allTeams().map(team => (team.id === id ? { ...team, n } : team)))
      inheritDays(n)
    },
    async swapTeamNames() {
      const [first, second] = teams.visibleTeams()
      if (!first || !second) return impossible()
      const names = new Map([
        [first.id, second.n],
        [second.id, first.n],
      ])
      await saving.saveOwnTeams(teams.allTeams().map(team => ({ ...team, n: names.get(team.id) ?? team.n })))
    },
    async addTeam() {
      if (teams.allTeams().length > 2) impossible()
      const [id, n] = [word(), pickOne(TEAM_NAMES.filter(name => !idOf(name)))]
      await saving.saveOwnTeams([...teams.allTeams(), { ...TEAMS[0]!, id, n, ms: [] }])
      inheritDays(n)
    },
    async removeTeam() {
      const team = aTeam()
      if (teams.visibleTeams().length < 2) impossible()
      const choice = pickOne(REMOVALS)
      forgetTeamDays(team.id)
      await cards.withRemoval(team.n, choice, async () =>
        below(2)
          ? !(await saving.setTeamHidden(team.id, true, true))
          : !(await saving.saveOwnTeams(teams.allTeams().filter(({ id }) => id !== team.id))),
      )
    },
    async switchTeam() {
      const { id, hid } = pickOne(teams.allTeams())
      if (!hid && teams.visibleTeams().length < 2) impossible()
      await saving.setTeamHidden(id, !hid)
    },

    async beginSeason() {
      const team = aTeam()
      if (coach.archive.archivedSeasonsOf(team.n).length) impossible()
      const label = nextSeasonLabel(team.t)
      const next = nextSeasonContent(team, label, 'all')
      await coach.replaceSeason(team, label, () =>
        edits.changeTeam(team.n, current => void Object.assign(current, next)),
      )
    },
    async goBackToSeason() {
      const { n } = aTeam()
      await edits.activateSeasonFromCalendar(n, pickOne(coach.archive.archivedSeasonsOf(n)).t)
    },
    async moveBoundary() {
      const { team, cycle } = aMesocycle()
      const target = { team: team.n, k: 'ms', w: pickOne(['a', 'b'] as const), id: cycle.id } as const
      const move = edits.planBoundaryMove(target, pickOne(BOUNDARIES))
      if (move.er) impossible()
      await coach.recordTeamStep('move', move.run)
    },
    async addMesocycle() {
      const [{ n }, from, to] = [aTeam(), pickOne(BOUNDARIES), pickOne(BOUNDARIES)]
      await coach.recordTeamStep('add', () =>
        edits.createMesocycleOnCalendar(n, from, to, pickOne(MESOCYCLES), '#bfd9f2'),
      )
    },
    async renameMesocycle() {
      const { team, cycle } = aMesocycle()
      await coach.recordTeamStep('rename', () =>
        edits.renameMesocycleOnCalendar(team.n, cycle.id, pickOne(MESOCYCLES), ''),
      )
    },
    async removeMesocycle() {
      const { team, cycle } = aMesocycle()
      await coach.recordTeamStep('remove', () => edits.deleteMesocycleOnCalendar(team.n, cycle.id))
    },
    async removeMesocycleWithSessions() {
      const { team, cycle } = aMesocycle()
      plan.trashes = true
      coach.pendingFolderRemovals.set(coach.folderKey(team.n, team.t, cycle.n), 'all')
      await edits.changeTeam(team.n, current => void deleteMesocycle(current, cycle))
    },
    async removeSeason() {
      const { n } = aTeam()
      const { t } = pickOne(coach.archive.archivedSeasonsOf(n))
      coach.archive.deleteArchivedSeason(n, t)
      plan.trashes = true
      const choice = pickOne(['all', 'keep'] as const)
      await coach.frame.queueForTree(store, TREE, () => coach.removeTeamFolder(store, TREE, n, t, '', choice))
    },

    async undo() {
      const before = coach.undoable
      const answer = await coach.undoCalendarSteps(store, TREE)
      if (before) expect(coach.isDoneMessage(answer), answer).toBe(true)
      if (!coach.isDoneMessage(answer)) impossible()
      plan.trashes = true
      plan.days.clear()
      if (before) for (const [id, planned] of before.days) plan.days.set(id, planned)
      else plan.isAnyDay = true
    },
    async redo() {
      if (!coach.isDoneMessage(await coach.redoCalendarStep(store, TREE))) impossible()
      plan.isAnyDay = true
    },

    async leaveOpen() {
      if (coach.open) impossible()
      const place = aDay()
      coach.open = await edit(place.tid, { pid: place.id })
      if (below(2)) return
      coach.open.write()
      coach.open.kill()
    },
    async comeBack() {
      const left = coach.open ?? impossible()
      coach.open = undefined
      const session = left.shown(plan)
      const editor = await left.comeBack()
      if (session) {
        editor.write()
        session.exercises = (await editor.save(plan)).exercises
      }
      editor.close()
    },
  }
}

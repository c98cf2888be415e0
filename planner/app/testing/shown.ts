import type { DraftTeam } from '../../club/base/club-draft.ts'
import { recordOf } from '../../core/base/stored.ts'
import type { Block } from '../../core/blocks/block.ts'
import type { LibraryExercise } from '../../core/exercises/exercise-store.ts'
import { folderAncestry, folderOfItem, type ListKind } from '../../core/folders/folder-tree.ts'
import { blocksOf } from '../../core/sessions/session-blocks.ts'
import type { CalendarPlace, SavedSession } from '../../core/sessions/session-store.ts'
import type { ClubIdentity, ClubInfo } from '../../core/teams/club-sections.ts'
import { type KitsAndStaff, normalizeKitsAndStaff } from '../../core/teams/team-model.ts'
import { type Planner, TREE } from './planner.ts'

/**
 * For tests: what the planner shows on a device. The keys are paths: each entry has one ("session t1/b2"), and so has each
 * of its fields ("session t1/b2.dur"). Empty fields are left out.
 */
export type Shown = Map<string, unknown>

export function isBelow(key: string, path: string): boolean {
  return key.startsWith(path) && ['.', '/'].includes(key[path.length]!)
}

export function drop(shown: Shown, path: string): void {
  for (const key of shown.keys()) if (key === path || isBelow(key, path)) shown.delete(key)
}

function put(shown: Shown, path: string, fields: object): void {
  shown.set(path, true)
  for (const [field, value] of Object.entries(fields)) if (value) shown.set(`${path}.${field}`, value)
}

export function putBlocks(shown: Shown, path: string, blocks: readonly Block[]): void {
  for (const { id, name, dur, text, vars } of blocks) put(shown, `${path}/${id}`, { name, dur, text, vars })
  const order = blocks.map(({ id }) => id)
  shown.set(`${path}.order`, order)
}

export function putBody(shown: Shown, id: string, { text, vars, setup }: Block): void {
  put(shown, `exercise ${id}`, { text, vars, setup })
}

/** A copy that was made for a team's folder counts as the session that it was made from. */
export function putPlace(shown: Shown, planner: Planner, place: Omit<CalendarPlace, 'sj'>): void {
  const { id, tid, date, ts, te, fc } = place
  const { saved, trash } = planner.sessions.getSessionStore()
  const session = [...saved, ...trash].find(session => session.id === tid)?.tcopy ?? tid
  put(shown, `place ${id}`, { session, date, team: teamId(place.team), ts, te, fc })
}

/** Team ids by every name that a team has had: a device that missed a rename may still show the old name on some days. */
const idsByName = new Map<string, string>()
const teamId = (name: string) => idsByName.get(name) ?? name

export function putTeam(shown: Shown, { id, ms, s, off = [], ...team }: DraftTeam): void {
  const { n, m, p, k, hid, t, ta, tb } = team
  idsByName.set(n, id!)
  put(shown, `team ${id}`, { n, m, p, k, hid, t, ta, tb })
  for (const { id: cycle, n, a, b, c } of ms) put(shown, `team ${id}/ms ${cycle}`, { n, a, b, c })
  for (const { c, a, b, d } of s) put(shown, `team ${id}/s ${c}`, { a, b, d: d.join() })
  for (const day of off) put(shown, `team ${id}/off ${day}`, {})
}

export function putKitsOrStaff(shown: Shown, path: string, list: KitsAndStaff['kits' | 'ct']): void {
  for (const { n, ...fields } of list) put(shown, `${path} ${n}`, fields)
}

export function putClub(shown: Shown, club: ClubIdentity | null, info: Omit<ClubInfo, 'eq'>): void {
  const { sg, web, en, cp = [] } = info
  put(shown, 'club', { name: club?.name, c1: club?.c1, c2: club?.c2, sg, web, en })
  for (const { n, ...fields } of cp) put(shown, `club/cp ${n}`, fields)
}

/** Lists, folders, calendar, teams and club. */
export function readShown(planner: Planner): Shown {
  const shown: Shown = new Map()
  const folders = planner.folders.getFolderStore()
  const pathOf = (kind: ListKind, id: string) => folderAncestry(folders, kind, id)
  const putItem = (kind: ListKind, path: string, item: SavedSession | LibraryExercise, fields: object) => {
    const { fav, ccol, mo, delAt } = item
    const [, season] = pathOf(kind, folderOfItem(folders, kind, item.id))
    const folder = pathOf(kind, folderOfItem(folders, kind, item.id)).at(-1)
    put(shown, `${path} ${item.id}`, {
      ...fields,
      ...{ fav, ccol, mo: mo !== undefined && `${mo}`, trashed: !!delAt },
      folder: !folder?.auto && folder?.id,
      season: season?.auto && season.name,
    })
  }

  for (const team of planner.teams.allTeams()) putTeam(shown, team)
  for (const session of sessionsOf(planner)) putItem('tr', 'session', session, { name: session.title })
  for (const exercise of exercisesOf(planner)) {
    const { name, type, dur } = exercise
    putItem('ex', 'exercise', exercise, { name, type, dur })
  }
  for (const kind of ['tr', 'ex'] as const)
    for (const { id, name, parent, col, auto } of folders.fd[kind])
      if (!auto) put(shown, `folder ${kind} ${id}`, { name, parent, col })
  for (const place of planner.sessions.getSessionStore().places) putPlace(shown, planner, place)
  for (const [key, text] of planner.calendar.getCalendarStore().wk) {
    const { name, date } = planner.goals.parseGoalKey(key)!
    for (const line of text.split('\n')) if (line) put(shown, `note ${teamId(name)} ${date}/${line}`, {})
  }
  for (const [team, seasons] of planner.archive.seasonArchive.getState().eq)
    for (const { t } of seasons) put(shown, `past ${teamId(team)} ${t}`, {})
  putClub(shown, planner.club.clubIdentity(), planner.club.clubInfo())
  return shown
}

/** All sessions but the copies that were made for teams' folders. */
function sessionsOf({ sessions }: Planner): SavedSession[] {
  const { saved, trash } = sessions.getSessionStore()
  return [...saved, ...trash].filter(session => !session.tcopy)
}

function exercisesOf({ exercises }: Planner): LibraryExercise[] {
  const { exs, trash } = exercises.getExerciseStore()
  return [...exs, ...trash]
}

/**
 * Lists, folders, calendar, teams and club, and also what only open screens show: the exercises' texts, kits and staff, read
 * from the cloud.
 */
export async function readStored(planner: Planner): Promise<Shown> {
  const shown = readShown(planner)
  const read = async (path: string) =>
    recordOf((await planner.store.doc(`${TREE}/${path}`).getToldByServer()).data())
  for (const { id } of sessionsOf(planner)) {
    const { docs } = await planner.store.doc(`${TREE}/saved/${id}`).collection('blocks').getToldByServer()
    putBlocks(shown, `session ${id}`, blocksOf(docs))
  }
  for (const { id } of exercisesOf(planner)) putBody(shown, id, (await read(`exb/${id}`)) as unknown as Block)
  for (const { id } of planner.teams.allTeams()) {
    const { kits, ct } = normalizeKitsAndStaff(await read(`opts/eqx_${id}`))
    putKitsOrStaff(shown, `kits ${id}`, kits)
    putKitsOrStaff(shown, `ct ${id}`, ct)
  }
  return shown
}

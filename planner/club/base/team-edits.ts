import { isHexColour } from '../../../common/text.ts'
import { shortTextOf } from '../../core/base/stored.ts'
import { saveOwnTeams } from '../../core/teams/save-teams.ts'
import {
  MAX_DAYS_OFF,
  MAX_MESOCYCLES,
  MESOCYCLE_NAME_LENGTH,
  type Team,
} from '../../core/teams/team-model.ts'
import { refusalOf } from '../../core/teams/team-refusals.ts'
import { allTeams } from '../../core/teams/team-store.ts'
import { formatDayMonth } from '../../core/time/dates.ts'
import { type Mesocycle, seasonPart } from '../../core/time/seasons.ts'
import { archivedSeasonsOf } from './season-archive.ts'
import { replaceSeason } from './season-change.ts'
import { clampDate, deleteMesocycle, mesocycleName, newMesocycle } from './season-rules.ts'

/**
 * The changes that coaches make to a team in the calendar, which identifies it by its exact name. A change shows at once.
 * Its promise settles when it is stored, with an empty text, or with the reason why it wasn't.
 */

const NO_TEAM = 'No se encontró el equipo.'
const NO_MESOCYCLE = 'No se encontró el mesociclo.'
const NO_NAME = 'Escribe el nombre del mesociclo.'
const END_BEFORE_START = 'El final no puede ser anterior al inicio del mesociclo.'

/** Saves what `change` does to a copy of the team, unless `change` returns a reason why that isn't possible. */
export async function changeTeam(name: string, change: (team: Team) => string | undefined): Promise<string> {
  // The list must include hidden teams: saving it deletes those that are missing.
  const teams = structuredClone(allTeams())
  const team = teams.find(({ n }) => n === name)
  if (!team) return NO_TEAM
  return change(team) || refusalOf(() => saveOwnTeams(teams))
}

export interface BoundaryMoveTarget {
  readonly team: string
  /** Which date moves: the season's or a mesocycle's (`k`), its start or its end (`w`). */
  readonly k: 't' | 'ms'
  readonly w: 'a' | 'b'
  readonly id?: string
}

interface MoveEffects {
  /** Why the move is not possible; else empty. */
  readonly er: string
  /** The names of the mesocycles that the move shortens. */
  readonly short: string[]
  /** The names of the mesocycles that the move deletes. */
  readonly del: string[]
}

export interface BoundaryMovePlan extends MoveEffects {
  /** Makes the move, on the team's current data: they may have changed since the plan was made. */
  run(): Promise<string>
}

export function planBoundaryMove(target: BoundaryMoveTarget, date: string): BoundaryMovePlan {
  const move = (team: Team) => (target.k === 't' ? moveSeason : moveMesocycle)(team, target, date)
  const team = allTeams().find(({ n }) => n === target.team)
  return {
    ...(team ? move(structuredClone(team)) : onlyMessage(NO_TEAM)),
    run: () => changeTeam(target.team, current => move(current).er),
  }
}

function moveSeason(team: Team, { w }: BoundaryMoveTarget, date: string): MoveEffects {
  team[w === 'a' ? 'ta' : 'tb'] = date
  const { ta, tb } = team
  if (tb < ta) return onlyMessage('El final de la temporada debe ser posterior al inicio.')
  const outside = team.ms.filter(({ a, b }) => b < ta || a > tb)
  for (const cycle of outside) deleteMesocycle(team, cycle)
  const crossing = team.ms.filter(({ a, b }) => a < ta || b > tb)
  for (const cycle of crossing)
    Object.assign(cycle, { a: clampDate(team, cycle.a), b: clampDate(team, cycle.b) })
  return { er: '', short: crossing.map(mesocycleName), del: outside.map(mesocycleName) }
}

function moveMesocycle(team: Team, { w, id }: BoundaryMoveTarget, date: string): MoveEffects {
  const cycle = findMesocycle(team, id)
  if (!cycle) return onlyMessage(NO_MESOCYCLE)
  cycle[w] = date
  if (cycle.b < cycle.a)
    return onlyMessage(
      w === 'a' ? 'El inicio no puede ser posterior al final del mesociclo.' : END_BEFORE_START,
    )
  const isInside = cycle.a >= team.ta && cycle.b <= team.tb
  return onlyMessage(isInside ? '' : `Esa fecha queda fuera de la temporada (${seasonSpan(team)}).`)
}

export function createMesocycleOnCalendar(
  teamName: string,
  a: string,
  b: string,
  name: string,
  colour: string,
): Promise<string> {
  return changeTeam(teamName, team => {
    const n = shortTextOf(name, MESOCYCLE_NAME_LENGTH)
    if (!n) return NO_NAME
    if (team.ms.length >= MAX_MESOCYCLES) return `Un equipo puede tener hasta ${MAX_MESOCYCLES} mesociclos.`
    if (b < a) return END_BEFORE_START
    if (a < team.ta || b > team.tb) return `Esas fechas quedan fuera de la temporada (${seasonSpan(team)}).`
    team.ms.push({ ...newMesocycle(team), n, a, b, ...(isHexColour(colour) && { c: colour }) })
  })
}

export function renameMesocycleOnCalendar(
  teamName: string,
  id: string,
  name: string,
  colour: string,
): Promise<string> {
  return changeTeam(teamName, team => {
    const cycle = findMesocycle(team, id)
    if (!cycle) return NO_MESOCYCLE
    cycle.n = shortTextOf(name, MESOCYCLE_NAME_LENGTH)
    if (!cycle.n) return NO_NAME
    if (isHexColour(colour)) cycle.c = colour
  })
}

export function deleteMesocycleOnCalendar(teamName: string, id: string): Promise<string> {
  return changeTeam(teamName, team => {
    const cycle = findMesocycle(team, id)
    if (!cycle) return NO_MESOCYCLE
    deleteMesocycle(team, cycle)
  })
}

export function toggleDayOff(teamName: string, date: string): Promise<string> {
  return changeTeam(teamName, team => {
    const { off = [] } = team
    const wasOff = off.includes(date)
    if (!wasOff && off.length >= MAX_DAYS_OFF) return 'Hay demasiados días libres marcados.'
    team.off = wasOff ? off.filter(day => day !== date) : [...off, date]
  })
}

export async function activateSeasonFromCalendar(teamName: string, label: string): Promise<string> {
  const team = allTeams().find(({ n }) => n === teamName)
  if (!team) return NO_TEAM
  const season = archivedSeasonsOf(teamName).find(({ t }) => t === label)
  if (!season) return 'No se encontró esa temporada.'
  return replaceSeason(team, label, () =>
    changeTeam(teamName, current => void Object.assign(current, seasonPart(season))),
  )
}

function findMesocycle(team: Team, id: string | undefined): Mesocycle | undefined {
  return team.ms.find(cycle => cycle.id === id)
}

function onlyMessage(er: string): MoveEffects {
  return { er, short: [], del: [] }
}

function seasonSpan({ ta, tb }: Team): string {
  return `${formatDayMonth(ta)} – ${formatDayMonth(tb)}`
}

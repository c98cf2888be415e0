import type { AppContext } from '../../core/profile/context.ts'
import { setTeamHidden } from '../../core/teams/save-teams.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { coachClubTeam, dropClubTeam } from '../../core/teams/team-sync.ts'
import { teamUsage } from '../../library/filing/team-usage.ts'
import { popOutcome } from '../../shell/dialogs/toast.ts'
import { archivedSeasonCount } from '../base/season-archive.ts'

/** Changes which club teams the coach coaches, and which teams are switched on. */

type App = Pick<AppContext, 'prof' | 'datap' | 'setTeams'>

export async function startCoaching(app: App, clubTeamId: string): Promise<void> {
  const isAdded = await noteInProfile(app, coachClubTeam(clubTeamId))
  popOutcome(isAdded ? '' : 'No se pudo añadir el equipo', 'Equipo añadido')
}

/** Turns the club team into a team of the coach's own. Returns an empty text, or why that failed. */
export async function stopCoaching(app: App, clubTeamId: string): Promise<string> {
  return (await noteInProfile(app, dropClubTeam(clubTeamId))) ? '' : 'No se pudo dejar el equipo'
}

async function noteInProfile(
  { prof, datap, setTeams }: App,
  change: Promise<string | string[]>,
): Promise<boolean> {
  try {
    const coached = await change
    if (typeof coached === 'string') return false
    await setTeams((datap ?? prof)!.id, coached)
    return true
  } catch {
    return false
  }
}

/** Whether the team has anything stored: switching it off then asks what to do with that. */
export function teamHasContent({ n, s, ms, off = [] }: Team): boolean {
  const { folders, days } = teamUsage(n)
  return s.length + ms.length + off.length + archivedSeasonCount(n) + folders.length + days > 0
}

export async function showTeam({ id, n }: Team): Promise<void> {
  popOutcome(await setTeamHidden(id, false), `«${n}» ya sale en el horario y en el calendario`)
}

export async function hideEmptyTeam({ id, n }: Team): Promise<void> {
  popOutcome(await setTeamHidden(id, true), `«${n}» apagado: ya no sale en el horario ni en el calendario`)
}

import type { BoundaryMoveTarget } from '../../club/base/team-edits.ts'
import type { Team } from '../../core/teams/team-model.ts'
import type { Mesocycle } from '../../core/time/seasons.ts'
import { teamColour } from '../../shell/display/folder-look.ts'
import { contains, overlaps, type Period } from './periods.ts'

/** The start or the end of a season or of a mesocycle. */
export interface BoundaryMarker extends BoundaryMoveTarget {
  /** "Inicio de temporada", "Fin 2ª vuelta" */
  readonly t: string
  readonly iso: string
  readonly c: string
  /** The text in two parts: "Inicio" or "Fin", and of what. */
  readonly a: string
  readonly n: string
}

const EDGES = { a: 'Inicio', b: 'Fin' } as const

export function seasonMarker(team: Team, w: 'a' | 'b'): BoundaryMarker {
  const [a, iso] = [EDGES[w], w === 'a' ? team.ta : team.tb]
  return { team: team.n, k: 't', w, t: `${a} de temporada`, iso, c: teamColour(team), a, n: 'Temporada' }
}

export function mesocycleMarker(team: Team, mesocycle: Mesocycle, w: 'a' | 'b'): BoundaryMarker {
  const { id, n, c, [w]: iso } = mesocycle
  return { team: team.n, k: 'ms', w, id, t: `${EDGES[w]} ${n}`, iso, c, a: EDGES[w], n }
}

/** The teams' markers that fall in the period, by date. */
export function boundaryMarkers(teams: readonly Team[], period: Period): BoundaryMarker[] {
  return teams
    .flatMap(team => [
      seasonMarker(team, 'a'),
      ...team.ms.flatMap(cycle => [mesocycleMarker(team, cycle, 'a'), mesocycleMarker(team, cycle, 'b')]),
      seasonMarker(team, 'b'),
    ])
    .filter(marker => contains(period, marker.iso))
    .sort((one, other) => one.iso.localeCompare(other.iso))
}

/** "Pret." for "Pretemporada", where a cell has little room. */
export function shortMarkName(text: string): string {
  const name = text.trim()
  return name.length > 6 ? `${name.slice(0, 4)}.` : name
}

export interface TeamMesocycle {
  readonly team: Team
  readonly mesocycle: Mesocycle
}

export function mesocyclesIn(teams: readonly Team[], period: Period): TeamMesocycle[] {
  return teams.flatMap(team =>
    team.ms
      .filter(mesocycle => mesocycle.a && overlaps(mesocycle, period))
      .map(mesocycle => ({ team, mesocycle })),
  )
}

export function isDayOff(teams: readonly Team[], date: string): boolean {
  return teams.some(team => team.off?.includes(date))
}

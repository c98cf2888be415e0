import { archivedSeasonsOf, seasonArchive } from '../../club/base/season-archive.ts'
import { sameName } from '../../core/base/text.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { getFolderStore } from '../../core/folders/folder-store.ts'
import { type Folder, folderAncestry, folderOfItem } from '../../core/folders/folder-tree.ts'
import { placesOfSession } from '../../core/sessions/session-store.ts'
import { readTeamStore, teamsMayBeOld, visibleTeams } from '../../core/teams/team-store.ts'
import { findTeamByName, mesocycleAt, seasonAt, seasonBounds, seasonOf } from '../../core/time/seasons.ts'

/** A team's sessions lie in a chain of automatic folders: team › season › mesocycle. The last two may be empty. */
export interface TeamChain {
  readonly team: string
  readonly ses: string
  readonly mes: string
}

/** The chain that a session folder lies in. */
export function chainOfFolder(folderId: string): TeamChain | undefined {
  return chainOfPath(folderAncestry(getFolderStore(), 'tr', folderId))
}

/** The chain of a folder; `path` has all folders from the top level down to it. */
export function chainOfPath(path: readonly Folder[]): TeamChain | undefined {
  let chain: TeamChain = { team: '', ses: '', mes: '' }
  for (const { auto, name, team = '' } of path) {
    if (auto === 'team') chain = { team: team || name, ses: '', mes: '' }
    if (auto === 'season') chain = { team: chain.team || team, ses: name, mes: '' }
    if (auto === 'meso') chain = { ...chain, team: chain.team || team, mes: name }
  }
  return chain.team ? chain : undefined
}

export function folderOfSession(sessionId: string): string {
  return folderOfItem(getFolderStore(), 'tr', sessionId)
}

/** The team in whose chain a session lies; empty outside all chains. */
export function teamOfSession(sessionId: string): string {
  return chainOfFolder(folderOfSession(sessionId))?.team ?? ''
}

/** Season label and mesocycle name of a team on a date; empty where the date lies in none. */
export function teamChainNames(teamName: string, date: string): { s: string; m: string } {
  const season = seasonAt(findTeamByName(visibleTeams(), teamName), archivedSeasonsOf(teamName), date)
  if (!season) return { s: '', m: '' }
  const { t, ta, tb } = season
  return {
    // A season without a label is called by its years, such as "2025-26".
    s: t || seasonOf(ta && ta <= date && date <= tb ? ta : date),
    m: mesocycleAt(season, date)?.n ?? '',
  }
}

/** Waits for the season archive, without which past dates lie in no season. Returns whether it could be read. */
export async function waitForPastSeasons(store: CloudStore, tree: string): Promise<boolean> {
  if (!knowsPastSeasons(tree)) await seasonArchive.load(tree, store).catch(() => {})
  return knowsPastSeasons(tree)
}

const knowsPastSeasons = (tree: string) =>
  seasonArchive.getState().loaded && seasonArchive.getState().tree === tree

/**
 * Reads the teams and the season archive again, and returns whether that worked. Call this before you move sessions: if
 * another device has begun a new season, days of that season, or of the one before, would seem to lie in none.
 */
export async function readLatestSeasons(store: CloudStore, tree: string): Promise<boolean> {
  try {
    await readTeamStore()
    await seasonArchive.refresh(tree, store)
    return knowsPastSeasons(tree) && !teamsMayBeOld()
  } catch {
    return false
  }
}

export function hasTeamPlacement(sessionId: string): boolean {
  return placesOfSession(sessionId).some(place => place.team.trim())
}

/** Whether the folders are the same, or lie in the same chain: a plain folder belongs to the chain that it lies in. */
export function sameTeamFolder(a: string, b: string): boolean {
  const chain = chainOfFolder(b)
  return a === b || (!!chain && folderMatchesTeam(a, chain.team, chain.ses, chain.mes))
}

export function folderMatchesTeam(folderId: string, team: string, season = '', mesocycle = ''): boolean {
  const chain = chainOfFolder(folderId)
  return !!chain && sameName(chain.team, team) && chain.ses === season && sameName(chain.mes, mesocycle)
}

/** The dates that a session of the chain may take; a chain without a season sets no limit. */
export function teamFolderDateRange(chain: TeamChain | undefined): [first: string, last: string] | undefined {
  const team = findTeamByName(visibleTeams(), chain?.team)
  if (!chain?.ses || !team) return undefined
  const season = [team, ...archivedSeasonsOf(team.n)].find(({ t }) => t === chain.ses)
  const mesocycle = chain.mes ? season?.ms.find(({ n }) => sameName(n, chain.mes)) : undefined
  if (mesocycle?.a && mesocycle.b) return [mesocycle.a, mesocycle.b]
  const [first, last] = seasonBounds(chain.ses)
  return [season?.ta || first, season?.tb || last]
}

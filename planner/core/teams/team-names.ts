import { sameJson } from '../base/same-json.ts'
import { filled, listOf, recordOf, textOf } from '../base/stored.ts'
import { idText } from '../base/text.ts'
import type { CloudStore } from '../cloud/store.ts'
import { type Mesocycle, teamNameKey } from '../time/seasons.ts'
import { teamDocPath } from './team-docs.ts'
import type { Team } from './team-model.ts'

/**
 * Days, notes and folders know their team by its name. For those that miss a renaming, each former name has a document
 * that says which team had it last, and what its season and mesocycles were called. The list of teams can't hold this: a
 * device that was offline may replace that list.
 */
export interface NotedTeam extends Pick<Team, 'id'>, Partial<Pick<Team, 't' | 'ta'>> {
  readonly ms?: readonly NotedMesocycle[]
  /** Set when the team is removed: what becomes of its folders and sessions (`TeamRemoval`). Some may still be left. */
  readonly gone?: string
  /** This device didn't have the record yet: the device that wrote it may still be renaming days and folders. */
  readonly isNews?: boolean
}

export interface NotedMesocycle extends Pick<Mesocycle, 'id' | 'n'> {
  /** Set when the mesocycle is removed: what becomes of its sessions (`FolderRemoval`). */
  readonly gone?: string
}

/** A text for comparisons: it is the same for teams whose folders have the same names. */
export function namesOf(
  teams: readonly (Pick<Team, 'n' | 't'> & { ms: readonly { n: string }[] })[],
): string {
  return JSON.stringify(teams.map(({ n, t, ms }) => [n, t, ms.map(mesocycle => mesocycle.n)]))
}

/** Records whose names these are. Call this before you write a change by which a team gives up or takes a name. */
export async function noteTeamNames(
  store: CloudStore,
  tree: string,
  teams: readonly (NotedTeam & Pick<Team, 'n'>)[],
): Promise<void> {
  const noteOf = ({ id, t, ta, ms, gone }: NotedTeam) => ({
    id,
    ...filled({ t, ta, gone, ms: ms?.map(({ id, n, gone }) => ({ id, n, ...filled({ gone }) })) }),
  })
  await Promise.all(teams.map(team => store.doc(pathOf(tree, team.n)).set(noteOf(team))))
}

/** The team that last had a name, as it was then; with an empty id if that isn't known. */
export async function teamOnceNamed(store: CloudStore, tree: string, name: string): Promise<NotedTeam> {
  const doc = store.doc(pathOf(tree, name))
  const known = await doc.getFromCache().catch(() => undefined)
  const note = await doc.get().catch(() => undefined)
  const { id, t, ta, ms, gone } = recordOf(note?.data())
  const cycles = listOf(ms)
    .map(recordOf)
    .map(({ id, n, gone }) => ({ id: textOf(id), n: textOf(n), ...filled({ gone: textOf(gone) }) }))
  return {
    id: textOf(id),
    isNews: !sameJson(known?.data(), note?.data()),
    ...filled({ t: textOf(t), ta: textOf(ta), gone: textOf(gone) }),
    ...(!!ms && { ms: cycles }),
  }
}

function pathOf(tree: string, name: string): string {
  return teamDocPath(tree, `eqn_${idText(teamNameKey(name))}`)
}

import { sameJson } from '../base/same-json.ts'
import { listOf, recordOf, textOf, withoutEmpty } from '../base/stored.ts'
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
export interface RecordedTeam extends Pick<Team, 'id'>, Partial<Pick<Team, 't' | 'ta'>> {
  readonly ms?: readonly RecordedMesocycle[]
  /** Set when the team is removed: what becomes of its folders and sessions (`TeamRemoval`). Some may still be left. */
  readonly gone?: string
  /** This device didn't have the record yet: the device that wrote it may still be renaming days and folders. */
  readonly isNews?: boolean
}

export interface RecordedMesocycle extends Pick<Mesocycle, 'id' | 'n'> {
  /** Set when the mesocycle is removed: what becomes of its sessions (`FolderRemoval`). */
  readonly gone?: string
}

/** A text for comparisons: it is the same for teams whose folders have the same names. */
export function namesOf(
  teams: readonly (Pick<Team, 'n' | 't'> & { ms: readonly { n: string }[] })[],
): string {
  return JSON.stringify(teams.map(({ n, t, ms }) => [n, t, ms.map(mesocycle => mesocycle.n)]))
}

/** Stores which team has each name. Call this before you write a change by which a team gives up or takes a name. */
export async function recordTeamNames(
  store: CloudStore,
  tree: string,
  teams: readonly (RecordedTeam & Pick<Team, 'n'>)[],
): Promise<void> {
  const documentOf = ({ id, t, ta, ms, gone }: RecordedTeam) => ({
    id,
    ...withoutEmpty({
      t,
      ta,
      gone,
      ms: ms?.map(({ id, n, gone }) => ({ id, n, ...withoutEmpty({ gone }) })),
    }),
  })
  await Promise.all(teams.map(team => store.doc(pathOf(tree, team.n)).set(documentOf(team))))
}

/** The team that last had a name, as it was then; with an empty id if that isn't known. */
export async function teamOnceNamed(store: CloudStore, tree: string, name: string): Promise<RecordedTeam> {
  const doc = store.doc(pathOf(tree, name))
  const cached = await doc.getFromCache().catch(() => undefined)
  const stored = await doc.get().catch(() => undefined)
  const { id, t, ta, ms, gone } = recordOf(stored?.data())
  const cycles = listOf(ms)
    .map(recordOf)
    .map(({ id, n, gone }) => ({ id: textOf(id), n: textOf(n), ...withoutEmpty({ gone: textOf(gone) }) }))
  return {
    id: textOf(id),
    isNews: !sameJson(cached?.data(), stored?.data()),
    ...withoutEmpty({ t: textOf(t), ta: textOf(ta), gone: textOf(gone) }),
    ...(!!ms && { ms: cycles }),
  }
}

function pathOf(tree: string, name: string): string {
  return teamDocPath(tree, `eqn_${idText(teamNameKey(name))}`)
}

import { recordOf, textOf } from '../base/stored.ts'
import { idText } from '../base/text.ts'
import type { CloudStore } from '../cloud/store.ts'
import { teamNameKey } from '../time/seasons.ts'
import { teamDocPath } from './team-docs.ts'

/**
 * Days, notes and folders know their team by its name. For those that miss a rename, each name of a renamed team is a
 * document that tells whose it was last. In the list of teams it would be lost with the rename, when a device that was
 * offline replaces that list.
 */

interface Named {
  readonly id: string
  readonly n: string
}

/** To be called before the list itself is written. */
export async function noteTeamNames(
  store: CloudStore,
  tree: string,
  before: readonly Named[],
  after: readonly Named[],
): Promise<void> {
  const renamed = after.filter(({ id, n }) => before.some(was => was.id === id && was.n !== n))
  const former = before.filter(({ id }) => renamed.some(team => team.id === id))
  // The new names come last: teams may have exchanged theirs.
  const owners = new Map([...former, ...renamed].map(({ id, n }) => [pathOf(tree, n), id]))
  await Promise.all([...owners].map(([path, id]) => store.doc(path).set({ id })))
}

/** The id of the team that last had a name; empty where nobody knows. */
export async function teamOnceNamed(store: CloudStore, tree: string, name: string): Promise<string> {
  const note = await store
    .doc(pathOf(tree, name))
    .get()
    .catch(() => undefined)
  return textOf(recordOf(note?.data()).id)
}

function pathOf(tree: string, name: string): string {
  return teamDocPath(tree, `eqn_${idText(teamNameKey(name))}`)
}

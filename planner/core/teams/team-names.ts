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

/** To be called before anything is written by which a name is given up or taken. */
export async function noteTeamNames(
  store: CloudStore,
  tree: string,
  teams: readonly { readonly id: string; readonly n: string }[],
): Promise<void> {
  await Promise.all(teams.map(({ id, n }) => store.doc(pathOf(tree, n)).set({ id })))
}

/** The id of the team that last had a name; empty where nobody knows. */
export async function teamOnceNamed(
  store: CloudStore,
  tree: string,
  name: string,
  read: 'get' | 'getFromCache' = 'get',
): Promise<string> {
  const note = await store
    .doc(pathOf(tree, name))
    [read]()
    .catch(() => undefined)
  return textOf(recordOf(note?.data()).id)
}

function pathOf(tree: string, name: string): string {
  return teamDocPath(tree, `eqn_${idText(teamNameKey(name))}`)
}

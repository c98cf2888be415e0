import { updateShown } from '../cloud/update-doc.ts'
import { folderStore } from '../folders/folder-store.ts'
import { adminTreePath } from '../profile/account-docs.ts'
import { type Mesocycle, teamNameKey } from '../time/seasons.ts'
import { mergeEntries, mergeFields } from '../trees/list-changes.ts'
import { boundCloud, deleteTeamDoc, reasonOf, teamDocPath } from './team-docs.ts'
import {
  addClubTeamEntry,
  applyTeamEdits,
  editClubTeamEntry,
  findOwnTeam,
  type ListedTeam,
  mergedTeamLists,
  mergedTeams,
  sameTeams,
  TEAM_NOT_FOUND,
} from './team-lists.ts'
import {
  type ClubTeamList,
  normalizeClubTeamList,
  normalizeOwnTeamList,
  normalizeTeamSeason,
  type OwnTeamList,
  type Team,
  type TeamBasics,
} from './team-model.ts'
import { recordTeamNames } from './team-names.ts'
import { clubRefusal, refusal } from './team-refusals.ts'
import { allTeams, getTeamStore, teamStore } from './team-store.ts'

/** Saving the lists of teams. Each change returns an empty text, or the sentence that says why nothing was changed. */

/**
 * `sync` is called at every change of the teams, to make the same change in the folders, on the calendar and in the archive
 * of seasons. It writes nothing before `saved` settles, nor if that fails.
 */
export const teamSync: {
  sync?: (
    before: readonly ListedTeam[],
    after: readonly ListedTeam[],
    saved?: Promise<unknown>,
  ) => Promise<void> | undefined
} = {}

/** `seen` is the list that `made` was edited from. What has changed in the shown list since then stays. */
export async function saveOwnTeamList(made: OwnTeamList, seen = getTeamStore().own): Promise<string> {
  const refused = refusal()
  if (refused) return refused
  const { tree } = getTeamStore()
  const merge = (list: OwnTeamList) => mergedTeamLists(list, seen, made)
  const wanted = merge(getTeamStore().own)
  const named = mergedTeams(wanted)
  // A failure does no harm here: these records of former names are only for devices that miss the renaming.
  recordTeamNames(boundCloud(), tree, givingNamesUp(getTeamStore().own, wanted)).catch(() => {})

  const spare = spareNames(allTeams(), named)
  const underSpare = () => allTeams().map(team => ({ ...team, n: spare.get(team.id) ?? team.n }))
  if (spare.size) {
    const failure = await reasonOf(giveSpareNames(tree, underSpare()))
    if (failure) return failure
  }

  const { own } = getTeamStore()
  const before = underSpare()
  const next = merge(own)
  const show = (list = own) => teamStore.show(tree, { own: list })
  const saving = updateShown(
    boundCloud(),
    teamDocPath(tree, 'equipos'),
    { seen: own, made: next, show, isVital: givingNamesUp(own, next).length > 0 },
    stored => ({ ...merge(normalizeOwnTeamList(stored)), t: Date.now() }),
  )
  // Called before a screen sees the new names: else new folders would be made, instead of renaming the old ones.
  teamSync.sync?.(before, allTeams(), saving)
  const failure = await reasonOf(saving)
  // Days, notes and folders get back the names that they had before the temporary ones.
  if (failure && spare.size && getTeamStore().tree === tree) teamSync.sync?.(before, allTeams())
  return failure
}

/** Teams that are removed, renamed, switched on or off, or give up the name of a season or mesocycle. */
function givingNamesUp(seen: OwnTeamList, made: OwnTeamList): ListedTeam[] {
  return mergedTeams(seen).filter(({ id, n, t, hid, ms }) => {
    const after = findOwnTeam(made, id)
    const isKept = (cycle: Mesocycle) => after?.ms.some(other => other.id === cycle.id && other.n === cycle.n)
    return after?.n !== n || after.t !== t || after.hid !== hid || !ms.every(isKept)
  })
}

/**
 * Temporary names, by team id, for teams whose name is given to another team. Days, notes and folders know their team only
 * by its name. They get the temporary one while the list is stored: so it is clear whose they are, even if the page ends.
 */
function spareNames(before: readonly ListedTeam[], after: readonly ListedTeam[]): Map<string, string> {
  const spare = new Map<string, string>()
  for (const { id, n } of before) {
    const next = after.find(team => team.id === id)
    if (next && after.some(team => team !== next && teamNameKey(team.n) === teamNameKey(n)))
      spare.set(id, `${n} → ${next.n}`)
  }
  return spare
}

async function giveSpareNames(tree: string, renamed: readonly ListedTeam[]): Promise<void> {
  if (!teamSync.sync) return
  await teamSync.sync(allTeams(), renamed)
  // Fails if the coach has left the profile meanwhile: then days and folders didn't get these names.
  folderStore.assertWritable(tree)
}

export async function saveClubTeamList(made: ClubTeamList, refused = clubRefusal()): Promise<string> {
  if (refused) return refused
  const { tree, binding, club: seen } = getTeamStore()
  const show = (club = made) => teamStore.show(tree, { club, clubIsMissing: false })
  const merge = ({ eq, igual }: ClubTeamList): ClubTeamList => ({
    v: 1,
    t: Date.now(),
    eq: mergeEntries(eq, seen.eq, made.eq),
    igual: mergeFields(igual, seen.igual, made.igual),
  })
  return reasonOf(
    updateShown(
      boundCloud(),
      teamDocPath(adminTreePath(binding!.dk), 'eqclub'),
      { seen, made, show },
      stored => merge(normalizeClubTeamList(stored)),
    ),
  )
}

/** Switches a team off or on; `newSeason` begins an empty current season. */
export async function setTeamHidden(id: string, hidden: boolean, newSeason = false): Promise<string> {
  const refused = refusal()
  if (refused) return refused
  const { own } = getTeamStore()
  const team = findOwnTeam(own, id)
  if (!team) return TEAM_NOT_FOUND
  if (!!team.hid === hidden && !newSeason) return ''
  const { hid, off, ...rest } = team
  const next: Team = {
    ...rest,
    ...(hidden && { hid: true }),
    ...(newSeason ? normalizeTeamSeason({}) : off && { off }),
  }
  const replaced = (teams: Team[]) => teams.map(entry => (entry === team ? next : entry))
  return saveOwnTeamList({ ...own, eq: replaced(own.eq), gr: replaced(own.gr) })
}

/** Saves the list as it was edited on the screen. `seen` is the list that the edits began with. */
export async function saveOwnTeams(edited: readonly unknown[], seen = getTeamStore().own): Promise<string> {
  const refused = refusal()
  if (refused) return refused
  const { club, tree, binding } = getTeamStore()
  const { doc, removed } = applyTeamEdits(seen, club, edited)
  if (sameTeams(doc, seen)) return ''
  const failure = await saveOwnTeamList(doc, seen)
  if (failure) return failure
  for (const team of removed) {
    // In the account's main tree, a coached club team uses the club's kits: it has none of its own to delete.
    if (!binding?.root || !team.of) await deleteTeamDoc(teamDocPath(tree, `eqx_${team.id}`))
  }
  return ''
}

/** Returns the new team's id, or why there is none. */
export async function addClubTeam(team: Partial<TeamBasics>): Promise<{ id: string } | string> {
  const added = addClubTeamEntry(getTeamStore().club, team)
  if (typeof added === 'string') return clubRefusal() || added
  return (await saveClubTeamList(added.doc)) || { id: added.id }
}

/** Changes a team in the club's list. The profiles of its coaches take the change over when they are opened. */
export async function editClubTeam(clubTeamId: string, patch: Partial<TeamBasics>): Promise<string> {
  const edited = editClubTeamEntry(getTeamStore().club, clubTeamId, patch)
  return typeof edited === 'string' ? clubRefusal() || edited : saveClubTeamList(edited)
}

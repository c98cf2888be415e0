import { taskQueue } from '../base/pace.ts'
import { stableJson } from '../base/stable-json.ts'
import { recordOf, type StoredRecord } from '../base/stored.ts'
import {
  adminTreePath,
  profilesPath,
  readProfiles,
  readServerProfiles,
  treePath,
} from '../profile/account-docs.ts'
import type { Profile } from '../profile/profile.ts'
import { mergeLists } from '../trees/list-changes.ts'
import { kitsAndStaffOfClubTeam } from './kits-store.ts'
import { splitLegacyClub } from './legacy-club.ts'
import { saveClubTeamList, saveOwnTeamList } from './save-teams.ts'
import { boundCloud, deleteTeamDoc, readServerTeamDoc, teamDocPath, writeTeamDoc } from './team-docs.ts'
import { droppedTeams, newlyCoachedIds, reconcileCoachedTeams, removeClubTeamEntry } from './team-lists.ts'
import type { KitsAndStaff } from './team-model.ts'
import { clubListRefusal, NO_PROFILE, refusalOf } from './team-refusals.ts'
import { coachedClubTeamIds, getTeamStore, readTeamStore, type TeamBinding, teamStore } from './team-store.ts'

/** Loads the teams, and keeps a profile's list in line with the club teams that its coach coaches. */

interface TeamLoad {
  /** The club document in its new form, if `splitClub` has just made it. */
  readonly clubDoc?: StoredRecord
  /** The club teams that the coach coaches, if his stored profile doesn't name any yet: the caller stores them there. */
  readonly teams?: readonly string[]
}

/**
 * Reads the teams of the profile that was opened, and brings its list in line with the club teams that its coach coaches.
 * The list is written only if the server itself has answered: a device's copy may be older than what it would replace.
 */
export async function loadTeamStore(): Promise<TeamLoad> {
  const { binding } = getTeamStore()
  if (!binding) return {}
  await readTeamStore()
  if (!maySync(binding)) return {}

  const clubDoc = binding.actorAdmin ? await splitClub(binding) : undefined
  if (clubDoc) await readTeamStore()
  if (!maySync(binding)) return { clubDoc }

  const { own, coached, club } = getTeamStore()
  // An administrator whose profile doesn't name any club teams yet coaches those in the list.
  const teams = binding.root && !coached && own.ap.length ? own.ap : undefined
  const chosen = teams ?? coached
  if (!chosen) return { clubDoc }
  const moves = [...newlyCoachedIds(chosen, own, club), ...droppedTeams(chosen, own, club)]
  if (moves.length && !(await isLatestChoice(binding))) {
    if (getTeamStore().binding === binding) teamStore.setState({ coached: undefined })
    return { clubDoc }
  }
  // Nobody asked for this change, so a failure isn't shown. It is tried again when the profile is opened the next time.
  await applyChoice(coached => teams ?? coached)
  return { clubDoc, teams }
}

/**
 * Whether the server names the same club teams for the profile as this device. If not, another device has chosen others, and
 * has already changed the profile's list to match.
 */
async function isLatestChoice(binding: TeamBinding): Promise<boolean> {
  const profiles = await readServerProfiles(boundCloud(), binding.dk).catch(() => [])
  const shown = shownProfile(binding, profiles)
  const sorted = (ids: readonly string[] = []) => stableJson([...ids].sort())
  return !!shown && sorted(shown.teams) === sorted(getTeamStore().coached)
}

function shownProfile({ dk, base }: TeamBinding, profiles: readonly Profile[]): Profile | undefined {
  return profiles.find(profile => treePath(dk, profile) === base)
}

/** Whether the profile is still the one shown, and its lists may be written without anybody asking. */
function maySync(binding: TeamBinding): boolean {
  const state = getTeamStore()
  return state.binding === binding && binding.canWrite && state.loaded && state.sure
}

/** Moves teams, kits and staff from an old club document into documents of their own, once an administrator enters. */
async function splitClub(binding: TeamBinding): Promise<StoredRecord | undefined> {
  if (!getTeamStore().clubIsMissing) return undefined
  const path = (name: string) => teamDocPath(adminTreePath(binding.dk), name)
  const old = await readServerTeamDoc(path('club'))
  if (recordOf(old).v === 3) return undefined
  const t = Date.now()
  const { official, mine, common, club } = splitLegacyClub(old)
  const clubDoc = { v: 3, ...club, t }
  const documents: [name: string, document: object | false][] = [
    ['club_antes', !!old && { ...recordOf(old), antes: t }],
    ['eqx_todos', common.kits.length + common.ct.length > 0 && common],
    ['equipos', !!old && mine],
    ['eqclub', official],
    ['club', !!old && clubDoc],
  ]
  for (const [name, document] of documents) {
    const failure = document && (await writeTeamDoc(path(name), document))
    if (failure) throw new Error(failure)
  }
  return clubDoc
}

/** Adds one to the club teams that the coach coaches. Returns them all, to be stored in his profile, or why that failed. */
export function coachClubTeam(clubTeamId: string): Promise<string | string[]> {
  return applyChoice(async coached => [
    ...(await latestChoice(coached)).filter(id => id !== clubTeamId),
    clubTeamId,
  ])
}

export function dropClubTeam(clubTeamId: string): Promise<string | string[]> {
  return applyChoice(async coached => (await latestChoice(coached)).filter(id => id !== clubTeamId))
}

/** Another device may have chosen other teams since, and changed the profile's list with them: both are read again. */
async function latestChoice(coached: readonly string[]): Promise<readonly string[]> {
  const { binding, coachedInProfile: coachedBefore = [] } = getTeamStore()
  if (!binding) return coached
  const [document] = await Promise.all([boundCloud().doc(profilesPath(binding.dk)).get(), readTeamStore()])
  const stored = shownProfile(binding, readProfiles(document.data()).list)?.teams
  return stored ? mergeLists(stored, coachedBefore, coached) : coached
}

const inTurn = taskQueue()

/** Applies one choice of teams after the other: each builds on the one before, which may still be reading kits. */
function applyChoice(
  choose: (coached: readonly string[]) => readonly string[] | Promise<readonly string[]>,
): Promise<string | string[]> {
  const { binding } = getTeamStore()
  const isLeft = () => getTeamStore().binding !== binding
  return inTurn(async () => {
    let coached: string[] = []
    const failure = await refusalOf(async () => {
      if (!isLeft()) coached = [...(await choose(getTeamStore().coached ?? coachedClubTeamIds()))]
      return isLeft() ? NO_PROFILE : syncCoachedTeams(coached)
    })
    return failure || coached
  })
}

/**
 * Adds the club teams that another device has given to the coach while his profile is shown. Teams that the club has
 * renamed get their new names only when the profile is next opened: two open devices would both write them to days, notes
 * and folders.
 */
export async function takeGivenTeams(given: readonly string[]): Promise<void> {
  const { binding } = getTeamStore()
  if (!binding || !given.length) return
  await inTurn(async () => {
    if (getTeamStore().binding !== binding) return
    const coached = await latestChoice(getTeamStore().coached ?? [])
    const still = given.filter(id => coached.includes(id))
    if (maySync(binding)) await syncCoachedTeams(coached, still)
  })
}

/** Brings the shown profile's list in line with the club teams that its coach coaches, or only adds those just `given`. */
async function syncCoachedTeams(coached: readonly string[], given?: readonly string[]): Promise<string> {
  const refused = clubListRefusal()
  const { binding } = getTeamStore()
  if (refused || !binding?.canWrite) return refused
  const kits = await kitsToMove(coached)

  const state = getTeamStore()
  // The profile was left meanwhile. Its list is brought in line when it is entered again.
  if (state.binding !== binding) return ''
  const { doc, changed, left, eqx } = reconcileCoachedTeams({
    mine: state.own,
    teams: coached,
    official: state.club,
    ...(given && { given }),
    admin: state.admin,
    eqxOf: id => kits.get(id),
  })
  for (const { id, of } of left) {
    const kitsAndStaff = kits.get(of)
    if (kitsAndStaff?.kits.length || kitsAndStaff?.ct.length) eqx.set(id, kitsAndStaff)
  }
  for (const [id, kitsAndStaff] of eqx) await writeTeamDoc(teamDocPath(state.tree, `eqx_${id}`), kitsAndStaff)
  if (getTeamStore().binding !== binding) return ''
  const failure = changed ? await saveOwnTeamList(doc) : ''
  if (!failure && getTeamStore().binding === binding) teamStore.setState({ coached })
  return failure
}

/**
 * The kits and staff that are to be copied from club teams into the profile, by club team. A coach gets them when he starts
 * coaching a team, the administrator only when he stops: until then he uses those of the club team.
 */
async function kitsToMove(coached: readonly string[]): Promise<Map<string, KitsAndStaff>> {
  const { binding, own, club } = getTeamStore()
  const moving = binding?.root
    ? droppedTeams(coached, own, club).flatMap(team => team.of ?? [])
    : newlyCoachedIds(coached, own, club)
  const kits = new Map<string, KitsAndStaff>()
  for (const id of moving) kits.set(id, await kitsAndStaffOfClubTeam(id))
  return kits
}

export async function removeClubTeam(clubTeamId: string): Promise<string> {
  const { club, binding } = getTeamStore()
  const failure = (await saveClubTeamList(removeClubTeamEntry(club, clubTeamId))) || (await updateOwnList())
  // The administrator keeps the team as a group, with a copy of these kits and staff. `updateOwnList` makes that copy only
  // while the account's main tree is open: until then they are still needed.
  if (!failure && binding!.root && getTeamStore().coached)
    await deleteTeamDoc(teamDocPath(adminTreePath(binding!.dk), `eqx_${clubTeamId}`))
  return failure
}

/** Brings the shown profile's list in line with the club's list after that has changed. */
async function updateOwnList(): Promise<string> {
  const answer = getTeamStore().coached && (await applyChoice(coached => coached))
  return typeof answer === 'string' ? answer : ''
}

import { adminTreePath } from './account-docs.ts'
import { OFFLINE_NO_DATA_MSG } from './cloud/cloud-error.ts'
import { kitsAndStaffOfClubTeam } from './kits-store.ts'
import { splitLegacyClub } from './legacy-club.ts'
import { recordOf, type StoredRecord } from './stored.ts'
import {
  droppedCarriedTeams,
  editClubTeamEntry,
  newlyCarriedIds,
  reconcileCarriedTeams,
  removeClubTeamEntry,
} from './team-lists.ts'
import type { ClubTeam, KitsAndStaff } from './team-model.ts'
import {
  carriedClubIds,
  clubRefusal,
  deleteTeamDoc,
  getTeamStore,
  isClubUnknown,
  readServerTeamDoc,
  readTeamStore,
  refusal,
  saveClubTeamList,
  saveOwnTeamList,
  type TeamBinding,
  teamDocPath,
  teamStore,
  writeTeamDoc,
} from './team-store.ts'

/** Loading the teams, and keeping a profile's list in line with the club teams that it carries. */

export interface TeamLoad {
  /** The club document in its new form, when it was split just now. */
  readonly clubDoc?: StoredRecord
  /** The club teams that the shown profile carries, when nobody had noted them yet: to be stored in the profile. */
  readonly teams?: readonly string[]
}

/**
 * Reads the teams of the profile that was opened. What follows from them by itself is written only when the server
 * itself has answered: a device's copy may be older than what it would replace.
 */
export async function loadTeamStore(): Promise<TeamLoad> {
  const { binding } = getTeamStore()
  if (!binding) return {}
  await readTeamStore()
  if (!isAtWork(binding)) return {}

  const clubDoc = binding.actorAdmin ? await splitClub(binding) : undefined
  if (clubDoc) await readTeamStore()
  if (!isAtWork(binding)) return { clubDoc }

  const { own, carried } = getTeamStore()
  const teams = binding.root && !carried && own.ap.length ? own.ap : undefined
  const noted = teams ?? carried
  // Nobody asked for it: what fails is done at the next entry.
  if (noted) await syncCarriedTeams(noted).catch(() => {})
  return { clubDoc, teams }
}

/** Whether the profile is still the one shown, and its lists may be written without anybody asking. */
function isAtWork(binding: TeamBinding): boolean {
  const state = getTeamStore()
  return state.binding === binding && binding.canWrite && state.loaded && state.sure
}

/** The first administrator to come gives teams, kits and staff of an old club document documents of their own. */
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

/** Brings the shown profile's list in line with the club teams that it carries. Answers whether it changed. */
export async function syncCarriedTeams(carried: readonly string[]): Promise<boolean> {
  const { binding, own, club } = getTeamStore()
  // Without the club's list, every carried team would seem to have left the club.
  if (!binding?.canWrite || refusal() || isClubUnknown()) return false
  // A team that comes or goes takes the club team's kits and staff along, where it has none of its own.
  const moving = binding.root
    ? droppedCarriedTeams(carried, own, club).flatMap(team => team.of ?? [])
    : newlyCarriedIds(carried, own, club)
  const kits = new Map<string, KitsAndStaff>()
  for (const id of moving) kits.set(id, await kitsAndStaffOfClubTeam(id))

  const state = getTeamStore()
  if (state.binding !== binding) return false
  teamStore.setState({ carried: [...carried] })
  const { doc, changed, left, eqx } = reconcileCarriedTeams({
    mine: state.own,
    teams: carried,
    official: state.club,
    admin: state.admin,
    eqxOf: id => kits.get(id),
  })
  if (!changed) return false
  for (const { id, of } of left) {
    const kitsAndStaff = kits.get(of)
    if (kitsAndStaff?.kits.length || kitsAndStaff?.ct.length) eqx.set(id, kitsAndStaff)
  }
  for (const [id, kitsAndStaff] of eqx) await writeTeamDoc(teamDocPath(state.tree, `eqx_${id}`), kitsAndStaff)
  // Another profile's list may have come meanwhile.
  return getTeamStore().binding === binding && !(await saveOwnTeamList(doc))
}

/** Answers the club teams that the profile carries now, to be stored in the profile, or why nothing changed. */
export function carryClubTeam(clubTeamId: string): Promise<string | string[]> {
  return carry([...others(clubTeamId), clubTeamId])
}

export function dropClubTeam(clubTeamId: string): Promise<string | string[]> {
  return carry(others(clubTeamId))
}

function others(clubTeamId: string): string[] {
  return [...(getTeamStore().carried ?? carriedClubIds())].filter(id => id !== clubTeamId)
}

async function carry(carried: string[]): Promise<string | string[]> {
  const refused = refusal()
  if (refused) return refused
  try {
    await syncCarriedTeams(carried)
    return carried
  } catch {
    return OFFLINE_NO_DATA_MSG
  }
}

/** Changes a team of the club's list; the shown profile's follows at once, the others when they are opened. */
export async function editClubTeam(
  clubTeamId: string,
  patch: Partial<Omit<ClubTeam, 'id'>>,
): Promise<string> {
  const edited = editClubTeamEntry(getTeamStore().club, clubTeamId, patch)
  if (typeof edited === 'string') return clubRefusal() || edited
  return (await saveClubTeamList(edited)) || follow()
}

export async function removeClubTeam(clubTeamId: string): Promise<string> {
  const { club, binding } = getTeamStore()
  const failure = (await saveClubTeamList(removeClubTeamEntry(club, clubTeamId))) || (await follow())
  if (!failure) await deleteTeamDoc(teamDocPath(adminTreePath(binding!.dk), `eqx_${clubTeamId}`))
  return failure
}

async function follow(): Promise<string> {
  const { carried } = getTeamStore()
  const answer = carried && (await carry([...carried]))
  return typeof answer === 'string' ? answer : ''
}

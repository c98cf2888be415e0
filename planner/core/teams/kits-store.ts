import { taskQueue } from '../base/pace.ts'
import { stableJson } from '../base/stable-json.ts'
import { adminTreePath } from '../profile/account-docs.ts'
import { saveClubTeamList } from './save-teams.ts'
import { readTeamDoc, teamDocPath, writeTeamDoc } from './team-docs.ts'
import { copyKitsParts, effectiveKitsAndStaff, findOwnTeam, TEAM_NOT_FOUND } from './team-lists.ts'
import {
  emptyKitsAndStaff,
  type KitsAndStaff,
  type KitsOrStaff,
  normalizeKitsAndStaff,
} from './team-model.ts'
import { clubKitsRefusal, clubRefusal, refusal, refusalOf } from './team-refusals.ts'
import { getTeamStore, teamStore } from './team-store.ts'

/**
 * Kits and staff of the teams. Those of the club's teams are stored in the account's main tree, where all may share one
 * list of kits, or one of staff. A coach's groups, and the club teams that he coaches, have theirs in his profile's tree.
 * Functions that change something return an empty text, or the sentence that says why nothing was changed.
 */

type ChosenParts = Readonly<Record<KitsOrStaff, boolean>>

const PARTS: readonly KitsOrStaff[] = ['kits', 'ct']
const BOTH_PARTS: ChosenParts = { kits: true, ct: true }

/** Kits and staff of a club team: from memory if they were read before, unless a change builds on them (`anew`). */
export async function kitsAndStaffOfClubTeam(clubTeamId: string, anew = false): Promise<KitsAndStaff> {
  const { binding, club } = getTeamStore()
  const load = anew ? read : readOnce
  if (!binding?.dk) return emptyKitsAndStaff()
  const { kits, ct } = club.igual
  const [common, own] = await Promise.all([
    kits || ct ? load(commonPath(adminTree())) : undefined,
    kits && ct ? undefined : load(teamPath(adminTree(), clubTeamId)),
  ])
  return effectiveKitsAndStaff(club, common, own)
}

/** The same for one of the shown profile's teams or groups, or for a club team. */
export async function kitsAndStaffOf(teamId: string, anew = false): Promise<KitsAndStaff> {
  const { own, tree } = getTeamStore()
  const clubTeamId = clubTeamIdOf(teamId)
  if (clubTeamId) return kitsAndStaffOfClubTeam(clubTeamId, anew)
  if (!findOwnTeam(own, teamId)) return emptyKitsAndStaff()
  return (anew ? read : readOnce)(teamPath(tree, teamId))
}

/** To be called when another device has changed a document: reads it again if it was read before. */
export async function reloadKits(path: string): Promise<void> {
  if (getTeamStore().kits.has(path)) await read(path)
}

export async function saveKitsAndStaff(teamId: string, edited: unknown, parts = BOTH_PARTS): Promise<string> {
  const refused = refusal()
  if (refused) return refused
  const { own, tree } = getTeamStore()
  const clubTeamId = clubTeamIdOf(teamId)
  if (clubTeamId) return saveClubTeamKits(clubTeamId, edited, parts)
  if (!findOwnTeam(own, teamId)) return TEAM_NOT_FOUND
  return refusalOf(() => writeParts(teamPath(tree, teamId), normalizeKitsAndStaff(edited), parts))
}

export function copyKitsAndStaff(fromTeamId: string, toTeamId: string, parts?: ChosenParts): Promise<string> {
  return refusalOf(async () => saveKitsAndStaff(toTeamId, await kitsAndStaffOf(fromTeamId), parts))
}

/** Saves the common list of kits and staff, which the club's page shows. */
export async function saveCommonKitsAndStaff(edited: unknown): Promise<string> {
  return refusal() || write(commonPath(getTeamStore().tree), normalizeKitsAndStaff(edited))
}

/** Saves a club team's kits and staff. If all teams share a list that changes here, each of them first gets its own copy. */
export function saveClubTeamKits(clubTeamId: string, edited: unknown, parts = BOTH_PARTS): Promise<string> {
  return inTurn(async () => {
    const refused = clubKitsRefusal()
    if (refused) return refused
    const next = normalizeKitsAndStaff(edited)
    const before = await kitsAndStaffOfClubTeam(clubTeamId)
    const changed = PARTS.filter(
      part =>
        parts[part] && getTeamStore().club.igual[part] && stableJson(next[part]) !== stableJson(before[part]),
    )
    const failure = changed.length && ((await handOut(changed)) || (await setShared(changed, false)))
    if (failure) return failure

    const { igual } = getTeamStore().club
    const path = teamPath(adminTree(), clubTeamId)
    const own = { kits: parts.kits && !igual.kits, ct: parts.ct && !igual.ct }
    return writeParts(path, next, own)
  })
}

/**
 * Makes all club teams share one list of kits or staff, or gives each its own copy again. They share the list of the team
 * `fromClubTeamId`, else the one that they shared before, else that of the first team that has any.
 */
export function setKitsShared(part: KitsOrStaff, shared: boolean, fromClubTeamId = ''): Promise<string> {
  return inTurn(async () => {
    const refused = clubRefusal()
    if (refused || getTeamStore().club.igual[part] === shared) return refused
    return (
      (shared ? await shareFrom(part, fromClubTeamId) : await handOut([part])) || setShared([part], shared)
    )
  })
}

const queue = taskQueue()

/**
 * Runs changes one after the other. When one team gets its own kits, the shared ones are copied to all others: this would
 * overwrite kits that another change is saving for them.
 */
function inTurn(change: () => Promise<string>): Promise<string> {
  return queue(() => refusalOf(change))
}

function setShared(parts: readonly KitsOrStaff[], shared: boolean): Promise<string> {
  const { club } = getTeamStore()
  const igual = { ...club.igual, ...Object.fromEntries(parts.map(part => [part, shared])) }
  return saveClubTeamList({ ...club, igual }, clubKitsRefusal())
}

async function shareFrom(part: KitsOrStaff, clubTeamId: string): Promise<string> {
  const path = commonPath(adminTree())
  const common = await read(path)
  const source = clubTeamId ? await kitsAndStaffOfClubTeam(clubTeamId) : await firstWith(part, common)
  return write(path, { ...common, [part]: source[part] })
}

async function firstWith(part: KitsOrStaff, common: KitsAndStaff): Promise<KitsAndStaff> {
  if (common[part].length) return common
  for (const { id } of getTeamStore().club.eq) {
    const own = await read(teamPath(adminTree(), id))
    if (own[part].length) return own
  }
  return common
}

/** Gives every club team a copy of the shared parts; all are read before the first is written. */
async function handOut(parts: readonly KitsOrStaff[]): Promise<string> {
  const common = await read(commonPath(adminTree()))
  const paths = getTeamStore().club.eq.map(team => teamPath(adminTree(), team.id))
  const own = await Promise.all(paths.map(read))
  const chosen = { kits: parts.includes('kits'), ct: parts.includes('ct') }
  for (const [i, path] of paths.entries()) {
    const failure = await write(path, copyKitsParts(common, own[i]!, chosen))
    if (failure) return failure
  }
  return ''
}

function adminTree(): string {
  return adminTreePath(getTeamStore().binding?.dk ?? '')
}

/** The club team whose kits and staff a team uses. Outside the account's main tree, a coached team has its own. */
function clubTeamIdOf(teamId: string): string | undefined {
  const { binding, own, club } = getTeamStore()
  if (!binding?.root) return undefined
  return findOwnTeam(own, teamId)?.of ?? club.eq.find(({ id }) => id === teamId)?.id
}

function teamPath(tree: string, teamId: string): string {
  return teamDocPath(tree, `eqx_${teamId}`)
}

function commonPath(tree: string): string {
  return teamDocPath(tree, 'eqx_todos')
}

/** From memory, if it was read before. */
async function readOnce(path: string): Promise<KitsAndStaff> {
  return getTeamStore().kits.get(path) ?? read(path)
}

async function read(path: string): Promise<KitsAndStaff> {
  const { tree } = getTeamStore()
  const kitsAndStaff = normalizeKitsAndStaff(await readTeamDoc(path))
  show(tree, path, kitsAndStaff)
  return kitsAndStaff
}

/** Leaves a part that isn't chosen as it is stored now: another device may have changed it. */
async function writeParts(path: string, next: KitsAndStaff, parts: ChosenParts): Promise<string> {
  return write(path, parts.kits && parts.ct ? next : copyKitsParts(next, await read(path), parts))
}

async function write(path: string, kitsAndStaff: KitsAndStaff): Promise<string> {
  const { tree } = getTeamStore()
  const written = { ...kitsAndStaff, t: Date.now() }
  const failure = await writeTeamDoc(path, written)
  if (!failure) show(tree, path, written)
  return failure
}

function show(tree: string, path: string, kitsAndStaff: KitsAndStaff): void {
  teamStore.show(tree, ({ kits }) => ({
    kits: new Map(kits).set(path, kitsAndStaff),
    ...(path === commonPath(tree) && { common: kitsAndStaff }),
  }))
}

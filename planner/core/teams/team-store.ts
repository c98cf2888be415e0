import { useStore } from 'zustand'
import { CloudError, OFFLINE_NO_DATA_MSG, sentenceOf } from '../cloud/cloud-error.ts'
import type { CloudStore, DocSnapshot } from '../cloud/store.ts'
import { updateShown } from '../cloud/update-doc.ts'
import { setHiddenTeamNames } from '../folders/folder-store.ts'
import { adminTreePath } from '../profile/account-docs.ts'
import { KnownTrees } from '../trees/known-trees.ts'
import { withChanges, withFields } from '../trees/list-changes.ts'
import { type TreeState, treeStore } from '../trees/tree-store.ts'
import {
  addClubTeamEntry,
  applyTeamEdits,
  clubTeamOf,
  findOwnTeam,
  type ListedTeam,
  mergedTeamLists,
  mergedTeams,
  sameTeams,
  TEAM_NOT_FOUND,
  unhiddenTeams,
} from './team-lists.ts'
import {
  type ClubTeam,
  type ClubTeamList,
  emptyClubTeamList,
  emptyKitsAndStaff,
  emptyOwnTeamList,
  type KitsAndStaff,
  type KitsPart,
  normalizeClubTeamList,
  normalizeKitsAndStaff,
  normalizeOwnTeamList,
  normalizeTeamSeason,
  type OwnTeamList,
  type Team,
} from './team-model.ts'

/** Whose teams are shown, and who is at work on them. */
export interface TeamBinding {
  /** The account; empty without one. */
  readonly dk: string
  /** The tree of the profile that is shown; empty without one. */
  readonly base: string
  /** That tree is the administrator's. */
  readonly root: boolean
  /** The club teams that the shown profile carries; absent when it never had a list of them. */
  readonly teams?: readonly string[]
  /** The profile that is in is the administrator. */
  readonly actorAdmin: boolean
  /** The profile that is in is no guest. */
  readonly canWrite: boolean
}

interface TeamData {
  /** The club's teams. */
  readonly club: ClubTeamList
  /** The shown profile's teams and groups. */
  readonly own: OwnTeamList
  /** The administrator's, when the shown profile is another one. */
  readonly admin: OwnTeamList | undefined
  /** Kits and staff that the club page shows. */
  readonly common: KitsAndStaff
  /** Every document was answered by the server itself: only then are lists changed without anybody asking for it. */
  readonly sure: boolean
  /** The club has no list of teams, as far as known. */
  readonly clubIsMissing: boolean
  /** What was read of kits and staff, by the document's path. Another map: something of it has changed. */
  readonly kits: ReadonlyMap<string, KitsAndStaff>
}

interface TeamView {
  readonly binding: TeamBinding | undefined
  /** The club teams that the shown profile carries. */
  readonly carried: readonly string[] | undefined
}

type TeamState = TreeState<TeamData & TeamView>

const nothing: TeamData = {
  club: emptyClubTeamList(),
  own: emptyOwnTeamList(),
  admin: undefined,
  common: emptyKitsAndStaff(),
  sure: false,
  clubIsMissing: false,
  kits: new Map(),
}

/** The teams, kits and staff of the profile that is shown, and the club's list of teams. */
export const teamStore = treeStore<TeamData, [CloudStore, TeamBinding], TeamView>(nothing, readTeams, {
  binding: undefined,
  carried: undefined,
})

export const getTeamStore = teamStore.getState

/** What a screen needs of the state; it is painted again when that changes. */
export function useTeamStore<S>(select: (state: TeamState) => S): S {
  return useStore(teamStore, select)
}

/** Told of every change of the teams that show; the frame follows it with folders, places and archive. */
export const teamSync: { sync?: (before: readonly ListedTeam[], after: readonly ListedTeam[]) => void } = {}

const known = new KnownTrees<TeamData>(teamStore)

teamStore.subscribe((state, before) => {
  if (state.own !== before.own) setHiddenTeamNames(hiddenTeamNames())
})

let cloud: CloudStore | undefined

export function bindTeamStore(store: CloudStore): void {
  cloud = store
}

export function openTeamStore(binding: TeamBinding): void {
  const { dk, base, teams } = binding
  teamStore.open('')
  known.open(base)
  teamStore.setState({ binding, carried: teams })
  // The club's list may have been changed from another profile since.
  const [club] = known
    .of(dk)
    .map(data => data.club)
    .sort((a, b) => b.t - a.t)
  if (club && getTeamStore().loaded) teamStore.show(base, { club })
}

export function dropTeamCache(account: string): void {
  known.forget(account)
}

export function resetTeamStore(): void {
  known.reset()
  teamStore.setState({ binding: undefined, carried: undefined })
}

async function readTeams(base: string, store: CloudStore, binding: TeamBinding): Promise<TeamData> {
  const root = adminTreePath(binding.dk)
  const option = (tree: string, name: string) => store.doc(`${tree}/opts/${name}`).get()
  const [club, own, common, admin, adminCommon] = await Promise.all([
    option(root, 'eqclub'),
    option(base, 'equipos'),
    option(base, 'eqx_todos'),
    binding.root ? undefined : option(root, 'equipos'),
    binding.root ? undefined : option(root, 'eqx_todos'),
  ])
  const answers = [club, own, common, admin, adminCommon].filter((doc): doc is DocSnapshot => !!doc)
  return {
    club: normalizeClubTeamList(club.data()),
    own: normalizeOwnTeamList(own.data()),
    admin: admin?.exists ? normalizeOwnTeamList(admin.data()) : undefined,
    common: normalizeKitsAndStaff((common.exists ? common : adminCommon)?.data()),
    sure: answers.every(doc => !doc.fromCache),
    clubIsMissing: !club.exists,
    kits: new Map(),
  }
}

/** Reads the documents of the profile that is shown; without one nothing happens. */
export async function readTeamStore(): Promise<void> {
  const { binding } = getTeamStore()
  if (binding && cloud) await teamStore.reload(cloud, binding)
}

// What is known, at once.

export const clubTeams = (): readonly ClubTeam[] => getTeamStore().club.eq
export const carriedTeams = (): readonly Team[] => getTeamStore().own.eq
export const commonKitsAndStaff = (): KitsAndStaff => getTeamStore().common
export const sharedKitsFlags = (): Readonly<Record<KitsPart, boolean>> => getTeamStore().club.igual
export const teamStoreIsRoot = (): boolean => !!getTeamStore().binding?.root
export const teamStoreIsAdmin = (): boolean => !!getTeamStore().binding?.actorAdmin

/** Teams and groups, without those that are switched off. The same array until the list changes. */
export function visibleTeams(state: TeamState = getTeamStore()): readonly ListedTeam[] {
  return listsOf(state.own).visible
}

export function allTeams(state: TeamState = getTeamStore()): readonly ListedTeam[] {
  return listsOf(state.own).all
}

const listed = new WeakMap<OwnTeamList, { visible: ListedTeam[]; all: ListedTeam[] }>()

function listsOf(own: OwnTeamList) {
  const lists = listed.get(own) ?? { visible: unhiddenTeams(own), all: mergedTeams(own) }
  listed.set(own, lists)
  return lists
}

export function hiddenTeamNames(): string[] {
  return allTeams()
    .filter(team => team.hid)
    .map(team => team.n)
}

export function carriedClubIds(): string[] {
  return carriedTeams().flatMap(team => team.of ?? [])
}

export function uncarriedClubTeams(): ClubTeam[] {
  const carried = carriedClubIds()
  return clubTeams().filter(team => !carried.includes(team.id))
}

/** The season in which the administrator plans a club team. */
export function adminSeasonOf(clubTeamId: string): string | undefined {
  const { own, admin, binding } = getTeamStore()
  return (binding?.root ? own : admin)?.eq.find(team => team.of === clubTeamId)?.t
}

export function officialTeamOf(team: Pick<Team, 'of'>): ClubTeam | undefined {
  return clubTeamOf(team, getTeamStore().club)
}

// Changes answer an empty text, or the sentence that says why nothing was changed.

export const NO_PROFILE = 'Sin perfil.'
const NOT_UPLOADED = new CloudError('velmar/pending').message
const ONLY_ADMIN = 'Solo el administrador puede cambiar la lista del club.'

/** Why the shown profile's documents can't be changed now. What hasn't been read is read again for the next try. */
export function refusal(): string {
  const { binding, loaded } = getTeamStore()
  if (!binding?.base || !cloud) return NO_PROFILE
  if (loaded) return ''
  readTeamStore().catch(() => {})
  return OFFLINE_NO_DATA_MSG
}

/** The same for the club's documents. */
export function clubRefusal(): string {
  return teamStoreIsAdmin() ? clubListRefusal() : ONLY_ADMIN
}

/** The same for whatever follows from the club's list: one that only the device believes to be missing may be there. */
export function clubListRefusal(): string {
  const { clubIsMissing, sure } = getTeamStore()
  return refusal() || (clubIsMissing && !sure ? OFFLINE_NO_DATA_MSG : '')
}

/** A document that can't be read is told like every other refusal. */
export async function told(change: () => Promise<string>): Promise<string> {
  try {
    return await change()
  } catch {
    return OFFLINE_NO_DATA_MSG
  }
}

export function teamDocPath(tree: string, name: string): string {
  return `${tree}/opts/${name}`
}

/** The server's own answer. */
export async function readServerTeamDoc(path: string): Promise<unknown> {
  if (!cloud) throw new CloudError('velmar/offline-no-data')
  return (await cloud.doc(path).getFromServer()).data()
}

export async function readTeamDoc(path: string): Promise<unknown> {
  if (!cloud) throw new CloudError('velmar/offline-no-data')
  return (await cloud.doc(path).get()).data()
}

export function writeTeamDoc(path: string, document: object): Promise<string> {
  return reasonOf(cloud?.doc(path).set(document))
}

/** An empty text, or why a write came to nothing. */
async function reasonOf(write: Promise<void> | undefined): Promise<string> {
  try {
    await write
    return ''
  } catch (error) {
    return sentenceOf(error, NOT_UPLOADED)
  }
}

export async function deleteTeamDoc(path: string): Promise<void> {
  await cloud?.doc(path).delete()
}

/** `seen` is the list that `made` was made of: what came into the shown one since, stays. */
export async function saveOwnTeamList(made: OwnTeamList, seen = getTeamStore().own): Promise<string> {
  const refused = refusal()
  if (refused) return refused
  const { tree, own } = getTeamStore()
  const before = visibleTeams()
  const merge = (list: OwnTeamList) => mergedTeamLists(list, seen, made)
  const show = (list = own) => teamStore.show(tree, { own: list })
  const saving = updateShown(
    cloud!,
    teamDocPath(tree, 'equipos'),
    { seen: own, made: merge(own), show },
    stored => ({ ...merge(normalizeOwnTeamList(stored)), t: Date.now() }),
  )
  // Told before a screen sees the new names: renamed folders are renamed then, and not made anew.
  const after = visibleTeams()
  teamSync.sync?.(before, after)
  const failure = await reasonOf(saving)
  if (failure && getTeamStore().tree === tree) teamSync.sync?.(after, visibleTeams())
  return failure
}

export async function saveClubTeamList(made: ClubTeamList): Promise<string> {
  const refused = clubRefusal()
  if (refused) return refused
  const { tree, binding, club: seen } = getTeamStore()
  const show = (club = made) => teamStore.show(tree, { club, clubIsMissing: false })
  const merge = ({ eq, igual }: ClubTeamList): ClubTeamList => ({
    v: 1,
    t: Date.now(),
    eq: withChanges(eq, seen.eq, made.eq),
    igual: withFields(igual, seen.igual, made.igual),
  })
  return reasonOf(
    updateShown(cloud!, teamDocPath(adminTreePath(binding!.dk), 'eqclub'), { seen, made, show }, stored =>
      merge(normalizeClubTeamList(stored)),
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

/** Takes over the list as it was edited on screen, which was filled with the teams of `seen`. */
export async function saveOwnTeams(edited: readonly unknown[], seen = getTeamStore().own): Promise<string> {
  const refused = refusal()
  if (refused) return refused
  const { club, tree, binding } = getTeamStore()
  const { doc, removed } = applyTeamEdits(seen, club, edited)
  if (sameTeams(doc, seen)) return ''
  const failure = await saveOwnTeamList(doc, seen)
  if (failure) return failure
  for (const team of removed) {
    // In the administrator's tree, a carried team has the club team's kits.
    if (!binding?.root || !team.of) await deleteTeamDoc(teamDocPath(tree, `eqx_${team.id}`))
  }
  return ''
}

/** Answers the new team's id, or why there is none. */
export async function addClubTeam(
  name: string,
  format: string,
  colour?: number,
): Promise<{ id: string } | string> {
  const added = addClubTeamEntry(getTeamStore().club, name, format, colour)
  if (typeof added === 'string') return clubRefusal() || added
  return (await saveClubTeamList(added.doc)) || { id: added.id }
}

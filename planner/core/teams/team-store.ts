import { useStore } from 'zustand'
import type { CloudStore, DocSnapshot } from '../cloud/store.ts'
import { readToShow } from '../cloud/update-doc.ts'
import { deviceIsOnline } from '../cloud/waiting-times.ts'
import { setHiddenTeamNames } from '../folders/folder-store.ts'
import { adminTreePath } from '../profile/account-docs.ts'
import { KnownTrees } from '../trees/known-trees.ts'
import { type TreeState, treeStore } from '../trees/tree-store.ts'
import { clubTeamOf, type ListedTeam, mergedTeams, unhiddenTeams } from './team-lists.ts'
import {
  type ClubTeam,
  type ClubTeamList,
  emptyClubTeamList,
  emptyKitsAndStaff,
  emptyOwnTeamList,
  type KitsAndStaff,
  type KitsOrStaff,
  normalizeClubTeamList,
  normalizeKitsAndStaff,
  normalizeOwnTeamList,
  type OwnTeamList,
  type Team,
} from './team-model.ts'

/** Whose teams are shown, and who is at work on them. */
export interface TeamBinding {
  /** The account; empty without one. */
  readonly dk: string
  /** The tree of the profile that is shown; empty without one. */
  readonly base: string
  /** `base` is the account's main tree, which also holds the club. */
  readonly root: boolean
  /** The open profile, which may be looking at another one's data, is the administrator's. */
  readonly actorAdmin: boolean
  /** The open profile isn't a guest's. */
  readonly canWrite: boolean
}

interface TeamData {
  /** The club's teams. */
  readonly club: ClubTeamList
  /** The shown profile's teams and groups. */
  readonly own: OwnTeamList
  /** The administrator's teams and groups, when the shown profile is another one. */
  readonly admin: OwnTeamList | undefined
  /** Kits and staff that the club page shows. */
  readonly common: KitsAndStaff
  /** The server itself has answered for every document. Only then may the app change lists by itself. */
  readonly sure: boolean
  /** The club has no list of teams, as far as this device knows. */
  readonly clubIsMissing: boolean
  /** Kits and staff as far as read, by the document's path; a new map after each change. */
  readonly kits: ReadonlyMap<string, KitsAndStaff>
}

interface TeamView {
  readonly binding: TeamBinding | undefined
  /** The club teams that the shown profile's coach coaches. */
  readonly coached: readonly string[] | undefined
  /** The same as last read from his profile, without what has been chosen on this device since. */
  readonly coachedInProfile: readonly string[] | undefined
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
  coached: undefined,
  coachedInProfile: undefined,
})

export const getTeamStore = teamStore.getState

/** What a screen needs of the state; it is painted again when that changes. */
export function useTeamStore<S>(select: (state: TeamState) => S): S {
  return useStore(teamStore, select)
}

const known = new KnownTrees<TeamData>(teamStore)

teamStore.subscribe((state, before) => {
  if (state.own !== before.own) setHiddenTeamNames(hiddenTeamNames())
})

/**
 * Calls `follow` when teams have been renamed, on whatever device. `newNameOf` turns a team's former name into the new one.
 * The returned function ends this.
 */
export function onTeamRenames(follow: (newNameOf: (name: string) => string) => void): () => void {
  return teamStore.subscribe((state, before) => {
    if (state.own === before.own || state.tree !== before.tree) return
    const newNameOf = (name: string) => {
      const was = name && allTeams(before).find(({ n }) => n === name)
      return (was && allTeams(state).find(({ id }) => id === was.id)?.n) || name
    }
    if (allTeams(before).some(({ n }) => newNameOf(n) !== n)) follow(newNameOf)
  })
}

let cloud: CloudStore | undefined

export function bindTeamStore(store: CloudStore): void {
  cloud = store
}

/** The cloud that the teams are read from, once there is one. */
export const teamCloud = (): CloudStore | undefined => cloud

export interface OpenedTeams extends TeamBinding {
  /** The club teams that the shown profile's coach coaches; absent when the profile never had a list of them. */
  readonly teams?: readonly string[]
}

export function openTeamStore({ teams, ...binding }: OpenedTeams): void {
  const { dk, base } = binding
  // Closes the tree first, so that a read for the earlier binding is dropped, even if that had the same tree.
  teamStore.open('')
  known.open(base)
  teamStore.setState({ binding })
  setCoachedTeams(teams)
  // The newest list of the club's teams may have been read with another profile of this account.
  const [club] = known
    .of(dk)
    .map(data => data.club)
    .sort((a, b) => b.t - a.t)
  if (club && (getTeamStore().loaded || !base)) teamStore.show(base, { club })
}

/** Sets whether the open profile is the administrator's. Another device may change this at any time, even during editing. */
export function setActorAdmin(actorAdmin: boolean): void {
  const { binding } = getTeamStore()
  if (binding && binding.actorAdmin !== actorAdmin)
    teamStore.setState({ binding: { ...binding, actorAdmin } })
}

/** Takes over which club teams the coach coaches, according to his stored profile. */
export function setCoachedTeams(coached: readonly string[] | undefined): void {
  teamStore.setState({ coached, coachedInProfile: coached })
}

export function dropTeamCache(account: string): void {
  known.forget(account)
}

export function resetTeamStore(): void {
  known.reset()
  teamStore.setState({ binding: undefined })
  setCoachedTeams(undefined)
}

async function readTeams(base: string, store: CloudStore, binding: TeamBinding): Promise<TeamData> {
  const root = adminTreePath(binding.dk)
  const option = (tree: string, name: string) => readToShow(store, `${tree}/opts/${name}`)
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

/** Reads the club's teams for the profile chooser, where the administrator chooses which of them each coach coaches. */
export async function readClubTeams(): Promise<void> {
  const { binding } = getTeamStore()
  if (!binding?.dk || binding.base || !cloud) return
  const document = await cloud.doc(`${adminTreePath(binding.dk)}/opts/eqclub`).get()
  if (getTeamStore().binding === binding) teamStore.show('', { club: normalizeClubTeamList(document.data()) })
}

/** Whether an online device still shows its own copy of the teams. Folders and days must not be adapted to that. */
export const teamsMayBeOld = ({ sure } = getTeamStore()): boolean => !sure && deviceIsOnline()

// These return what has been read so far.

export const clubTeams = (): readonly ClubTeam[] => getTeamStore().club.eq
export const coachedTeams = (): readonly Team[] => getTeamStore().own.eq
export const commonKitsAndStaff = (): KitsAndStaff => getTeamStore().common
export const sharedKitsFlags = (): Readonly<Record<KitsOrStaff, boolean>> => getTeamStore().club.igual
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

function hiddenTeamNames(): string[] {
  return allTeams()
    .filter(team => team.hid)
    .map(team => team.n)
}

export function coachedClubTeamIds(): string[] {
  return coachedTeams().flatMap(team => team.of ?? [])
}

export function uncoachedClubTeams(): ClubTeam[] {
  const coached = coachedClubTeamIds()
  return clubTeams().filter(team => !coached.includes(team.id))
}

/** The season in which the administrator plans a club team. */
export function adminSeasonOf(clubTeamId: string): string | undefined {
  const { own, admin, binding } = getTeamStore()
  return (binding?.root ? own : admin)?.eq.find(team => team.of === clubTeamId)?.t
}

export function officialTeamOf(team: Pick<Team, 'of'>): ClubTeam | undefined {
  return clubTeamOf(team, getTeamStore().club)
}

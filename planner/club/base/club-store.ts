import { useStore } from 'zustand'
import type { Picture } from '../../../common/image.ts'
import { removeLocalWhere } from '../../../common/local-storage.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { adminTreePath } from '../../core/profile/account-docs.ts'
import {
  applyClubOverrides,
  type ClubIdentity,
  type ClubInfo,
  type ClubOverrides,
  type ClubSection,
  clubIdentityKey,
} from '../../core/teams/club-sections.ts'
import { type ClubView, shownClub } from '../../core/teams/club-services.ts'
import type { ListedTeam } from '../../core/teams/team-lists.ts'
import { emptyOwnTeamList, type KitsAndStaff, type OwnTeamList } from '../../core/teams/team-model.ts'
import {
  allTeams,
  bindTeamStore,
  commonKitsAndStaff,
  dropTeamCache,
  getTeamStore,
  openTeamStore,
  resetTeamStore,
  teamStore,
} from '../../core/teams/team-store.ts'
import { loadTeamStore } from '../../core/teams/team-sync.ts'
import { KnownTrees } from '../../core/trees/known-trees.ts'
import { treeStore } from '../../core/trees/tree-store.ts'
import { clubPageState } from './club-page-state.ts'
import { clubScreen } from './club-screen.ts'
import {
  clubInfoKey,
  clubInfoOwnPart,
  emptyClubIdentity,
  normalizeClubDoc,
  normalizeClubOverrides,
} from './documents.ts'
import {
  forgetSeasonArchive,
  loadSeasonArchive,
  resetSeasonArchive,
  seasonArchive,
} from './season-archive.ts'

/**
 * The club of the account that is in, as the shown profile sees it, and the one draft in which it is edited.
 * The draft's records are changed in place, inside `updateClubDraft`.
 */

/** The administrator's document. */
export const clubDoc = treeStore<{ club: ClubIdentity | null; info: ClubInfo }, [CloudStore]>(
  { club: null, info: {} },
  async (tree, store) => normalizeClubDoc((await store.doc(`${tree}/opts/club`).get()).data()),
)

/** A coach's own values; no tree is open for whoever can have none. */
export const ownClubDoc = treeStore<{ overrides: ClubOverrides | null }, [CloudStore]>(
  { overrides: null },
  async (tree, store) => {
    const document = await store.doc(`${tree}/opts/inst`).get()
    return { overrides: document.exists ? normalizeClubOverrides(document.data()) : null }
  },
)

const knownClubs = new KnownTrees(clubDoc)
const knownOverrides = new KnownTrees(ownClubDoc)

export interface ClubDraft extends ClubIdentity {
  /** Made when it is first needed. */
  info?: DraftInfo
  /** Sections to give back to the club. */
  resetSecs?: ClubSection[]
  /** All of them were given back at once. */
  infoReset?: boolean
}

export interface DraftInfo extends Omit<ClubInfo, 'eq'> {
  eq?: DraftTeam[]
}

/** A team with the marks of its open card. */
export type DraftTeam = Omit<ListedTeam, 'id'> & {
  id?: string
  ed?: boolean
  /** The mesocycle whose form is open. */
  sh?: number | null
  err?: string | undefined
}

/** The draft and what goes with it. */
export interface ClubEditing {
  readonly draft: ClubDraft
  /** What the draft said when it was last the same as the club, and what was last tried to save. */
  baseline: string
  tried: string
  /** The teams that its list was filled with. */
  teams: OwnTeamList
  /** The picture that the crest is made of; absent for a crest that was stored. */
  crest?: Picture
  /** It was opened before the club had been read. */
  early: boolean
}

let cloud: CloudStore | undefined
let account = ''
let view: ClubView | undefined
let editing: ClubEditing | undefined
let loads = 0

export function setClubCloud(store: CloudStore): void {
  cloud = store
  bindTeamStore(store)
}

/** Shows the club of an account to a profile; without a view to its administrator, before any profile is in. */
export async function loadClubForProfile(uid: string, shown?: ClubView): Promise<void> {
  const load = ++loads
  account = uid
  view = shown
  editing = undefined
  const root = uid && adminTreePath(uid)
  knownClubs.open(root)
  knownOverrides.open(shown?.power && !shown.admin ? shown.base : '')
  openTeamStore({
    dk: uid,
    base: shown?.base ?? '',
    root: shown?.root ?? true,
    ...(shown?.teams && { teams: shown.teams }),
    actorAdmin: actorIsAdmin(),
    canWrite: shown?.canWrite ?? false,
  })
  notifyClubStore()
  void loadSeasonArchive(cloud, shown?.base ?? '')
  if (!uid || !cloud) return

  try {
    const [teams] = await Promise.all([
      shown?.base ? loadTeamStore() : undefined,
      clubDoc.load(root, cloud),
      ownClubDoc.reload(cloud),
    ])
    if (load !== loads) return
    if (teams?.clubDoc) clubDoc.show(root, normalizeClubDoc(teams.clubDoc))
    if (teams?.teams && shown?.canWrite) shown.onTeams?.(teams.teams)
  } catch (error) {
    if (load === loads) throw error
  }
}

/** Takes the club given at sign-up as the account's. */
export function adoptClub(uid: string, club: ClubIdentity): void {
  const root = adminTreePath(uid)
  const { tree, info } = clubDoc.getState()
  account = uid
  clubDoc.open('')
  clubDoc.open(root, { club, info: tree === root ? info : {} })
}

export function forgetClubData(uid: string): void {
  if (uid === account) editing = undefined
  for (const trees of [knownClubs, knownOverrides]) trees.forget(uid)
  forgetSeasonArchive(uid)
  dropTeamCache(uid)
  // Copies that earlier versions kept on the device.
  removeLocalWhere(key => /^velmar-club(info)?-v1/.test(key) && key.includes(uid))
  notifyClubStore()
}

export function resetClubStore(): void {
  loads++
  account = ''
  view = undefined
  editing = undefined
  for (const trees of [knownClubs, knownOverrides]) trees.reset()
  resetSeasonArchive()
  resetTeamStore()
  notifyClubStore()
}

// What shows

/** The club as the shown profile sees it. */
export function clubIdentity(): ClubIdentity | null {
  return seenClub().club
}

/** With all the teams of the profile, and the common kits and staff. The same record until something changes. */
export function clubInfo(): ClubInfo {
  return shownInfo(seenClub().info, allTeams(), commonKitsAndStaff())
}

export function clubName(): string {
  return clubIdentity()?.name ?? ''
}

/** The draft while the club is being edited. */
export function shownClubIdentity(): ClubIdentity | null {
  return editing?.draft ?? clubIdentity()
}

/** The sections that are the profile's own. */
export function overriddenSections(): readonly ClubSection[] {
  return seenClub().own
}

/** The shown profile is a coach with club rights: what he changes is his own. */
export function clubOverrideMode(): boolean {
  return ownClubDoc.getState().tree !== ''
}

/** Nobody but the administrator is in before a profile is. */
export function actorIsAdmin(): boolean {
  return view?.actorAdmin ?? true
}

/** Whose view of the club shows: another record after every change of profile. */
export function clubView(): ClubView | undefined {
  return view
}

export function clubCloud(): CloudStore | undefined {
  return cloud
}

function seenClub() {
  const { club, info } = clubDoc.getState()
  return applied(club, info, ownClubDoc.getState().overrides)
}

const applied = lastAnswer(applyClubOverrides)

const shownInfo = lastAnswer(
  (info: ClubInfo, eq: readonly ListedTeam[], { kits, ct }: KitsAndStaff): ClubInfo => ({
    ...info,
    ...(eq.length && { eq: [...eq] }),
    ...(kits.length && { kits }),
    ...(ct.length && { ct }),
  }),
)

/** Answers the same again as long as it is asked the same. */
function lastAnswer<Asked extends unknown[], Answer>(answer: (...asked: Asked) => Answer) {
  let last: { asked: Asked; answer: Answer } | undefined
  return (...asked: Asked): Answer => {
    if (!last?.asked.every((part, i) => part === asked[i])) last = { asked, answer: answer(...asked) }
    return last.answer
  }
}

/** Paints again whatever shows the club. */
export function notifyClubStore(): void {
  const identity = shownClubIdentity()
  clubScreen.theme(identity)
  shownClub.setState({ identity, info: clubInfo() })
}

/** Paints a screen again at every change of the club, its teams or the draft. */
export function useClubStore(): void {
  useStore(shownClub)
}

for (const store of [clubDoc, ownClubDoc, teamStore, seasonArchive]) {
  store.subscribe(() => {
    if (editing?.early && isRead()) completeDraft(editing)
    notifyClubStore()
  })
}

// The draft

export function clubDraft(): ClubDraft | undefined {
  return editing?.draft
}

export function clubEditing(): ClubEditing | undefined {
  return editing
}

/** A fresh copy of the club. */
export function openClubDraft(): void {
  const draft = structuredClone(clubIdentity() ?? emptyClubIdentity())
  editing = { draft, baseline: clubKey(), tried: '', teams: emptyOwnTeamList(), early: !isRead() }
  clubPageState.saveNote = ''
  clubPageState.leaveGo = undefined
  notifyClubStore()
}

export function closeClubDraft(): void {
  if (!editing) return
  editing = undefined
  notifyClubStore()
}

/** Runs a change of the draft, if there is one, and shows it. */
export function updateClubDraft(change: (draft: ClubDraft) => void): void {
  if (!editing) return
  change(editing.draft)
  notifyClubStore()
}

/** The draft's info; without a draft, an empty one that nobody keeps. */
export function clubDraftInfo(): DraftInfo {
  if (!editing) return {}
  editing.draft.info ??= { ...structuredClone(clubInfo()), eq: draftTeams(editing) }
  return editing.draft.info
}

/** A list of the draft's info, to be changed in place. */
export function draftArray<K extends 'sc' | 'cp' | 'eq' | 'kits' | 'ct'>(key: K): NonNullable<DraftInfo[K]> {
  const info = clubDraftInfo()
  info[key] ??= []
  return info[key] as NonNullable<DraftInfo[K]>
}

/** Brings kits, staff and teams of the draft up to date; the teams not while a card is open, unless forced. */
export function syncDraftLists(force = false): void {
  const info = editing?.draft.info
  if (!editing || !info) return
  const { kits, ct } = structuredClone(clubInfo())
  Object.assign(info, { kits, ct })
  if (force || !info.eq?.some(team => team.ed)) info.eq = draftTeams(editing)
  notifyClubStore()
}

function draftTeams(edited: ClubEditing): DraftTeam[] {
  edited.teams = getTeamStore().own
  return structuredClone([...allTeams()])
}

/** What the club says, teams, kits and staff aside. */
export function clubKey(club = clubIdentity(), info: unknown = clubInfo()): string {
  return JSON.stringify([clubIdentityKey(club ?? emptyClubIdentity()), clubInfoKey(clubInfoOwnPart(info))])
}

/** Until then nobody knows what a save would replace. */
export function isRead(): boolean {
  return clubDoc.getState().loaded && (!clubOverrideMode() || ownClubDoc.getState().loaded)
}

/** What people wrote before the club was there stays; the rest is the club's. */
function completeDraft(edited: ClubEditing): void {
  const { draft } = edited
  edited.early = false
  edited.baseline = clubKey()
  const { name, ...identity } = structuredClone(clubIdentity() ?? emptyClubIdentity())
  draft.name ||= name
  if (!draft.logo) Object.assign(draft, identity)
  if (draft.info) draft.info = { ...structuredClone(seenClub().info), ...withoutEmpty(draft.info) }
}

function withoutEmpty(info: DraftInfo): DraftInfo {
  return Object.fromEntries(Object.entries(info).filter(([, field]) => field?.length))
}

import { createStore } from 'zustand/vanilla'
import { removeLocalWhere } from '../../../common/local-storage.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { readToShow } from '../../core/cloud/update-doc.ts'
import { adminTreePath } from '../../core/profile/account-docs.ts'
import {
  applyClubOverrides,
  type ClubIdentity,
  type ClubInfo,
  type ClubOverrides,
  type ClubSection,
  clubIdentityKey,
} from '../../core/teams/club-sections.ts'
import type { ClubView } from '../../core/teams/club-services.ts'
import type { ListedTeam } from '../../core/teams/team-lists.ts'
import type { KitsAndStaff } from '../../core/teams/team-model.ts'
import {
  allTeams,
  bindTeamStore,
  commonKitsAndStaff,
  dropTeamCache,
  openTeamStore,
  resetTeamStore,
  teamStoreIsAdmin,
} from '../../core/teams/team-store.ts'
import { loadTeamStore } from '../../core/teams/team-sync.ts'
import { KnownTrees } from '../../core/trees/known-trees.ts'
import { treeStore } from '../../core/trees/tree-store.ts'
import {
  clubInfoKey,
  clubInfoOwnPart,
  emptyClubIdentity,
  normalizeClubDoc,
  normalizeClubOverrides,
} from './documents.ts'
import { forgetSeasonArchive, loadSeasonArchive, resetSeasonArchive } from './season-archive.ts'

/** The stored club of the account that is signed in, as the shown profile sees it. Edits go through `club-draft.ts`. */

/** Whose club shows. Every load makes a new record, so a late answer or a draft can tell that it is out of date. */
interface ClubVisit {
  readonly account: string
  readonly view?: ClubView | undefined
}

export const clubSession = createStore<{ readonly cloud?: CloudStore; readonly visit: ClubVisit }>(() => ({
  visit: { account: '' },
}))

/** The club itself, which only the administrator changes. */
export const clubDoc = treeStore<{ club: ClubIdentity | null; info: ClubInfo }, [CloudStore]>(
  { club: null, info: {} },
  async (tree, store) => normalizeClubDoc((await readToShow(store, `${tree}/opts/club`)).data()),
)

/** The values that a coach has of his own instead of the club's. For a profile that can't have any, `tree` is empty. */
export const ownClubDoc = treeStore<{ overrides: ClubOverrides | null }, [CloudStore]>(
  { overrides: null },
  async (tree, store) => {
    const document = await readToShow(store, `${tree}/opts/inst`)
    return { overrides: document.exists ? normalizeClubOverrides(document.data()) : null }
  },
)

const knownClubs = new KnownTrees(clubDoc)
const knownOverrides = new KnownTrees(ownClubDoc)

export function setClubCloud(store: CloudStore): void {
  clubSession.setState({ cloud: store })
  bindTeamStore(store)
}

/** Shows an account's club as a profile sees it; before a profile is entered (no `shown`), as the administrator does. */
export async function loadClubForProfile(uid: string, shown?: ClubView): Promise<void> {
  const cloud = clubCloud()
  const visit = { account: uid, view: shown }
  const isCurrent = () => clubSession.getState().visit === visit
  const root = uid && adminTreePath(uid)
  knownClubs.open(root)
  knownOverrides.open(shown?.power && !shown.admin ? shown.base : '')
  openTeamStore({
    dk: uid,
    base: shown?.base ?? '',
    root: shown?.root ?? true,
    ...(shown?.teams && { teams: shown.teams }),
    actorAdmin: shown?.actorAdmin ?? true,
    canWrite: shown?.canWrite ?? false,
  })
  clubSession.setState({ visit })
  void loadSeasonArchive(cloud, shown?.base ?? '')
  if (!uid || !cloud) return

  try {
    const [teams] = await Promise.all([
      shown?.base ? loadTeamStore() : undefined,
      clubDoc.load(root, cloud),
      ownClubDoc.reload(cloud),
    ])
    if (!isCurrent()) return
    // `loadTeamStore` has just stored the club of an earlier version in its new form.
    if (teams?.clubDoc) clubDoc.show(root, normalizeClubDoc(teams.clubDoc))
    // The profile doesn't say yet which club teams its coach coaches: the caller stores them in it.
    if (teams?.teams && shown?.canWrite) shown.onTeams?.(teams.teams)
  } catch (error) {
    if (isCurrent()) throw error
  }
}

/** Shows the club that was entered at sign-up as the account's club. */
export function adoptClub(uid: string, club: ClubIdentity): void {
  const root = adminTreePath(uid)
  const { tree, info } = clubDoc.getState()
  clubSession.setState({ visit: { account: uid } })
  // `open` does nothing if the tree is open already, so it is closed first.
  clubDoc.open('')
  clubDoc.open(root, { club, info: tree === root ? info : {} })
}

export function forgetClubData(uid: string): void {
  const { visit } = clubSession.getState()
  for (const trees of [knownClubs, knownOverrides]) trees.forget(uid)
  forgetSeasonArchive(uid)
  dropTeamCache(uid)
  // Copies that earlier versions kept on the device.
  removeLocalWhere(key => /^velmar-club(info)?-v1/.test(key) && key.includes(uid))
  // With a new record, answers that are still on their way are ignored, and an open draft closes.
  if (uid === visit.account) clubSession.setState({ visit: { ...visit } })
}

export function resetClubStore(): void {
  for (const trees of [knownClubs, knownOverrides]) trees.reset()
  resetSeasonArchive()
  resetTeamStore()
  clubSession.setState({ visit: { account: '' } })
}

// What shows

/** The club as the shown profile sees it. */
export function clubIdentity(): ClubIdentity | null {
  return clubWithOwnValues().club
}

/** The club's info with the profile's teams and the common kits and staff; the same record until something changes. */
export function clubInfo(): ClubInfo {
  return addTeamsAndKits(clubWithOwnValues().info, allTeams(), commonKitsAndStaff())
}

/** The sections that are the profile's own. */
export function overriddenSections(): readonly ClubSection[] {
  return clubWithOwnValues().own
}

/** Whether the shown profile is a coach with club rights, who changes only his own values. */
export function clubOverrideMode(): boolean {
  return ownClubDoc.getState().tree !== ''
}

/** Whether the administrator is at work; also true before a profile is entered. */
export function actorIsAdmin(): boolean {
  return !clubView() || teamStoreIsAdmin()
}

/** Whether the administrator is at work on their own data: only then do changes reach the club's list of teams. */
export function editsClubList(): boolean {
  return !!clubView()?.admin && actorIsAdmin()
}

/** Whose view of the club shows: another record after every change of profile. */
export function clubView(): ClubView | undefined {
  return clubSession.getState().visit.view
}

export function clubCloud(): CloudStore | undefined {
  return clubSession.getState().cloud
}

/** The club as a text to compare, without teams, kits and staff. */
export function clubKey(club = clubIdentity(), info: unknown = clubInfo()): string {
  return JSON.stringify([clubIdentityKey(club ?? emptyClubIdentity()), clubInfoKey(clubInfoOwnPart(info))])
}

/** Whether the club has been read: before that, a save could replace anything. */
export function isClubRead(): boolean {
  return clubDoc.getState().loaded && (!clubOverrideMode() || ownClubDoc.getState().loaded)
}

function clubWithOwnValues() {
  const { club, info } = clubDoc.getState()
  return applyOwnValues(club, info, ownClubDoc.getState().overrides)
}

const applyOwnValues = rememberLastAnswer(applyClubOverrides)

const addTeamsAndKits = rememberLastAnswer(
  (info: ClubInfo, eq: readonly ListedTeam[], { kits, ct }: KitsAndStaff): ClubInfo => ({
    ...info,
    ...(eq.length && { eq: [...eq] }),
    ...(kits.length && { kits }),
    ...(ct.length && { ct }),
  }),
)

/** Returns the same object again as long as the arguments are the same. */
function rememberLastAnswer<Asked extends unknown[], Answer>(answer: (...asked: Asked) => Answer) {
  let last: { asked: Asked; answer: Answer } | undefined
  return (...asked: Asked): Answer => {
    if (!last?.asked.every((part, i) => part === asked[i])) last = { asked, answer: answer(...asked) }
    return last.answer
  }
}

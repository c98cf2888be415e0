import { readLocal, writeLocal } from '../../../common/local-storage.ts'
import { eachOf } from '../../core/base/pace.ts'
import { recordOf } from '../../core/base/stored.ts'
import { sameName } from '../../core/base/text.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import {
  type CalendarPlace,
  getSessionStore,
  normalizePlace,
  patchSession,
  sessionStore,
} from '../../core/sessions/session-store.ts'
import type { ListedTeam } from '../../core/teams/team-lists.ts'
import { areCurrent, queueForTree } from '../../shell/frame/follow-teams.ts'
import { teamOfSession, waitForPastSeasons } from './chains.ts'
import { ensureTeamFolders } from './ensure-folders.ts'
import { followFormerNames } from './former-names.ts'
import { fileSessions, handDaysToCopies, reconcileTeamPlacements, teamPlacesBySession } from './placements.ts'

const MARKER = 'velmar-fijos-v1-'

/** Earlier versions put sessions on a team's day without filing them. This files them, once for each profile and device. */
export async function migratePlacedSessions(
  store: CloudStore,
  tree: string,
  teams: readonly ListedTeam[],
): Promise<void> {
  if (readLocal(MARKER + tree)) return
  // Waits outside the queue: a new device may download its sessions for minutes, and the coach's saves would wait, too.
  if (!(await waitForPastSeasons(store, tree)) || !(await agreeWithServer(store, tree))) return
  await queueForTree(store, tree, async () => {
    // Two calls may have waited for the server at the same time.
    if (readLocal(MARKER + tree) || !areCurrent(tree, teams)) return
    // Renames come first: days with a team's former name would seem to be no team's, and their sessions would lose the team.
    if ((await followFormerNames(store, tree, teams)) || !areCurrent(tree, teams)) return
    await migrate(store, tree)
  })
}

async function migrate(store: CloudStore, tree: string): Promise<void> {
  const placed = teamPlacesBySession()
  // Earlier versions stored team and date in the sessions, too. Now only the calendar does: sessions on no day lose them.
  const leftWithHeader = getSessionStore().saved.filter(
    ({ id, team, date, ses, mes }) => !placed.has(id) && (team || date || ses || mes),
  )
  await fileByTeams(store, tree, placed)
  await eachOf(leftWithHeader, 8, ({ id }) =>
    patchSession(store, tree, id, { team: '', date: '', ses: '', mes: '' }),
  )
  await reconcileTeamPlacements(store, tree)
  sessionStore.assertWritable(tree)
  writeLocal(MARKER + tree, '1')
}

async function fileByTeams(
  store: CloudStore,
  tree: string,
  placed: ReadonlyMap<string, readonly CalendarPlace[]>,
): Promise<void> {
  const folderOf = ({ team, date }: CalendarPlace) => ensureTeamFolders(store, tree, team, date)
  const homes = new Map<string, string>()
  const others: CalendarPlace[][] = []
  // First decides on every session's team, then files them all. Another new device may be doing the same, and replace the
  // folders for a moment: a session would then seem to be in no team's folder, and be copied even for its only day.
  for (const [sessionId, places] of placed) {
    const own = places.find(({ team }) => sameName(team, teamOfSession(sessionId)))
    if (!own) homes.set(sessionId, await folderOf(places[0]!))
    const { team } = own ?? places[0]!
    others.push(places.filter(place => !sameName(place.team, team)))
  }
  await fileSessions(store, tree, homes)
  for (const places of others) {
    const folders = new Map<CalendarPlace, string>()
    for (const place of places) folders.set(place, await folderOf(place))
    await handDaysToCopies(store, tree, folders)
  }
}

/**
 * Whether the lists have the same sessions and calendar days as the server, after reading them again if necessary. The
 * device's copy may lack days: their sessions would seem to be on no day, and lose their team and date.
 */
async function agreeWithServer(store: CloudStore, tree: string): Promise<boolean> {
  const read = (name: string) => store.doc(tree).collection(name).getToldByServer()
  const stored = await Promise.all([read('saved'), read('cal')]).catch(() => undefined)
  if (!stored) return false
  const [sessions, places] = stored
  const expected = outline(
    sessions.docs.filter(doc => !recordOf(doc.data()).delAt),
    places.docs.map(doc => normalizePlace(doc.id, doc.data())),
  )
  const agrees = () => {
    const shown = getSessionStore()
    return shown.tree === tree && outline(shown.saved, shown.places) === expected
  }
  if (!agrees()) await sessionStore.refresh(tree, store)
  return agrees()
}

function outline(sessions: readonly { readonly id: string }[], places: readonly CalendarPlace[]): string {
  const days = places.map(({ id, tid, date, team }) => [id, tid, date, team].join('|'))
  return [...sessions.map(({ id }) => id), ...days].sort().join('\n')
}

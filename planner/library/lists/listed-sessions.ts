import { foldText } from '../../../common/text.ts'
import { type FolderTree, folderAncestry, isHiddenTeamFolder } from '../../core/folders/folder-tree.ts'
import { type ListSort, sortItems } from '../../core/lists/sorting.ts'
import type { CalendarPlace, SavedSession } from '../../core/sessions/session-store.ts'
import { formatDateDMY, parseIsoDate, weekStart } from '../../core/time/dates.ts'
import { chainOfPath } from '../filing/chains.ts'
import { folderFinder } from '../folders/folder-rules.ts'
import { type SessionDates, sessionDates } from '../previews/session-dates.ts'
import { type Findable, memoized } from './list-scope.ts'

export interface ListedSession extends SavedSession, Omit<Findable, 'fav'>, Pick<SessionDates, 'days'> {
  /** Is on the calendar with a team. */
  readonly isPlaced: boolean
}

/** Gives sessions the team and date that the list shows, sorts and searches. Places and folders are indexed once. */
export function sessionLister(
  places: readonly CalendarPlace[],
  tree: FolderTree,
  today: string,
): (session: SavedSession) => ListedSession {
  const placesOf = new Map<string, CalendarPlace[]>()
  for (const place of places) placesOf.set(place.tid, [...(placesOf.get(place.tid) ?? []), place])
  const paths = new Map(tree.fd.tr.map(({ id }) => [id, folderAncestry(tree, 'tr', id)]))
  const folderOf = folderFinder(tree, 'tr')

  return memoized(session => {
    const own = placesOf.get(session.id) ?? []
    const folderId = folderOf(session.id)
    const path = paths.get(folderId) ?? []
    const name = session.name || 'Entrenamiento'
    const { team, date, days } = sessionDates(own, chainOfPath(path), today)
    return {
      ...session,
      ...{ name, team, date, days, folderId },
      // Without any minutes, the card's parts line shows how many exercises each part has.
      tmin: session.total ? session.tmin : undefined,
      isPlaced: own.some(place => place.team),
      isHidden: path.some(folder => isHiddenTeamFolder(tree, folder)),
      text: foldText([name, session.tag, team, ...session.cats, formatDateDMY(date), date].join(' ')),
    }
  })
}

/** In "Mi orden", sessions that nobody has moved come first if they are on a team's calendar. */
export function inListOrder(
  sort: Pick<ListSort, 'k' | 'd'>,
  sessions: readonly ListedSession[],
): ListedSession[] {
  const sorted = sortItems(sort, sessions)
  if (sort.k !== 'manual') return sorted
  const leads = (session: ListedSession) => session.mo === undefined && session.isPlaced
  return [...sorted.filter(leads), ...sorted.filter(session => !leads(session))]
}

/** Sessions sorted by their last change, cut into today's, this week's and the earlier ones. */
export function sectionsByAge<T extends { readonly savedAt: number }>(
  sessions: readonly T[],
  today: string,
): Map<string, T[]> {
  const midnight = parseIsoDate(today).getTime()
  const monday = parseIsoDate(weekStart(today)).getTime()
  const sections = new Map<string, T[]>()
  for (const session of sessions) {
    const label =
      session.savedAt >= midnight ? 'Hoy' : session.savedAt >= monday ? 'Esta semana' : 'Anteriores'
    if (!sections.has(label)) sections.set(label, [])
    sections.get(label)!.push(session)
  }
  return sections
}

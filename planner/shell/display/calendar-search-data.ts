import { foldText } from '../../../common/text.ts'
import {
  type CalendarHighlight,
  getCalendarStore,
  patchCalendarStore,
} from '../../core/agenda/calendar-store.ts'
import { sleep } from '../../core/base/pace.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { loadSessionBlocks } from '../../core/sessions/session-blocks.ts'
import { getSessionStore, type SavedSession } from '../../core/sessions/session-store.ts'
import { addDays, capitalize, monthNames, weekdayIndex, weekdayNames } from '../../core/time/dates.ts'

/** Data that the calendar's search needs besides the stores, and the jump to a result. */

/** The months' names, without accents and in lower case, to compare with what is typed. */
export const MONTH_KEYS: readonly string[] = monthNames.map(foldText)

/** "Jueves 16 abril 2026" */
export function longDateLabel(date: string): string {
  const month = monthNames[Number(date.slice(5, 7)) - 1]
  const weekday = capitalize(weekdayNames[weekdayIndex(date)]!)
  return `${weekday} ${Number(date.slice(8))} ${month} ${date.slice(0, 4)}`
}

/** Opens the calendar at a date and marks what was found there: a session, a day, a week or a month. */
export function jumpCalendar(
  date: string,
  view: CalendarHighlight['cv'],
  team?: string,
  sessionId?: string,
): void {
  patchCalendarStore({
    cd: date,
    cv: view,
    cq: '',
    hl: {
      a: date,
      b: view === 'w' ? addDays(date, 6) : date,
      ...(sessionId && { tid: sessionId }),
      m: view === 'm',
      cd: date,
      cv: view,
    },
    ...(team && team !== getCalendarStore().ct && { ct: team, sv: undefined }),
  })
}

interface LoadedNames {
  /** The session's `savedAt` when the names of its exercises were read. */
  readonly savedAt: number
  readonly names: readonly string[]
}

/** By the path of the session's document. */
const loadedNames = new Map<string, LoadedNames>()
/** The tree whose names are being loaded. */
let loadingTree: string | undefined

/** The names of a session's exercises, as far as they have been loaded since it was last saved. */
export function blockNamesOf({ id, savedAt }: SavedSession): readonly string[] {
  const found = loadedNames.get(pathOf(getSessionStore().tree, id))
  return found?.savedAt === savedAt ? found.names : []
}

/** If nothing is typed for this long, the user has finished typing. */
const TYPING_MS = 500

/** Loads the exercise names of all sessions on the calendar, one by one; what fails is tried again the next time. */
export async function loadBlockNames(store: CloudStore): Promise<void> {
  const { tree, saved, places } = getSessionStore()
  if (tree === loadingTree) return
  loadingTree = tree
  const placed = new Set(places.map(place => place.tid))
  let typed = getCalendarStore().cq
  for (const { id, savedAt } of saved.filter(session => placed.has(session.id))) {
    // Waits while the user types: with each answer, the database's client goes through all days that it follows, which would
    // hold up typing.
    while (typed !== getCalendarStore().cq) {
      typed = getCalendarStore().cq
      await sleep(TYPING_MS)
    }
    if (getSessionStore().tree !== tree) break
    if (loadedNames.get(pathOf(tree, id))?.savedAt === savedAt) continue
    const blocks = await loadSessionBlocks(store, tree, id).catch(() => undefined)
    const names = blocks?.map(block => block.name).filter(Boolean)
    if (names) loadedNames.set(pathOf(tree, id), { savedAt, names })
  }
  if (loadingTree === tree) loadingTree = undefined
}

function pathOf(tree: string, sessionId: string): string {
  return `${tree}/saved/${sessionId}`
}

import { sleep, until, whenIdle } from '../base/pace.ts'
import type { CloudStore } from '../cloud/store.ts'
import { inTime, LONGEST_WAIT_MS } from '../cloud/waiting-times.ts'
import { addDays, todayIso } from '../time/dates.ts'
import { getSessionStore, type SavedSession, sessionStore } from './session-store.ts'

/** Days after today: on a Friday, Monday's session is fetched, too. */
const NEXT_DAYS = 3

/** Leaves time for the lists, which come first, and for further changes. */
const FETCH_AFTER_MS = 3000

let fetching: Promise<void> | undefined

/** To be awaited before large reads, which would hold up the coming sessions' exercises. Ends after a while anyway. */
export async function comingSessionsFetched(): Promise<void> {
  await until(sessionStore, ({ isUnread }) => isUnread !== 'arriving')
  if (fetching) await inTime(fetching, LONGEST_WAIT_MS).catch(() => {})
}

/**
 * Keeps the exercises of today's and the next days' sessions on the device, wherever they were written: on the pitch there
 * may be no network. They are fetched while the browser is idle.
 */
export function keepComingSessions(store: CloudStore): void {
  /** For each session whose exercises were fetched, by its path: its `savedAt` at that time. */
  const fetched = new Map<string, number>()

  function fetchAll(): void {
    if (!comingSessions().length) return
    fetching ??= fetchEach().finally(() => {
      fetching = undefined
    })
  }

  async function fetchEach(): Promise<void> {
    await sleep(FETCH_AFTER_MS)
    const tried = new Map(fetched)
    const pathOf = ({ id }: SavedSession) => `${getSessionStore().tree}/saved/${id}`
    const next = () => comingSessions().find(session => tried.get(pathOf(session)) !== session.savedAt)
    for (let session = next(); session; session = next()) {
      const path = pathOf(session)
      tried.set(path, session.savedAt)
      await whenIdle()
      try {
        await store.doc(path).collection('blocks').complete(session.count)
        fetched.set(path, session.savedAt)
      } catch {
        // The lists are read again when the network is back, and then the exercises.
      }
    }
  }

  sessionStore.subscribe((state, before) => {
    // A sign-out deletes the device's copy, so that all must be fetched again. A change of profile gets here, too, but keeps
    // the copy: it costs only a small query per session.
    if (!state.tree) fetched.clear()
    if (state.saved !== before.saved || state.places !== before.places) fetchAll()
  })
  // When the coach comes back to the page, another day may have begun.
  document.addEventListener('visibilitychange', fetchAll)
}

/** The soonest first. */
function comingSessions(): SavedSession[] {
  const { saved, places } = getSessionStore()
  const today = todayIso()
  const last = addDays(today, NEXT_DAYS)
  const coming = places.filter(({ date }) => date >= today && date <= last)
  const ids = new Set(coming.sort((one, other) => one.date.localeCompare(other.date)).map(place => place.tid))
  return [...ids].flatMap(id => saved.find(session => session.id === id) ?? [])
}

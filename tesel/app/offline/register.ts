import { native } from '../../../common/native.ts'
import { createStore } from '../../model/create-store.ts'
import { session } from '../../model/session.ts'
import { saveBoard } from '../library/save-board.ts'

/** The next version of the app, once it lies ready on the device. */
export const updateStore = createStore<{ waiting: ServiceWorker | null }>()(() => ({ waiting: null }))

/** The page reloads when the next version takes over, but only if the coach has asked for that version here. */
let reloads = false

/** Keeps the app on the device. Inside the planner, the native shell or a plain file there is no use for that. */
export async function registerServiceWorker(): Promise<void> {
  const { serviceWorker } = navigator
  if (native || !serviceWorker || !location.protocol.startsWith('http') || window.top !== window) return
  serviceWorker.addEventListener('controllerchange', () => reloads && location.reload())
  const registration = await serviceWorker.register('./sw.js').catch(() => undefined)
  if (!registration) return

  // Without a controller this is the first visit: there is no older version to replace.
  const offer = (worker: ServiceWorker) =>
    serviceWorker.controller && updateStore.setState({ waiting: worker })
  // The browser may have begun to look for a new version before this page was ready.
  const follow = (worker = registration.installing) =>
    worker?.addEventListener('statechange', () => worker.state === 'installed' && offer(worker))
  if (registration.waiting) offer(registration.waiting)
  follow()
  registration.addEventListener('updatefound', () => follow())
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) void registration.update().catch(() => {})
  })
}

/** Starts the next version after saving the board; if the board can't be saved, this version stays. */
export async function update(worker: ServiceWorker): Promise<void> {
  if (session.dirty && !(await saveBoard(true))) return
  reloads = true
  worker.postMessage('skip')
}

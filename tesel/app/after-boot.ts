import { session } from '../model/session.ts'
import { checkVersionNews } from './help/version-news.ts'
import { registerServiceWorker } from './offline/register.ts'
import { paintMissingThumbs } from './thumbnails.ts'

let hasRun = false

/** Work that can wait until the first board is shown. Inside the planner none of it is needed. */
export function afterBoot(): void {
  if (hasRun || session.embed) return
  hasRun = true
  if (import.meta.env.PROD) void registerServiceWorker()
  // The splash has faded by then.
  setTimeout(checkVersionNews, 1300)
  void paintMissingThumbs()
}

import { onUserAction } from './user-action.ts'

/** Adds an entry of the page's own to the browser's history, so that "back" reaches the page instead of leaving it. */

const ENTRY = { velmarBack: 1 }

let listening: AbortController | undefined

/** Calls `pressed` for each step back after the user's first touch, until the returned function is called. */
export function catchBack(pressed: () => void): () => void {
  const ending = new AbortController()
  const { signal } = ending
  listening = ending
  let isMade = isAtOwnEntry()
  onUserAction(() => {
    if (!isMade) putEntry()
    isMade = true
  }, signal)
  // "Back" has left the page's entry: go forward to it again, and only then report the press. Adding a new entry instead
  // wouldn't work, as browsers skip entries that a page adds without a touch.
  window.addEventListener('popstate', () => (isAtOwnEntry() ? pressed() : history.forward()), { signal })
  return () => ending.abort()
}

function putEntry(): void {
  try {
    history.pushState(ENTRY, '')
  } catch {
    // Browsers limit how often a page may add entries. Without one, the next "back" leaves the page.
  }
}

/**
 * Takes the page's entry out of the history. A frame shares the history with the page around it, whose next "back"
 * would otherwise only take away this entry.
 */
export async function takeEntryAway(): Promise<void> {
  if (!listening) return
  listening.abort()
  listening = undefined
  if (!isAtOwnEntry()) return
  const gone = new Promise(resolve => {
    window.addEventListener('popstate', resolve, { once: true })
    setTimeout(resolve, 500)
  })
  history.back()
  await gone
}

function isAtOwnEntry(): boolean {
  return !!(history.state as Partial<typeof ENTRY> | null)?.velmarBack
}

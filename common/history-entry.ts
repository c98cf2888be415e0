import { onTouch } from './user-touch.ts'

/** One entry of the browser's history belongs to the page: back takes it away, and so reaches the page first. */

const ENTRY = { velmarBack: 1 }

let listening: AbortController | undefined

/** Calls `pressed` for each step back after the first touch. The answer ends that. */
export function catchBack(pressed: () => void): () => void {
  const ending = new AbortController()
  const { signal } = ending
  listening = ending
  let isMade = isOnTop()
  onTouch(() => {
    if (!isMade) putEntry()
    isMade = true
  }, signal)
  // After back the entry lies ahead and is used again: another would be made before the next touch.
  window.addEventListener('popstate', () => (isOnTop() ? pressed() : history.forward()), { signal })
  return () => ending.abort()
}

function putEntry(): void {
  try {
    history.pushState(ENTRY, '')
  } catch {
    // Browsers limit how often a page may do this; the next press then leaves it.
  }
}

/**
 * Takes the page's entry out of the history. A frame shares it with the page around, whose own next step back
 * would otherwise end here.
 */
export async function takeEntryAway(): Promise<void> {
  if (!listening) return
  listening.abort()
  listening = undefined
  if (!isOnTop()) return
  const gone = new Promise(resolve => {
    window.addEventListener('popstate', resolve, { once: true })
    setTimeout(resolve, 500)
  })
  history.back()
  await gone
}

function isOnTop(): boolean {
  return !!(history.state as Partial<typeof ENTRY> | null)?.velmarBack
}

/** One entry of the browser's history belongs to the page: back takes it away, and so reaches the page first. */

const ENTRY = { velmarBack: 1 }

let listener: (() => void) | undefined

/** Calls `pressed` for each step back. The answer ends that. */
export function catchBack(pressed: () => void): () => void {
  if (!isOnTop()) putEntry()
  // Browsers skip the entries of a page that adds one after back, before it is touched. The old one lies ahead.
  const heard = () => (isOnTop() ? pressed() : history.forward())
  listener = heard
  window.addEventListener('popstate', heard)
  return () => window.removeEventListener('popstate', heard)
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
  if (!listener) return
  window.removeEventListener('popstate', listener)
  listener = undefined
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

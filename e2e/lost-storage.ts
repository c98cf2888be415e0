import type { BrowserContext } from '@playwright/test'

declare global {
  /** Cuts the page's connection to its databases, as Safari does when the phone has ended its storage process. */
  var loseStorage: () => void
}

export async function addLoseStorage(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    if (window !== top) return
    const { open } = IDBFactory.prototype
    const opened: IDBDatabase[] = []
    let isLost = false
    globalThis.loseStorage = () => {
      isLost = true
      for (const database of opened.splice(0)) {
        database.close()
        database.dispatchEvent(new Event('close'))
      }
    }
    IDBFactory.prototype.open = function (...named) {
      if (!isLost) {
        const request = open.apply(this, named)
        request.addEventListener('success', () => opened.push(request.result))
        return request
      }
      // A request that fails a moment later, with Safari's message.
      const text = 'Connection to Indexed Database server lost. Refresh the page to try again'
      const request = Object.assign(new EventTarget(), {
        error: new DOMException(text, 'UnknownError'),
        onerror: undefined as ((event: Event) => void) | undefined,
        onsuccess: undefined,
        onblocked: undefined,
        onupgradeneeded: undefined,
      })
      Object.setPrototypeOf(request, IDBOpenDBRequest.prototype)
      setTimeout(() => {
        request.addEventListener('error', event => request.onerror?.(event))
        request.dispatchEvent(new Event('error'))
      })
      return request as unknown as IDBOpenDBRequest
    }
  })
}

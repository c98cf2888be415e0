import type { Page } from '@playwright/test'

/**
 * Imitates a phone's browser that lays its keyboard over the lowest `height` pixels of the window, and pushes the page up by
 * `pushed` pixels to show the field that has the focus. A `height` of 0 closes the keyboard. `boxesFrom` says from where the
 * browser measures boxes: in Safari it is the top of what is in sight.
 */
export async function coverWithKeyboard(
  page: Page,
  height: number,
  pushed = 0,
  boxesFrom: 'window' | 'sight' = 'window',
): Promise<void> {
  await page.evaluate(
    ([height, pushed, above]) => {
      const root = document.documentElement
      const view = window.visualViewport!
      // Safari counts no further than to the page's end, which may be pushed up with the rest.
      const innerHeight = () => Math.min(root.clientHeight, root.scrollHeight - window.scrollY - pushed)
      Object.defineProperty(window, 'innerHeight', { configurable: true, get: innerHeight })
      Object.defineProperties(view, {
        height: { configurable: true, get: () => root.clientHeight - height },
        offsetTop: { configurable: true, get: () => pushed },
        pageTop: { configurable: true, get: () => window.scrollY + above },
      })
      view.dispatchEvent(new Event('resize'))
    },
    [height, pushed, boxesFrom === 'window' ? pushed : 0] as const,
  )
}

import type { Page } from '@playwright/test'

/**
 * Imitates a phone's browser that lays its keyboard over the lowest `height` pixels of the window, and pushes the page up to
 * show the field that has the focus. 0 closes the keyboard. `boxesFrom` says from where the browser measures boxes: in Safari
 * it is the top of what is in sight.
 */
export async function coverWithKeyboard(
  page: Page,
  height: number,
  pushed = 0,
  boxesFrom: 'window' | 'sight' = 'window',
): Promise<void> {
  await page.evaluate(
    ([height, pushed, above]) => {
      const view = window.visualViewport!
      Object.defineProperties(view, {
        height: { configurable: true, get: () => window.innerHeight - height },
        offsetTop: { configurable: true, get: () => pushed },
        pageTop: { configurable: true, get: () => window.scrollY + above },
      })
      view.dispatchEvent(new Event('resize'))
    },
    [height, pushed, boxesFrom === 'window' ? pushed : 0] as const,
  )
}

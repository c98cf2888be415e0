import type { Page } from '@playwright/test'

/**
 * Imitates a phone's browser that lays its keyboard over the lowest `height` pixels of the window, and pushes the page up to
 * show the field that has the focus. 0 closes the keyboard.
 */
export async function coverWithKeyboard(page: Page, height: number, pushed = 0): Promise<void> {
  await page.evaluate(
    ([height, pushed]) => {
      const view = window.visualViewport!
      Object.defineProperties(view, {
        height: { configurable: true, get: () => window.innerHeight - height! },
        offsetTop: { configurable: true, get: () => pushed },
      })
      view.dispatchEvent(new Event('resize'))
    },
    [height, pushed],
  )
}

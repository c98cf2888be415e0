import type { Page } from '@playwright/test'

/** Presses the browser's "back" button, but no sooner than a person could. */
export async function goBack(page: Page): Promise<void> {
  await untilHistoryRests(page)
  await page.goBack()
}

/** Like `goBack`, for a step that may change only a frame in the page: `page.goBack` would wait in vain for a new page. */
export async function stepBack(page: Page): Promise<void> {
  await untilHistoryRests(page)
  await page.evaluate(() => history.back())
}

/** Waits until the planner has taken its own steps through the history, which follow when something opens or closes. */
export async function untilHistoryRests(page: Page): Promise<void> {
  await page.evaluate(async () => {
    for (let calm = 0, last = ''; calm < 20; calm++) {
      await new Promise(requestAnimationFrame)
      const now = JSON.stringify(history.state)
      if (now !== last) calm = 0
      last = now
    }
  })
}

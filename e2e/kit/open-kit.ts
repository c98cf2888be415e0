import { join } from 'node:path'
import { bundlePage, servePage } from '../bundle.ts'
import { test as base, type Page } from '../harness.ts'
import { sendTouch } from '../touch.ts'

/** Gives each test `kit`, an open page that shows every control. */
export const test = base.extend<{ kit: Page }>({
  kit: async ({ page, context, site }, use) => {
    await servePage(context, 'kit.html', await bundlePage(join(import.meta.dirname, 'page.tsx')))
    await page.goto(`${site}kit.html`)
    await page.evaluate(() => document.fonts.ready)
    await use(page)
  },
})

export type Point = readonly [x: number, y: number]

/** Moves a finger over the screen in `ms` milliseconds, and lifts it. */
export async function drag(page: Page, from: Point, to: Point, ms: number): Promise<void> {
  await sendTouch(page, 'touchStart', [{ x: from[0], y: from[1] }])
  const steps = 8
  for (let step = 1; step <= steps; step++) {
    await page.waitForTimeout(ms / steps)
    const at = (start: number, end: number) => start + ((end - start) * step) / steps
    await sendTouch(page, 'touchMove', [{ x: at(from[0], to[0]), y: at(from[1], to[1]) }])
  }
  await sendTouch(page, 'touchEnd', [])
}

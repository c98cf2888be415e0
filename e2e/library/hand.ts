import type { Locator } from '@playwright/test'
import { expect, type Page } from '../planner/planner.ts'
import { sendTouch } from '../touch.ts'

/** Carries cards with a finger or with the mouse. Points on an element are given as fractions of its width and height. */
export function hand(page: Page, by: 'touch' | 'mouse') {
  let at = { x: 0, y: 0 }

  async function moveTo(to: typeof at): Promise<void> {
    at = to
    await (by === 'touch' ? sendTouch(page, 'touchMove', [to]) : page.mouse.move(to.x, to.y))
  }

  return {
    moveTo,

    /** Presses a card, by default on its lower edge where it has no controls, until it is lifted. */
    async hold(card: Locator, x = 0.4, y = 0.93): Promise<void> {
      await card.evaluate(element => element.scrollIntoView({ block: 'center' }))
      at = await pointOn(card, x, y)
      if (by === 'touch') await sendTouch(page, 'touchStart', [at])
      else await moveTo(at).then(() => page.mouse.down())
      await expect(page.locator('body')).toContainClass('kdrag')
    },

    /** Carries the held card to `target`, whose position is read after a first move: that may fold parts of the page. */
    async carryTo(target: Locator, x = 0.5, y = 0.5): Promise<void> {
      await moveTo({ x: at.x, y: at.y - 20 })
      await page.locator('.drag-ghost, .fdrag').waitFor()
      // To the middle: near the window's edges, the held card would make the page scroll.
      await target.evaluate(element => element.scrollIntoView({ block: 'center' }))
      await moveTo(await pointOn(target, x, y))
    },

    async release(): Promise<void> {
      await (by === 'touch' ? sendTouch(page, 'touchEnd', []) : page.mouse.up())
      await expect(page.locator('body.kdrag, .drag-ghost, .fdrag, .tflhueco, .gmv, .kgmin')).toHaveCount(0)
      // Cards ignore taps for a moment after a drop.
      await page.waitForTimeout(400)
    },
  }
}

async function pointOn(element: Locator, across: number, down: number) {
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width * across, y: y + height * down }
}

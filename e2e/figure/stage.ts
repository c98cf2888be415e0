import { join } from 'node:path'
import type { CDPSession } from '@playwright/test'
import type { Point } from '../../fisico/engine/points.ts'
import { bundlePage, servePage } from '../bundle.ts'
import { test as base, type Page } from '../harness.ts'
import type {} from './stage-page.ts'

/** A page with nothing but the figure's stage, and fingers that touch it as real ones do. */
export const test = base.extend<{ stage: Stage }, { stagePage: string }>({
  stagePage: [
    // biome-ignore lint/correctness/noEmptyPattern: the test tool reads the names from this pattern
    async ({}, use) => use(await bundlePage(join(import.meta.dirname, 'stage-page.ts'))),
    { scope: 'worker' },
  ],

  stage: async ({ context, page, site, stagePage }, use) => {
    await servePage(context, 'stage.html', stagePage)
    await page.goto(`${site}stage.html`)
    await use(new Stage(page, await context.newCDPSession(page)))
  },
})

export class Stage {
  constructor(
    readonly page: Page,
    private readonly devtools: CDPSession,
  ) {}

  /** Touches with one finger for each way, all moving together, in stage units. */
  async touch(ways: readonly (readonly Point[])[], pause = 0): Promise<void> {
    const at = async (step: number) =>
      Promise.all(
        ways.map(async (way, id) => {
          const [x, y] = await this.pixel(way[Math.min(step, way.length - 1)]!)
          return { x, y, id }
        }),
      )
    const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
      this.devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
    const steps = Math.max(...ways.map(way => way.length))
    const path = await Promise.all(Array.from({ length: steps }, (_, step) => at(step)))
    await send('touchStart', path[0]!)
    if (pause) await this.page.waitForTimeout(pause)
    for (const points of path.slice(1)) await send('touchMove', points)
    await send('touchEnd', [])
  }

  /** Drags a finger along a straight way in small steps. */
  drag(from: Point, to: Point, steps = 12, pause = 0): Promise<void> {
    const way = Array.from(
      { length: steps + 1 },
      (_, i): Point => [from[0] + ((to[0] - from[0]) * i) / steps, from[1] + ((to[1] - from[1]) * i) / steps],
    )
    return this.touch([way], pause)
  }

  /** Where a stage point lies on the screen. */
  pixel(point: Point): Promise<Point> {
    return this.page.evaluate(([x, y]) => {
      const svg = document.querySelector<SVGSVGElement>('[aria-label="Dibujo de la lámina"]')!
      const at = new DOMPoint(x, y).matrixTransform(svg.getScreenCTM()!)
      return [at.x, at.y] as [number, number]
    }, point)
  }

  sheet() {
    return this.page.evaluate(() => figure.editor.ex)
  }
}

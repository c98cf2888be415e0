import { join } from 'node:path'
import type { Point } from '../../fisico/engine/points.ts'
import { bundlePage, servePage } from '../bundle.ts'
import { test as base, type Page } from '../harness.ts'
import { type Finger, sendTouch } from '../touch.ts'
// For its declaration of the global `figure`.
import type {} from './stage-page.ts'

/** A page with nothing but the figure's stage, and fingers that touch it as real ones do. */
export const test = base.extend<{ stage: Stage }>({
  stage: async ({ context, page, site }, use) => {
    await servePage(context, 'stage.html', await bundlePage(join(import.meta.dirname, 'stage-page.ts')))
    await page.goto(`${site}stage.html`)
    await use(new Stage(page))
  },
})

export class Stage {
  constructor(readonly page: Page) {}

  /**
   * Touches with one finger for each of the `ways`, which are in stage units; all fingers move together. `pause` waits
   * after the press, `look` runs before the fingers lift.
   */
  async touch(ways: readonly (readonly Point[])[], { pause = 0, look }: Touch = {}): Promise<void> {
    // The view moves under the fingers, so their ways are converted to pixels before they touch.
    const steps = Math.max(...ways.map(way => way.length))
    const frames: Finger[][] = []
    for (let step = 0; step < steps; step++)
      frames.push(
        await Promise.all(
          ways.map(async (way, id) => {
            const [x, y] = await this.pixel(way[Math.min(step, way.length - 1)]!)
            return { x, y, id }
          }),
        ),
      )
    await sendTouch(this.page, 'touchStart', frames[0]!)
    if (pause) await this.page.waitForTimeout(pause)
    for (const points of frames.slice(1)) await sendTouch(this.page, 'touchMove', points)
    await look?.()
    await sendTouch(this.page, 'touchEnd', [])
  }

  /** Drags a finger along a straight way in small steps. */
  drag(from: Point, to: Point, touch?: Touch & { steps?: number }): Promise<void> {
    return this.touch([straightWay(from, to, touch?.steps)], touch)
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

interface Touch {
  pause?: number
  look?: () => Promise<void>
}

export function straightWay(from: Point, to: Point, steps = 12): Point[] {
  return Array.from({ length: steps + 1 }, (_, i) => [
    from[0] + ((to[0] - from[0]) * i) / steps,
    from[1] + ((to[1] - from[1]) * i) / steps,
  ])
}

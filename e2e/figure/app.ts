import type { Locator } from '@playwright/test'
import type { Draft } from '../../fisico/app/device.ts'
import type { Point } from '../../fisico/engine/points.ts'
import type { FigureSheet } from '../../fisico/engine/sheet.ts'
import { readDatabase } from '../device-database.ts'
import { test as base, expect, type Page } from '../harness.ts'
import { sendTouch } from '../touch.ts'
import { Stage, straightWay } from './stage.ts'

/** Opens the production build of the physical editor. Tests operate it through `App`, which also reads what it stores. */
export const test = base.extend<{ app: App; stored: Record<string, unknown> }>({
  /** What the local storage holds before the first visit. */
  stored: [{}, { option: true }],

  app: async ({ page, context, stored }, use) => {
    await context.addInitScript(entries => {
      // Only once: a reload finds what the page itself has stored.
      if (window !== top || location.href === 'about:blank' || sessionStorage.getItem('visited')) return
      sessionStorage.setItem('visited', 'yes')
      for (const [key, value] of Object.entries(entries)) localStorage.setItem(key, JSON.stringify(value))
    }, stored)
    await page.goto('fisico/')
    await use(new App(page))
  },
})

export async function storedLibrary(page: Page): Promise<FigureSheet[]> {
  const [library] = await readDatabase(page, 'velmar-fisico', 'kept', 'library')
  return library as FigureSheet[]
}

/** Every write to the device's databases fails from now on. */
export function fillDevice(page: Locator): Promise<void> {
  return page.evaluate(() => {
    IDBObjectStore.prototype.put = () => {
      throw new DOMException('full', 'QuotaExceededError')
    }
  })
}

export class App extends Stage {
  readonly nameField = this.page.getByLabel('Nombre de la lámina')
  readonly selectionMenu = this.page.getByRole('toolbar', { name: 'Lo seleccionado' })

  button(name: string | RegExp) {
    return this.page.getByRole('button', { name, exact: typeof name === 'string' })
  }

  tab(name: string | RegExp) {
    return this.page.getByRole('tab', { name })
  }

  /** Opens a new sheet, and discards what an earlier step has left unsaved. */
  async newSheet(): Promise<void> {
    await this.button('+ Nueva Lámina').click()
    const discard = this.button('Descartar')
    if (await discard.isVisible()) await discard.click()
  }

  /** Presses a tool of the bar. First unfolds the bar if a press elsewhere has folded it. */
  async pickTool(name: string): Promise<void> {
    const tab = this.button('Mostrar las herramientas')
    if (await tab.isVisible()) await tab.click()
    await this.page
      .getByRole('toolbar', { name: 'Herramientas de dibujo' })
      .getByRole('button', { name })
      .click()
  }

  async setView(name: 'Lado' | 'Frente' | 'Espalda'): Promise<void> {
    await this.pickTool('Ajustes de vista')
    await this.page.getByRole('dialog', { name: 'Ajustes de vista' }).getByRole('button', { name }).click()
  }

  /** Presses a tile of the tool panel. */
  async pressTile(tab: 'Posturas' | 'Material' | 'Escenas', name: string): Promise<void> {
    const chosen = this.tab(tab)
    if ((await chosen.getAttribute('aria-selected')) !== 'true') await chosen.click()
    await this.page
      .getByLabel('Posturas, material y escenas')
      .getByRole('button', { name, exact: true })
      .click()
  }

  /** The sheet being edited, read from its draft. The editor writes that 300 ms after a change, so this waits as long. */
  override async sheet(): Promise<FigureSheet> {
    await this.page.evaluate(() => new Promise(done => requestAnimationFrame(() => setTimeout(done, 300))))
    const window = await this.page.evaluate(() => sessionStorage.getItem('velmar-fisico-ventana')!)
    const [draft] = await readDatabase(this.page, 'velmar-fisico', 'kept', ['draft', window])
    return (draft as Draft).sheet
  }

  /** "Mis láminas" as the device keeps them. */
  library(): Promise<FigureSheet[]> {
    return storedLibrary(this.page)
  }

  readSetting(key: string): Promise<unknown> {
    return this.page.evaluate(key => JSON.parse(localStorage.getItem(key) ?? 'null'), key)
  }

  /** Expects `text` as the last message, and nothing covering it. If it has faded already, it is unhidden for the check. */
  async expectToast(text: string): Promise<void> {
    const toast = this.page.locator('.toast')
    await expect(toast).toHaveText(text)
    const isSeen = await toast.evaluate((it: HTMLElement) => {
      const { hidden } = it
      it.hidden = false
      it.style.pointerEvents = 'auto'
      const { left, right, top, bottom } = it.getBoundingClientRect()
      const at = (x: number) => document.elementFromPoint(x, (top + bottom) / 2) === it
      const isSeen = at(left + 9) && at((left + right) / 2) && at(right - 9)
      it.hidden = hidden
      it.style.pointerEvents = ''
      return isSeen
    })
    expect(isSeen, `"${text}" can be read`).toBe(true)
  }

  /** Drags a finger over the page, in pixels: it rests for `hold` ms, then makes `steps` moves of `step` ms each. */
  async dragFinger(from: Point, to: Point, { hold = 0, steps = 8, step = 0 } = {}): Promise<void> {
    const way = straightWay(from, to, steps).map(([x, y]) => ({ x, y, id: 0 }))
    await sendTouch(this.page, 'touchStart', [way[0]!])
    await this.page.waitForTimeout(hold)
    for (const at of way.slice(1)) {
      await sendTouch(this.page, 'touchMove', [at])
      if (step) await this.page.waitForTimeout(step)
    }
    await sendTouch(this.page, 'touchEnd', [])
  }

  async middleOf(element: Locator): Promise<Point> {
    const { x, y, width, height } = (await element.boundingBox())!
    return [x + width / 2, y + height / 2]
  }

  /** Presses with a mouse, and drags when there is more than one point. The points are in the drawing's units. */
  async mouse(...way: Point[]): Promise<void> {
    const { mouse } = this.page
    const [first, ...rest] = await Promise.all(way.map(point => this.pixel(point)))
    await mouse.move(...first!)
    await mouse.down()
    for (const at of rest) await mouse.move(...at, { steps: 8 })
    await mouse.up()
  }
}

export { expect, type Page }

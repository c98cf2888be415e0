import type { Locator } from '@playwright/test'
import { openCalendar, periodTitle, stockCalendar } from '../calendar/calendar.ts'
import { addBlock, button, newSession, openItem } from '../editing/editor.ts'
import { physicalEditor, untilBoardShown } from '../editing/frames.ts'
import { stock } from '../library/stock.ts'
import { expect, type Page, phone, test } from '../planner/planner.ts'
import { storedBoard } from '../report/review.ts'
import { gesture } from '../touch.ts'

/** Once two fingers have enlarged the page, one finger moves it, and two make it small again, whatever they are put on. */

test.use(phone)

const tablet = { width: 1180, height: 820 }

/** The part of the page that is in sight. `x` and `y` are its middle, measured from its upper left corner as fingers are. */
const visiblePart = (page: Page) =>
  page.evaluate(() => {
    const { width, height, offsetLeft } = visualViewport!
    return { width, x: width / 2, y: height / 2, offsetLeft }
  })

/** Moves two fingers apart or together. Each of `shares` is their next distance from the middle, as a share of the width. */
async function pinch(page: Page, ...shares: number[]): Promise<void> {
  const { width, x, y } = await visiblePart(page)
  await gesture(
    page,
    ...shares.map(share => [
      { x: x - share * width, y },
      { x: x + share * width, y },
    ]),
  )
}

async function enlarge(page: Page): Promise<void> {
  await pinch(page, 0.2, 0.22, 0.24, 0.26, 0.28, 0.3, 0.32, 0.34)
  expect(await page.evaluate(() => visualViewport!.scale)).toBeGreaterThan(1.2)
}

async function makeSmall(page: Page): Promise<void> {
  await pinch(page, 0.45, 0.36, 0.28, 0.2, 0.12, 0.05)
  await expect.poll(() => page.evaluate(() => visualViewport!.scale)).toBe(1)
}

/** Two fingers on a stage must resize the page, not the drawing on the stage. */
async function resizeOver(stage: Locator): Promise<void> {
  const view = await stage.getAttribute('viewBox')
  for (const resize of [enlarge, makeSmall]) {
    await resize(stage.page())
    expect(await stage.getAttribute('viewBox')).toBe(view)
  }
}

/** Drags one finger by `way`, a share of the width (negative: to the left). Returns how many pixels the page followed. */
async function drag(page: Page, way: number): Promise<number> {
  const { width, x, y, offsetLeft } = await visiblePart(page)
  // The finger rests before it lifts: otherwise the page would glide on.
  const shares = [-0.5, -0.3, -0.1, 0.1, 0.3, 0.5, 0.5, 0.5, 0.5]
  await gesture(page, ...shares.map(share => [{ x: x + way * width * share, y }]))
  await page.waitForTimeout(300)
  return offsetLeft - (await visiblePart(page)).offsetLeft
}

for (const [device, viewport] of Object.entries({ phone: phone.viewport, tablet }))
  test.describe(`on a ${device}`, () => {
    test.use({ viewport })

    test('an enlarged page is moved with one finger, also while a menu or a report is open', async ({
      page,
      planner,
      cloud,
    }) => {
      const library = await stock(page, cloud, planner.martaTree)
      library.session('a', 'Saques', { total: 5 }, [{ name: 'Volea', type: 'principal', dur: 5 }])
      await planner.enter(page)
      await enlarge(page)
      await expect(page.locator('html'), 'no keyboard').not.toHaveClass(/kbd/)
      for (const [opener, opened] of [
        ['Ordenar', page.getByRole('menu')],
        ['Descargar informe', page.getByRole('img', { name: 'Página 1' })],
      ] as const) {
        await button(page, opener).press('Enter')
        await expect(opened).toBeVisible()
        // Pressing the button may have scrolled the page to either side. Begin at its left edge.
        await drag(page, 0.7)
        expect(await drag(page, -0.7), opener).toBeLessThan(-20)
        expect(await drag(page, 0.7), opener).toBeGreaterThan(20)
        await expect(opened).toBeVisible()
        await page.goBack()
      }
    })
  })

test('a phone that shows the desktop site is not taken for one whose keyboard is open', async ({
  page,
  planner,
}) => {
  await planner.enter(page)
  await page.locator('meta[name=viewport]').evaluate(tag => tag.setAttribute('content', 'width=980'))
  await expect.poll(() => page.evaluate(() => visualViewport!.scale)).toBeLessThan(0.5)
  await expect(page.locator('html')).not.toHaveClass(/kbd/)
})

test('an enlarged calendar is moved with one finger, and stays at its month', async ({
  page,
  planner,
  cloud,
}) => {
  await stockCalendar(page, cloud, planner.martaTree)
  await openCalendar(page, planner)
  const title = await periodTitle(page).textContent()
  await enlarge(page)
  expect(await drag(page, -0.7)).toBeLessThan(-20)
  await expect(periodTitle(page)).toHaveText(title!)
})

test('two fingers make an enlarged page small again over an exercise in full screen', async ({
  page,
  planner,
  cloud,
}) => {
  const library = await stock(page, cloud, planner.martaTree)
  library.session('a', 'Saques', {}, [{ name: 'Volea', type: 'principal', ...storedBoard([]) }])
  await planner.enter(page)
  await openItem(page, 'Saques')
  await enlarge(page)
  await button(page, 'Ver la imagen a pantalla completa').press('Enter')
  await expect(page.locator('.fsw')).toBeVisible()
  await makeSmall(page)
})

test.describe('on a tablet', () => {
  test.use({ viewport: tablet })

  test('two fingers make an enlarged page small again over a board and a physical exercise', async ({
    page,
    planner,
  }) => {
    await planner.enter(page)
    await newSession(page)
    const board = button(await addBlock(page, 'Parte principal', { name: 'Blocaje' }), 'Dibujar pizarra')
    const figure = button(await addBlock(page, 'Preparación física', { name: 'Plancha' }), 'Añadir lámina')
    // The fonts never arrive, so the two apps never finish loading: zooming must work before that.
    await page.route('**/*.woff2', () => {})
    await enlarge(page)
    await board.press('Enter')
    await resizeOver((await untilBoardShown(page)).locator('#svg'))
    await page.goBack()

    await enlarge(page)
    await figure.press('Enter')
    await physicalEditor(page).getByRole('button', { name: '+ Nueva Lámina' }).press('Enter')
    await resizeOver(physicalEditor(page).locator('.stage'))
  })
})

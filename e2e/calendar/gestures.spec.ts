import { expect, type Page, phone, test } from '../planner/planner.ts'
import { middleOf, sendTouch } from '../touch.ts'
import {
  answer,
  button,
  day,
  drag,
  openCalendar,
  periodTitle,
  showView,
  stockCalendar,
  untilUncovered,
} from './calendar.ts'

const handle = (page: Page) => button(page, 'Mostrar u ocultar el resumen')
const sheetTop = async (page: Page) => Math.round((await page.locator('.summary-sheet').boundingBox())!.y)

test('scrolling on at the page’s end opens the summary, and scrolling up at the summary’s top closes it', async ({
  page,
  planner,
  cloud,
}) => {
  await stockCalendar(page, cloud, planner.martaTree)
  await openCalendar(page, planner)
  await showView(page, 'Mes')
  await day(page, '2026-03-18').click()
  await expect(periodTitle(page)).toHaveText('Marzo')

  await page.evaluate(() => window.scrollTo(0, 9999))
  await page.keyboard.down('Control')
  await page.mouse.wheel(0, 181)
  await page.keyboard.up('Control')
  await expect(handle(page), 'Ctrl zooms the page').toHaveAttribute('aria-expanded', 'false')
  // The wheel must turn by more than 180 pixels.
  await page.mouse.wheel(0, 181)
  await expect(page.getByRole('img', { name: 'Marzo: 18 sesiones, 11 % preparadas' })).toBeVisible()
  await expect.poll(() => sheetTop(page)).toBe(8)
  await page.mouse.wheel(0, -181)
  await expect(handle(page)).toHaveAttribute('aria-expanded', 'false')
  await expect(handle(page)).toBeInViewport()

  await day(page, '2026-03-18').dblclick()
  await expect(periodTitle(page)).toHaveText('Semana 12')
})

test.describe('on a phone', () => {
  test.use(phone)

  test('swipes, long presses, pulls and taps work in the calendar', async ({ page, planner, cloud }) => {
    await stockCalendar(page, cloud, planner.martaTree)
    await openCalendar(page, planner)
    await showView(page, 'Mes')
    await drag(page, { x: 300, y: 450 }, -150, 0)
    await expect(periodTitle(page)).toHaveText('Abril')
    // The title is at this height: a swipe on it changes the team, and returns to the current month.
    await drag(page, { x: 150, y: 82 }, -100, 0)
    await expect(page.getByRole('group', { name: 'Equipo' })).toHaveText('Juvenil')
    await expect(periodTitle(page)).toHaveText('Marzo')

    await test.step('the grid snaps to the mini header, and stays there when the month changes', async () => {
      const grid = page.locator('.month-grid')
      const gridTop = async () => Math.round((await grid.boundingBox())!.y)
      // A change of team scrolls the page to its top, and again a moment later. The key press prevents the second time.
      await page.keyboard.press('Shift')
      await page.evaluate(y => window.scrollTo(0, y), (await gridTop()) - 110)
      await expect.poll(gridTop).toBe(64)
      await expect(handle(page)).toBeInViewport()
      await button(page.locator('.mini-header'), 'Anterior').tap()
      await expect(page.locator('.mini-header .period-title')).toHaveText('Febrero')
      await expect.poll(gridTop).toBe(64)
    })

    await test.step('a long press on a session opens the menu of its day, and lifting the finger does nothing', async () => {
      const { x, y } = (await day(page, '2026-02-05').locator('.month-chip').boundingBox())!
      await sendTouch(page, 'touchStart', [{ x: x + 15, y: y + 10 }])
      await page.getByRole('heading', { name: 'Jueves 5 de febrero' }).waitFor()
      await sendTouch(page, 'touchEnd', [])
      await answer(page, 'Cancelar')
      await untilUncovered(page)
    })

    await test.step('pulling up opens the summary, and its cards can be folded', async () => {
      await drag(page, { x: 200, y: 500 }, 0, -140)
      await expect(handle(page)).toHaveAttribute('aria-expanded', 'true')
      await button(page, /^Carga por semana/).tap()
      await expect(page.getByRole('img', { name: 'Sesiones por semana' })).toBeHidden()
      await handle(page).tap()
      await expect(page.locator('.hero-card')).toBeHidden()
    })

    await day(page, '2026-02-11').tap()
    await expect(periodTitle(page)).toHaveText('Semana 7')
    await button(page, 'JUE 12').tap()
    await expect(periodTitle(page)).toHaveText('Jue 12 feb')
  })

  test('a tap on a day opens its week at the top, however far the last week was scrolled', async ({
    page,
    planner,
    cloud,
  }) => {
    await stockCalendar(page, cloud, planner.martaTree)
    await openCalendar(page, planner)
    // A new page scrolls to its top a second time after a moment. The key press prevents that.
    await page.keyboard.press('Shift')
    await page.evaluate(() => {
      window.scrollTo(0, 80)
      return new Promise(requestAnimationFrame)
    })
    await showView(page, 'Mes')
    await day(page, '2026-03-11').tap()
    await expect(periodTitle(page)).toHaveText('Semana 11')
    expect(await page.evaluate(() => window.scrollY)).toBe(0)

    await test.step('a double tap on a day opens its week, where the second tap presses nothing', async () => {
      await showView(page, 'Mes')
      const { x, y } = await middleOf(day(page, '2026-03-11'))
      await page.touchscreen.tap(x, y)
      await expect(periodTitle(page)).toHaveText('Semana 11')
      await page.mouse.move(x, y)
      await page.mouse.down({ clickCount: 2 })
      await page.mouse.up({ clickCount: 2 })
      await expect(periodTitle(page)).toHaveText('Semana 11')
    })
  })
})

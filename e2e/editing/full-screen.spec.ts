import { placeCaret } from '../controls.ts'
import { goBack } from '../history.ts'
import { goTo, stock } from '../library/stock.ts'
import { standInForShell } from '../native-shell.ts'
import { expect, type Page, phone, test } from '../planner/planner.ts'
import { gesture, middleOf, sendTouch, swipeFrom } from '../touch.ts'
import { button, openItem } from './editor.ts'
import { boardApp, openBoard, saveBoard, untilBoardShown, untilFrameClosed } from './frames.ts'

test.use({ ...phone, viewport: { width: 400, height: 800 } })

const img = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg" width="400" height="200"/>')}`
const CENTROS = {
  cx: true,
  img,
  setup: 'Dos conos.',
  vars: 'Tres series',
  mats: ['Conos', 'Aros', 'Vallas'].map(name => ({ name, n: 1 })),
  ph: [
    { id: 'a', img, dmode: 'steps', text: 'Sale.\nBloca.' },
    { id: 'b', text: 'Saca.' },
  ],
}

async function openFullScreen(page: Page) {
  await goTo(page, 'Ejercicios')
  await openItem(page, 'Centros')
  await button(page, 'Ver la imagen a pantalla completa').tap()
  const view = page.getByRole('dialog', { name: 'Ejercicio a pantalla completa' })
  return {
    view,
    pageName: view.locator('h2 small'),
    section: view.getByRole('heading', { level: 3 }),
    sheet: view.locator('.block-sheet'),
    pictureArea: view.locator('.carrs.on .zoomable'),
  }
}

/** In full screen, Android's browsers report the keyboard's height only to pages that set `overlaysContent`. */
async function openKeyboardInFullScreen(page: Page, height: number) {
  await page.evaluate(height => {
    const keyboard = navigator.virtualKeyboard!
    if (!keyboard.overlaysContent) return
    Object.defineProperty(keyboard, 'boundingRect', { configurable: true, value: { height } })
    keyboard.dispatchEvent(new Event('geometrychange'))
  }, height)
}

test('in full screen, a coach can turn pages, zoom, and edit the exercise', async ({
  page,
  planner,
  cloud,
}) => {
  const library = await stock(page, cloud, planner.martaTree)
  library.exercise('x', 'Centros', CENTROS)
  await planner.enter(page)
  const { view, pageName, section, sheet, pictureArea } = await openFullScreen(page)
  const picture = pictureArea.locator('img')

  await test.step('a double tap or a pinch zooms; a swipe then pans instead of turning the page', async () => {
    const { x, y } = await middleOf(pictureArea)
    const spot = [{ x: x - 150, y }]
    await gesture(page, spot, [], spot)
    await expect(picture).toHaveCSS('transform', 'matrix(2.5, 0, 0, 2.5, 225, 0)')
    await swipeFrom(pictureArea, -160)
    await expect(picture).toHaveCSS('transform', 'matrix(2.5, 0, 0, 2.5, 65, 0)')
    await expect(pageName).toHaveText('Disposición inicial')
    await gesture(page, spot, [], spot)
    await expect(picture).toHaveCSS('transform', 'none')

    const fingersApart = (by: number) => [-by, by].map(dx => ({ x: x + dx, y }))
    await gesture(page, fingersApart(20), fingersApart(60), fingersApart(120))
    await expect(picture).toHaveCSS('transform', 'matrix(4, 0, 0, 4, 0, 0)')
    await gesture(page, fingersApart(120), fingersApart(60), fingersApart(31))
    await expect(picture).toHaveCSS('transform', 'none')
    await swipeFrom(pictureArea, -160)
    await expect(pageName).toHaveText('Fase 1')
    await expect(section).toHaveText('Fase 1 · Explicación')
  })

  await test.step('the sheet with the texts rests at three heights', async () => {
    await expect(sheet).toHaveCSS('height', '368px')
    // A finger that moves by 5 pixels only taps the sheet, which lowers it.
    for (const [pull, height] of [
      [-200, 688],
      [5, 62],
      [-190, 368],
    ]) {
      await swipeFrom(section, 0, pull)
      await expect(sheet).toHaveCSS('height', `${height}px`)
    }
  })

  await test.step('the picture stays above the keyboard, and the next field gets the focus', async () => {
    const step = view.getByRole('textbox', { name: 'Paso 2' })
    await step.tap()
    await expect(step).toBeFocused()
    // Some browsers leave full screen whenever the keyboard opens. The view must stay open, and fill the screen again at the
    // next tap. For 1.5 s after a tap on a text, it expects the keyboard: after the first pause, the next tap must count.
    for (const pause of [1600, 0]) {
      await page.evaluate(() => document.exitFullscreen())
      await page.waitForTimeout(pause)
      await step.tap()
      await expect.poll(() => page.evaluate(() => !!document.fullscreenElement)).toBe(true)
    }
    await placeCaret(step, 0)
    await page.keyboard.type('Sale')
    await page.keyboard.press('Enter')
    await page.keyboard.type('y ')
    await expect(step).toHaveValue('Sale y Bloca.')
    await openKeyboardInFullScreen(page, 320)
    await expect(pictureArea).toHaveCSS('height', '200px')
    await expect(sheet).toHaveCSS('height', '280px')
    await button(view, 'Apartado siguiente').tap()
    await expect(view.getByLabel('Repeticiones y variantes')).toBeFocused()
    await page.keyboard.type(' de ocho')
    await expect(view.getByLabel('Repeticiones y variantes')).toHaveValue('Tres series de ocho')
    await button(view, 'Apartado siguiente').tap()
    await expect(view).toBeFocused()
    await openKeyboardInFullScreen(page, 0)
    await expect(sheet).toHaveCSS('height', '368px')
  })

  await test.step('materials are counted, added and put in order', async () => {
    const materials = view.locator('.reorder-list > li')
    await swipeFrom(view.getByText('Auxiliares'), -100)
    await expect(section).toHaveText('Materiales')
    const { x, y } = await middleOf(materials.getByText('Conos'))
    await sendTouch(page, 'touchStart', [{ x, y }])
    await view.locator('.mdrag').waitFor()
    for (const by of [30, 70, 110]) await sendTouch(page, 'touchMove', [{ x: x + by, y: y + by }])
    await sendTouch(page, 'touchEnd', [])
    await button(materials.first(), 'Menos').tap()
    await button(view, 'Añadir material').tap()
    await button(page, 'Balones').first().tap()
    // On Android, the first "back" only ends the browser's full screen.
    await page.evaluate(() => document.exitFullscreen())
    await goBack(page)
    await expect(materials).toHaveText(['Aros1', 'Vallas1', 'Conos1', 'Balones1'])
  })

  await test.step('a page without a picture can get a board in the full-screen view', async () => {
    await button(view, 'Imagen siguiente').tap()
    await openBoard(button(view, 'Dibujar pizarra'))
    await boardApp(page).getByText('Seguir en vertical igualmente').tap()
    await saveBoard(page)
    await expect(view.getByAltText('Fase 2')).toBeVisible()
    await openBoard(button(view, 'Editar la pizarra en Tesel'))
    await page.locator('.teselfr').press('Escape')
    await untilFrameClosed(page)
    await expect(pageName).toHaveText('Fase 2')
  })

  await test.step('the editor shows all that was changed in full screen', async () => {
    await button(view, 'Salir de la pantalla completa').tap()
    await expect.poll(() => page.evaluate(() => document.fullscreenElement)).toBeNull()
    await expect(page.getByLabel('Repeticiones y variantes')).toHaveValue('Tres series de ocho')
    await expect(page.locator('.phase-thumb img')).toHaveCount(3)
  })

  await test.step('in the editor, a long press on a phase opens its board', async () => {
    await sendTouch(page, 'touchStart', [await middleOf(page.locator('.phase-thumb img').last())])
    await untilBoardShown(page)
    await sendTouch(page, 'touchEnd', [])
  })
})

test('a guest turns pages and sections, and changes nothing', async ({ page, planner, cloud }) => {
  const library = await stock(page, cloud, planner.luisTree)
  library.exercise('x', 'Centros', CENTROS)
  await planner.enter(page, 'ana')
  const { view, section, pictureArea } = await openFullScreen(page)

  await expect(view.getByLabel('Disposición inicial', { exact: true })).toBeDisabled()
  await swipeFrom(view.getByLabel('Disposición inicial', { exact: true }), -150)
  await expect(section).toHaveText('Repeticiones/Variantes')

  // When a phone is locked, its browser ends full screen. The view stays open, and the next tap fills the screen again.
  const expectFullScreen = () => expect.poll(() => page.evaluate(() => !!document.fullscreenElement))
  await expectFullScreen().toBe(true)
  await page.evaluate(() => {
    document.dispatchEvent(new Event('visibilitychange'))
    return document.exitFullscreen()
  })
  // For 1.5 s, the view would take leaving full screen for a consequence of the lock.
  await page.waitForTimeout(1600)
  await pictureArea.tap()
  // Leaving full screen with the browser's own controls also closes the view.
  await expectFullScreen().toBe(true)
  await page.evaluate(() => document.exitFullscreen())
  await expect(view).toBeHidden()

  await swipeFrom(page.locator('.phase-stage .carrs.on img'), -150)
  await expect(page.getByRole('textbox', { name: 'Paso 2' })).toHaveValue('Bloca.')
  await expect(button(page, 'Descargar imagen')).toBeEnabled()
  await expect(
    page.getByRole('button', { name: /^(Quitar Fase|Quitar imagen|Añadir fase|Dibujar)/ }),
  ).toHaveCount(0)
})

test('in the native app the system’s bars stay hidden until both the board and the view are closed', async ({
  page,
  planner,
  cloud,
}) => {
  const library = await stock(page, cloud, planner.martaTree)
  library.exercise('x', 'Centros')
  await standInForShell(page)
  await planner.enter(page)
  await page.evaluate(() => shell.calls.splice(0))
  const { view } = await openFullScreen(page)
  const newCalls = () => page.evaluate(() => shell.calls.splice(0).map(call => call.split(' ')[1]))

  await openBoard(button(view, 'Dibujar pizarra'))
  expect(await newCalls()).toEqual(['ocultarBarras', 'ocultarBarras', 'lock'])
  await page.evaluate(() => shell.pressBack())
  await untilFrameClosed(page)
  await page.evaluate(() => shell.pressBack())
  await expect(view).toBeHidden()
  expect(await newCalls()).toEqual(['unlock', 'mostrarBarras'])
})

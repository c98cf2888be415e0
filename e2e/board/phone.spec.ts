import { phone, phoneSideways } from '../harness.ts'
import { coverWithKeyboard } from '../keyboard.ts'
import { standInForShell } from '../native-shell.ts'
import { middleOf } from '../touch.ts'
import { expect, onStage, openApp, test, untilStarted } from './app.ts'

/** The native shell calls this with the keyboard's height. */
declare function __velmarKb(px: number): void

test.describe('held upright', () => {
  test.use(phone)

  test('the app asks to turn the phone, but can be used upright, too', async ({ page }) => {
    await page.addInitScript(() => {
      Object.defineProperty(document, 'fullscreenEnabled', { value: true })
      screen.orientation.lock = () => Promise.reject(new DOMException('', 'NotSupportedError'))
    })
    await openApp(page)
    const gate = page.getByRole('dialog', { name: 'Gira el móvil' })
    await expect(gate).toContainText('Con un toque la ponemos a pantalla completa y apaisada.')
    await gate.getByRole('button', { name: 'Expandir y girar' }).click()
    await expect(page.locator('#gateTxt')).toHaveText(
      'Este navegador no deja girar la pantalla solo. Gira el móvil a mano (con la rotación automática activada).',
    )
    await expect(page.locator('#gateGo')).toHaveCount(0)
    await gate.getByRole('button', { name: 'Mis pizarras' }).click()
    const library = page.getByRole('dialog', { name: 'Mis pizarras' })
    await expect(library).toBeInViewport()
    await library.getByRole('button', { name: 'Ejemplos' }).click()
    await library.locator('.board-card').first().getByRole('button', { name: 'Mover a carpeta' }).click()
    for (const name of ['Nueva carpeta', 'Copiar aquí', 'Mover aquí'])
      await expect(page.getByRole('button', { name })).toBeInViewport({ ratio: 1 })
    await page.keyboard.press('Escape')
    await page.keyboard.press('Escape')
    await page.click('#gateOff')
    await expect(gate).toBeHidden()
    // The pitch has the whole width, and all of the header's buttons are in sight.
    expect((await page.locator('#stage').boundingBox())!.width).toBe(phone.viewport.width)
    for (const button of await page.locator('.header button').all())
      await expect(button).toBeInViewport({ ratio: 1 })

    await page.click('#bFs')
    await page.click('[data-dk=fichas]')
    const cutOff = await page.locator('#tray').evaluate(tray => tray.scrollWidth - tray.clientWidth)
    expect(cutOff, 'of the tools in full screen').toBe(0)
  })
})

test.describe('held sideways', () => {
  test.use(phoneSideways)

  test('dialogs open at their top; with "Seleccionar varias", a tap on a name selects its card', async ({
    page,
  }) => {
    await page.addInitScript(() => localStorage.setItem('velmar-tesel-ver', '1.1.9'))
    await openApp(page)
    const news = page.getByRole('dialog', { name: 'Novedades' })
    await expect(news.getByRole('heading')).toBeInViewport({ ratio: 1 })
    await news.getByRole('button', { name: 'Entendido' }).click()

    await page.tap('#bExport')
    await page.getByRole('button', { name: 'Ayuda' }).tap()
    await expect(page.getByText('Si no se descarga, mantén pulsada la imagen')).toBeInViewport({ ratio: 0.9 })
    await page.keyboard.press('Escape')

    await page.tap('#bBoards')
    const library = page.getByRole('dialog', { name: 'Mis pizarras' })
    await library.getByRole('button', { name: 'Ejemplos' }).tap()
    await library.getByRole('button', { name: 'Seleccionar varias' }).tap()
    const card = library.locator('.board-card').first()
    const { x, y } = await middleOf(card.locator('b'))
    await page.touchscreen.tap(x, y)
    await expect(card.getByRole('button')).toHaveAttribute('aria-pressed', 'true')
  })

  test('a tap on a board opens it, even while the keyboard is still composing a word in the search', async ({
    page,
  }) => {
    await openApp(page)
    await page.tap('#bBoards')
    const library = page.getByRole('dialog', { name: 'Mis pizarras' })
    await library.getByLabel('Buscar pizarras').tap()
    const keyboard = await page.context().newCDPSession(page)
    await keyboard.send('Input.imeSetComposition', { text: 'a', selectionStart: 1, selectionEnd: 1 })
    const card = library.locator('.board-card').last()
    await card.locator('.thumb').tap()
    await expect(library).toHaveCount(0)
  })
})

test.describe('in a browser that lays the keyboard over the page', () => {
  test.use(phoneSideways)

  test('an input field is in sight above the keyboard, and the page scrolls back after Enter', async ({
    page,
  }) => {
    await openApp(page)
    await page.getByRole('button', { name: 'Ajustes' }).tap()
    await page.getByRole('button', { name: 'Tu nombre' }).tap()
    const field = page.getByLabel('Club o equipo')
    await field.tap()
    await coverWithKeyboard(page, 200, 50)
    await expect.poll(async () => (await field.boundingBox())!.y).toBeGreaterThan(50)
    // Of the window's 390 pixels, the keyboard covers 200. The page is pushed up by 50, and the field is 44 high.
    expect((await field.boundingBox())!.y).toBeLessThan(390 - 200 + 50 - 44)
    await coverWithKeyboard(page, 200, 180)
    await expect(page.locator('body')).toHaveClass(/kb-open/)

    // What an iPhone may do: the page stays where the keyboard had pushed it.
    await page.evaluate(() => {
      document.documentElement.style.height = '150%'
      window.scrollTo(0, 100)
    })
    expect(await page.evaluate(() => window.scrollY)).toBe(100)
    await field.press('Enter')
    await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(0)
  })
})

test.describe('in the native app', () => {
  test.use(phoneSideways)

  test('pictures are saved in the gallery, and pressing "back" twice leaves the app', async ({ page }) => {
    await standInForShell(page)
    await page.goto('tesel/')
    await untilStarted(page)
    expect(await page.evaluate(() => shell.calls)).toEqual(['SplashScreen hide'])

    await page.click('#bExport')
    await expect(page.getByRole('button', { name: 'Compartir' })).toBeVisible()
    await page.getByRole('button', { name: 'Descargar PNG' }).click()
    await expect(page.locator('#toast')).toContainText('Imagen guardada en la galería: ')
    expect(await page.evaluate(() => shell.calls.at(-1))).toMatch(/^Galeria guardar .*-auxiliar\.png$/)

    const back = () => page.evaluate(() => shell.pressBack())
    await back()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await back()
    await expect(page.locator('#toast')).toHaveText('Vuelve a pulsar atrás para salir')
    await back()
    await expect.poll(() => page.evaluate(() => shell.calls.at(-1))).toBe('App exitApp')
  })

  test('while the keyboard is open, a single tap presses a button of the panel', async ({ page }) => {
    await openApp(page)
    await onStage(page).filter({ hasText: 'POR' }).first().tap()
    // On a phone the panel is a small button at first; a tap opens it.
    await page.tap('#pop')
    await page.tap('#pLab')
    await page.evaluate(() => __velmarKb(190))
    const ball = page.locator('#pop').getByRole('button', { name: 'Con balón' })
    await ball.tap()
    await expect(ball).toHaveAttribute('aria-pressed', 'true')
  })
})

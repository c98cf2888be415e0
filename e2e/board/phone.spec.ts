import { phone, phoneSideways } from '../harness.ts'
import { expect, openApp, type Page, started, test } from './app.ts'

declare const shell: { calls: string[]; pressBack: () => void }

test.describe('held upright', () => {
  test.use(phone)

  test('a phone is asked to turn, and may stay as it is', async ({ page }) => {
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
    // The field has the whole width, and everything that the header offers is in sight.
    expect((await page.locator('#stage').boundingBox())!.width).toBe(phone.viewport.width)
    for (const button of await page.locator('.header button').all())
      await expect(button).toBeInViewport({ ratio: 1 })
  })
})

test.describe('in the native app', () => {
  test.use(phoneSideways)

  /** The shell around the web view, as Android makes itself known. */
  async function standInForShell(page: Page) {
    await page.addInitScript(() => {
      const plugin = (name: string, promises: string[], callbacks: string[] = []) => ({
        name,
        methods: [
          ...promises.map(name => ({ name, rtype: 'promise' })),
          ...callbacks.map(name => ({ name, rtype: 'callback' })),
        ],
      })
      const calls: string[] = []
      let pressBack = () => {}
      Object.assign(window, {
        androidBridge: {},
        shell: { calls, pressBack: () => pressBack() },
        Capacitor: {
          PluginHeaders: [
            plugin('App', ['exitApp', 'removeListener'], ['addListener']),
            plugin('SplashScreen', ['hide']),
            plugin('Galeria', ['guardar', 'compartir']),
          ],
          nativePromise: async (name: string, method: string, options: { nombre?: string }) => {
            calls.push([name, method, options?.nombre].filter(Boolean).join(' '))
            return {}
          },
          nativeCallback: async (_name: string, _method: string, _options: object, heard: () => void) => {
            pressBack = heard
            return 'listener'
          },
        },
      })
    })
  }

  test('pictures go to the gallery, and back leaves at the second press', async ({ page }) => {
    await standInForShell(page)
    await page.goto('tesel/')
    await started(page)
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
})

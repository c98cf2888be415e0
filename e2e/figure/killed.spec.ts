import { killBrowser } from '../native-shell.ts'
import { App, expect, test } from './app.ts'

test('a saved sheet and an unsaved one outlive a browser that is killed', async ({
  playwright,
  launchOptions,
  site,
}, info) => {
  async function launch() {
    const context = await playwright.chromium.launchPersistentContext(
      info.outputPath('profile'),
      launchOptions,
    )
    const page = context.pages()[0]!
    await page.goto(`${site}fisico/`)
    return new App(page)
  }

  const first = await launch()
  await first.newSheet()
  await first.nameField.fill('Plancha')
  await first.button('Guardar').click()
  await expect(first.page.locator('.toast')).toHaveText('Guardado en Mis láminas')
  await killBrowser(first.page)

  const second = await launch()
  await expect(second.tab('Mis láminas · 1')).toBeVisible()
  await second.newSheet()
  await second.nameField.fill('Sentadilla')
  await second.sheet()
  await killBrowser(second.page)

  const third = await launch()
  await third.button('Seguir con la lámina sin guardar').click()
  await expect(third.nameField).toHaveValue('Sentadilla')
  await third.page.context().close()
})

import { expect } from '../harness.ts'
import { test } from './open-kit.ts'

/** Some browsers measure boxes in pixels of the zoomed page, as Chromium does with this switch. */
test.use({
  launchOptions: async ({ launchOptions }, use) => {
    const args = [...launchOptions.args!, '--disable-blink-features=StandardizedBrowserZoom']
    await use({ ...launchOptions, args })
  },
})

test('a menu opens at its button, also where boxes are measured in pixels of the zoomed page', async ({
  kit,
}) => {
  const edgesOf = (name: string) =>
    kit.locator(name).evaluate(element => {
      const { left, top, bottom } = element.getBoundingClientRect()
      return { left, top, bottom }
    })
  await kit.getByRole('button', { name: 'Opciones' }).press('Enter')
  // Loading fonts and the menu's opening animation may still move both.
  await expect(async () => {
    const button = await edgesOf('.kq > [aria-label=Opciones]')
    const menu = await edgesOf('.cfgp')
    expect(menu.left).toBeCloseTo(button.left, 0)
    expect(menu.bottom).toBeCloseTo(button.top - 6, 0)
  }).toPass({ timeout: 10_000 })
})

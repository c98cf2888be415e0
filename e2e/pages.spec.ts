import { expect, phone, test } from './harness.ts'

const PAGES = [
  ['', 'VELMAR Norba'],
  ['tesel/', 'VELMAR Tesel'],
  ['fisico/', 'Editor de ejercicios físicos'],
] as const

for (const size of ['phone', 'desktop'] as const) {
  test.describe(size, () => {
    if (size === 'phone') test.use(phone)

    test('the three pages open without an error, with their manifest and fonts', async ({
      page,
      request,
    }) => {
      for (const [path, title] of PAGES) {
        await page.goto(path)
        await expect(page).toHaveTitle(title)
        await expect(page.locator('#app > *').first()).toBeVisible()
        const manifest = await page.evaluate(
          () => document.querySelector<HTMLLinkElement>('link[rel=manifest]')!.href,
        )
        const { icons } = await (await request.get(manifest)).json()
        for (const icon of icons)
          expect((await request.get(new URL(icon.src, manifest).href)).ok()).toBe(true)
        expect(
          await page.evaluate(() => document.fonts.load('700 20px "Barlow Condensed"')),
        ).not.toHaveLength(0)
      }
    })
  })
}

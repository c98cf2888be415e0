import { gzipSync } from 'node:zlib'
import { expect, holdRequests, phone, test } from './harness.ts'

const PAGES = [
  ['', 'VELMAR Norba'],
  ['tesel/', 'VELMAR Tesel'],
  ['fisico/', 'Editor de ejercicios físicos'],
] as const

/** A page, its splash's picture, and a part of the splash that only the script adds. */
const SPLASHES = [
  ['', '#spl svg', '.splash-bar'],
  ['tesel/', '#splash img', '#splash footer'],
] as const

for (const size of ['phone', 'desktop'] as const) {
  test.describe(size, () => {
    if (size === 'phone') test.use(phone)

    test('the three pages open without delay or error, with their manifest and fonts', async ({
      page,
      request,
    }) => {
      await test.step('the splash shows at once on a slow connection, and stays in place when the script runs', async () => {
        for (const [path, picture, added] of SPLASHES) {
          const letScriptCome = await holdRequests(page, '**/*.js')
          await page.goto(path, { waitUntil: 'commit' })
          await page.locator(picture).waitFor()
          await page.waitForFunction(() =>
            [...document.querySelectorAll('link')].every(({ rel, sheet }) => rel !== 'stylesheet' || sheet),
          )
          const boxBefore = (await page.locator(picture).boundingBox())!
          letScriptCome()
          const boxAfter = await page.waitForFunction(
            ([picture, added]) =>
              document.querySelector(added) &&
              document.querySelector(picture)!.getBoundingClientRect().toJSON(),
            [picture, added] as const,
          )
          const { x, y, width } = await boxAfter.jsonValue()
          expect([x, y, width].map(Math.round)).toEqual(
            [boxBefore.x, boxBefore.y, boxBefore.width].map(Math.round),
          )
          await page.unroute('**/*.js')
        }
      })

      await test.step('each page has its manifest, icons and fonts', async () => {
        for (const [path, title] of PAGES) {
          await page.goto(path)
          await expect(page).toHaveTitle(title)
          await expect(page.locator('#app > :not(#spl, #splash)').first()).toBeVisible()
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
  })
}

test('a page whose script does not arrive loads anew, but only once the server has the script', async ({
  page,
  consoleErrors,
}) => {
  consoleErrors.ignore(/ERR_FAILED|MIME type/)
  for (const [path] of PAGES) {
    await page.route('**/*.js', route => route.abort(), { times: 1 })
    await page.goto(path)
    await expect(page.locator('#app > :not(#spl, #splash)').first()).toBeVisible()
  }

  // Some servers answer with a page in place of a missing file.
  await page.route('**/*.js', route => route.fulfill({ contentType: 'text/html', body: '' }))
  // The page itself arrives, but the first request with which it looks for the script is never answered.
  await page.route('**/fisico/', route => route.request().isNavigationRequest() && route.continue(), {
    times: 2,
  })
  let loads = 0
  page.on('load', () => loads++)
  let looks = 0
  page.on('request', request => {
    if (request.resourceType() === 'fetch' && request.url().endsWith('.js')) looks++
  })
  await page.clock.install()
  await page.goto('fisico/')
  await expect(async () => {
    await page.clock.runFor(15_000)
    expect(looks).toBeGreaterThan(0)
  }).toPass()
  expect(loads).toBe(1)
  await page.unroute('**/*.js')
  await expect(async () => {
    await page.clock.runFor(15_000)
    await expect(page.locator('#app > *').first()).toBeVisible({ timeout: 1000 })
  }).toPass()
})

test('a browser that can’t read the scripts is said to be too old, and the page doesn’t load anew', async ({
  page,
  consoleErrors,
}) => {
  consoleErrors.ignore(/ERR_FAILED/)
  await page.addInitScript(() => {
    globalThis.RegExp = (() => {
      throw new SyntaxError()
    }) as unknown as RegExpConstructor
  })
  // Safari reports a script that it can't read like a missing one.
  await page.route('**/*.js', route => route.abort())
  const looks: string[] = []
  page.on('request', request => request.resourceType() === 'fetch' && looks.push(request.url()))
  await page.clock.install()
  for (const [path] of PAGES) {
    await page.goto(path)
    await expect(page.getByText('Este navegador es demasiado antiguo.')).toBeVisible()
    await page.clock.runFor(60_000)
  }
  expect(looks).toEqual([])
})

test('a file that is dropped on a page doesn’t open in its place', async ({ page }) => {
  for (const [path] of PAGES) {
    await page.goto(path)
    await expect(page.locator('#app > :not(#spl, #splash)').first()).toBeVisible()
    const isLeftToBrowser = await page.evaluate(() => {
      const dataTransfer = new DataTransfer()
      dataTransfer.items.add(new File([], 'foto.jpg'))
      const drag = new DragEvent('dragover', { dataTransfer, bubbles: true, cancelable: true })
      return document.body.dispatchEvent(drag)
    })
    expect(isLeftToBrowser, path).toBe(false)
  }
})

test('the pages ask the browser to keep their data; in Firefox, which asks the user, only the board does', async ({
  page,
}) => {
  await page.addInitScript(() => {
    StorageManager.prototype.persist = () => {
      document.documentElement.dataset.asked = ''
      return new Promise(() => {})
    }
  })
  const expectAsking = async (...asking: string[]) => {
    for (const [path] of PAGES) {
      await page.goto(path)
      await expect(page.locator('#app > :not(#spl, #splash)').first()).toBeVisible()
      await expect(page.locator('[data-asked]')).toHaveCount(asking.includes(path) ? 1 : 0)
    }
  }
  await expectAsking('', 'tesel/', 'fisico/')
  // The app recognises Firefox by its empty `vendor`.
  await page.addInitScript(() => Object.defineProperty(navigator, 'vendor', { value: '' }))
  await expectAsking('tesel/')
})

test('the login screen needs little code, and doesn’t wait for that of the database or of later screens', async ({
  page,
  request,
}) => {
  const html = await (await request.get('')).text()
  const scripts = html.match(/assets\/[^"]+\.js/g)!
  const compressedSizes = await Promise.all(
    scripts.map(async script => gzipSync(await (await request.get(script)).body()).length),
  )
  expect(compressedSizes.reduce((sum, size) => sum + size)).toBeLessThanOrEqual(220_000)

  // Only the scripts that are named in the page itself arrive.
  await page.route('**/*.js', route => {
    if (scripts.some(script => route.request().url().endsWith(script))) void route.continue()
  })
  await page.goto('', { waitUntil: 'commit' })
  await expect(page.getByLabel('Correo electrónico')).toBeEditable()
})

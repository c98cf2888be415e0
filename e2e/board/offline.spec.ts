import { cpSync, mkdtempSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { type Plugin, preview, resolveConfig } from 'vite'
import { expect, onStage, type Page, placeItems, storedBoards, test, untilStarted } from './app.ts'

/** Waits until the service worker has stored the app on the device and answers the page's requests. */
async function untilInstalled(page: Page): Promise<void> {
  await page.evaluate(async () => {
    const { serviceWorker } = navigator
    if (!serviceWorker.controller)
      await new Promise(resolve => serviceWorker.addEventListener('controllerchange', resolve))
  })
}

const cacheNames = (page: Page) => page.evaluate(() => caches.keys())

test('without a network the app opens, draws, saves and makes pictures', async ({ app, page, context }) => {
  await untilInstalled(page)
  await expect(page.locator('#upd')).toHaveCount(0)
  await context.setOffline(true)
  await page.goto('tesel/index.html?embed=1')
  await expect(page.locator('#title')).toHaveValue('Nueva pizarra')

  await page.goto('tesel/')
  await untilStarted(page)
  await placeItems(app, 'tok:pl', [[-14, 6]])
  await page.keyboard.press('Control+s')
  await expect(page.locator('#toast')).toHaveText('Guardada en Mis pizarras')
  await page.click('#bExport')
  await expect(page.getByAltText('Vista previa de la imagen exportada')).toBeVisible()
})

test('a new version waits until the coach wants it, and keeps the open board', async ({ page }, {
  parallelIndex,
}) => {
  // A copy of the build, of which this test can publish new versions.
  const { build } = await resolveConfig({ logLevel: 'error' }, 'serve')
  const outDir = mkdtempSync(join(tmpdir(), 'velmar-board-'))
  cpSync(build.outDir, outDir, { recursive: true })
  const server = await preview({
    build: { outDir },
    preview: { port: 4340 + parallelIndex, host: 'localhost' },
    logLevel: 'error',
    plugins: [withoutIndexHtml],
  })
  const site = server.resolvedUrls!.local[0]!
  const worker = join(outDir, 'tesel/sw.js')
  const publish = (version: string) =>
    writeFileSync(worker, readFileSync(worker, 'utf8').replace(/velmar-tesel-\w+/, `velmar-tesel-${version}`))
  try {
    await page.goto(`${site}tesel/`)
    await untilStarted(page)
    await untilInstalled(page)
    // As the planner opens it.
    await page.goto(`${site}tesel/index.html?embed=1`)
    await expect(page.locator('#title')).toHaveValue('Nueva pizarra')

    const installNewVersion = () =>
      page.evaluate(async () => {
        const worker = (await (await navigator.serviceWorker.ready).update()).installing!
        await new Promise(resolve => worker.addEventListener('statechange', resolve))
        return worker.state
      })

    // The new version's page comes last: without it the version isn't kept.
    const file = join(outDir, 'tesel/index.html')
    const html = readFileSync(file, 'utf8')
    writeFileSync(file, html.replace('assets/tesel-', 'assets/earlier-'))
    publish('half')
    expect(await installNewVersion()).toBe('redundant')
    writeFileSync(file, html)

    // Nor without a script. This server answers with the planner's page for a file that it doesn't have.
    const script = join(outDir, 'assets', html.match(/tesel-[\w-]+\.js/)![0])
    renameSync(script, `${script}.late`)
    publish('scriptless')
    expect(await installNewVersion()).toBe('redundant')
    renameSync(`${script}.late`, script)

    publish('b')
    await page.goto(`${site}tesel/`)
    await expect(page.locator('#upd')).toContainText('Hay una versión nueva')
    await page.getByRole('button', { name: 'Más tarde' }).click()
    await expect(page.locator('#upd')).toHaveCount(0)

    await page.reload()
    await untilStarted(page)
    await page.fill('#title', 'Antes del cambio')
    const reloaded = page.waitForEvent('load')
    await page.getByRole('button', { name: 'Actualizar' }).click()
    await reloaded
    await untilStarted(page)
    expect(await cacheNames(page)).toEqual(['velmar-tesel-b'])
    expect((await storedBoards(page)).map(({ title }) => title)).toContain('Antes del cambio')
    await expect(onStage(page)).toHaveCount(16)
  } finally {
    await server.close()
    rmSync(outDir, { recursive: true, force: true })
  }
})

/** Redirects `index.html` to its folder, as many servers do. */
const withoutIndexHtml: Plugin = {
  name: 'without-index-html',
  configurePreviewServer({ middlewares }) {
    middlewares.use(({ url = '' }, response, next) => {
      if (!url.includes('/index.html')) return next()
      response.writeHead(301, { location: url.replace('index.html', '') }).end()
    })
  },
}

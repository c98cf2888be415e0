import type { Locator } from '@playwright/test'
import { CADETE, goToView, JUVENIL, openClub, writeGroups } from '../club/teams.ts'
import { addBlock, answer, blockCards, descriptionField, newSession, save } from '../editing/editor.ts'
import { goBack } from '../history.ts'
import { card, openSettings } from '../library/stock.ts'
import { keepFilesOnDevice, kill, standInForShell } from '../native-shell.ts'
import {
  expect,
  fromProfileMenu,
  type Page,
  phone,
  poseAsSafari,
  signIn,
  test,
  untilPlannerShown,
} from './planner.ts'

/** The planner must start on any network, and say when something can't be loaded or saved. */

test.use(phone)
test.beforeEach(({ consoleErrors }) => consoleErrors.ignore(/Failed to load resource|net::ERR|Firestore/))

const chooser = (page: Page) => page.getByRole('heading', { name: 'Bienvenido' })

/** Moves the page's clock on, second by second, until `shown` is visible. */
async function expectWithin(seconds: number, shown: Locator) {
  for (let second = 0; second < seconds && !(await shown.isVisible()); second++)
    await shown.page().clock.fastForward(1000)
  await expect(shown).toBeVisible()
}

test('a slow connection, and requests that hang, delay the start by seconds, not by minutes', async ({
  page,
  context,
  cloud,
  planner,
}) => {
  await context.clock.install({ time: Date.now() })
  const endDelay = cloud.testControls.addRule({ path: planner.tree, delay: 1500 })
  await planner.enter(page)
  endDelay()
  await page.getByRole('button', { name: /^Perfil: / }).click()
  await page.getByRole('menuitem', { name: 'Salir' }).click()
  await context.route(
    url => url.port === String(cloud.port),
    () => {},
  )
  await page.reload()
  await expectWithin(20, chooser(page))
  await page.getByRole('button', { name: /^Marta/ }).click()
  await page.keyboard.type('0042')
  await expectWithin(20, page.getByRole('heading', { name: 'Entrenamientos' }))
})

test('while the databases on an iPhone are stuck, a coach stays signed in, and can sign out and in again', async ({
  page,
  context,
  planner,
}) => {
  await context.clock.install({ time: Date.now() })
  await poseAsSafari(context)
  await planner.enter(page)
  // With changes that wait there, the page would go on waiting for the databases.
  const waiting = () => page.evaluate(() => Object.keys(localStorage).join())
  await expect.poll(waiting).not.toContain('firestore_mutations')
  await page.addInitScript(() => {
    // As on iPhones after the background: the requests never report anything.
    const ask = () => {
      const handlers = { onsuccess: null, onerror: null, onblocked: null, onupgradeneeded: null }
      const request = Object.assign(new EventTarget(), handlers)
      return Object.setPrototypeOf(request, IDBOpenDBRequest.prototype)
    }
    Object.assign(IDBFactory.prototype, { open: ask, deleteDatabase: ask })
  })
  /** The clock runs fast, but the server needs its time to answer. */
  const expectSoon = (shown: Locator) =>
    expect
      .poll(() => page.clock.fastForward(1000).then(() => shown.isVisible()), {
        intervals: [100],
        timeout: 30_000,
      })
      .toBe(true)
  await page.reload()
  await expectSoon(page.getByRole('heading', { name: 'Entrenamientos' }))

  await fromProfileMenu(page, 'Salir')
  await page.getByRole('button', { name: 'Cerrar sesión' }).click()
  const login = (page: Page) => page.getByRole('heading', { name: 'Iniciar sesión' })
  await expectSoon(login(page))
  const healthy = await context.newPage()
  await healthy.goto('')
  await expect(login(healthy)).toBeVisible()

  await signIn(page, planner)
  await expectSoon(chooser(page))
})

test('the start stays covered until the app’s code has come; if that fails, the app can be opened again at once', async ({
  page,
  context,
  planner,
}) => {
  await context.clock.install({ time: Date.now() })
  await planner.enter(page)
  for (const scripts of ['**/firestore-client-*.js', '**/app-frame-*.js']) {
    await page.route(scripts, () => {})
    const request = page.waitForRequest(scripts)
    await page.reload()
    await request
    for (let second = 0; second < 45; second++) await page.clock.fastForward(1000)
    await expect(page.getByRole('status').filter({ hasText: 'Cargando' })).toBeVisible()
    await page.unroute(scripts)
  }

  await page.route('**/app-frame-*.js', route => route.abort())
  await page.reload()
  const reopen = page.getByRole('button', { name: 'Volver a abrir' })
  // Data that are loading may cover the screen for 20 s.
  await reopen.click({ trial: true, timeout: 15_000 })
  await page.unroute('**/app-frame-*.js')
  await reopen.click()
  await untilPlannerShown(page)
})

test('if the server doesn’t answer, the device shows its copy, but makes no team folders from it', async ({
  page,
  cloud,
  planner,
}) => {
  const lists = `${planner.martaTree}/opts/lists`
  const folders = () => JSON.stringify(cloud.read(lists))
  cloud.write(`${planner.martaTree}/saved/s1`, { name: 'Lunes', savedAt: 1 })
  writeGroups(cloud, planner.martaTree, [JUVENIL, CADETE])
  // The device's copy gets two teams. Their folders are still to be made, as the server refuses to write them.
  const refused = page.waitForEvent('console', message => message.text().includes(lists))
  const allow = cloud.testControls.addRule({ path: lists, only: 'write', refuse: 'PERMISSION_DENIED' })
  await planner.enter(page)
  await refused
  const speak = cloud.testControls.silence()
  allow()
  await page.reload()
  await untilPlannerShown(page)
  await expect(page.locator('#khn')).toHaveText('1')

  writeGroups(cloud, planner.martaTree, [JUVENIL])
  cloud.write(`${planner.martaTree}/saved/s2`, { name: 'Martes', savedAt: 2 })
  speak()
  await expect(page.locator('#khn')).toHaveText('2')
  await expect.poll(folders).toContain('Juvenil')
  expect(folders()).not.toContain('Cadete')
})

test('if the server doesn’t answer, a new device shows no empty lists, but asks for a connection', async ({
  page,
  context,
  cloud,
  planner,
}) => {
  await context.clock.install({ time: Date.now() })
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await page.goto('')
  await signIn(page, planner)
  await page.getByRole('button', { name: /^Luis/ }).click()
  const speak = cloud.testControls.silence()
  await page.keyboard.type('0042')
  // Even with reduced motion, the ring around the initials shows that the app is at work.
  const ring = page.locator('.loading-overlay-who')
  const repeats = (element: Element) => getComputedStyle(element, '::after').animationIterationCount
  expect(await ring.evaluate(repeats)).toBe('infinite')
  const connectNotice = page.getByText('Conéctate a Internet la primera vez')
  await expectWithin(40, connectNotice)
  await goToView(page, 'Calendario')
  await expect(connectNotice).toBeVisible()
  await openClub(page, 'Organización')
  await expect(connectNotice).toBeVisible()
  for (const entry of ['Papelera', 'Copia de seguridad']) {
    await openSettings(page, entry)
    await expect(connectNotice).toBeVisible()
  }
  speak()
  await openClub(page, 'Organización')
  await expectWithin(40, page.getByText('Aún no has añadido ningún equipo.'))
})

test('signing in works, too, if the database’s code did not come with the page', async ({
  page,
  planner,
  consoleErrors,
}) => {
  consoleErrors.ignore(/ERR_FAILED/)
  // Some browsers fetch a module that has failed only after the page was loaded anew.
  let loads = 0
  page.on('domcontentloaded', () => {
    loads++
  })
  await page.route('**/firestore-client-*.js', route => (loads > 1 ? route.continue() : route.abort()))
  await page.goto('')
  await signIn(page, planner)
  await expect(chooser(page)).toBeVisible()
})

test('a failed load is explained and can be tried again, and a refused write is reported', async ({
  page,
  cloud,
  planner,
}) => {
  const allow = cloud.testControls.addRule({ path: planner.tree, only: 'read', refuse: 'PERMISSION_DENIED' })
  await page.goto('')
  await signIn(page, planner)
  await expect(page.getByRole('alert')).toHaveText('No se pudieron cargar los datos. Inténtalo de nuevo.')
  allow()
  await signIn(page, planner)
  await expect(chooser(page)).toBeVisible()

  const allowAgain = cloud.testControls.addRule({
    path: planner.tree,
    only: 'read',
    refuse: 'PERMISSION_DENIED',
  })
  // If the server took longer than 1.5 s to refuse, the planner would show the device's copy.
  const databases = await page.evaluate(async () => (await indexedDB.databases()).map(({ name }) => name!))
  const copy = databases.find(name => name.startsWith('firestore/'))!
  await page.addInitScript(copy => void indexedDB.deleteDatabase(copy), copy)
  await page.reload()
  await expect(page.getByRole('alert')).toHaveText(
    'No se pudieron cargar tus datos. Comprueba la conexión a Internet e inténtalo de nuevo.',
  )
  await page.locator('#spl').waitFor({ state: 'detached' })
  allowAgain()
  await page.getByRole('button', { name: 'Reintentar' }).click()
  await expect(chooser(page)).toBeVisible()

  // If the server refuses a write, a banner reports that until it is pressed.
  const banner = page.getByRole('button', { name: /^Algún cambio no se ha podido subir a la nube/ })
  // Refuses only this document. Entering a profile writes others, too: their refusal would bring the banner back.
  const profiles = `${planner.tree}/a_${planner.uid}_profiles`
  const allowWrites = cloud.testControls.addRule({
    path: profiles,
    only: 'write',
    refuse: 'PERMISSION_DENIED',
  })
  const warning = page.waitForEvent('console', message =>
    message.text().startsWith('[nube] No se pudo subir'),
  )
  await page.getByRole('button', { name: /^Marta/ }).click()
  await page.keyboard.type('0042')
  await page.getByRole('button', { name: 'Configuración' }).click()
  await page.getByRole('button', { name: /Ajustes App/ }).click()
  await page.getByRole('radio', { name: 'Oscuro' }).click()
  await warning
  await banner.click()
  await expect(banner).toBeHidden()
  allowWrites()
  await page.evaluate(() => window.dispatchEvent(new CustomEvent('velmar-cloud-error', { detail: {} })))
  await expect(banner).toBeVisible()
  await banner.click()
})

test('a sign-up can be finished on another device, also after the app was closed there', async ({
  page,
  newAccount,
}) => {
  await page.goto('')
  await signIn(page, newAccount())
  await expect(page.getByRole('heading', { name: 'Crea tu perfil de administrador' })).toBeVisible()
  await page.reload()
  await page.getByLabel('Tu nombre').fill('Ana')
  await page.getByLabel('PIN de 4 dígitos').fill('0042')
  await page.getByLabel('Repite el PIN').fill('0042')
  await page.getByRole('button', { name: 'Crear y entrar' }).click()
  await untilPlannerShown(page)
})

test('unsaved work is offered again after the app was closed, and back leads to the first view', async ({
  page,
  context,
  planner,
}) => {
  /** Unsaved work, as an earlier version of the app stored it. */
  const earlierWork = (kind: string, name: string) =>
    [
      `velmar-norba-rec-${kind}-${planner.martaTree}`,
      JSON.stringify({ id: '', name, state: { name }, at: 1 }),
    ] as const
  await page.addInitScript(
    entries => {
      // Only once: a reload finds what the app has made of it.
      for (const [key, value] of entries)
        if (!sessionStorage[key]) localStorage[key] = sessionStorage[key] = value
    },
    [earlierWork('tr', 'Blocaje'), earlierWork('ex', 'Salida')],
  )
  await planner.enter(page)
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText(
    'La app se cerró con cambios sin guardar del entrenamiento «Blocaje». ¿Quieres recuperarlos?',
  )
  await page.keyboard.press('Escape')
  await dialog.getByRole('button', { name: 'Descartar' }).click()
  await expect(dialog).toContainText('sin guardar del ejercicio «Salida»')

  // If a browser restores two tabs at once, both ask about the unsaved work.
  const tab = await context.newPage()
  await tab.goto('')
  await untilPlannerShown(tab)
  await dialog.getByRole('button', { name: 'Recuperar' }).click()
  await expect(page.getByLabel('Nombre del ejercicio')).toHaveValue('Salida')
  await tab.getByRole('button', { name: 'Descartar' }).click()
  await expect(tab.getByText('Ya está resuelto en otra ventana.')).toBeVisible()
  await tab.close()
  expect(await page.evaluate(() => Object.keys(localStorage).filter(key => /-rec-/.test(key)))).toEqual([])

  page.once('dialog', question => question.accept())
  await page.reload()
  await dialog.getByRole('button', { name: 'Descartar' }).click()
  await page.getByRole('button', { name: 'Configuración' }).click()
  await page.getByRole('button', { name: /Ajustes App/ }).click()
  await goBack(page)
  await expect(page.getByRole('heading', { name: 'Configuración' })).toBeVisible()
  await goBack(page)
  await expect(page.getByRole('heading', { name: 'Entrenamientos' })).toBeVisible()
})

test('the native app, killed and opened again at once, has what was saved without a network', async ({
  page,
  context,
  site,
  cloud,
  planner,
}) => {
  await standInForShell(context)
  await planner.enter(page)
  await keepFilesOnDevice(context, site)
  await context.setOffline(true)
  await newSession(page)
  await addBlock(page, 'Calentamiento')
  await save(page, 'Lunes')
  await kill(page)
  const next = await context.newPage()
  await next.goto('')
  await untilPlannerShown(next)
  await expect(card(next, 'Lunes')).toBeVisible()
  await context.setOffline(false)
  await expect
    .poll(() => JSON.stringify([...cloud.under(`${planner.martaTree}/saved/`).values()]))
    .toContain('Lunes')
})

/** Imitates a browser that has kept the page in memory, and shows it again. */
const goBackToKeptPage = (page: Page) =>
  page.evaluate(() => {
    for (const type of ['pagehide', 'pageshow'])
      dispatchEvent(new PageTransitionEvent(type, { persisted: true }))
  })

test.describe('on an iPhone', () => {
  const version = 'Version/18.5 Mobile/15E148 Safari/604.1'
  test.use({
    userAgent: `Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X) AppleWebKit/605.1.15 ${version}`,
  })

  test('going back to a planner that was left for another page starts it anew, with what was being written', async ({
    page,
    context,
    cloud,
    planner,
  }) => {
    await planner.enter(page)
    await newSession(page)
    await addBlock(page, 'Calentamiento', { text: 'Trote suave.' })
    await context.setOffline(true)
    const loaded = page.waitForEvent('load')
    // The restart must not ask whether to leave the page: after a "no" it would stay, but couldn't save anything any more.
    page.on('dialog', dialog => dialog.dismiss())
    await goBackToKeptPage(page)
    // Without a network the planner can't start anew, so it stays on the screen.
    await page.waitForTimeout(3000)
    await expect(blockCards(page)).toHaveCount(1)
    await context.setOffline(false)
    await loaded
    await answer(page, 'Recuperar')
    await save(page, 'Lunes')
    await expect.poll(() => [...cloud.under(`${planner.martaTree}/saved/`)].length).toBeGreaterThan(0)
  })

  test('what is typed before the planner starts anew is not lost', async ({ page, planner }) => {
    // The app doesn't hear that the page ends, so it can't save anything at the last moment.
    await page.addInitScript(() => {
      for (const type of ['beforeunload', 'pagehide', 'visibilitychange'])
        addEventListener(type, event => event.isTrusted && event.stopImmediatePropagation(), true)
    })
    await planner.enter(page)
    await newSession(page)
    await descriptionField(await addBlock(page, 'Calentamiento')).focus()
    let isLoaded = false
    page.once('load', () => {
      isLoaded = true
    })
    await goBackToKeptPage(page)
    while (!isLoaded) await page.keyboard.type('a', { delay: 50 })
    await answer(page, 'Recuperar')
    await expect(descriptionField(blockCards(page))).toHaveValue(/^a{10}/i)
  })
})

test('except on iPhones, going back to the planner shows it as it was left, with what was half written', async ({
  page,
  cloud,
  planner,
}) => {
  writeGroups(cloud, planner.martaTree, [JUVENIL])
  await planner.enter(page)
  await openClub(page, 'Organización')
  await page.getByRole('button', { name: '+ Añadir equipo' }).click()
  const name = page.getByRole('textbox', { name: 'Nombre del equipo' })
  await name.fill('Benjamín')
  await goBackToKeptPage(page)
  await page.waitForTimeout(3000)
  await expect(name).toHaveValue('Benjamín')
  await page.getByRole('button', { name: 'Crear equipo' }).click()
  await expect
    .poll(() => JSON.stringify(cloud.read(`${planner.martaTree}/opts/eqclub`)))
    .toContain('Benjamín')
})

test('a start reads the sessions from the server twice at most', async ({ page, planner, cloud }) => {
  for (let i = 0; i < 30; i++)
    cloud.write(`${planner.luisTree}/saved/t${i}`, {
      name: `Sesión ${i}`,
      savedAt: i,
      count: 6,
      cx: 0,
      tmin: {},
    })
  await planner.enter(page, 'luis')
  await expect(page.locator('#khn')).toHaveText('30')
  const reads = cloud.testControls.log.filter(
    ({ kind, path }) => kind === 'collection' && path === `${planner.luisTree}/saved`,
  )
  expect(reads.length).toBeLessThanOrEqual(2)
})

import { TODAY } from '../club/teams.ts'
import { blockCards, openItem } from '../editing/editor.ts'
import { stock } from '../library/stock.ts'
import { expect, type Page, test } from './planner.ts'

/** One account in several tabs and on several devices. */

test.beforeEach(({ consoleErrors }) => consoleErrors.ignore(/Failed to load resource|net::ERR|Firestore/))

const sessions = (page: Page) => page.getByRole('main').getByRole('heading', { name: 'Entrenamientos' })
const emailField = (page: Page) => page.getByLabel('Correo electrónico')

test('signing out in one tab signs out all tabs', async ({ page, context, planner }) => {
  await planner.enter(page)
  const other = await context.newPage()
  await other.goto('')
  await expect(sessions(other)).toBeVisible()
  await page.getByRole('button', { name: /^Perfil: / }).click()
  await page.getByRole('menuitem', { name: 'Salir' }).click()
  await page.getByRole('button', { name: 'Cerrar sesión' }).click()
  await expect(emailField(page)).toBeVisible()
  await expect(emailField(other)).toBeVisible()
  // Signing out removes the account from this device, not from the cloud.
  await planner.enter(other)
  await expect(sessions(other)).toBeVisible()
})

test('back online, each device has what changed on the other', async ({ page, context, cloud, planner }) => {
  cloud.write(`${planner.martaTree}/saved/s1`, { name: 'Lunes', savedAt: 1 })
  await planner.enter(page)
  await expect(sessions(page)).toContainText('1')
  await context.setOffline(true)
  cloud.write(`${planner.martaTree}/saved/s2`, { name: 'Martes', savedAt: 2 })
  await page.getByRole('button', { name: /^Perfil: / }).click()
  await page.getByRole('menuitem', { name: 'Añadir' }).click()
  await page.getByLabel('Nombre del perfil').fill('Pedro')
  for (const name of ['PIN', 'Repetir PIN']) await page.getByLabel(name, { exact: true }).fill('1234')
  await page.getByRole('button', { name: 'Guardar' }).click()
  await expect(page.getByRole('dialog')).toBeHidden()
  const profiles = `${planner.tree}/a_${planner.uid}_profiles`
  const text = () => String(cloud.read(profiles)?.json)
  cloud.write(profiles, { v: 2, json: text().replace('Luis Vega', 'Luis V.') })
  // The planner checks a list for changes at most once in two minutes.
  await page.clock.install({ time: Date.now() + 180_000 })
  await context.setOffline(false)
  await expect(sessions(page)).toContainText('2')
  await expect.poll(text).toMatch(/Luis V\..*Pedro/)
})

test('on a device without free storage, a coach can sign in and sees all sessions', async ({
  page,
  cloud,
  planner,
  site,
  consoleErrors,
}) => {
  consoleErrors.ignore(/QuotaExceeded/)
  const browser = await page.context().newCDPSession(page)
  await browser.send('Storage.overrideQuotaForOrigin', { origin: new URL(site).origin, quotaSize: 1 })
  for (const id of ['s1', 's2', 's3'])
    cloud.write(`${planner.martaTree}/saved/${id}`, { name: id, savedAt: 1 })
  await planner.enter(page)
  await expect(sessions(page)).toContainText('3')
  cloud.delete(`${planner.martaTree}/saved/s1`)
  await expect(sessions(page)).toContainText('2')
  await page.reload()
  await expect(sessions(page)).toContainText('2')
})

test("today's session opens offline, though another device wrote it and this one never opened it", async ({
  page,
  context,
  cloud,
  planner,
}) => {
  const library = await stock(page, cloud, planner.martaTree)
  for (const [name, date] of [
    ['Martes', '2026-03-10'],
    ['Miércoles', '2026-03-11'],
  ] as const) {
    library.session(name, name, {}, [{ name: 'Blocaje', type: 'principal', dur: 10 }])
    library.place(name, date, 'Juvenil')
  }
  await page.clock.setSystemTime(TODAY)
  cloud.testControls.addRule({ path: planner.martaTree, only: 'read', delay: 1300 })
  await planner.enter(page)
  // When tomorrow's session is asked for, today's has been read. The library, with its heavy pictures, comes last.
  const paths = [`${planner.martaTree}/saved/Miércoles/blocks`, `${planner.martaTree}/ex`]
  const asked = () => cloud.testControls.log.map(({ path }) => path).filter(path => paths.includes(path))
  await expect.poll(() => asked().slice(0, 2), { timeout: 30_000 }).toEqual(paths)
  await context.setOffline(true)
  await openItem(page, 'Martes')
  await expect(blockCards(page)).toHaveCount(1)
})

test("a coach who had the planner closed gets a club team's new name, even on a slow connection", async ({
  page,
  planner,
  cloud,
}) => {
  const profiles = `${planner.tree}/a_${planner.uid}_profiles`
  const { list, cats } = JSON.parse((cloud.read(profiles) as { json: string }).json)
  const coaches = list.map((profile: object) => ({ ...profile, teams: ['t0'] }))
  cloud.write(profiles, { v: 2, json: JSON.stringify({ list: coaches, cats }) })
  const nameInClub = (n: string) =>
    cloud.write(`${planner.martaTree}/opts/eqclub`, {
      v: 1,
      t: 1,
      eq: [{ id: 't0', n, m: '', k: 1 }],
      igual: {},
    })
  nameInClub('Juvenil')
  await planner.enter(page, 'luis')
  const stored = () => cloud.read(`${planner.luisTree}/opts/equipos`)
  await expect.poll(stored).toMatchObject({ eq: [{ of: 't0', n: 'Juvenil' }] })

  await page.goto('about:blank')
  nameInClub('Juvenil B')
  cloud.testControls.addRule({ path: planner.tree, delay: 1300 })
  await page.goto('')
  await expect.poll(stored, { timeout: 30_000 }).toMatchObject({ eq: [{ of: 't0', n: 'Juvenil B' }] })
})

import type { LocalCloud } from '../../cloud/server.ts'
import { button } from '../controls.ts'
import { connectToCloud, expect, fromProfileMenu, type Page, phone, test } from './planner.ts'

/** What a coach does with the account, from the first tap to the last. */

test.use(phone)

const field = (page: Page, name: string) => page.getByLabel(name, { exact: true })
const greeting = (page: Page) => page.locator('.loading-overlay')
const sessions = (page: Page) => page.getByRole('heading', { name: 'Entrenamientos' })

async function expectGreeting(page: Page, greeted: string | RegExp) {
  await expect(greeting(page)).toContainText(greeted)
  await expect(greeting(page)).toBeHidden()
}

/** Cuts the page off from the cloud, as on a pitch without a network. The page itself can still be loaded. */
async function cutOffFromCloud(page: Page, cloud: LocalCloud) {
  const context = page.context()
  const pretend = () => Object.defineProperty(navigator, 'onLine', { configurable: true, value: false })
  await context.addInitScript(pretend)
  await context.route(
    url => url.port === String(cloud.port),
    route => route.abort(),
  )
  await page.evaluate(pretend)
  await page.evaluate(() => window.dispatchEvent(new Event('offline')))
}

test('a coach signs up, enters with the PIN, and still has the data without a network', async ({
  page,
  context,
  cloud,
  consoleErrors,
}) => {
  await page.goto('')
  await button(page, 'Crear cuenta').click()
  await field(page, 'Correo electrónico').fill('marta@cdrobledal.es')
  await field(page, 'Contraseña').fill('portero1')
  await field(page, 'Repite la contraseña').fill('portero1')
  await page.getByRole('checkbox').check()
  await button(page, 'Continuar').click()
  await expect(page.getByRole('heading', { name: 'Verifica tu correo' })).toBeVisible()
  const mailbox = await context.newPage()
  await mailbox.goto(cloud.mails.find(mail => mail.email === 'marta@cdrobledal.es')!.link)
  await mailbox.close()
  await field(page, 'Tu nombre').fill('Marta')
  await field(page, 'PIN de 4 dígitos').fill('0042')
  await field(page, 'Repite el PIN').fill('0042')
  await button(page, 'Crear y entrar').click()
  await expectGreeting(page, /Hola, Marta.*Cargando tus entrenamientos…/)
  await expect(sessions(page)).toContainText('0')

  // The next start asks for the profile and its PIN; with the box checked, the start after that doesn't.
  await page.reload()
  await page.getByRole('checkbox', { name: 'Mantener sesión abierta en este dispositivo' }).check()
  await page.getByRole('button', { name: /^Marta/ }).click()
  await page.keyboard.type('0042')
  await expectGreeting(page, 'Hola, Marta')
  // This account was made last, so the newest list of profiles is its own.
  const newest = [...cloud.under('data/users/').keys()].findLast(path => path.endsWith('_profiles'))!
  const tree = newest.slice(0, -'_profiles'.length)
  cloud.write(`${tree}_plan/saved/s1`, { name: 'Blocaje', savedAt: 1 })
  await page.reload()
  await expect(sessions(page)).toContainText('1')

  // Without a network, the data are still shown.
  consoleErrors.ignore(/Failed to load resource|Firestore/)
  await cutOffFromCloud(page, cloud)
  await page.reload()
  await expectGreeting(page, 'Hola, Marta')
  await expect(sessions(page)).toContainText('1')
})

test('the administrator adds a colleague and looks at his data; he enters with his own PIN', async ({
  page,
  cloud,
  planner,
}) => {
  cloud.write(`${planner.martaTree}/saved/s1`, { name: 'Blocaje', savedAt: 1 })
  await planner.enter(page)
  await fromProfileMenu(page, 'Añadir')
  await field(page, 'Nombre del perfil').fill('Pedro')
  await field(page, 'PIN').fill('1234')
  await field(page, 'Repetir PIN').fill('1234')
  await button(page, 'Guardar').click()
  await fromProfileMenu(page, 'Ver datos de Pedro')
  await expectGreeting(page, /Datos de Pedro.*Cargando su espacio…/)
  await expect(sessions(page)).toContainText('0')
  await fromProfileMenu(page, 'Volver')
  await expectGreeting(page, 'Hola, Marta')
  await expect(sessions(page)).toContainText('1')

  // Another profile starts with an empty search, and "Salir" unticks "Mantener sesión abierta".
  await page.getByRole('searchbox').fill('centros')
  await fromProfileMenu(page, 'Entrar como Pedro')
  await page.keyboard.type('1234')
  await expectGreeting(page, 'Hola, Pedro')
  await expect(page.getByRole('searchbox')).toHaveValue('')
  await fromProfileMenu(page, 'Salir')
  await expect(page.getByRole('checkbox', { name: /^Mantener/ })).not.toBeChecked()
})

test('signing out offline warns of changes that are not in the cloud yet', async ({
  page,
  cloud,
  planner,
  consoleErrors,
}) => {
  consoleErrors.ignore(/Failed to load resource|Firestore/)
  await planner.enter(page)
  await cutOffFromCloud(page, cloud)
  await button(page, 'Ordenar').click()
  await page.getByRole('menuitemradio', { name: /^Nombre/ }).click()
  await page.keyboard.press('Escape')
  await fromProfileMenu(page, 'Configuración')
  await page.getByRole('button', { name: /Ajustes App/ }).click()
  await page.getByRole('radio', { name: 'Oscuro' }).click()
  await expect(page.locator('html')).toHaveAttribute('data-theme', 'dark')
  await fromProfileMenu(page, 'Salir')
  await expect(page.locator('html')).not.toHaveAttribute('data-theme')
  const answers = [false, true]
  page.on('dialog', dialog => {
    expect(dialog.message()).toContain('Tienes cambios que aún no se han subido a la nube.')
    return answers.shift() ? dialog.accept() : dialog.dismiss()
  })
  await button(page, 'Cerrar sesión').click()
  await expect.poll(() => answers.length, { timeout: 15_000 }).toBe(1)
  await expect(page.getByRole('heading', { name: 'Bienvenido' })).toBeVisible()
  await button(page, 'Cerrar sesión').click()
  await expect(page.getByRole('heading', { name: 'Iniciar sesión' })).toBeVisible({ timeout: 15_000 })
  expect(answers).toEqual([])
  // While the device notes that changes wait, the planner doesn't start without the device's storage, should that be stuck.
  const notes = () =>
    page.evaluate(() => Object.keys(localStorage).filter(key => key.startsWith('firestore_mutations_')))
  await expect.poll(notes).toEqual([])
})

test('a deleted account leaves nothing behind, not even what another device has just stored', async ({
  page,
  browser,
  cloud,
  planner,
  consoleErrors,
}) => {
  consoleErrors.ignore(/Failed to load resource|Firestore/)
  await planner.enter(page)
  const other = await browser.newContext({ baseURL: page.url() })
  await connectToCloud(other, cloud.port)
  const second = await other.newPage()
  await planner.enter(second, 'luis')
  await other.close()
  cloud.write(`${planner.luisTree}/saved/s1`, { name: 'Blocaje' })
  // More data than one commit may delete, both in the session and in the library.
  const picture = { img: 'x'.repeat(850_000) }
  for (let i = 0; i < 14; i++)
    for (const path of ['saved/s1/blocks', 'exb']) cloud.write(`${planner.luisTree}/${path}/b${i}`, picture)
  cloud.write(`${planner.martaTree}/opts/club`, { v: 3 })
  await fromProfileMenu(page, 'Configuración')
  await page.getByRole('button', { name: /Gestión de Usuarios/ }).click()
  await page.getByRole('button', { name: /Eliminar mi cuenta/ }).click()
  await field(page, 'Contraseña actual').fill(planner.password)
  await page.getByRole('dialog').getByRole('button', { name: 'Eliminar mi cuenta' }).click()
  await expect(page.getByText('Tu cuenta se ha eliminado.')).toBeVisible({ timeout: 25_000 })
  await expect(page.getByRole('heading', { name: 'Iniciar sesión' })).toBeVisible()
  expect([...cloud.under(planner.tree).keys()]).toEqual([])
  expect(
    await page.evaluate(uid => Object.keys(localStorage).filter(key => key.includes(uid)), planner.uid),
  ).toEqual([])
})

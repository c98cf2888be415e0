import type { LocalCloud } from '../../cloud/server.ts'
import { button } from '../controls.ts'
import { standInForShell } from '../native-shell.ts'
import {
  expect,
  fromProfileMenu,
  type Page,
  type Planner,
  phone,
  type TestAccount,
  test,
  untilPlannerShown,
} from '../planner/planner.ts'

/** Who gets into the app and who doesn't, while another device changes the account. */

test.use(phone)

const card = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) })

type Stored = Record<string, unknown>

const profilesOf = (cloud: LocalCloud, { tree, uid }: Planner): Stored[] =>
  JSON.parse(String(cloud.read(`${tree}/a_${uid}_profiles`)?.json)).list

function writeProfiles(cloud: LocalCloud, { tree, uid }: Planner, list: Stored[]): void {
  cloud.write(`${tree}/a_${uid}_profiles`, { v: 2, json: JSON.stringify({ list, cats: [] }) })
}

/** Deletes an account as the app does: first its data, then the account. */
async function deleteAccount(page: Page, cloud: LocalCloud, { email, password, tree }: TestAccount) {
  const ask = async (method: string, data: object) => {
    const address = `http://127.0.0.1:${cloud.port}/identitytoolkit.googleapis.com/v1/accounts:${method}?key=x`
    return (await page.request.post(address, { data })).json()
  }
  const { idToken } = await ask('signInWithPassword', { email, password })
  for (const path of cloud.under(tree).keys()) cloud.delete(path)
  await ask('delete', { idToken })
}

test('the profile chooser shows changes of other devices; its checkbox keeps the next profile open after a restart', async ({
  page,
  cloud,
  planner,
}) => {
  await planner.enter(page)
  await fromProfileMenu(page, 'Salir')
  await card(page, 'Marta').click()
  await page.keyboard.type('0042')
  await untilPlannerShown(page)
  // The restart leads back to the profile chooser. Its checkbox must keep the next profile open, not Marta's.
  await page.reload()
  await page.getByRole('checkbox', { name: 'Mantener sesión abierta en este dispositivo' }).check()
  await page.reload()
  await expect(card(page, 'Marta')).toBeEnabled()

  const people = profilesOf(cloud, planner)
  const [marta, luis] = people as [Stored, Stored]
  /** The hash of the PIN 1234. */
  const pin = 'f7d5151bda88c2ba61d3519f89dd69874fef4e9f01935767f5815c7f217a1b67'
  writeProfiles(cloud, planner, [marta, { ...luis, salt: '', pin, pinNote: 5 }])
  await expect(card(page, 'Ana')).toBeHidden()

  await button(page, 'Gestionar perfiles').click()
  await page.keyboard.type('0042')
  await button(page, 'Editar Marta Ruiz').click()
  const handedOn = [
    { ...marta, admin: false, role: 'coach' },
    { ...luis, admin: true, role: 'admin' },
  ]
  for (const name of ['PIN', 'Repetir PIN']) await page.getByLabel(name, { exact: true }).fill('9999')
  // While Marta edits her profile, another device makes Luis the administrator. What she has typed isn't saved.
  writeProfiles(cloud, planner, handedOn)
  await expect(page.getByText('Ahora el administrador es Luis Vega')).toBeVisible()
  await expect(button(page, 'Añadir perfil')).toBeVisible()
  expect(profilesOf(cloud, planner)).toEqual(handedOn)

  // Another device has changed Luis's PIN to 1234.
  writeProfiles(cloud, planner, [marta, { ...luis, salt: '', pin, pinNote: 5 }])
  await card(page, 'Luis').click()
  await page.keyboard.type('0042')
  await expect(page.getByText('PIN incorrecto')).toBeVisible()
  await page.keyboard.type('1234')
  await untilPlannerShown(page)
  await page.reload()
  await untilPlannerShown(page)
  await expect(button(page, 'Perfil: Luis Vega')).toBeVisible()

  // On a slow connection, too, a PIN that another device has just changed is accepted at the first try.
  await fromProfileMenu(page, 'Salir')
  await expect(card(page, 'Luis')).toBeEnabled()
  writeProfiles(cloud, planner, [marta, luis])
  const endDelay = cloud.testControls.addRule({ path: planner.tree, only: 'read', delay: 1700 })
  await card(page, 'Luis').click()
  await page.keyboard.type('0042')
  await untilPlannerShown(page)
  endDelay()
})

test('a fingerprint opens only the profiles that have activated it on this very phone', async ({
  page,
  context,
  cloud,
  planner,
}) => {
  await standInForShell(context)
  const [marta, ...others] = profilesOf(cloud, planner)
  writeProfiles(cloud, planner, [{ ...marta, bio: true }, ...others])
  await planner.enter(page, 'luis')
  await fromProfileMenu(page, 'Entrar como Marta Ruiz')
  await button(page, 'Desbloquear con huella').click()
  await expect(page.getByText('Pon tu PIN y después podrás activar la huella')).toBeVisible()
  await page.keyboard.type('0042')
  await untilPlannerShown(page)
  await button(page, 'Activar').click()
  await expect(page.getByText('Desbloqueo con huella activado')).toBeVisible()
  await fromProfileMenu(page, 'Salir')
  await card(page, 'Marta').click()
  await untilPlannerShown(page)

  // Earlier versions didn't store which profiles a fingerprint opens: after an update, it opens only the one used last.
  writeProfiles(
    cloud,
    planner,
    [marta, others[0]].map(one => ({ ...one, bio: true })),
  )
  await page.evaluate(uid => {
    localStorage.removeItem(`velmar-norba-trusted-fingers-${uid}`)
    localStorage.setItem(`velmar-norba-keep-${uid}`, JSON.stringify({ on: false, pid: 'marta' }))
  }, planner.uid)
  await page.reload()
  await card(page, 'Luis').click()
  await expect(button(page, 'Desbloquear con huella')).toBeVisible()
  await button(page, 'Cancelar').click()
  await card(page, 'Marta').click()
  await untilPlannerShown(page)
})

test('when another device deletes the account, coaches see the login screen, and a sign-up starts over', async ({
  page,
  cloud,
  planner,
  consoleErrors,
}) => {
  consoleErrors.ignore(/status of 400/)
  const field = (name: string) => page.getByLabel(name, { exact: true })

  await test.step('a coach is sent to the login screen, not asked to create an administrator', async () => {
    await planner.enter(page, 'luis')
    await deleteAccount(page, cloud, planner)
    await page.evaluate(() => window.dispatchEvent(new Event('online')))
    await expect(page.getByText('La cuenta se ha eliminado en otro dispositivo')).toBeVisible()
    await expect(field('Correo electrónico')).toBeVisible()
  })

  await test.step('a sign-up whose account was deleted meanwhile starts over, and then succeeds', async () => {
    await button(page, 'Crear cuenta').click()
    const [email, password] = ['pia@club.es', 'portero1']
    await field('Correo electrónico').fill(email)
    await field('Contraseña').fill(password)
    await field('Repite la contraseña').fill(password)
    await page.getByRole('checkbox').check()
    for (const times of [1, 2]) {
      await button(page, 'Continuar').click()
      await expect(page.getByRole('heading', { name: 'Verifica tu correo' })).toBeVisible()
      await page.request.get(cloud.mails.at(-1)!.link)
      await field('Tu nombre').fill('Pía')
      for (const name of ['PIN de 4 dígitos', 'Repite el PIN']) await field(name).fill('0042')
      // Another device deletes the account, which has no data yet.
      if (times === 1) await deleteAccount(page, cloud, { email, password, uid: '', tree: 'data/users/none' })
      await button(page, 'Crear y entrar').click()
      if (times === 1)
        await expect(page.getByRole('alert')).toHaveText('Hay que verificar el correo para continuar.')
    }
    await untilPlannerShown(page)
  })
})

import type { Locator } from '@playwright/test'
import type { Profile } from '../../planner/core/profile/profile.ts'
import { goBack } from '../history.ts'
import { standInForShell } from '../native-shell.ts'
import { type Finger, sendTouch } from '../touch.ts'
import { expect, type Page, phone, type TestAccount, test } from './accounts.ts'

test.use(phone)

const button = (page: Page, name: string) => page.getByRole('button', { name })

// The PIN of everybody here is 0042.
const pin = {
  salt: 'abcd1234',
  pin: 'ae4528a576cf4f57345641f6057023b4cd0731eb6ccae6866993ed1792ae2427',
}
const marta: Profile = { id: 'm', name: 'Marta Ruiz', admin: true, role: 'admin', ...pin }
const iker: Profile = { id: 'i', name: 'Iker Sanz', admin: false, role: 'coach', ...pin }
const laura: Profile = { id: 'l', name: 'Laura Gil', admin: false, role: 'coach', ...pin }
const guest = (id: string, ...views: string[]): Profile => ({
  id,
  name: id,
  admin: false,
  role: 'viewer',
  views,
})

type State = Parameters<typeof accounts.set>[0]
/** Nobody has entered a profile yet. */
const nobody: State = {
  phase: 'welcome',
  prof: undefined,
  dlg: undefined,
  wel: { unlocked: false, manage: false, busy: false },
}
const show = (page: Page, state: State) => page.evaluate(state => accounts.set(state), state)
const stateOf = (page: Page) => page.evaluate(() => accounts.state)

/** Signs in and shows the account's profiles. */
async function welcome(page: Page, { email, password }: TestAccount, profs: Profile[]) {
  await page.evaluate(([email, password]) => accounts.authService.signIn(email, password, true), [
    email,
    password,
  ] as const)
  await page.evaluate(() => accounts.enter())
  await show(page, { profs })
}

/** Presses keys with two thumbs: the second comes down before the first is lifted. */
async function tapWithTwoThumbs(page: Page, ...keys: Locator[]) {
  const touchPoints: Finger[] = []
  for (const key of keys) {
    const { x, y } = (await key.boundingBox())!
    touchPoints.push({ id: touchPoints.length, x: x + 20, y: y + 20 })
    await sendTouch(page, 'touchStart', touchPoints)
  }
  await sendTouch(page, 'touchEnd', [])
}

test('PINs protect profiles, their administration and a locked app', async ({ open }) => {
  const page = await open()
  await test.step('a PIN can be tapped or typed; the message that it has been changed is shown only once', async () => {
    await show(page, { ...nobody, profs: [marta, { ...iker, pinNote: 5 }] })
    await button(page, 'Iker Sanz').click()
    await expect(page.getByText('El administrador ha cambiado tu PIN.')).toBeVisible()
    for (const key of ['1', '1', 'Borrar', '2', '3', '4']) await button(page, key).click()
    await expect(page.getByText('PIN incorrecto')).toBeVisible()
    await expect(page.getByRole('img', { name: '0 de 4 dígitos' })).toBeVisible()
    await page.keyboard.type('00')
    await tapWithTwoThumbs(page, button(page, '4'), button(page, '2'))
    await expect.poll(async () => (await stateOf(page)).phase).toBe('app')
    const { prof, profs } = await stateOf(page)
    expect([prof?.name, prof?.pinNote, profs[1]?.pinNote]).toEqual(['Iker Sanz', undefined, undefined])
  })

  await test.step("editing profiles needs the administrator's PIN, but only once", async () => {
    await show(page, { ...nobody, profs: [marta, iker] })
    await button(page, 'Gestionar perfiles').click()
    await expect(page.getByText('Introduce el PIN de Marta Ruiz para continuar')).toBeVisible()
    await page.keyboard.type('0042')
    await expect(button(page, 'Eliminar Iker Sanz')).toBeVisible()
    await expect(button(page, 'Eliminar Marta Ruiz')).toBeHidden()
    await button(page, 'Editar Iker Sanz').click()
    await page.getByLabel('Nombre del perfil').fill(' marta ruiz ')
    await button(page, 'Guardar').click()
    await expect(page.getByRole('alert')).toHaveText('Ya existe un perfil con ese nombre.')
    await expect(page.getByLabel('Nombre del perfil')).toBeFocused()
    // Tab stops at every control between the text fields.
    await page.getByLabel('Nombre del perfil').press('Tab')
    await expect(button(page, 'Añadir foto')).toBeFocused()
    await page.keyboard.press('Escape')
    await button(page, 'Seguir editando').click()
    await page.getByLabel('Nombre del perfil').fill('Iker S.')
    await page.keyboard.press('Enter')
    await expect(button(page, 'Editar Iker S.')).toBeVisible()
  })

  await test.step('a locked app ignores keys and "back", and makes one wait after five wrong PINs', async () => {
    await show(page, {
      ...nobody,
      phase: 'app',
      profs: [marta],
      prof: marta,
      dlg: { k: 'ppin', purpose: 'enter', pid: 'm' },
    })
    await expect(page.getByRole('dialog')).toBeVisible()
    // What is in full screen would cover the lock screen, so locking ends full screen.
    const isInFullScreen = () => page.evaluate(() => !!document.fullscreenElement)
    await page.evaluate(() => document.getElementById('app')!.requestFullscreen())
    expect(await isInFullScreen()).toBe(true)
    await show(page, { locked: true })
    await expect.poll(isInFullScreen).toBe(false)
    await expect(button(page, 'Desbloquear: introducir PIN')).toBeFocused()
    await page.keyboard.type('0042')
    await goBack(page)
    await goBack(page)
    await page.waitForTimeout(800)
    expect(await stateOf(page)).toMatchObject({ locked: true, dlg: { k: 'ppin' } })

    await button(page, 'Desbloquear: introducir PIN').dblclick()
    const panel = page.getByRole('region', { name: 'Introduce tu PIN' })
    for (let i = 0; i < 5; i++) {
      await page.keyboard.type('1111')
      await expect(panel.getByRole('status')).not.toBeEmpty()
      await expect(panel.getByRole('img', { name: '0 de 4 dígitos' })).toBeVisible()
    }
    await expect(panel.getByRole('status')).toHaveText(/^Demasiados intentos\. Espera (30|29|28) s$/)
    const moveClock = (by: number) =>
      page.evaluate(by => {
        const { now } = Date
        Date.now = () => now() + by
      }, by)
    await moveClock(30_000)
    await expect(panel.getByRole('status')).toBeEmpty()
    // With the clock set back, the wait isn't over, and the right PIN is ignored.
    await moveClock(-30_000)
    await page.keyboard.type('0042')
    await expect(panel.getByRole('img', { name: '0 de 4 dígitos' })).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(panel).toBeHidden()
    await button(page, 'Cambiar de perfil').click()
    await expect.poll(() => stateOf(page)).toMatchObject({ locked: false, phase: 'welcome' })
  })
})

test('whoever asks for the fingerprint can turn it on after the PIN, and then unlocks the app with it', async ({
  open,
  context,
}) => {
  await standInForShell(context)
  const page = await open()
  await show(page, { phase: 'welcome', profs: [marta] })
  await button(page, 'Marta Ruiz').click()
  await button(page, 'Desbloquear con huella').click()
  await expect(page.getByText('Pon tu PIN y después podrás activar la huella')).toBeVisible()
  await page.keyboard.type('0042')
  await expect(page.getByText('¿Activar el desbloqueo con huella?')).toBeVisible()
  await button(page, 'Activar').click()
  await expect(page.getByText('Desbloqueo con huella activado')).toBeVisible()
  await show(page, { locked: true })
  await expect(page.getByRole('dialog', { name: 'App bloqueada' })).toBeHidden()
})

test('deleting or resetting a profile deletes only its own data; the administration can be handed on', async ({
  open,
  cloud,
  newAccount,
}) => {
  await test.step("deleting a profile deletes its data, and its guests then see somebody else's", async () => {
    const account = newAccount()
    const tree = (id: string) => `${account.tree}/a_${account.uid}_${id}`
    for (const id of ['pf_i', 'plan']) {
      cloud.write(`${tree(id)}/saved/t1`, { name: 'Blocaje' })
      cloud.write(`${tree(id)}/saved/t1/blocks/b1`, { n: 1 })
    }
    const page = await open()
    // In accounts of earlier versions, a coach may own the same data tree as the administrator.
    const others = [{ ...laura, dk: 'root' as const }, guest('G1', 'i'), guest('G2', 'i', 'l')]
    await welcome(page, account, [marta, iker, ...others])
    await show(page, { phase: 'app', prof: marta, view: 'setusers' })
    await page.getByRole('button', { name: /^Iker Sanz/ }).click()
    await button(page, 'Eliminar perfil').click()
    const dialog = page.getByRole('dialog')
    await expect(dialog).toContainText('Estos perfiles Invitado leen sus datos: G1.')
    await expect(dialog).toContainText('Hacer una copia de seguridad antes')
    await dialog.getByRole('button', { name: 'Eliminar', exact: true }).click()
    await expect(dialog).toBeHidden()
    const { profs } = await stateOf(page)
    expect(profs.map(({ id, views }) => [id, views])).toEqual([
      ['m', undefined],
      ['l', undefined],
      ['G1', ['m']],
      ['G2', ['l']],
    ])
    await expect.poll(() => [...cloud.under(tree('pf_i')).keys()]).toEqual([])

    await page.getByRole('button', { name: /^Laura Gil/ }).click()
    await button(page, 'Eliminar perfil').click()
    await dialog.getByRole('button', { name: 'Eliminar', exact: true }).click()
    await expect(dialog).toBeHidden()
    expect(cloud.under(tree('plan')).size).toBe(2)
  })

  await test.step('the administration can be handed on, and the new administrator can delete everything', async () => {
    const account = newAccount()
    const plan = `${account.tree}/a_${account.uid}_plan`
    cloud.write(`${plan}/opts/club`, { v: 2 })
    cloud.write(`${plan}/ex/x1`, { name: 'Salida' })
    const page = await open()
    await welcome(page, account, [marta, iker])
    await show(page, { phase: 'app', prof: marta, view: 'setusers' })
    await button(page, 'Transferir administrador').click()
    await button(page, 'Transferir').last().click()
    await expect(page.getByRole('alert')).toHaveText('Elige un entrenador.')
    await page.getByRole('radio', { name: 'Iker Sanz' }).click()
    // Another device has already made somebody else the administrator.
    const profiles = `${account.tree}/a_${account.uid}_profiles`
    cloud.write(profiles, { v: 2, json: JSON.stringify({ list: [{ ...laura, admin: true }], cats: [] }) })
    await button(page, 'Transferir').last().click()
    await expect(page.getByRole('alert')).toHaveText('No se pudo transferir.')
    cloud.delete(profiles)
    await button(page, 'Transferir').last().click()
    await expect(page.getByRole('dialog')).toBeHidden()
    const { profs, view } = await stateOf(page)
    expect([view, profs.map(({ admin, dk }) => [admin, dk])]).toEqual([
      'dash',
      [
        [false, 'root'],
        [true, 'pf'],
      ],
    ])

    await show(page, { prof: profs[1], profs: [profs[1]!], dlg: { k: 'adel' } })
    await page.getByRole('radio', { name: 'Reiniciar del todo' }).click()
    await button(page, 'Continuar').click()
    cloud.write(profiles, { v: 2, json: JSON.stringify({ list: [{ ...laura, admin: true }], cats: [] }) })
    await button(page, 'Confirmar y eliminar').click()
    await expect(page.getByRole('alert')).toHaveText('No se pudo completar. Inténtalo de nuevo.')
    cloud.delete(profiles)
    await button(page, 'Confirmar y eliminar').click()
    await expect(page.getByText('Crea tu perfil de administrador')).toBeVisible()
    await expect.poll(() => [...cloud.under(plan).keys()]).toEqual([])
  })

  await test.step("resetting the administrator's own profile keeps the club", async () => {
    const account = newAccount()
    const plan = `${account.tree}/a_${account.uid}_plan`
    for (const path of [
      'opts/club',
      'opts/eqclub',
      'opts/eqx_e1',
      'opts/ui',
      'opts/temporadas',
      'saved/t1',
      'ex/x1',
    ])
      cloud.write(`${plan}/${path}`, { v: 1 })
    const page = await open()
    await welcome(page, account, [marta])
    await show(page, { phase: 'app', prof: marta, view: 'setme' })
    await page.getByLabel('Nombre', { exact: true }).fill('Marta R.')
    // What another device changes meanwhile stays.
    await show(page, { prof: { ...marta, color: '#1F6B3F' } })
    await button(page, 'Guardar cambios').click()
    await expect(page.getByText('Perfil actualizado.')).toBeVisible()
    expect((await stateOf(page)).prof).toEqual({ ...marta, name: 'Marta R.', color: '#1F6B3F' })

    await show(page, {
      profs: [marta, { ...laura, dk: 'root' }],
      prof: { ...marta, theme: 'dark', prefs: { tab: 'ex' } },
    })
    await button(page, 'Reiniciar mi perfil').last().click()
    await button(page, 'Reiniciar').last().click()
    await expect(page.getByRole('alert')).toHaveText(
      'No se puede reiniciar: Laura Gil usa los mismos entrenamientos y ejercicios.',
    )
    expect(cloud.under(plan).size).toBe(7)
    await show(page, { profs: [marta] })
    await button(page, 'Reiniciar').last().click()
    await expect(page.getByRole('dialog')).toBeHidden()
    expect((await stateOf(page)).prof).toEqual(marta)
    await expect
      .poll(() => [...cloud.under(plan).keys()].map(path => path.slice(plan.length + 1)).sort())
      .toEqual(['opts/club', 'opts/eqclub', 'opts/eqx_e1'])
  })
})

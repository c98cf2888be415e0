import { expectStored, openClub, writeClub } from '../club/club-page.ts'
import { button } from '../controls.ts'
import { expect, fromProfileMenu, type Page, phone, test, untilPlannerShown } from './planner.ts'

/** Whoever finds a locked app gets no further than the profile chooser. */

test.use(phone)

const lockScreen = (page: Page) => page.getByRole('dialog', { name: 'App bloqueada' })
const chooser = (page: Page) => page.getByRole('heading', { name: 'Bienvenido' })

/** Leaves the app for as long as it takes to lock, and returns to it. */
async function leaveAndReturn(page: Page): Promise<void> {
  const hide = (hidden: boolean) => {
    Object.defineProperty(document, 'hidden', { configurable: true, value: hidden })
    document.dispatchEvent(new Event('visibilitychange'))
  }
  await page.evaluate(hide, true)
  await page.waitForTimeout(3100)
  await page.evaluate(hide, false)
  await expect(lockScreen(page)).toBeVisible()
}

test('a locked app keeps what its owner had open, but shows none of it to the next coach', async ({
  page,
  cloud,
  planner,
}) => {
  // Marta has chosen that the app locks whenever she leaves it.
  const profiles = `${planner.tree}/a_${planner.uid}_profiles`
  const text = String(cloud.read(profiles)?.json)
  cloud.write(profiles, {
    v: 2,
    json: text.replace('"id":"marta"', '"prefs":{"alock":"leave"},"id":"marta"'),
  })
  writeClub(cloud, planner)
  await planner.enter(page)

  await test.step('its owner goes on where she was; after a reload the app is still locked', async () => {
    await fromProfileMenu(page, 'Editar')
    await page.getByLabel('Nombre del perfil').fill('Marta R.')
    await leaveAndReturn(page)
    await button(page, 'Desbloquear: introducir PIN').click()
    await page.keyboard.type('0042')
    await expect(lockScreen(page)).toBeHidden()
    await expect(page.getByLabel('Nombre del perfil')).toHaveValue('Marta R.')
    await leaveAndReturn(page)
    await page.reload()
    await expect(lockScreen(page)).toBeVisible()
    await button(page, 'Desbloquear: introducir PIN').click()
    await page.keyboard.type('0042')
    await untilPlannerShown(page)
  })

  await test.step("whoever takes over finds none of the owner's dialogs", async () => {
    await fromProfileMenu(page, 'Editar')
    await leaveAndReturn(page)
    await button(page, 'Cambiar de perfil').click()
    await expect(chooser(page)).toBeVisible()
    await expect(page.getByRole('dialog')).toHaveCount(0)
  })

  await test.step('the person whom the owner was adding to the staff is saved', async () => {
    await button(page, /^Marta/).click()
    await page.keyboard.type('0042')
    await untilPlannerShown(page)
    await openClub(page, 'Cuerpo técnico')
    await button(page, '+ Añadir persona').click()
    await page.getByLabel('Nombre', { exact: true }).fill('Eva')
    await leaveAndReturn(page)
    await button(page, 'Cambiar de perfil').click()
    await expect(chooser(page)).toBeVisible()
    await expectStored(cloud, `${planner.martaTree}/opts/eqx_t0`, { ct: [{ n: 'Eva' }] })
  })
})

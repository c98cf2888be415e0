import { goBack } from '../history.ts'
import { expectToast } from '../toasts.ts'
import {
  applyColour,
  button,
  expect,
  expectStored,
  field,
  goToView,
  openClub,
  phone,
  pickPicture,
  tab,
  test,
  writeClub,
} from './club-page.ts'

test.use(phone)

/** A green shirt and blue shorts; where the socks would be it is transparent. */
const PHOTO = `<svg xmlns="http://www.w3.org/2000/svg" width="300" height="300">
  <path d="M0 0H300V120H0Z" fill="#1f6b3f"/><path d="M0 120H300V210H0Z" fill="#0b5fa5"/></svg>`

test('a kit takes its colours from a photo, is copied, and is shared by all teams', async ({
  page,
  planner,
  cloud,
}) => {
  const lists = (team: string) => `${planner.martaTree}/opts/eqx_${team}`
  const kit = { c1: '#1f6b3f', p: 'v', c2: '#1f6b3f', sh: '#0b5fa5', so: '#ffffff' }
  writeClub(cloud, planner)
  cloud.write(lists('t1'), { v: 1, t: 1, kits: [], ct: [{ n: 'Eva' }] })
  await planner.enter(page)
  await openClub(page, 'Equipación')

  await test.step('a photo gives a kit its colours, and a tap on the photo gives the pattern its own', async () => {
    await button(page, 'Editar equipación').first().click()
    await button(page, /^Estampado/).click()
    await button(page, 'Rayas verticales').click()
    await pickPicture(button(page, 'Subir imagen de la equipación'), PHOTO)
    await page.getByRole('radio', { name: 'Estampado' }).click()
    const photo = page.getByAltText('Imagen de la equipación')
    await photo.click({ position: { x: (await photo.boundingBox())!.width / 2, y: 30 } })

    // "Back" closes only the colour picker, not the kit's editor.
    await button(page, /^Medias/).click()
    await goBack(page)
    await expect(field(page, 'HEX')).toBeHidden()
    await button(page, 'Listo').click()
  })

  await test.step('a copy includes the latest change, and leaves the other team’s staff as it is', async () => {
    await field(page, 'Nombre de la equipación').fill('Verde')
    await button(page, 'Copiar a otros equipos').click()
    await tab(page, 'Cadete').click()
    await button(page, 'Copiar a «Cadete»').click()
    await button(page, 'Copiar').click()
    await expectToast(page, 'Copiado de «Juvenil» a «Cadete»')
    await expectStored(cloud, lists('t1'), { kits: [{ ...kit, n: 'Verde' }], ct: [{ n: 'Eva' }] })
  })

  const sharing = page.getByRole('switch', { name: 'Misma equipación para todos los equipos' })
  await test.step('the kits are shared even if the page is left at once', async () => {
    await field(page, 'Nombre de la equipación').fill('Casa')
    await sharing.click()
    await button(page, 'Copiar a todos').click()
    await expect(sharing).toBeChecked()
    await goToView(page, 'Ejercicios')
    await expect(sharing).toBeHidden()
    await expectStored(cloud, lists('todos'), { kits: [{ ...kit, n: 'Casa' }] })
  })

  await test.step('changing one team’s kits ends the sharing, and the other teams keep theirs', async () => {
    await openClub(page, 'Equipación')
    await tab(page, 'Infantil').click()
    await button(page, 'Añadir equipación').click()
    await button(page, /^Pantalón/).click()
    await applyColour(page, 'fc0')
    await button(page, 'Listo').click()
    await expect(sharing).not.toBeChecked()
    await expectStored(cloud, lists('t2'), { kits: [{ n: 'Casa' }, { c1: '#c8102e', sh: '#ffcc00' }] })
    await expectStored(cloud, lists('t1'), { kits: [{ n: 'Casa' }] })
  })
})

test('a photo that loads after its kit was closed changes no other kit', async ({ page, planner, cloud }) => {
  writeClub(cloud, planner)
  await planner.enter(page)
  await openClub(page, 'Equipación')
  // The photo isn't read before `finish` is called.
  const reading = await page.evaluateHandle(() => {
    const { readAsDataURL } = FileReader.prototype
    const held = { finish: async () => {} }
    FileReader.prototype.readAsDataURL = function (file) {
      held.finish = async () => {
        readAsDataURL.call(this, file)
        await new Promise(resolve => this.addEventListener('loadend', resolve))
        await Object.assign(new Image(), { src: this.result }).decode()
      }
    }
    return held
  })
  await button(page, 'Editar equipación').first().click()
  await pickPicture(button(page, 'Subir imagen de la equipación'), PHOTO)
  await button(page, 'Cancelar').click()
  await button(page, 'Añadir equipación').click()
  await reading.evaluate(held => held.finish())
  await button(page, 'Listo').click()
  await expectStored(cloud, `${planner.martaTree}/opts/eqx_t0`, {
    kits: [{ c1: '#c8102e' }, { c1: '#c8102e' }],
  })
})

test('a team’s staff that could not be read offline appears once the network is back', async ({
  page,
  planner,
  cloud,
  context,
  consoleErrors,
}) => {
  consoleErrors.ignore(/Failed to load resource|net::ERR|Firestore/)
  writeClub(cloud, planner)
  cloud.write(`${planner.martaTree}/opts/eqx_t1`, { v: 1, t: 1, kits: [], ct: [{ n: 'Eva' }] })
  await planner.enter(page)
  await openClub(page, 'Cuerpo técnico')
  await context.setOffline(true)
  await tab(page, 'Cadete').click()
  await expect(page.getByText('Conéctate a Internet la primera vez')).toBeVisible()
  await context.setOffline(false)
  await expect(button(page, 'Editar a Eva')).toBeVisible()
})

test('undoing a change of the staff shows the team where it was made, and clearing a name deletes nobody', async ({
  page,
  planner,
  cloud,
}) => {
  const lists = `${planner.martaTree}/opts/eqx_t0`
  const people = page.locator('.staff-person b')
  writeClub(cloud, planner)
  cloud.write(lists, { v: 1, t: 1, kits: [], ct: [{ n: 'Eva', r: 'Utillera' }] })
  await planner.enter(page)
  await openClub(page, 'Cuerpo técnico')

  await button(page, 'Editar a Eva').click()
  await expect(field(page, 'Otro cargo')).toHaveValue('Utillera')
  await field(page, 'Nombre').fill('Eva Sanz')
  await button(page, 'Guardar persona').click()
  await tab(page, 'Cadete').click()
  await button(page, 'Deshacer').click()
  await expect(people).toHaveText(['Eva'])

  await button(page, '+ Añadir persona').click()
  await field(page, 'Nombre').fill('Ana María López')
  await page.getByRole('radio', { name: 'Entrenador de porteros' }).click()
  await field(page, 'Teléfono').fill('+34 600 12 34 56')
  // In an app on an iPhone's home screen, a link must not open a new window: it would stay behind after the call.
  await page.evaluate(() => Object.assign(navigator, { standalone: true }))
  await button(page, 'Guardar persona').click()
  await expect(people).toHaveText(['Ana María López', 'Eva'])
  const callLink = page.getByRole('link', { name: /^Llamar a Ana/ })
  await expect(callLink).toHaveAttribute('href', 'tel:+34600123456')
  await expect(callLink).toHaveAttribute('target', '_self')

  await button(page, 'Editar a Eva').click()
  await field(page, 'Nombre').clear()
  await expectStored(cloud, lists, { ct: [{ n: 'Eva' }, { n: 'Ana María López' }] })
  await field(page, 'Nombre').fill('Eva Gil')
  await goBack(page)
  await expectStored(cloud, lists, { ct: [{ n: 'Eva Gil' }, { n: 'Ana María López' }] })
})

test('a kit in the editor is kept when the coach gets other rights', async ({ page, planner, cloud }) => {
  cloud.write(`${planner.luisTree}/opts/equipos`, {
    v: 1,
    t: 1,
    eq: [],
    gr: [{ id: 'q1', n: 'Porteros' }],
    ap: [],
  })
  await planner.enter(page, 'luis')
  await openClub(page, 'Equipación')
  await button(page, 'Editar equipación').first().click()
  await button(page, /^Estampado/).click()
  await button(page, 'Rayas verticales').click()

  // The administrator gives the coach club rights on another device.
  const profiles = `${planner.tree}/a_${planner.uid}_profiles`
  const { json } = cloud.read(profiles) as { json: string }
  cloud.write(profiles, { v: 2, json: json.replace('"role":"coach"', '"role":"coach","power":true') })
  await expectStored(cloud, `${planner.luisTree}/opts/eqx_q1`, { kits: [{ p: 'v' }] })
})

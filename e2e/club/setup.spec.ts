import { goBack } from '../history.ts'
import { expectToast } from '../toasts.ts'
import {
  addClubTeam,
  button,
  expect,
  expectStep,
  field,
  finishSetup,
  openClub,
  phone,
  signUpWithClub,
  tab,
  test,
} from './club-page.ts'

test.use(phone)

test('a new club is set up in five steps, and the app shows what was entered', async ({ page, cloud }) => {
  await signUpWithClub(page, cloud)
  await expect(field(page, 'Nombre del club')).toHaveValue('C.D. Robledal')
  await field(page, 'Siglas').fill('cdr')
  // A double tap goes on by one step only.
  await button(page, 'Siguiente').dblclick({ delay: 100 })

  await expectStep(page, 'Instalaciones')
  await expect(button(page, 'Saltar')).toBeVisible()
  await button(page, /Añadir campo/).click()
  await field(page, 'Nombre').fill('Campo 1')
  await button(page, /^Paso 4 de 5/).click()
  await expect(page.getByText('Todavía no hay equipos.')).toBeVisible()
  await goBack(page)

  await expectStep(page, 'Organización')
  await addClubTeam(page, 'Juvenil')
  await addClubTeam(page, 'Cadete')

  await test.step('"back" is refused while a team’s card is open, and works again afterwards', async () => {
    await button(page, 'Editar Cadete').click()
    await goBack(page)
    await expectToast(page, '⚠ Acepta o descarta la ficha del equipo que tienes abierta')
    await button(page, 'Cancelar').click()
    await goBack(page)
    await expectStep(page, 'Instalaciones')
    await button(page, 'Siguiente').click()
  })

  await test.step("a team's card leads to its staff", async () => {
    await button(page, 'Editar Cadete').click()
    await button(page, /cuerpo técnico/i).click()
    await expectStep(page, 'Equipo')
    await expect(tab(page, 'Cadete')).toHaveAttribute('aria-selected', 'true')
    await button(page, '+ Añadir persona').click()
    await field(page, 'Nombre').fill('Eva')
  })

  await finishSetup(page)
  await openClub(page, 'Cuerpo técnico')
  await tab(page, 'Cadete').click()
  await expect(button(page, 'Editar a Eva')).toBeVisible()

  await tab(page, 'Identidad').click()
  await expect(field(page, 'Siglas')).toHaveValue('CDR')
  await tab(page, 'Instalaciones').click()
  await expect(page.getByText('Campo 1')).toBeVisible()
})

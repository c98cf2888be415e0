import type { Locator } from '@playwright/test'
import { TODAY } from '../club/teams.ts'
import { holdEnter } from '../controls.ts'
import { card, goTo, listedNames, stock } from '../library/stock.ts'
import { expect, phone, phoneSideways, test } from '../planner/planner.ts'
import {
  answer,
  blockCards,
  button,
  chooseOption,
  expectSaved,
  leave,
  minutesField,
  nameField,
  newExercise,
  openItem,
  untilEditorShown,
  write,
} from './editor.ts'

test.use(phone)

test('an exercise is named when it is left, then reopened and copied', async ({ page, cloud, planner }) => {
  await page.clock.setSystemTime(TODAY)
  cloud.write(`${planner.martaTree}/ex/x0`, { name: 'Sin cuerpo', savedAt: 1, thv: 3, cx: false })
  await planner.enter(page)
  await goTo(page, 'Ejercicios')
  // Beginning a new exercise clears this search, which would hide the exercise in the list.
  await page.getByRole('searchbox').fill('Estirar')
  await newExercise(page)
  await write(blockCards(page), { minutes: 25, text: 'Estira despacio.' })

  await test.step('a tap on the minutes selects them, and a new step or note gets the focus', async () => {
    await minutesField(page).tap()
    await page.keyboard.type('30')
    await expect(minutesField(page)).toHaveValue('30')
    await page.getByRole('switch', { name: 'Descripción por pasos numerados' }).tap()
    await button(page, 'Añadir nota final (sin número)').tap()
    await page.keyboard.type('Sin dolor')
    await button(page, '+ Añadir paso').focus()
    await holdEnter(page)
    await page.keyboard.type('Respira')
    await expect(page.getByLabel('Paso 2', { exact: true })).toHaveValue('Respira')
    await expect(page.getByLabel('Nota final (sin número)', { exact: true })).toHaveValue('Sin dolor')
  })

  await test.step('a button can be tapped while the keyboard still composes a word in a field out of sight', async () => {
    const keyboard = await page.context().newCDPSession(page)
    await keyboard.send('Input.imeSetComposition', { text: ' ya', selectionStart: 3, selectionEnd: 3 })
    await page.setViewportSize({ width: 390, height: 300 })
    await button(page, 'Vuelta a la calma').tap()
    await page.setViewportSize(phone.viewport)
  })

  await button(page, 'Ejercicios').click()
  await answer(page, 'Guardar')
  await expect(page.getByRole('dialog')).toContainText('Ponle un nombre para guardarlo.')
  await answer(page, 'Cancelar')
  await expect(page.getByRole('dialog')).toContainText('Vas a salir sin guardar')
  await answer(page, 'Guardar')
  await answer(page, 'Guardar')

  await openItem(page, 'Ejercicio 1 10/03/2026')
  await expect(button(page, 'Vuelta a la calma')).toHaveAttribute('aria-pressed', 'true')
  await chooseOption(page, 'Guardar copia')
  await expect(nameField(page)).toHaveValue('Ejercicio 1 10/03/2026 (2)')
  await expectSaved(page)
  await write(blockCards(page), { name: 'Otro nombre' })
  await leave(page, 'Descartar')
  await expect(listedNames(page).filter({ hasText: 'Ejercicio 1' })).toHaveCount(2)

  await card(page, 'Sin cuerpo').press('Enter')
  await expect(page.locator('.editor-note')).toHaveText('No se pudo abrir el ejercicio.')
  await leave(page)
})

test('the placeholder stays for 600 ms, however soon the data are there', async ({ page, planner }) => {
  await page.clock.install({ time: TODAY })
  await planner.enter(page)
  // Opens the editor once, so that its code is loaded before the clock stops.
  await newExercise(page)
  await leave(page)

  await page.clock.pauseAt(TODAY.getTime() + 600_000)
  await page.getByRole('button', { name: 'Nuevo Ejercicio' }).click()
  const placeholder = page.getByRole('status', { name: 'Cargando' })
  await expect(placeholder).toHaveClass('wsk kex')
  await page.clock.runFor(599)
  await expect(placeholder).toBeVisible()
  await page.clock.runFor(1)
  await untilEditorShown(page)
})

test('a phone that turns still shows the exercise that was being read', async ({ page, cloud, planner }) => {
  const library = await stock(page, cloud, planner.martaTree)
  const blocks = Array.from({ length: 6 }, (_, n) => ({ type: 'principal', name: `Tiro ${n}`, text: 'Uno' }))
  library.session('s', 'Martes', {}, blocks)
  await planner.enter(page)
  await openItem(page, 'Martes')
  const name = nameField(blockCards(page).nth(4))
  await name.evaluate(field => field.scrollIntoView({ block: 'center' }))
  await name.evaluate(field => scrollBy(0, field.getBoundingClientRect().top - 80))
  const staysWhenTurned = async (field: Locator) => {
    const { y } = (await field.boundingBox())!
    for (const viewport of [phoneSideways, phone]) {
      await page.setViewportSize(viewport.viewport)
      await expect.poll(async () => Math.abs((await field.boundingBox())!.y - y)).toBeLessThan(30)
    }
  }
  await staysWhenTurned(name)
  await button(blockCards(page).nth(4), 'Plegar ejercicio').tap()
  await staysWhenTurned(blockCards(page).nth(4).getByText('Tiro 4'))

  // This exercise begins further down: the end of the one before it is still in sight.
  const lower = nameField(blockCards(page).nth(2))
  await lower.evaluate(async field => {
    // The page gets the scroll event with the next frame. Nobody turns a phone sooner than that.
    const scrolled = new Promise(resolve => addEventListener('scroll', resolve, { once: true }))
    scrollBy(0, field.getBoundingClientRect().top - 170)
    await scrolled
  })
  await page.setViewportSize(phoneSideways.viewport)
  await expect(lower).toBeInViewport()
})

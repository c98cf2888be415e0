import { answer, day, goToCalendar, jumpTo, openCalendar, openDayMenu, step } from '../calendar/calendar.ts'
import { CADETE, JUVENIL, slot } from '../club/teams.ts'
import {
  blockCards,
  button,
  chooseOption,
  descriptionField,
  expectSaved,
  leave,
  middleOf,
  minutesField,
  nameField,
  openItem,
  save,
  untilEditorShown,
} from '../editing/editor.ts'
import { goTo, stock } from '../library/stock.ts'
import { expect, type Page, test } from '../planner/planner.ts'
import { expectToast } from '../toasts.ts'

/** Two mesocycles of two weeks each. Today is Tuesday, 10 March 2026. */
const TEAM = {
  ...JUVENIL,
  s: [slot([1], '18:00', '19:30', 'Campo 1')],
  ms: [
    { id: 'm1', n: 'Uno', a: '2026-03-02', b: '2026-03-15', c: '#bfd9f2', gen: true },
    { id: 'm2', n: 'Dos', a: '2026-03-16', b: '2026-03-29', c: '#cbe7c4', gen: true },
  ],
}
const FIRST_DAY = '2026-03-10'

test('exercises and sessions that are used again change only where somebody edits them', async ({
  page,
  newDevice,
  planner,
  cloud,
}) => {
  const tree = planner.martaTree
  const mobile = await newDevice()
  const rondo = { name: 'Rondo', type: 'principal', dur: 20, text: 'Dos toques.' }
  for (const device of [mobile, page]) {
    const library = await stock(device, cloud, tree)
    library.exercise('x1', 'Rondo', rondo)
    library.session('s1', 'Martes', {}, [
      { name: 'Sentadilla', type: 'fisico', dur: 10, ser: 4, rep: 12, por: 'pierna' },
      { ...rondo, xid: 'x1' },
      { name: 'Salidas', type: 'principal', dur: 15 },
    ])
    library.place('s1', FIRST_DAY, 'Juvenil')
  }
  cloud.write(`${tree}/opts/equipos`, { gr: [TEAM, CADETE] })
  for (const device of [mobile, page]) {
    await openCalendar(device, planner)
    await jumpTo(device, 'juvenil')
  }
  const open = async (device: Page, date: string) => {
    await button(day(device, date), /^Martes/).click()
    await untilEditorShown(device)
  }
  const block = (device: Page, name: string) =>
    blockCards(device).filter({ has: device.locator(`input[value="${name}"]`) })
  const exercisesOf = async (device: Page, date: string) => {
    await open(device, date)
    const names = await nameField(device).evaluateAll(fields =>
      fields.map(field => (field as HTMLInputElement).value),
    )
    await leave(device)
    return names
  }

  await test.step('an exercise improved on the phone isn’t overwritten by a session that has its old text', async () => {
    await goTo(mobile, 'Ejercicios')
    await openItem(mobile, 'Rondo')
    await descriptionField(mobile).fill('Un toque, con tres porteros.')
    await button(mobile.locator('.keb'), 'Guardar').click()
    await answer(mobile, 'Ahora no')
    await leave(mobile)

    await open(page, FIRST_DAY)
    await minutesField(block(page, 'Salidas')).fill('25')
    await save(page)
    await expect(page.getByRole('dialog')).toHaveCount(0)

    await descriptionField(block(page, 'Rondo')).fill('Por error.')
    await save(page)
    await expect(page.getByRole('checkbox', { name: 'Rondo (distinto)' })).not.toBeChecked()
    await expect(button(page, 'Sí, actualizar')).toBeDisabled()
    await answer(page, 'No, solo esta sesión')
    await button(page, 'Deshacer').click()
    await save(page)
    await expect(page.getByRole('dialog')).toHaveCount(0)
  })

  await test.step('undoing the move of a physical exercise to another part restores all of it', async () => {
    await nameField(block(page, 'Sentadilla')).hover()
    await page.mouse.down()
    const zone = await middleOf(page.locator('.block-drop-zone[data-bt=calentamiento]'))
    await page.mouse.move(zone.x, zone.y, { steps: 4 })
    await page.mouse.up()
    await expect(page.locator('.block[data-bt=calentamiento]')).toHaveCount(1)
    // A click right after the drop would count as part of the drag.
    await page.waitForTimeout(400)
    await save(page)
    await answer(page, 'No, solo esta sesión')
    await button(page, 'Deshacer').click()
    await save(page)
    await leave(page)
    await open(page, FIRST_DAY)
    await expect(block(page, 'Sentadilla').locator('.count-row')).toHaveText([/Series.*4/, /Reps.*12/])
    await leave(page)
  })

  await test.step('changing the copy of a session in the next mesocycle leaves the original as it was', async () => {
    await openDayMenu(page, FIRST_DAY)
    await answer(page, 'Copiar a…')
    await page.getByLabel('Fecha (día/mes/año)').fill('17/03/2026')
    await expectToast(page, 'Entrenamiento copiado al 17/03/2026')
    await step(page, 'Siguiente')
    await open(page, '2026-03-17')
    await button(block(page, 'Salidas'), 'Borrar ejercicio').click()
    await button(block(page, 'Salidas'), '¿Borrar?').click()
    await save(page)
    await leave(page)
    await goToCalendar(mobile)
    expect(await exercisesOf(mobile, FIRST_DAY)).toEqual(['Sentadilla', 'Rondo', 'Salidas'])
    await step(mobile, 'Siguiente')
    expect(await exercisesOf(mobile, '2026-03-17')).toEqual(['Sentadilla', 'Rondo'])
  })

  await test.step('saving a copy for next week leaves the original on its day', async () => {
    await open(page, '2026-03-17')
    await chooseOption(page, 'Guardar copia')
    await expectSaved(page)
    await page.getByRole('button', { name: /^Fecha:/ }).click()
    // This date lies outside the mesocycle of the session's folder.
    await page.getByLabel('Fecha (día/mes/año)').fill('31/03/2026')
    await page.keyboard.press('Enter')
    await expect(page.getByRole('alert')).toHaveText('Elige una fecha del 16/03/2026 al 29/03/2026.')
    await button(page, '24 de marzo de 2026').click()
    await save(page)
    await leave(page)
    await expect(day(page, '2026-03-17')).toContainText('Martes')
    await step(page, 'Siguiente')
    await expect(day(page, '2026-03-24')).toContainText('Martes')
  })
})

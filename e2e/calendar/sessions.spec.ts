import { storedTeams } from '../club/teams.ts'
import { addBlock, leave, save, untilEditorShown } from '../editing/editor.ts'
import { goBack } from '../history.ts'
import { coverWithKeyboard } from '../keyboard.ts'
import { card, goTo } from '../library/stock.ts'
import { expect, test } from '../planner/planner.ts'
import { expectToast } from '../toasts.ts'
import {
  answer,
  button,
  day,
  goToCalendar,
  jumpTo,
  openCalendar,
  openDayMenu,
  periodTitle,
  showView,
  step,
  stockCalendar,
  storedPlaces,
  untilUncovered,
} from './calendar.ts'

test('a coach sees which days still need a session, and gives them a new or a prepared one', async ({
  page,
  planner,
  cloud,
}) => {
  await stockCalendar(page, cloud, planner.martaTree)
  await openCalendar(page, planner)
  await expect(page.getByRole('img', { name: 'Semana: 4 sesiones, 50 % preparadas' })).toBeVisible()
  await expect(page.locator('[data-sc=hero]')).toContainText('14 ejercicios')
  await expect(page.locator('[data-sc=material] li')).toHaveText(
    ['Balones 10', 'Conos 8', 'Vallas 6', 'Petos 3'],
    { useInnerText: true },
  )

  await test.step('a tap on the alert opens the day, and "back" returns to the week', async () => {
    await button(page, '2 sesiones sin preparar esta semana La próxima: hoy · 17:30 · Cadete').click()
    await expect(periodTitle(page)).toHaveText('Mar 10 mar')
    await goBack(page)
    await expect(periodTitle(page)).toHaveText('Semana 11')
  })

  await test.step('a new session is written for the next free slot', async () => {
    await button(page, '+ Próxima sesión').click()
    await expect(page.getByRole('dialog')).toContainText('Martes 10 de marzo · Cadete.')
    await answer(page, 'Nuevo entrenamiento')
    await untilEditorShown(page)
    await addBlock(page, 'Parte principal', { minutes: 20 })
    await save(page, 'Salidas')
    await leave(page)
    await expect(day(page, '2026-03-10')).toContainText(/Preparada.*Salidas 1 ejercicio/)
  })

  await test.step('a prepared session is chosen in the list, and its material is counted', async () => {
    await step(page, 'Siguiente')
    await button(day(page, '2026-03-17'), '+ Añadir entrenamiento').click()
    await answer(page, 'Uno ya preparado')
    await expect(page.locator('.pick-banner')).toContainText('Para el martes 17 de marzo · Cadete.')
    await button(page, /Nuevo Entrenamiento/).click()
    await untilEditorShown(page)
    await expect(page.locator('.header-date')).toContainText('17 mar 2026')
    await leave(page)
    await button(day(page, '2026-03-17'), '+ Añadir entrenamiento').click()
    await answer(page, 'Uno ya preparado')
    await page.getByRole('searchbox').fill('pies')
    await button(card(page, 'Juego de pies'), /^Elegir/).click()
    await expect(day(page, '2026-03-17')).toContainText(/Preparada.*Juego de pies/)
    await expect(page.locator('[data-sc=material] li')).toHaveText(['Picas 5'])
  })

  await test.step('the calendar keeps its week while the editor is open, and shows today when opened anew', async () => {
    await button(page, /^Juego de pies/).click()
    await untilEditorShown(page)
    await leave(page)
    await expect(periodTitle(page)).toHaveText('Semana 12')
    await showView(page, 'Día')
    await expect(periodTitle(page)).toHaveText('Lun 16 mar')
    await goTo(page, 'Ejercicios')
    await goToCalendar(page)
    await expect(periodTitle(page)).toHaveText('Mar 10 mar')
    await button(page, 'Deshacer').click()
    await expectToast(page, 'Deshecho: Añadido «Juego de pies» al 17/03/2026')
  })

  await test.step('a calendar that is left open overnight shows the new day', async () => {
    await page.clock.setSystemTime('2026-03-11T00:01:00+01:00')
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
    await expect(periodTitle(page)).toHaveText('Mié 11 mar')
    // The search for a session to put on a day isn't left in the list.
    await goTo(page, 'Entrenamientos')
    await expect(page.getByRole('searchbox')).toHaveValue('')
  })
})

test('sessions can be given a time, copied and removed, and all of it can be undone', async ({
  page,
  planner,
  cloud,
}) => {
  const tree = planner.martaTree
  const { place } = await stockCalendar(page, cloud, tree)
  const placesAtFirst = storedPlaces(cloud, tree)
  await openCalendar(page, planner)
  await jumpTo(page, 'juvenil')
  await showView(page, 'Mes')

  await test.step('a session stays if its replacement is cancelled', async () => {
    const chip = button(page, 'Entrenamiento «Caídas laterales»: quitarlo o cambiarlo')
    await chip.click()
    await answer(page, 'Cambiar entrenamiento')
    await answer(page, 'Cancelar')
    await expectToast(page, 'No se ha cambiado nada')
    await chip.click()
    await answer(page, 'Cambiar entrenamiento')
    await answer(page, 'Uno ya preparado')
    await button(page.locator('.pick-banner'), 'Cancelar').click()
    await chip.click()
    await answer(page, 'Cambiar entrenamiento')
    await answer(page, 'Nuevo entrenamiento')
    await untilEditorShown(page)
    await leave(page)
    await expect(chip).toBeVisible()
  })

  await test.step('a session outside the timetable gets a time', async () => {
    await jumpTo(page, 'activacion')
    await expect(page.locator('.cbus-t')).toHaveText('Activación de partido')
    await button(page, 'Poner hora').click()
    const [start, end] = [page.getByLabel(/^Inicio \(/), page.getByLabel(/^Fin \(/)]
    await start.fill('905')
    await expect(start).toHaveValue('905')
    await answer(page, 'Guardar')
    await expect(page.getByRole('dialog')).toContainText('Hora no válida. Escribe 4 cifras')
    await start.fill('1800')
    await end.fill('1930')
    await answer(page, 'Elegir inicio de una lista')
    await page.getByLabel('Hora de inicio').getByText('20', { exact: true }).first().click()
    await expect(end).toHaveValue('21:30')
    await answer(page, 'Guardar')
    await expect(day(page, '2026-03-14')).toContainText('20:00–21:30 · Activación de partido')
  })

  await test.step('a session can be copied, and marking a day off removes all its sessions in one step', async () => {
    await button(page, 'Copiar a…').click()
    await page.getByLabel('Fecha (día/mes/año)').fill('12/03/2026')
    await expectToast(page, 'Entrenamiento copiado al 12/03/2026')
    await showView(page, 'Semana')
    await openDayMenu(page, '2026-03-12')
    await answer(page, 'Día libre')
    await expect(page.getByRole('dialog')).toContainText('hay 2 entrenamientos puestos para Juvenil')
    await answer(page, 'Quitarlos y marcar día libre')
    await expectToast(page, 'Día libre marcado y entrenamientos quitados')
    await expect(day(page, '2026-03-12')).toHaveText('JUE 12Día libre')
    await button(page, 'Deshacer').click()
    await expect(day(page, '2026-03-12').locator('.placed-session')).toHaveCount(2)
    await expect.poll(() => storedTeams(cloud, tree)[0]!.off).not.toContain('2026-03-12')
  })

  await test.step('a change can be undone, unless another device has changed the same session since', async () => {
    await button(page, 'Quitar «Centros y blocaje alto» de este día').click()
    await expect.poll(() => cloud.read(`${tree}/cal/monday`)).toBeUndefined()
    place('monday', 'centros', '2026-03-09', 'Juvenil', { ts: '10:00' })
    await page.evaluate(() => window.dispatchEvent(new Event('online')))
    await expect(day(page, '2026-03-09')).toContainText('Centros')
    await button(page, 'Deshacer').click()
    await expectToast(page, '⚠ Ese cambio ya no se puede deshacer: se ha modificado en otro sitio.')
    await button(page, 'Últimos cambios').click()
    await page.getByRole('menuitem', { name: 'Hora de «Activación de partido»' }).click()
    await expect.poll(() => storedPlaces(cloud, tree)).toEqual(placesAtFirst)
    await expect(day(page, '2026-03-14')).not.toContainText('20:00')
  })

  await test.step('the week’s objective is saved even if its field never loses the focus', async () => {
    await untilUncovered(page)
    const objective = page.getByRole('textbox', { name: 'Objetivo de la semana' })
    await objective.fill(' Salidas por alto ')
    await page.keyboard.press('ArrowRight')
    await expect(periodTitle(page)).toHaveText('Semana 11')
    await button(page.locator('.period-header'), 'Siguiente').dispatchEvent('click')
    await expect(objective).toHaveValue('')
    await expect.poll(() => cloud.read(`${tree}/wk/Juvenil|2026-03-09`)?.goal).toBe('Salidas por alto')
  })
})

test('the search suggests as the coach types, and finds exercises once their names are loaded', async ({
  page,
  planner,
  cloud,
}) => {
  const { place } = await stockCalendar(page, cloud, planner.martaTree)
  place('april', 'pies', '2026-04-07', 'Cadete')
  await openCalendar(page, planner)
  const endDelay = cloud.testControls.addRule({ path: `${planner.martaTree}/saved/pies/blocks`, delay: 1500 })
  const search = page.getByRole('searchbox')
  await search.fill('5')
  await expect(page.getByRole('option')).toHaveText([
    'Jueves 5 marzo 2026 Día 5 de marzo',
    'Semana 5 Desde el 26 enero 2026',
    '2025-26 Temporada · desde el 09/03/2026',
  ])
  await coverWithKeyboard(page, 600)
  await expect.poll(async () => (await page.getByRole('listbox').boundingBox())!.height).toBeLessThan(130)
  await coverWithKeyboard(page, 0)
  await search.fill('31/4')
  await expect(page.getByRole('listbox')).toHaveText('Nada coincide con «31/4».')
  await search.fill('rondo')
  endDelay()
  await page.getByRole('option', { name: /Cadete · 07\/04\/2026 · Ejercicio: Rondo de salida/ }).click()
  await expect(page.locator('.cbus-s')).toContainText('Juego de pies')
  await untilUncovered(page)
  await page.keyboard.press('ArrowLeft')
  await expect(periodTitle(page)).toHaveText('Lun 6 abr')
})

import { openCard, slot, storedSeasons, storedTeams, teamCard } from '../club/teams.ts'
import { expect, type Page, test, untilPlannerShown } from '../planner/planner.ts'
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
  stockCalendar,
  TEAMS,
} from './calendar.ts'

const JUVENIL = TEAMS[0]!
/** An `ArchivedSeason` with one slot and no mesocycles. */
const LAST_SEASON = { t: '2024-25', s: [slot([2], '16:00', '17:00')], ms: [], cerrada: 1 }

test('mesocycles are made, moved and renamed in the month view, and a shorter season cuts them', async ({
  page,
  planner,
  cloud,
}) => {
  await stockCalendar(page, cloud, planner.martaTree, [JUVENIL])
  const storedMesocycles = () =>
    storedTeams(cloud, planner.martaTree)[0]!.ms.map(({ n, a, b }) => `${n} ${a} ${b}`)
  const bar = page.locator('.move-bar')
  await openCalendar(page, planner)
  await jumpTo(page, 'junio')

  await test.step('a new mesocycle is created once a valid last day is chosen', async () => {
    await openDayMenu(page, '2026-06-03')
    await page.getByRole('slider', { name: 'Día de la temporada' }).press('ArrowLeft')
    await expect(page.getByRole('heading', { name: 'Martes 2 de junio' })).toBeVisible()
    await answer(page, 'Nuevo')
    await page.getByRole('radio', { name: 'Final de temporada' }).click()
    await answer(page, 'Siguiente: elegir el día final')
    await day(page, '2026-06-01').click()
    await expectToast(page, '⚠ El final no puede ser anterior al inicio del mesociclo.')
    await day(page, '2026-06-19').click()
    await expectToast(page, 'Mesociclo «Final de temporada» creado del 02/06/2026 al 19/06/2026')
  })

  await test.step('the chip on a mesocycle’s last day moves that day, and renames the mesocycle', async () => {
    await button(day(page, '2026-06-19'), 'Fin Fina.').click()
    await expect(bar).toContainText('Mover Fin Final de temporada (19/06/2026)')
    await day(page, '2026-06-21').click()
    await expectToast(page, '«Fin Final de temporada» movido al 21/06/2026')
    await button(day(page, '2026-06-21'), 'Fin Fina.').click()
    await expect(button(bar, 'Confirmar cambio')).toBeDisabled()
    await bar.getByTitle('Cambiar nombre').click()
    await page.getByLabel('Nombre del mesociclo').fill('Torneos')
    await page.keyboard.press('Enter')
    await expect.poll(storedMesocycles).toContain('Torneos 2026-06-02 2026-06-21')
  })

  await test.step("moving the season's end asks before it deletes a mesocycle", async () => {
    await button(page, 'Fin Temp.').click()
    await page.keyboard.press('Escape')
    await expect(bar).toBeHidden()
    await button(page, 'Fin Temp.').click()
    await button(bar, 'Elegir día en el calendario').click()
    await page.getByLabel('Fecha (día/mes/año)').fill('15/05/2026')
    await expect(page.getByRole('heading', { name: 'Se eliminará un mesociclo' })).toBeVisible()
    await answer(page, 'Aceptar y eliminar')
    await expectToast(
      page,
      '«Fin de temporada» movido al 15/05/2026. Se ha acortado el mesociclo «2ª vuelta». Eliminado: «Torneos»',
    )
    await button(page, 'Deshacer').click()
    await expect.poll(storedMesocycles).toContain('2ª vuelta 2026-01-07 2026-05-31')
    // The undo also brings back the mesocycle's folder: no later message may say that the folder was deleted. `told` has
    // all messages since the last `expectToast`.
    await expect(page.locator('.ktoast')).toHaveText(/^Deshecho/)
    await expect(page.locator('.ktoast')).toHaveCount(0)
    expect(await page.evaluate('told.filter(text => text.startsWith("Carpeta"))')).toEqual([])
  })

  await test.step('a mesocycle is deleted from the menu of one of its days', async () => {
    await openDayMenu(page, '2026-06-10')
    await answer(page, 'Editar')
    await answer(page, 'Quitar mesociclo')
    await answer(page, 'Sí, eliminar')
    await expectToast(page, 'Mesociclo «Torneos» eliminado')
    await expect.poll(storedMesocycles).toHaveLength(2)
  })
})

/** Expects that the week on the screen can't be changed. `date` is one of its days. Call it only while one team is shown. */
async function expectReadOnly(page: Page, date: string) {
  await expect(page.getByRole('textbox', { name: 'Objetivo de la semana' })).toBeDisabled()
  await expect(button(page, /Próxima sesión|Añadir entrenamiento|de este día$/)).toHaveCount(0)
  await expect(page.locator('button.boundary-chip')).toHaveCount(0)
  await day(page, date).locator('b').first().hover()
  // A day whose menu a long press can open gets `data-held` as soon as the press begins.
  await page.mouse.down()
  await expect(page.locator('[data-held], .day-menu')).toHaveCount(0)
  await page.mouse.up()
}

async function chooseSeason(page: Page, option: string) {
  await button(page, 'Temporada').click()
  await page.getByRole('option', { name: option }).click()
}

/** Keeps the past season's banner open: once it was pressed, it no longer folds by itself. The first press may close it. */
async function keepBannerOpen(page: Page) {
  const lock = button(page, 'Temporada 2024-25 en solo lectura')
  await lock.click()
  if ((await lock.getAttribute('aria-expanded')) === 'false') await lock.click()
}

test('a past season can’t be changed until it is activated', async ({ page, planner, cloud }) => {
  await stockCalendar(page, cloud, planner.martaTree, [JUVENIL])
  cloud.write(`${planner.martaTree}/opts/temporadas`, { v: 1, eq: { Juvenil: [LAST_SEASON] } })
  await openCalendar(page, planner)
  await chooseSeason(page, '2024-25')
  await jumpTo(page, '2/7/24')
  await showView(page, 'Semana')
  await expect(day(page, '2024-07-03')).toContainText('16:00–17:00')
  await expect(page.locator('.boundary-chip')).toHaveText('Inicio de temporada')
  await expectReadOnly(page, '2024-07-03')

  await test.step('leaving the calendar closes the past season, but keeps the date', async () => {
    await button(page, 'Equipos y horarios').click()
    await page.locator('.kback').click()
    await expect(button(page, 'Temporada')).toContainText('2025-26')
    await expect(periodTitle(page)).toHaveText('Semana 27')
  })

  await test.step("a past season opened from its team's card leads back to that card", async () => {
    await button(page, 'Equipos y horarios').click()
    await openCard(page, 'Juvenil', 'Temporada')
    await button(teamCard(page), 'Ver').click()
    await expect(periodTitle(page)).toHaveText('Julio')
    await keepBannerOpen(page)
    await button(page, '‹ Volver a Configuración').click()
    await expect(teamCard(page)).toContainText('Juvenil')
  })

  await goToCalendar(page)
  await chooseSeason(page, '2024-25')
  await keepBannerOpen(page)
  await button(page, 'Activar esta').click()
  await answer(page, 'Activar')
  await expectToast(page, 'Temporada 2024-25 activada')
  await expect.poll(() => storedSeasons(cloud, planner.martaTree)).toEqual({ Juvenil: ['2025-26'] })
})

test('a guest only reads, and is not asked about a season that has ended', async ({
  page,
  planner,
  cloud,
}) => {
  await stockCalendar(page, cloud, planner.luisTree, [{ ...JUVENIL, ms: [], tb: '2026-03-09' }])
  await openCalendar(page, planner, 'ana')
  await expect(page.locator('.boundary-chip')).toHaveText('Fin de temporada')
  await expectReadOnly(page, '2026-03-09')
  await button(page, 'Temporada').click()
  await expect(page.getByRole('option')).toHaveText(['2025-26 · actual'])
})

test('the coach is asked once about each team whose season is over', async ({ page, planner, cloud }) => {
  const archivePath = `${planner.martaTree}/opts/temporadas`
  await stockCalendar(
    page,
    cloud,
    planner.martaTree,
    TEAMS.map(team => ({ ...team, ms: [], tb: '2026-02-28' })),
  )
  cloud.write(archivePath, { v: 1, eq: { Juvenil: [LAST_SEASON] } })
  await openCalendar(page, planner)
  const prompt = page.getByRole('dialog')
  await expect(prompt).toContainText('La temporada 2025-26 de Juvenil ya ha terminado. ¿Empezar la 2026-27?')
  await answer(page, 'Más tarde')
  await expect(prompt).toContainText('de Cadete')
  await expect.poll(() => cloud.read(archivePath)?.av).toEqual({ Juvenil: '2025-26' })
  expect(storedSeasons(cloud, planner.martaTree)).toEqual({ Juvenil: ['2024-25'] })

  // The archive says which teams the coach was already asked about. The question must wait for it, however slow it is.
  const endDelay = cloud.testControls.addRule({ path: archivePath, only: 'read', delay: 2000 })
  await page.reload()
  await untilPlannerShown(page)
  await goToCalendar(page)
  expect(await prompt.innerText()).toContain('de Cadete')
  endDelay()
  await answer(page, 'Empezar nueva temporada')
  await expect(page.getByRole('heading', { name: /Nueva temporada/i })).toBeVisible()
})

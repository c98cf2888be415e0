import type { LocalCloud } from '../../cloud/server.ts'
import { goBack } from '../history.ts'
import { expectToast } from '../toasts.ts'
import { middleOf, sendTouch } from '../touch.ts'
import {
  addClubTeam,
  addMesocycle,
  addSlot,
  answer,
  button,
  CADETE,
  expect,
  expectStored,
  field,
  goToTeams,
  goToTeamsPage,
  goToView,
  JUVENIL,
  openCard,
  openTeams,
  type Page,
  phone,
  saveCard,
  showCardTab,
  startNextSeason,
  storedSeasons,
  storedTeams,
  teamCard,
  teamSwitch,
  test,
  timetableGroup,
  writeClub,
  writeGroups,
  writePracticeFields,
} from './teams.ts'

const slider = (page: Page, name: string) => page.getByRole('slider', { name, exact: true })
const pressOutside = (page: Page) => page.getByRole('heading', { name: 'Horario de la semana' }).click()
const weekday = (page: Page, name: string) => page.getByRole('list', { name }).getByRole('listitem')

function folderNames(cloud: LocalCloud, tree: string): string[] {
  const fold = cloud.read(`${tree}/opts/lists`)?.fold as { tr: { name: string }[] } | undefined
  return fold?.tr.map(({ name }) => name) ?? []
}

/** Plans a session for the team Juvenil. The planner then files it in the folder of that day's mesocycle. */
function placeSession(cloud: LocalCloud, tree: string, id: string, date: string): void {
  cloud.write(`${tree}/saved/${id}`, { name: `Blocaje ${id}`, savedAt: 1 })
  cloud.write(`${tree}/cal/${id}`, { tid: id, date, team: 'Juvenil' })
}

const filedCount = (cloud: LocalCloud, tree: string) =>
  Object.keys(cloud.read(`${tree}/opts/lists`)?.fmap ?? {}).length

test.describe('on a phone', () => {
  test.use(phone)

  test('the administrator creates a team and lays out its season', async ({ page, cloud, planner }) => {
    writePracticeFields(cloud, planner, 'Campo 1')
    await openTeams(page, planner)
    await expect(page.getByText('Aún no has añadido ningún equipo.')).toBeVisible()
    await addClubTeam(page, 'Juvenil')

    await openCard(page, 'Juvenil', 'Horarios')
    const row = await addSlot(page, ['LUN', 'MIÉ'], '930', '9')
    const [start, end] = [/^Inicio/, /^Fin/].map(name => row.getByRole('textbox', { name }))
    await expect(start!).toHaveValue('09:30')
    await expect(end!).toHaveValue('09:00')
    await showCardTab(page, 'Datos')
    await button(page, 'Guardar equipo').click()
    await expect(teamCard(page).getByRole('alert')).toHaveText(/La hora de fin debe ser posterior/)
    await button(page, /^Duración/).click()
    await page.getByRole('option', { name: '90 min' }).click()
    await button(page, 'Elegir inicio de una lista').click()
    await page.getByRole('listbox', { name: 'Horas' }).getByRole('option', { name: '18' }).click()
    await page.getByRole('listbox', { name: 'Minutos' }).getByRole('option', { name: '00' }).click()
    await expect(end!).toHaveValue('19:30')
    await button(page, /^Campo/).click()
    await page.getByRole('option', { name: 'Campo 1' }).click()

    await showCardTab(page, 'Mesociclos')
    await addMesocycle(page, '1ª vuelta')
    await button(page, 'Editar 1ª vuelta').click()
    const grip = slider(page, 'Fin de 1ª vuelta')
    await grip.evaluate(handle => handle.scrollIntoView({ block: 'center' }))
    const { x, y, width, height } = (await grip.boundingBox())!
    for (const [type, at] of [
      ['touchStart', x + width / 2],
      ['touchMove', 300],
      ['touchMove', 388],
    ] as const)
      await sendTouch(page, type, [{ x: at, y: y + height / 2 }])
    await sendTouch(page, 'touchEnd', [])
    await expect(grip).toHaveAttribute('aria-valuetext', '30 jun 2026')
    await button(page, /^Fecha de fin/).click()
    await button(page, '15 de junio de 2026').click()
    await page.keyboard.press('Escape')
    await button(page, 'Ver en Horarios ›').click()
    await answer(page, 'Guardar')

    const group = timetableGroup(page, '1ª vuelta')
    await expect(group).toContainText('Como toda la temporada')
    await group.getByRole('button', { name: 'MAR', exact: true }).click()
    await expectToast(page, '«1ª vuelta» ya tiene sus propias sesiones')

    await showCardTab(page, 'Temporada')
    await slider(page, 'Fin de la temporada').focus()
    for (let week = 0; week < 3; week++) await page.keyboard.press('Shift+ArrowLeft')
    await button(page, 'Guardar equipo').click()
    await expect(page.getByRole('tabpanel', { name: 'Mesociclos' })).toBeVisible()
    await expect(teamCard(page).getByRole('alert')).toHaveText(
      'El mesociclo «1ª vuelta» queda fuera de la temporada (01/07–09/06). Ajusta sus fechas.',
    )
    await showCardTab(page, 'Temporada')
    await slider(page, 'Fin de la temporada').press('Shift+ArrowRight')
    await saveCard(page)

    const times = { a: '18:00', b: '19:30', c: 'Campo 1' }
    await expect
      .poll(() => storedTeams(cloud, planner.martaTree))
      .toMatchObject([
        {
          tb: '2026-06-16',
          ms: [{ n: '1ª vuelta', a: '2025-09-01', b: '2026-06-15' }],
          s: [
            { ...times, d: [0, 2], m: [] },
            { ...times, d: [0, 1, 2], m: [expect.any(String)] },
          ],
        },
      ])
    await expect(weekday(page, 'MAR')).toHaveText([/18:00–19:30 Juvenil Campo 1/])
    await expect
      .poll(() => folderNames(cloud, planner.martaTree))
      .toEqual(['Juvenil', '2025-26', '1ª vuelta'])
    await expect(button(page, 'Editar Juvenil')).toBeFocused()

    await openCard(page, 'Juvenil', 'Mesociclos')
    await button(page, 'Editar 1ª vuelta').click()
    await page.getByRole('checkbox', { name: /^Usar las sesiones/ }).click()
    await answer(page, 'Usar las generales')
    await button(page, 'Guardar mesociclo').click()
    await saveCard(page)
    await expect(weekday(page, 'MAR')).toHaveCount(0)

    await openCard(page, 'Juvenil')
    await button(page, 'Quitar del club').click()
    await answer(page, 'Quitar del club')
    await expectToast(page, '«Juvenil» ya no es del club')
    await expectStored(cloud, `${planner.martaTree}/opts/eqclub`, { eq: [] })
    await expectStored(cloud, `${planner.martaTree}/opts/equipos`, {
      eq: [],
      gr: [{ n: 'Juvenil', s: [{ d: [0, 2] }], ms: [{ gen: true }] }],
    })
  })

  // Every coach sees the club's teams, and switches on those that he coaches. A group is a team of his own.
  test('a coach sees clashes, adds a group, and takes on a club team', async ({ page, cloud, planner }) => {
    writeClub(cloud, planner)
    writeGroups(cloud, planner.luisTree, [
      { ...JUVENIL, n: 'Porteros A' },
      { ...CADETE, n: 'Porteros B' },
    ])
    await openTeams(page, planner, 'luis')
    await expect(weekday(page, 'LUN')).toHaveText([/Coincide con Porteros B/, /Coincide con Porteros A/])
    await expect(weekday(page, 'MAR')).toHaveText([/^19:00–20:00 Porteros B Campo 1$/])

    await button(page, '+ Añadir equipo').click()
    await expect(button(page, 'Crear equipo')).toBeVisible()
    await pressOutside(page)
    await expect(button(page, /^Editar /)).toHaveCount(2)
    await button(page, '+ Añadir equipo').click()
    await page.keyboard.type('Tecnificación')
    await pressOutside(page)
    await answer(page, 'Guardar')
    await expectToast(page, 'Guardado')

    await teamSwitch(page, 'Infantil').click()
    await expectToast(page, 'Equipo añadido')
    await openCard(page, 'Infantil')
    await field(page, 'Nombre').fill('Infantil B')
    await expect(teamCard(page)).toContainText('Del club: Infantil. Has cambiado el nombre.')
    await button(page, 'Volver a lo del club').click()
    await button(page, 'Dejar el equipo').click()
    await answer(page, 'Dejar el equipo')
    await expectToast(page, '«Infantil» ya es un equipo tuyo, sin la etiqueta Admin')

    await openCard(page, 'Porteros A', 'Temporada')
    await button(page, 'Quitar el día libre 8 dic 2025').click()
    await pressOutside(page)
    await expect
      .poll(() => storedTeams(cloud, planner.luisTree))
      .toMatchObject([{ off: ['2026-01-06'] }, {}, { n: 'Tecnificación' }, { n: 'Infantil' }])

    await openCard(page, 'Porteros B')
    await button(page, 'Más porteros').click()
    await button(page, /^Equipación/).click()
    await answer(page, 'Guardar')
    await expect(page.getByRole('tab', { name: /Porteros B/ })).toHaveAttribute('aria-selected', 'true')
    await expect.poll(() => storedTeams(cloud, planner.luisTree)[1]).toMatchObject({ p: '1' })
  })
})

test('seasons are begun, activated and deleted, and a failed save loses none', async ({
  page,
  cloud,
  planner,
  consoleErrors,
}) => {
  const tree = planner.martaTree
  const seasons = () => storedSeasons(cloud, tree)
  writeGroups(cloud, tree, [JUVENIL, CADETE])
  await openTeams(page, planner)
  await openCard(page, 'Juvenil', 'Temporada')
  await startNextSeason(page)
  await expect.poll(seasons).toEqual({ Juvenil: ['2025-26'] })
  await expect
    .poll(() => storedTeams(cloud, tree)[0])
    .toMatchObject({ t: '2026-27', ms: [{ a: '2026-08-31' }, {}] })

  consoleErrors.ignore(/403|permission/i)
  const endRefusal = cloud.testControls.addRule({ path: `${tree}/opts/equipos`, refuse: 'PERMISSION_DENIED' })
  await button(page, 'Activar').click()
  await answer(page, 'Activar')
  await expect(teamCard(page).getByRole('alert')).toHaveText('No se pudo guardar el equipo.')
  await expect.poll(seasons).toEqual({ Juvenil: ['2025-26'] })
  endRefusal()

  await button(page, 'Activar').click()
  await answer(page, 'Activar')
  await expectToast(page, 'Temporada 2025-26 activada')
  await expect.poll(seasons).toEqual({ Juvenil: ['2026-27'] })

  // When a team is renamed, its past seasons get the new name, too.
  await showCardTab(page, 'Datos')
  await field(page, 'Nombre').fill('Juvenil A')
  await saveCard(page)
  await expect.poll(seasons).toEqual({ 'Juvenil A': ['2026-27'] })

  await openCard(page, 'Juvenil A', 'Temporada')
  await button(page, 'Eliminar la temporada 2026-27').click()
  await expect(page.getByRole('dialog')).toContainText('Su carpeta, que está vacía, se borrará también.')
  await answer(page, 'Sí, eliminar')
  await expect.poll(seasons).toEqual({})
  await expect.poll(() => folderNames(cloud, tree)).not.toContain('2026-27')

  // The card has no unsaved changes, so leaving asks nothing.
  await goToView(page, 'Configuración')
  await expect(page.getByRole('heading', { name: 'Horario de la semana' })).toBeHidden()
})

test('deleting a mesocycle or a team deletes only those sessions that the coach chose to delete', async ({
  page,
  cloud,
  planner,
}) => {
  const tree = planner.martaTree
  const isInTrash = (id: string) => !!cloud.read(`${tree}/saved/${id}`)?.delAt
  writeGroups(cloud, tree, [JUVENIL, CADETE])
  placeSession(cloud, tree, 's1', '2025-10-06')
  placeSession(cloud, tree, 's2', '2026-03-09')
  await openTeams(page, planner)
  await expect.poll(() => filedCount(cloud, tree)).toBe(2)
  // Takes the session off its day: deleting a mesocycle deletes only sessions that are on no day.
  cloud.delete(`${tree}/cal/s1`)

  async function deleteCycle(name: string, choice: string) {
    await button(page, `Eliminar ${name}`).click()
    await answer(page, choice)
  }
  await openCard(page, 'Juvenil', 'Mesociclos')
  await deleteCycle('2ª vuelta', 'Borrar también los entrenamientos')
  await pressOutside(page)
  await answer(page, 'Descartar')
  await openCard(page, 'Juvenil', 'Mesociclos')
  await deleteCycle('1ª vuelta', 'Borrar también los entrenamientos')
  await deleteCycle('2ª vuelta', 'Conservarlos en «2025-26»')
  await saveCard(page)
  await expect.poll(() => folderNames(cloud, tree).filter(name => name.includes('vuelta'))).toEqual([])
  await expect.poll(() => ['s1', 's2'].map(isInTrash)).toEqual([true, false])

  await teamSwitch(page, 'Juvenil').click()
  await answer(page, 'Ocultar')
  await expect(weekday(page, 'LUN')).toHaveText([/^19:00–20:00 Cadete Campo 1$/])
  await openCard(page, 'Juvenil', 'Temporada')
  await expect(teamCard(page)).toContainText('Activa «Lo llevo» para poder empezar una nueva temporada.')
  await pressOutside(page)
  await teamSwitch(page, 'Juvenil').click()
  await expectToast(page, '«Juvenil» ya sale en el horario y en el calendario')
  expect(cloud.read(`${tree}/cal/s2`)).toBeDefined()

  await teamSwitch(page, 'Juvenil').click()
  await answer(page, 'Eliminar lo relacionado')
  await page.getByRole('radio', { name: 'Borrar todo' }).click()
  const { x, y } = await middleOf(button(page.getByRole('dialog').last(), 'Eliminar'))
  await page.mouse.click(x, y)
  await expect(button(page, 'Volver')).toBeVisible()
  // The second half of that double click must not answer the question that has just opened.
  await page.mouse.down({ clickCount: 2 })
  await page.mouse.up({ clickCount: 2 })
  await answer(page, 'Sí, eliminar todo')
  await expectStored(cloud, `${tree}/saved/s2`, { delAt: expect.anything() })
  await expect.poll(() => cloud.read(`${tree}/cal/s2`)).toBeUndefined()
  await expect.poll(() => storedTeams(cloud, tree)[0]).toMatchObject({ n: 'Juvenil', hid: true, s: [] })

  await openCard(page, 'Cadete')
  await button(page, 'Quitar el grupo').click()
  await answer(page, 'Quitar equipo')
  await expect.poll(() => folderNames(cloud, tree)).toEqual([])
})

test("going back with unsaved changes in a team's card asks, and leaves only once they are saved", async ({
  page,
  cloud,
  planner,
  consoleErrors,
}) => {
  const title = page.getByRole('heading', { name: 'Equipos y horarios' })
  writeGroups(cloud, planner.martaTree, [JUVENIL])
  await openTeams(page, planner)
  await goToTeamsPage(page)
  await openCard(page, 'Juvenil')
  await field(page, 'Nombre').fill('Juvenil A')

  consoleErrors.ignore(/403|permission/i)
  const endRefusal = cloud.testControls.addRule({
    path: `${planner.martaTree}/opts/equipos`,
    refuse: 'PERMISSION_DENIED',
  })
  await goBack(page)
  const alerted = page.waitForEvent('dialog').then(alert => alert.accept())
  await answer(page, 'Guardar')
  await alerted
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(field(page, 'Nombre')).toHaveValue('Juvenil A')
  endRefusal()

  await goBack(page)
  await answer(page, 'Guardar')
  await expect(title).toBeHidden()
  await expect.poll(() => storedTeams(cloud, planner.martaTree)).toMatchObject([{ n: 'Juvenil A' }])
})

test("after a season's end the calendar offers to begin the next one, and the past one can be seen", async ({
  page,
  cloud,
  planner,
}) => {
  writeGroups(cloud, planner.martaTree, [{ ...CADETE, t: '2024-25' }])
  await openTeams(page, planner)
  await goToView(page, 'Calendario')
  await answer(page, 'Empezar nueva temporada')
  await expect(page.getByRole('dialog')).toContainText('Se crea la temporada 2025-26')
  await page.getByRole('radio', { name: /^Empezar en blanco/ }).click()
  await answer(page, 'Crear temporada')
  await expect.poll(() => storedTeams(cloud, planner.martaTree)).toMatchObject([{ t: '2025-26', s: [] }])

  async function viewPastSeason(heading: string) {
    await button(page, 'Ver').click()
    const banner = button(page, 'Temporada 2024-25 en solo lectura')
    // A banner that was opened by hand no longer folds by itself. If it is still open, the first press folds it.
    await banner.click()
    if ((await banner.getAttribute('aria-expanded')) === 'false') await banner.click()
    await button(page, '‹ Volver a Configuración').click()
    await expect(page.getByRole('heading', { name: heading, exact: true })).toBeVisible()
    await expect(page.getByRole('tabpanel', { name: 'Temporada' })).toBeInViewport()
  }
  await viewPastSeason('Equipos y horarios')
  await goToTeams(page)
  await openCard(page, 'Cadete', 'Temporada')
  await viewPastSeason('Club')
})

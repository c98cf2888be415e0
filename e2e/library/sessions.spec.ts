import { addBlock, answer, button, leave, newSession, save, untilEditorShown } from '../editing/editor.ts'
import { expect, phone, test } from '../planner/planner.ts'
import { downloadedReportName, fromCardMenu, menuEntry, pressOn, touchUntil } from './cards.ts'
import { card, goTo, listedNames, stock } from './stock.ts'

const TODAY = new Date('2026-03-05T10:00:00+01:00')

const BLOCKS = [
  { type: 'principal', name: 'Centros', dur: 40, text: 'Desde la banda.\n\n  Con oposición.', gk: 2 },
  {
    type: 'calentamiento',
    dur: 15,
    dmode: 'steps',
    text: 'Trote\nSaltos',
    mats: [{ name: 'Conos', n: 6 }, { name: 'Balón' }],
  },
  {
    type: 'calma',
    name: 'Juego',
    text: 'De antes de tener fases.',
    cx: true,
    cor: true,
    ph: [
      { id: 'a', dmode: 'steps', text: 'Sale\nBloca' },
      { id: 'b', dmode: 'steps', text: 'Saca', note: 'Fuerte' },
    ],
  },
]

test('with a mouse sessions are found, sorted, read, printed, renamed, copied and thrown away', async ({
  page,
  planner,
  cloud,
}) => {
  const library = await stock(page, cloud, planner.luisTree)
  library.session('a', 'Caídas', { savedAt: TODAY.getTime() - 60_000 }, BLOCKS)
  library.session('b', 'Saques', { savedAt: TODAY.getTime() - 86_400_000 })
  library.session('c', '', { savedAt: 1 })
  library.session('d', 'Saques largos')
  library.place('a', '2026-03-05', 'Juvenil')
  library.place('a', '2026-03-12', 'Cadete')
  library.folders({ tr: [{ id: 'plan', name: 'Plan' }] }, { 'tr:d': 'plan' })
  await page.clock.install({ time: TODAY })
  await planner.enter(page, 'luis')
  const dialog = page.getByRole('dialog')
  const expectStored = (id: string) => expect.poll(() => cloud.read(`${planner.luisTree}/saved/${id}`))

  await test.step('a session shows its next day, and all of them on request', async () => {
    await expect(listedNames(page)).toHaveText(['Caídas', 'Saques', 'Entrenamiento'])
    await expect(card(page, 'Caídas')).toContainText('2 equipos05/03/2026+1')
    await pressOn(page, 'Caídas', 'Ver las 2 fechas')
    await expect(page.getByRole('menuitem')).toHaveText(['05/03/2026Juvenil', '12/03/2026Cadete'])
    await page.keyboard.press('Escape')
  })

  await test.step('the search looks at dates and into folders', async () => {
    await page.getByRole('searchbox').fill('05/03')
    await expect(listedNames(page)).toHaveText(['Caídas'])
    await page.getByRole('searchbox').fill('SAQUÉ')
    await expect(listedNames(page).locator('mark')).toHaveText(['Saque', 'Saque'])
    await expect(page.locator('#khn')).toHaveText('2')
    await page.getByRole('searchbox').clear()
  })

  await test.step('column headers sort both ways, and "Mi orden" brings back the manual order', async () => {
    await button(page, 'Nombre').click()
    await expect(listedNames(page)).toHaveText(['Caídas', 'Entrenamiento', 'Saques'])
    await button(page, 'Nombre').click()
    await expect(listedNames(page)).toHaveText(['Saques', 'Entrenamiento', 'Caídas'])
    await button(page, 'Modificado').click()
    await expect(page.locator('.session-section')).toHaveText(['Hoy 1', 'Esta semana 1', 'Anteriores 1'])
    await button(page, 'Mi orden').click()
    await expect(page.locator('.session-section, [aria-sort]')).toHaveCount(0)
  })

  await test.step('the preview can fold its parts, and leads to the report', async () => {
    await pressOn(page, 'Saques', 'Vista previa')
    await expect(dialog).toContainText('No se pudo cargar la vista previa.')
    await expect(dialog.getByText('PDF')).toHaveCount(0)
    await answer(page, 'Cerrar')
    await pressOn(page, 'Caídas', 'Vista previa')
    await expect(dialog).toContainText('05/03/2026 · Juvenil · 55 min')
    await expect(dialog.getByRole('listitem')).toHaveText(['Trote', 'Saltos', 'Sale', 'Bloca', 'Saca'])
    await expect(dialog.getByRole('article')).toContainText([
      '6 Conos, Balón',
      'Desde la banda. Con oposición.Porteros: 2 · Auxiliares: 0',
      /0 minFase 1 · ExplicaciónSaleBlocaFase 2 · ExplicaciónSacaFuerte$/,
    ])
    await expect(dialog.getByRole('list').last()).toHaveAttribute('start', '3')
    await answer(page, 'Calentamiento 1')
    await answer(page, 'Vista previa del informe PDF')
    await answer(page, 'Volver')
    await expect(dialog.getByRole('heading', { level: 4 })).toHaveText(['Centros', 'Juego'])
    await answer(page, 'Cerrar')
    await pressOn(page, 'Caídas', 'Descargar informe')
    expect(await downloadedReportName(page)).toMatch(/Ca.das.*\.pdf$/)
    await expect(dialog).toBeHidden()
  })

  await test.step('clicking a name renames, clicking an icon colours, and double-clicking opens a session', async () => {
    await listedNames(page).getByText('Saques').click()
    await page.getByRole('textbox', { name: 'Nombre' }).fill('caidas')
    await page.keyboard.press('Enter')
    await card(page, 'caidas (2)').locator('.card-icon').click()
    await dialog.getByRole('radio').last().click()
    await expectStored('b').toMatchObject({ name: 'caidas (2)', title: 'caidas (2)', ccol: '#455A64' })
    await listedNames(page).getByText('Entrenamiento').click()
    await page.getByRole('textbox', { name: 'Nombre' }).fill('Otro')
    await page.keyboard.press('Escape')
    await expect(listedNames(page)).toHaveText(['Caídas', 'caidas (2)', 'Entrenamiento'])
    await listedNames(page).first().dblclick()
    await untilEditorShown(page)
    await leave(page)
  })

  await test.step('in the grid, too, the menu copies a session, moves it to a folder and downloads it', async () => {
    await button(page, 'Ver en cuadrícula').click()
    await expect(card(page, 'Entrenamiento')).toContainText('Sin ejercicios todavía')
    await fromCardMenu(page, 'Caídas', 'Duplicar')
    await fromCardMenu(page, 'Caídas (copia)', 'Mover a', 'Plan')
    await expect(page.getByRole('img', { name: '2 entrenamientos en total' })).toBeVisible()
    const download = page.waitForEvent('download')
    await fromCardMenu(page, 'Caídas', 'Descargar')
    expect((await download).suggestedFilename()).toMatch(/\.json$/)
    await expect(page.getByRole('menu')).toBeHidden()
  })

  await test.step('deleting takes a second press within four seconds', async () => {
    const sure = menuEntry(page, '¿Seguro? Está en 2 días del calendario')
    await pressOn(page, 'Caídas', 'Ajustes')
    await page.clock.pauseAt(TODAY.getTime() + 3_600_000)
    await menuEntry(page, 'Eliminar').click()
    await expect(sure).toBeVisible()
    await page.clock.runFor(4000)
    await menuEntry(page, 'Eliminar').click()
    await sure.click()
    await page.clock.resume()
    await expect(card(page, 'Caídas')).toBeHidden()
    await expectStored('a').toHaveProperty('delAt')
    await expect.poll(() => cloud.under(`${planner.luisTree}/cal/`).size).toBe(0)
  })
})

test.describe('on a phone', () => {
  test.use(phone)

  test('a long press renames or colours, a tap opens, and favourites can be added and removed', async ({
    page,
    planner,
    cloud,
  }) => {
    const library = await stock(page, cloud, planner.luisTree)
    library.session('a', 'Caídas', { cats: ['Reflejos'], gk: 3, mats: 2 }, BLOCKS)
    library.place('a', '2026-03-05', 'Juvenil')
    library.exercise('x', 'Rondo', { fav: true })
    await planner.enter(page, 'luis')
    await expect(page.getByText('Categorías: Reflejos')).toBeVisible()
    await expect(page.getByText('3 P · 2 M')).toBeVisible()

    const field = page.getByRole('textbox', { name: 'Nombre' })
    await touchUntil(listedNames(page), field)
    await expect(field).toBeFocused()
    await page.keyboard.type('Blocajes\n')
    await touchUntil(page.locator('.card-icon'), page.getByRole('dialog', { name: 'Color' }))
    await page.getByRole('radio').nth(2).tap()
    await pressOn(page, 'Blocajes', 'Marcar como favorito')
    await expect
      .poll(() => cloud.read(`${planner.luisTree}/saved/a`))
      .toMatchObject({ name: 'Blocajes', ccol: '#C62828', fav: true })

    await goTo(page, 'Favoritos')
    await listedNames(page).tap()
    await untilEditorShown(page)
    await leave(page)
    await fromCardMenu(page, 'Blocajes', 'Duplicar')
    await pressOn(page, 'Blocajes', 'Quitar de favoritos')
    await expect(listedNames(page)).toHaveText(['Blocajes (copia)'])
    await page.getByRole('tab', { name: 'Ejercicios' }).tap()
    await pressOn(page, 'Rondo', 'Quitar de favoritos')
    await expect(page.getByText('Aún no tienes ejercicios favoritos.')).toBeVisible()
  })

  test('a guest changes nothing, and her favourites are her own', async ({ page, planner, cloud }) => {
    const library = await stock(page, cloud, planner.luisTree)
    library.session('a', 'Caídas')
    library.folders({ tr: [{ id: 'plan', name: 'Plan' }] })
    await planner.enter(page, 'ana')

    await pressOn(page, 'Caídas', 'Marcar como favorito')
    await expect(page.getByRole('main').getByRole('button', { name: /Ajustes|Nuev[oa]/ })).toHaveCount(0)
    const marks = () => [...cloud.under(planner.tree)].filter(([path]) => path.endsWith('opts/gprefs'))
    await expect.poll(() => marks().map(([, { fav }]) => fav)).toEqual([{ tra: true }])
    expect(cloud.read(`${planner.luisTree}/saved/a`)).not.toHaveProperty('fav')
  })
})

test('a list that cannot be read says so, is not called empty, and is read on the next visit', async ({
  page,
  planner,
  cloud,
}) => {
  const library = await stock(page, cloud, planner.luisTree)
  library.session('a', 'Caídas')
  const endRefusal = cloud.testControls.addRule({
    path: `${planner.luisTree}/saved`,
    only: 'read',
    refuse: 'PERMISSION_DENIED',
  })
  await planner.enter(page, 'luis')
  const failure = page.getByText('No se pudieron cargar los entrenamientos.')
  await expect(failure).toBeVisible()
  await expect(page.getByText('Aún no tienes entrenamientos.')).toBeHidden()

  endRefusal()
  await goTo(page, 'Ejercicios')
  await goTo(page, 'Entrenamientos')
  await expect(listedNames(page)).toHaveText(['Caídas'])
  await expect(failure).toBeHidden()
})

test('while a new device downloads the list, what is saved there does not look like all there is', async ({
  page,
  planner,
  cloud,
}) => {
  const library = await stock(page, cloud, planner.luisTree)
  library.session('a', 'Caídas')
  cloud.testControls.addRule({ path: `${planner.luisTree}/saved`, only: 'read', delay: 20_000 })
  await planner.enter(page, 'luis')
  await newSession(page)
  await addBlock(page, 'Parte principal', { name: 'Centros' })
  await save(page, 'Jueves')
  await leave(page)
  await expect(listedNames(page)).toHaveText(['Jueves'])
  const notice = page.getByText(/Descargando…|Conéctate a Internet/)
  await expect(notice).toBeVisible()

  await expect(listedNames(page)).toHaveText(['Jueves', 'Caídas'], { timeout: 20_000 })
  await expect(notice).toBeHidden()
})

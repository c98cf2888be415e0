import { answer, blockCards, button, leave, openItem, save, startPick, write } from '../editing/editor.ts'
import { expect, test } from '../planner/planner.ts'
import { downloadedReportName, fromCardMenu, openFolder, pressOn, scrollDownTo } from './cards.ts'
import { card, goTo, listedNames, stock } from './stock.ts'

test('exercises are listed by part, as cards or in a table', async ({ page, planner, cloud }) => {
  const library = await stock(page, cloud, planner.luisTree)
  library.exercise('a', 'Rondo', { dur: 20 })
  library.exercise('b', 'Centros', { type: 'unknown' })
  library.exercise('c', 'Trote', { type: 'calentamiento' })
  await planner.enter(page, 'luis')
  await goTo(page, 'Ejercicios')
  await expect(listedNames(page)).toHaveText(['Trote', 'Rondo', 'Centros'])

  await test.step('a folded part stays folded, except during a search', async () => {
    await button(page, 'Calentamiento 1').click()
    await page.getByRole('searchbox').fill('trote')
    await expect(listedNames(page)).toHaveText(['Trote'])
    await page.getByRole('searchbox').clear()
    await goTo(page, 'Favoritos')
    await goTo(page, 'Ejercicios')
    await expect(listedNames(page)).toHaveText(['Rondo', 'Centros'])
  })

  await test.step('windows narrower than 761 px show cards instead of the table', async () => {
    await button(page, 'Ver en lista').click()
    await button(page, 'Min').click()
    await expect(listedNames(page)).toHaveText(['Centros', 'Rondo'])
    await page.setViewportSize({ width: 760, height: 800 })
    await expect(page.locator('.exercise-card')).toHaveCount(2)
    await page.setViewportSize({ width: 761, height: 800 })
    await expect(page.locator('.exercise-row')).toHaveCount(2)
  })

  await test.step('an exercise is copied and thrown away, and its copy is printed from the preview', async () => {
    await fromCardMenu(page, 'Rondo', 'Duplicar')
    await card(page, 'Rondo (copia)').waitFor()
    await fromCardMenu(page, 'Rondo', 'Eliminar', '¿Seguro?')
    await expect(listedNames(page)).toHaveText(['Centros', 'Rondo (copia)'])
    await pressOn(page, 'Rondo (copia)', 'Vista previa')
    await expect(page.getByRole('dialog').getByRole('article')).toHaveText('Parte principal20 min')
    await answer(page, 'Vista previa del informe PDF')
    expect(await downloadedReportName(page)).toMatch(/Rondo.*\.pdf$/)
  })
})

test('library exercises are added to a session: once, a second time, and as another part', async ({
  page,
  planner,
  cloud,
}) => {
  const library = await stock(page, cloud, planner.luisTree)
  library.session('s', 'Lunes', {}, [{ type: 'calma', name: 'Estirar', dur: 5 }])
  library.exercise('rondo', 'Rondo')
  library.exercise('centros', 'Centros')
  library.exercise('lost', 'Perdido')
  cloud.delete(`${planner.luisTree}/exb/lost`)
  library.folders(
    { tr: [{ id: 'm', name: 'Mayo' }], ex: [{ id: 'f', name: 'Aéreo' }] },
    { 'tr:s': 'm', 'ex:centros': 'f' },
  )
  await planner.enter(page, 'luis')
  await openFolder(page, 'Mayo')
  await openItem(page, 'Lunes')
  const asWarmUp = page.getByRole('radio', { name: 'Calentamiento' })

  await test.step('an exercise that cannot be read is not added, and another can be chosen', async () => {
    await startPick(page)
    await expect(card(page, 'Rondo').getByRole('button')).toHaveCount(2)
    await pressOn(page, 'Perdido', 'Elegir')
    await expect(page.getByText('No se pudo añadir.')).toBeVisible()
    await pressOn(page, 'Rondo', 'Elegir')
    await expect(blockCards(page)).toHaveCount(2)
  })

  await test.step('adding an exercise again asks first, and so does adding it as another part', async () => {
    await startPick(page)
    await expect(card(page, 'Rondo')).toContainText('Ya está en la sesión')
    await asWarmUp.click()
    await pressOn(page, 'Rondo', 'Elegir')
    await answer(page, 'Sí, añadir otra')
    await answer(page, 'Solo en este entrenamiento')
    await startPick(page)
    await asWarmUp.click()
    await openFolder(page, 'Aéreo')
    await card(page, 'Centros').dblclick()
    await answer(page, 'Guardar también como Calentamiento')
    await expect(blockCards(page)).toHaveCount(4)
  })

  await test.step('the originals keep their part, and what is only for this session stays out of the library', async () => {
    await save(page)
    // The folder that the session was opened from is open again.
    await leave(page)
    await openItem(page, 'Lunes')
    const exercises = () =>
      [...cloud.under(`${planner.luisTree}/ex/`).values()].map(({ name, type }) => `${name} ${type}`).sort()
    const own = ['Centros calentamiento', 'Centros principal', 'Perdido principal', 'Rondo principal']
    await expect.poll(exercises).toEqual([...own, 'Estirar calma'].sort())
    const blocks = () => [...cloud.under(`${planner.luisTree}/saved/s/blocks/`).values()]
    await expect.poll(blocks).toHaveLength(4)
    // Of the three exercises that were added, only the first is still linked to its original.
    const links = blocks().filter(({ xid }) => xid === 'rondo' || xid === 'centros')
    expect(links).toMatchObject([{ name: 'Rondo', type: 'principal' }])
  })

  await test.step('going to another screen cancels choosing an exercise, and clears the search', async () => {
    await startPick(page)
    await page.getByRole('searchbox').fill('rondo')
    await page.getByRole('navigation').getByRole('button', { name: 'Favoritos' }).click()
    await answer(page, 'Cancelar elección')
    await page.getByRole('tab', { name: /^Ejercicios/ }).click()
    await expect(page.getByRole('searchbox')).toHaveValue('')
  })

  await test.step('a search in the list of exercises also applies to the favourite exercises', async () => {
    await goTo(page, 'Ejercicios')
    await page.getByRole('searchbox').fill('rondo')
    await goTo(page, 'Favoritos')
    await expect(page.getByRole('searchbox')).toHaveValue('rondo')
    await page.getByRole('searchbox').clear()
    await goTo(page, 'Entrenamientos')
    await openFolder(page, 'Mayo')
    await openItem(page, 'Lunes')
  })

  await test.step('creating an exercise instead of choosing one saves the session, and keeps the folder open', async () => {
    await write(blockCards(page).last(), { minutes: 9 })
    await startPick(page)
    await openFolder(page, 'Aéreo')
    await page.getByRole('button', { name: 'Nuevo Ejercicio' }).click()
    await answer(page, 'Guardar')
    await expect(page.getByRole('heading', { name: 'Nuevo ejercicio' })).toBeVisible()
    await expect.poll(() => cloud.read(`${planner.luisTree}/saved/s`)?.total).toBe(39)
    await leave(page)
    await expect(page.locator('.folder-header')).toContainText('Aéreo')
  })
})

test('a long list loads pictures only near the screen, and shows everything that a search finds', async ({
  page,
  planner,
  cloud,
}) => {
  const library = await stock(page, cloud, planner.luisTree)
  const th = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'
  for (let n = 1; n <= 200; n++) library.exercise(`x${n}`, `Rondo ${n}`, { th })
  await planner.enter(page, 'luis')
  await goTo(page, 'Ejercicios')
  await page.getByRole('article').nth(60).waitFor()
  expect(await page.locator('.card-thumb img').count()).toBeLessThan(60)

  await page.getByRole('searchbox').fill('rondo 1')
  await scrollDownTo(card(page, 'Rondo 199'))
  await expect(page.getByRole('article')).toHaveCount(119)
  await expect(card(page, 'Rondo 199').getByAltText('Pizarra')).toBeVisible()
})

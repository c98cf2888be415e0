import { answer, button } from '../editing/editor.ts'
import { goBack } from '../history.ts'
import { expect, phone, phoneSideways, test } from '../planner/planner.ts'
import { createFolder, folderNames, fromCardMenu, menuEntry, openFolder, touchUntil } from './cards.ts'
import { hand } from './hand.ts'
import { card, folderCard, listedNames, stock } from './stock.ts'

test.use(phone)

test('folders are made, entered, changed and deleted, with and without a network', async ({
  page,
  planner,
  cloud,
  consoleErrors,
}) => {
  const library = await stock(page, cloud, planner.luisTree)
  library.session('a', 'Caídas')
  library.place('a', '2026-03-05', '')
  await planner.enter(page, 'luis')
  const dialog = page.getByRole('dialog')
  const heading = page.locator('.folder-header h3')
  const settings = button(page.locator('.folder-header'), 'Ajustes de la carpeta')
  const expectStored = expect.poll(() => cloud.read(`${planner.luisTree}/opts/lists`)?.fold)

  await test.step('two folders in the same place cannot have the same name', async () => {
    await createFolder(page, '  Técnica   base ')
    await button(page, 'Nueva carpeta').tap()
    await dialog.getByRole('textbox').fill('TECNICA BASE')
    await answer(page, 'Crear carpeta')
    await expect(dialog).toContainText('Ya hay una carpeta con ese nombre en este sitio.')
    await answer(page, 'Cancelar')
    await openFolder(page, 'Técnica base')
    await createFolder(page, 'Pies')
    await openFolder(page, 'Pies')
    await expect(page.getByText('Esta carpeta está vacía.')).toBeVisible()
  })

  await test.step('a folder’s path, the navigation and "back" lead from folder to folder', async () => {
    await touchUntil(page.locator('.kback'), page.getByRole('menu', { name: 'Ruta de la carpeta' }))
    await menuEntry(page, 'Entrenamientos').tap()
    await fromCardMenu(page, 'Caídas', 'Mover a', 'Abrir Técnica base', 'Pies')
    await expect(page.getByText('Todos tus entrenamientos están dentro de carpetas.')).toBeVisible()
    await expect(page.getByRole('menu')).toBeHidden()
    await button(page.getByRole('navigation'), 'Entrenamientos').tap()
    await menuEntry(page, 'Abrir las subcarpetas de Técnica base').tap()
    await menuEntry(page, 'Pies 1').tap()
    await expect(listedNames(page)).toHaveText(['Caídas'])
    await goBack(page)
    await expect(heading).toHaveText('Técnica base')
    await expect(page.getByText('Esta carpeta está vacía.')).toBeHidden()
  })

  await test.step('going back from changed settings asks whether to save them', async () => {
    await settings.tap()
    await dialog.getByRole('textbox').fill('Base')
    await dialog.getByRole('radio').last().tap()
    await goBack(page)
    await button(page.getByRole('dialog', { name: 'Hay cambios sin guardar' }), 'Guardar').tap()
    await expect(dialog).toHaveCount(0)
    await expectStored.toMatchObject({ tr: [{ name: 'Base', col: '#455A64' }, { name: 'Pies' }] })
  })

  await test.step('changes that another device makes to the folder meanwhile are kept', async () => {
    await settings.tap()
    await dialog.getByRole('textbox').fill('Técnica')
    const lists = cloud.read(`${planner.luisTree}/opts/lists`) as { fold: { tr: object[] } }
    const [base, feet] = lists.fold.tr
    cloud.write(`${planner.luisTree}/opts/lists`, {
      ...lists,
      fold: { ...lists.fold, tr: [{ ...base, col: '#C62828' }, feet] },
    })
    await answer(page, 'Guardar')
    await expectStored.toMatchObject({ tr: [{ name: 'Técnica', col: '#C62828' }, { name: 'Pies' }] })
  })

  await test.step('deleting a folder without its contents moves them one level up, also offline', async () => {
    consoleErrors.ignore(/Failed to load resource|Could not reach/)
    await page.context().setOffline(true)
    await settings.tap()
    await answer(page, 'Eliminar')
    await expect(dialog).toContainText(
      /Dentro hay 1 entrenamiento y 1 subcarpeta\..* vuelve a la lista general\./,
    )
    await answer(page, 'Eliminar solo la carpeta')
    await createFolder(page, 'Manos')
    await expect(folderNames(page)).toHaveText(['Pies', 'Manos'])
    await page.context().setOffline(false)
    await expectStored.toMatchObject({ tr: [{ name: 'Pies' }, { name: 'Manos' }] })
  })

  await test.step('deleting a folder with its contents moves the sessions in it to the trash', async () => {
    await button(folderCard(page, 'Pies'), 'Ajustes de la carpeta').tap()
    await answer(page, 'Eliminar')
    await expect(dialog).toContainText(
      'Si eliminas también el contenido, los entrenamientos van a la papelera 30 días y se quitan de 1 día del calendario.',
    )
    await answer(page, 'Eliminar también el contenido')
    await expect(page.getByText('Aún no tienes entrenamientos.')).toBeVisible()
    await expect.poll(() => cloud.read(`${planner.luisTree}/saved/a`)).toHaveProperty('delAt')
  })
})

test('several cards are moved, made favourites and deleted at once', async ({ page, planner, cloud }) => {
  const library = await stock(page, cloud, planner.luisTree)
  for (const name of ['Caídas', 'Saques', 'Centros']) library.session(name, name)
  library.place('Centros', '2026-03-05', '')
  library.folders({
    tr: [...[...'XYB'].map(name => ({ id: name, name })), { id: 'x', name: 'X', parent: 'B' }],
  })
  await planner.enter(page, 'luis')
  const toolbar = page.getByRole('toolbar', { name: 'Selección' })
  const { hold, release } = hand(page, 'touch')
  async function select(name: string) {
    await expect(page.getByRole('dialog')).toBeHidden()
    await hold(card(page, name)).then(release)
  }

  await test.step('a folder is not moved into a folder that already has one with its name', async () => {
    await hold(folderCard(page, 'X'), 0.5, 0.5).then(release)
    await folderCard(page, 'Y').tap()
    await expect(toolbar).toContainText('2 seleccionados')
    await button(toolbar, 'Mover').tap()
    await expect(page.getByRole('dialog').getByRole('button')).toHaveText(['B', 'X', 'Cancelar'])
    await answer(page, 'B')
    await page
      .getByText('1 carpeta movida a «B». Una no se ha movido: allí ya hay una carpeta con ese nombre.')
      .waitFor()
    await expect(folderNames(page)).toHaveText(['X', 'B'])
  })

  await test.step('all sessions become favourites, and one is moved to a folder', async () => {
    await select('Caídas')
    await button(toolbar, 'Todos').tap()
    await button(toolbar, 'Favorito').tap()
    await expect(button(page, 'Quitar de favoritos')).toHaveCount(3)
    await select('Caídas')
    await button(toolbar, 'Mover').tap()
    await answer(page, 'Y')
    await expect(listedNames(page)).toHaveText(['Saques', 'Centros'])
  })

  await test.step('the other sessions are moved to the trash, and removed from the calendar', async () => {
    await select('Saques')
    await card(page, 'Centros').tap()
    await button(toolbar, 'Eliminar').tap()
    await expect(page.getByRole('dialog')).toContainText(
      'Están en 1 sesión del calendario y se quitarán de ella.',
    )
    await answer(page, 'Eliminar')
    await page.getByText('2 eliminados. Están en la papelera.').waitFor()
    await expect(listedNames(page)).toHaveCount(0)
    await expect(toolbar).toBeHidden()
  })
})

test("on a phone held sideways, a folder's settings and the question before its deletion fit the screen", async ({
  page,
  planner,
  cloud,
}) => {
  const library = await stock(page, cloud, planner.luisTree)
  const name = 'Planificación específica de porteros'
  library.folders({
    tr: [
      { id: 'plan', name },
      { id: 'feet', name: 'Pies', parent: 'plan' },
      { id: 'hands', name: 'Manos' },
    ],
  })
  await page.setViewportSize(phoneSideways.viewport)
  await planner.enter(page, 'luis')
  const hiddenHeight = () => page.getByRole('dialog').evaluate(box => box.scrollHeight - box.clientHeight)

  await button(folderCard(page, name), 'Ajustes de la carpeta').tap()
  await expect.poll(hiddenHeight).toBe(0)
  await page.getByLabel('Nombre', { exact: true }).tap()
  // As an iPhone does when its keyboard opens: the settings stay.
  await page.evaluate(() => document.dispatchEvent(new Event('scroll')))
  await answer(page, 'Eliminar')
  await page.getByText('Si eliminas también el contenido').waitFor()
  await expect.poll(hiddenHeight).toBe(0)
})

import type { BrowserContext } from '@playwright/test'
import { goBack } from '../history.ts'
import { goTo, stock } from '../library/stock.ts'
import { kill, killBrowser } from '../native-shell.ts'
import {
  connectToCloud,
  expect,
  fromProfileMenu,
  holdRequests,
  type Page,
  phoneSideways,
  test,
  untilPlannerShown,
} from '../planner/planner.ts'
import {
  addBlock,
  answer,
  blockCards,
  button,
  descriptionField,
  leave,
  newSession,
  openItem,
  save,
} from './editor.ts'
import {
  boardApp,
  boardItems,
  drawBoard,
  openBoard,
  physicalEditor,
  pickSheet,
  placeOnBoard,
  saveBoard,
  untilBoardShown,
  untilFrameClosed,
} from './frames.ts'

async function openTab(context: BrowserContext): Promise<Page> {
  const tab = await context.newPage()
  await tab.goto('')
  await untilPlannerShown(tab)
  return tab
}

/** Ends a page, but first gives it time to keep its last change on the device. */
async function endPage(page: Page): Promise<void> {
  await page.waitForTimeout(1000)
  await kill(page)
}

test('unsaved drawings of a killed page are offered again in their exercise, until they are saved or discarded', async ({
  page: first,
  context,
  planner,
}) => {
  test.slow()
  const startAgain = async (page: Page) => {
    await endPage(page)
    const next = await openTab(context)
    await answer(next, 'Recuperar')
    return next
  }
  const question = (page: Page) => page.getByRole('dialog', { name: 'Cambios sin guardar' })
  await planner.enter(first)
  await newSession(first)
  const exercise = await addBlock(first, 'Parte principal')
  await addBlock(first, 'Preparación física')
  await openBoard(button(exercise, 'Dibujar pizarra'))
  await placeOnBoard(first, 'Portero', [0, 2])
  await placeOnBoard(first, 'Cono', [-4, 8], [4, 8])

  // Another tab doesn't offer this work while the first page still has it open.
  const tab = await openTab(context)
  await newSession(tab)
  await expect(question(tab)).toHaveCount(0)
  await tab.close()

  let page = await startAgain(first)
  await button(blockCards(page).last(), 'Dibujar pizarra').click()
  await expect(question(page)).toContainText('en esta pizarra. ¿Quieres recuperarlos?')
  await answer(page, 'Recuperar')
  await untilBoardShown(page)
  await expect(boardItems(page)).toHaveCount(3)
  await expect(boardApp(page).locator('#bSave .dot')).toBeVisible()
  await saveBoard(page)
  await expect(page.getByAltText('Pizarra del ejercicio')).toBeVisible()

  await button(page, 'Añadir lámina').click()
  await physicalEditor(page).getByRole('button', { name: '+ Nueva Lámina' }).click()
  await physicalEditor(page).getByLabel('Nombre de la lámina').fill('Plancha')

  page = await startAgain(page)
  await expect(page.getByAltText('Pizarra del ejercicio')).toBeVisible()
  await save(page, 'Martes')
  await button(page, 'Añadir lámina').click()
  await expect(question(page)).toContainText('en esta lámina. ¿Quieres recuperarlos?')
  await page.keyboard.press('Escape')
  await button(page, 'Añadir lámina').click()
  await answer(page, 'Recuperar')
  const editor = physicalEditor(page)
  await expect(editor.getByLabel('Nombre de la lámina')).toHaveValue('Plancha')
  await editor.getByRole('button', { name: 'Volver a la lista' }).click()
  await editor.getByRole('button', { name: 'Salir sin guardar' }).click()
  await editor.getByRole('button', { name: 'Volver a Norba' }).click()
  await untilFrameClosed(page)
  await button(page, 'Añadir lámina').click()
  await expect(editor.getByRole('heading', { name: 'Preparación física' })).toBeVisible()

  // A sheet that the coach has discarded isn't offered again, even if the page is killed soon afterwards.
  await editor.getByRole('button', { name: '+ Nueva Lámina' }).click()
  await editor.getByLabel('Nombre de la lámina').fill('Puente')
  await editor.getByRole('button', { name: 'Volver a la lista' }).click()
  await editor.getByRole('button', { name: 'Salir sin guardar' }).click()
  await endPage(page)
  page = await openTab(context)
  await openItem(page, 'Martes')
  await button(page, 'Añadir lámina').click()
  await expect(physicalEditor(page).getByRole('heading', { name: 'Preparación física' })).toBeVisible()
})

test('unsaved work of a closed page is offered to its coach only, not to others who view his data', async ({
  page: first,
  context,
  planner,
}) => {
  await planner.enter(first, 'luis')
  await newSession(first)
  await addBlock(first, 'Parte principal', { text: 'Salir a por el balón.' })
  const page = await context.newPage()
  // The editor's code is held back, so that recovered work can't be opened at first.
  const letEditorLoad = await holdRequests(page, /session-editor.*\.js/)
  await page.goto('')
  await untilPlannerShown(page)
  const enterAs = async (name: string) => {
    await fromProfileMenu(page, `Entrar como ${name}`)
    await page.keyboard.type('0042')
    await button(page, `Perfil: ${name}`).waitFor()
    await untilPlannerShown(page)
  }
  await enterAs('Marta Ruiz')
  await endPage(first)
  await fromProfileMenu(page, 'Ver datos de Luis Vega')
  await untilPlannerShown(page)
  await page.waitForTimeout(1000)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await enterAs('Luis Vega')
  await answer(page, 'Recuperar')
  await expect(page.getByRole('status', { name: 'Cargando' })).toBeVisible()
  await goBack(page)
  // Luis has left before his session could open: it must not appear in Marta's editor, and is offered to him again.
  await enterAs('Marta Ruiz')
  letEditorLoad()
  await newSession(page)
  await expect(blockCards(page)).toHaveCount(0)
  await leave(page)
  await enterAs('Luis Vega')
  await answer(page, 'Recuperar')
  await expect(descriptionField(blockCards(page).last())).toHaveValue('Salir a por el balón.')
})

test('the offer to recover a drawing stays open even if another device deletes the exercise', async ({
  page: first,
  context,
  planner,
  cloud,
}) => {
  const library = await stock(first, cloud, planner.martaTree)
  library.session('s1', 'Lunes', {}, [{ type: 'principal' }, { type: 'fisico' }])
  await planner.enter(first)
  await openItem(first, 'Lunes')
  await button(first, 'Añadir lámina').click()
  await physicalEditor(first).getByRole('button', { name: '+ Nueva Lámina' }).click()
  await physicalEditor(first).getByLabel('Nombre de la lámina').fill('Plancha')
  await endPage(first)

  const page = await openTab(context)
  await openItem(page, 'Lunes')
  await button(page, 'Añadir lámina').click()
  await expect(page.getByRole('dialog')).toContainText('en esta lámina. ¿Quieres recuperarlos?')
  const session = `${planner.martaTree}/saved/s1`
  cloud.delete(`${session}/blocks/b1`)
  cloud.write(session, { ...cloud.read(session), count: 1, savedAt: Date.now() })
  await page.waitForTimeout(1000)
  await answer(page, 'Recuperar')
  await expect(physicalEditor(page).getByLabel('Nombre de la lámina')).toHaveValue('Plancha')
})

test('an unsaved drawing is offered again once its exercise is back in the part where it was drawn', async ({
  page: first,
  context,
  planner,
  cloud,
}) => {
  const library = await stock(first, cloud, planner.martaTree)
  library.exercise('x1', 'Rondo', {})
  await planner.enter(first)
  const openRondo = async (page: Page) => {
    await goTo(page, 'Ejercicios')
    await openItem(page, 'Rondo')
  }
  await openRondo(first)
  await openBoard(button(first, 'Dibujar pizarra'))
  await placeOnBoard(first, 'Portero', [0, 2])
  await endPage(first)

  const page = await openTab(context)
  await openRondo(page)
  await button(page, 'Preparación física').click()
  await button(page, 'Añadir lámina').click()
  await physicalEditor(page).getByRole('button', { name: 'Volver a Norba' }).click()
  await untilFrameClosed(page)
  await button(page, 'Parte principal').click()
  await button(page, 'Dibujar pizarra').click()
  await answer(page, 'Recuperar')
  await untilBoardShown(page)
  await expect(boardItems(page)).toHaveCount(1)
})

test('if several tabs offer the same unsaved drawing, each shows what the tab before has made of it', async ({
  page: first,
  context,
  planner,
  cloud,
  consoleErrors,
}) => {
  // The tabs take turns at the device's database. One that loses its turn in the middle of its work logs this.
  consoleErrors.ignore(/primary lease/)
  const library = await stock(first, cloud, planner.martaTree)
  library.session('s1', 'Lunes', {}, [{ type: 'principal' }])
  await planner.enter(first)
  await openItem(first, 'Lunes')
  await openBoard(button(first, 'Dibujar pizarra'))
  await placeOnBoard(first, 'Portero', [0, 2])
  await endPage(first)

  const open = async () => {
    const tab = await openTab(context)
    await openItem(tab, 'Lunes')
    await button(tab, 'Dibujar pizarra').click()
    await expect(tab.getByRole('dialog')).toContainText('en esta pizarra. ¿Quieres recuperarlos?')
    return tab
  }
  const [one, other, last] = [await open(), await open(), await open()]
  await answer(one, 'Recuperar')
  await untilBoardShown(one)
  await placeOnBoard(one, 'Cono', [4, 8])
  await endPage(one)
  // The first tab has added a cone since this one asked. So the drawing is opened, not discarded.
  await answer(other, 'Descartar')
  await untilBoardShown(other)
  await expect(boardItems(other)).toHaveCount(2)
  await saveBoard(other)
  await save(other)
  await answer(last, 'Recuperar')
  await expect(last.getByText('Ya está resuelto en otra ventana.')).toBeVisible()
  await expect(last.getByAltText('Pizarra del ejercicio')).toBeVisible()
})

test('texts and drawings are offered again, even if the phone ends the browser half a second after they were made', async ({
  playwright,
  launchOptions,
  cloud,
  planner,
  site,
}, info) => {
  const launch = async () => {
    const options = { ...launchOptions, ...phoneSideways, baseURL: site }
    const context = await playwright.chromium.launchPersistentContext(info.outputPath('profile'), options)
    await connectToCloud(context, cloud.port)
    return context.pages()[0]!
  }

  const first = await launch()
  await planner.enter(first)
  await newSession(first)
  await pickSheet(await addBlock(first, 'Preparación física'))
  await drawBoard(await addBlock(first, 'Parte principal', { text: 'Salir a por el balón.' }))
  await first.waitForTimeout(500)
  await killBrowser(first)

  const second = await launch()
  // Clears local storage, as if nothing in it had reached the disk, not even which profile was open.
  await second.addInitScript(() => window === top && localStorage.clear())
  await second.goto('')
  await button(second, /^Marta Ruiz/).click()
  await second.keyboard.type('0042')
  await untilPlannerShown(second)
  await answer(second, 'Recuperar')
  await expect(descriptionField(blockCards(second).last())).toHaveValue('Salir a por el balón.')
  await expect(second.getByAltText('Lámina del ejercicio')).toBeVisible()
  await expect(second.getByAltText('Pizarra del ejercicio')).toBeVisible()
  await second.context().close()
})

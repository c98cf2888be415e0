import { CADETE, JUVENIL, slot, TODAY } from '../club/teams.ts'
import { placeCaret } from '../controls.ts'
import { goBack } from '../history.ts'
import { card, folderCard, goTo, listedNames, stock } from '../library/stock.ts'
import { expect, type Page, phone, test } from '../planner/planner.ts'
import { expectToast } from '../toasts.ts'
import { sendTouch } from '../touch.ts'
import {
  addBlock,
  answer,
  blockCards,
  button,
  chooseOption,
  descriptionField,
  expectSaved,
  leave,
  middleOf,
  minutesField,
  nameField,
  newSession,
  openItem,
  save,
  startPick,
  untilEditorShown,
  write,
} from './editor.ts'

const THREE_BLOCKS = [
  { type: 'calentamiento', name: 'Rondo', dur: 10 },
  { type: 'principal', name: 'Blocajes', dur: 20 },
  { type: 'principal', name: 'Salidas', dur: 15 },
]

/** The session's blocks as "part: name". */
function listedBlocks(page: Page): Promise<string[]> {
  return blockCards(page).evaluateAll(cards =>
    cards.map(card => `${card.dataset.bt}: ${card.querySelector('input')!.value}`),
  )
}

test.beforeEach(({ page }) => page.clock.setSystemTime(TODAY))

test('a session is written for a team, saved and exported', async ({ page, cloud, planner }) => {
  const s = [slot([3], '18:00', '19:30', 'Campo 1'), slot([3], '20:00', '21:00', 'Anexo')]
  cloud.write(`${planner.martaTree}/opts/equipos`, { gr: [{ ...JUVENIL, s }, CADETE] })
  await planner.enter(page)
  await page.getByRole('searchbox').fill('Penaltis')
  await newSession(page)
  const time = page.getByRole('combobox', { name: 'Hora' })
  const field = page.getByLabel('Campo del entrenamiento')

  await test.step('time and field follow the timetable until they are typed', async () => {
    await page.getByLabel('Nombre del equipo').fill('juv')
    await expect(page.getByRole('option')).toHaveText(['Juvenil'])
    await page.getByRole('option').click()
    await page.locator('.header-date').getByRole('button').click()
    await page.getByRole('button', { name: /\b12 de marzo/ }).click()
    await expect(time).toHaveValue('18:00')
    await expect(field).toHaveValue('Campo 1')
    await button(page, 'Elegir sesión').click()
    await page.getByRole('option', { name: /20:00/ }).click()
    await expect(field).toHaveValue('Anexo')
    for (const [keys, shown] of [
      ['2500', '20:00'],
      ['930', '09:30'],
    ] as const) {
      await time.click()
      await page.keyboard.type(keys)
      await time.press('Enter')
      await expect(time).toHaveValue(shown)
    }
  })

  await test.step('blocks are added to their parts, copied, and deleted after a second press', async () => {
    await button(page, 'Guardar').click()
    await expect(page.locator('.editor-note')).toHaveText('No hay ejercicios que guardar.')
    await addBlock(page, 'Parte principal', { name: 'Blocajes', minutes: 200, text: 'Bloca y devuelve.' })
    const rondo = await addBlock(page, 'Calentamiento', { name: 'Rondo', minutes: 10 })
    await button(rondo, 'Copiar ejercicio').click()
    await expect(page.locator('.session-totals')).toContainText('200 min (3 h 20 min)')
    await button(rondo, 'Borrar ejercicio').click()
    await button(rondo, '¿Borrar?').click()
    expect(await listedBlocks(page)).toEqual(['calentamiento: Rondo', 'principal: Blocajes'])
    await save(page, 'Jueves')
    await expect(page.locator('.header-fixed')).toHaveText(['2025-26', '2ª vuelta'])
  })

  await test.step('a change is undone at once, and named in the list of changes', async () => {
    const minutes = minutesField(page).first()
    await minutes.fill('20')
    await button(page, 'Deshacer').click()
    await expect(minutes).toHaveValue('10')
    await expectSaved(page)
    await button(page, 'Rehacer').click()
    await button(page, 'Últimos cambios').click()
    await expect(page.getByRole('menuitem').first()).toHaveText('Minutos de «Rondo»: 10 → 20')
    await page.keyboard.press('Escape')
  })

  await test.step('opening the settings asks to save first, and "back" returns to the session', async () => {
    await button(page, 'Ajustes de la cabecera y del informe').click()
    await answer(page, 'Guardar')
    await page.getByRole('switch', { name: 'Mesociclo' }).first().click()
    await goBack(page)
    await untilEditorShown(page)
    await expect(page.locator('.header-fixed')).toHaveText(['2025-26'])
    await expect(minutesField(page).first()).toHaveValue('20')
    await expect(time).toHaveValue('09:30')
    await expect(field).toHaveValue('Anexo')
  })

  await test.step('the session is downloaded as a report and as a backup file', async () => {
    await chooseOption(page, 'Generar informe PDF')
    await answer(page, 'Descargar PDF')
    const report = page.waitForEvent('download')
    await answer(page, 'Descargar')
    expect((await report).suggestedFilename()).toMatch(/Jueves.*\.pdf$/)
    await expect(page.getByRole('dialog')).toHaveCount(0)
    const backup = page.waitForEvent('download')
    await chooseOption(page, 'Descargar entrenamiento')
    expect((await backup).suggestedFilename()).toMatch(/jueves/i)
  })

  await chooseOption(page, 'Nuevo')
  await page.getByRole('menuitem', { name: '¿Seguro? Se vacía el actual' }).click()
  await expect(blockCards(page)).toHaveCount(0)
  await leave(page)
  // The search was cleared when the new session was begun: it would have hidden that session in the list.
  await expect(page.getByRole('searchbox')).toHaveValue('')
})

test('offline, a change reaches the library, and a message says that other sessions stay as they were', async ({
  page,
  context,
  cloud,
  planner,
  consoleErrors,
}) => {
  consoleErrors.ignore(/net::ERR|Firestore/)
  const library = await stock(page, cloud, planner.martaTree)
  const rondo = { type: 'principal', name: 'Rondo', xid: 'x1', dur: 15 }
  library.exercise('x1', 'Rondo')
  library.session('s1', 'Lunes', {}, [rondo])
  library.session('s2', 'Never opened here', {}, [rondo])
  await planner.enter(page)
  await openItem(page, 'Lunes')
  await write(blockCards(page).first(), { text: 'Libre.' })
  await save(page)
  await answer(page, 'No, solo esta sesión')
  await context.setOffline(true)
  await write(blockCards(page).first(), { text: 'A dos toques.' })
  await save(page)
  await answer(page, 'Sí, actualizar')
  await expectToast(page, '⚠ No se pudieron comprobar las otras sesiones: siguen como estaban.')
  await context.setOffline(false)
  await expect.poll(() => cloud.read(`${planner.martaTree}/exb/x1`)).toMatchObject({ text: 'A dos toques.' })
})

test('a library exercise is picked and changed in a session, and other sessions take over the change', async ({
  page,
  cloud,
  planner,
}) => {
  const library = await stock(page, cloud, planner.martaTree)
  library.exercise('x1', 'Rondo', { dur: 30, vars: 'Libre' })
  const linkedRondo = { type: 'principal', name: 'Rondo', xid: 'x1', dur: 15, vars: 'Dos series' }
  library.session('s1', 'Lunes', {}, THREE_BLOCKS.slice(1))
  library.session('s2', 'Martes', {}, [THREE_BLOCKS[1]!, linkedRondo])
  library.session('s3', 'Viernes', {}, [linkedRondo])
  const expectStored = (path: string) => expect.poll(() => cloud.read(`${planner.martaTree}/${path}`))
  await planner.enter(page)
  await openItem(page, 'Lunes')
  await startPick(page)
  await card(page, 'Rondo').getByRole('button', { name: 'Elegir' }).click()
  const rondo = blockCards(page).last()
  await expect(nameField(rondo)).toHaveValue('Rondo')
  await expect(nameField(rondo)).toBeInViewport()

  await write(rondo, { text: 'Solo hoy.' })
  await save(page)
  await answer(page, 'No, solo esta sesión')
  await write(rondo, { minutes: 10, text: 'A dos toques.' })
  await save(page)
  await answer(page, 'Sí, actualizar')
  const dialog = page.getByRole('dialog')
  await expect(dialog.locator('.exercise-sync-uses')).toHaveText('MartesViernes')
  await expectStored('exb/x1').toMatchObject({ text: 'A dos toques.', dur: 30, vars: 'Libre' })
  await dialog.getByText('Viernes').click()
  await expect(dialog.getByRole('checkbox', { name: 'Todas las sesiones' })).not.toBeChecked()
  await answer(page, 'Actualizar')
  await expectStored('saved/s2/blocks/b1').toMatchObject({ ...linkedRondo, text: 'A dos toques.', ord: 1 })
  expect(cloud.read(`${planner.martaTree}/saved/s3/blocks/b0`)).not.toHaveProperty('text')
  await leave(page)

  await test.step('a change in the library is offered to all sessions; one whose copy differs must be ticked', async () => {
    await goTo(page, 'Ejercicios')
    await openItem(page, 'Rondo')
    await write(blockCards(page), { text: 'A un toque.', name: 'Rondo rápido' })
    await goBack(page)
    await answer(page, 'Guardar')
    await expect(dialog.locator('.exercise-sync-uses')).toHaveText('LunesMartesViernes (distinto)')
    await dialog.getByText('Todas menos las distintas').click()
    await expect(button(page, 'Actualizar')).toBeDisabled()
    await dialog.getByText('Todas menos las distintas').click()
    await expect(dialog.getByRole('checkbox', { name: 'Viernes' })).not.toBeChecked()
    await dialog.getByText('Viernes').click()
    await answer(page, 'Actualizar')
    await expect(card(page, 'Rondo rápido')).toBeVisible()
    await expectStored('saved/s3/blocks/b0').toMatchObject({
      name: 'Rondo rápido',
      text: 'A un toque.',
      dur: 15,
    })
  })
})

test('unsaved work survives a reload and a change of profile', async ({ page, cloud, planner }) => {
  const library = await stock(page, cloud, planner.luisTree)
  library.session('s1', 'Lunes', {}, THREE_BLOCKS)
  await planner.enter(page)
  const lookAtLuis = async () => {
    await page.getByRole('button', { name: /^Perfil/ }).click()
    await page.getByTitle('Ver datos de Luis Vega').click()
  }

  await newSession(page)
  await addBlock(page, 'Parte principal', { text: 'Sin guardar todavía.' })
  const asked = page.waitForEvent('dialog').then(dialog => dialog.accept())
  await page.reload()
  await asked
  await answer(page, 'Recuperar')
  await expect(descriptionField(page)).toHaveValue('Sin guardar todavía.')

  await startPick(page)
  await lookAtLuis()
  await answer(page, 'Guardar')
  await page.getByRole('button', { name: /^Carpeta:/ }).click()
  await page.getByRole('option', { name: '+ Nueva carpeta…' }).click()
  await answer(page, 'Guardar')
  await expect(page.getByRole('dialog')).toContainText('Crea la carpeta nueva o elige otra opción.')
  await page.getByLabel('Nombre de la carpeta nueva').fill(' Mis   ideas ')
  await answer(page, 'Crear')
  await expect(page.getByRole('button', { name: /^Carpeta:/ })).toHaveText('Mis ideas')
  await answer(page, 'Guardar')
  await expect(listedNames(page)).toHaveText(['Lunes'])
  await expect
    .poll(() => JSON.stringify(cloud.read(`${planner.martaTree}/opts/lists`)?.fmap))
    .toMatch(/"tr:t\w+"/)

  await openItem(page, 'Lunes')
  await minutesField(page).first().fill('5')
  await page.getByRole('button', { name: 'Viendo los datos de otro perfil', expanded: false }).click()
  await button(page, 'Volver a mi espacio').click()
  await answer(page, 'Descartar')
  await expect(folderCard(page, 'Mis ideas')).toBeVisible()
})

test('back leaves a session that doesn’t load', async ({ page, cloud, planner }) => {
  const library = await stock(page, cloud, planner.martaTree)
  library.session('s1', 'Lunes', {}, THREE_BLOCKS)
  await planner.enter(page)
  await card(page, 'Lunes').waitFor()
  const endSilence = cloud.testControls.silence()
  await card(page, 'Lunes').press('Enter')
  await page.locator('.wsk').waitFor()
  await goBack(page)
  await expect(card(page, 'Lunes')).toBeVisible()
  endSilence()
})

test('back asks whether to save a time that is still being typed', async ({ page, cloud, planner }) => {
  const library = await stock(page, cloud, planner.martaTree)
  library.session('s1', 'Lunes', {}, THREE_BLOCKS)
  library.place('s1', '2026-03-16', 'Juvenil')
  await planner.enter(page)
  await openItem(page, 'Lunes')
  await page.getByRole('combobox', { name: 'Hora' }).fill('930')
  await goBack(page)
  await answer(page, 'Guardar')
  await expect.poll(() => cloud.read(`${planner.martaTree}/cal/s1-2026-03-16`)?.ts).toBe('09:30')
})

test('a sign-out in another tab closes the editor without a question, and its work can be recovered', async ({
  page,
  context,
  consoleErrors,
  planner,
}) => {
  consoleErrors.ignore(/Failed to load resource|net::ERR|Firestore/)
  await planner.enter(page)
  const other = await context.newPage()
  await other.goto('')
  await other.getByRole('button', { name: /^Perfil: / }).click()
  await other.getByRole('menuitem', { name: 'Salir' }).click()
  await newSession(page)
  await addBlock(page, 'Parte principal', { text: 'Sin guardar todavía.' })
  // This listener answers no dialog: if the browser asked whether to leave the page, the test would hang.
  page.on('dialog', () => {})
  await button(other, 'Cerrar sesión').click()
  await expect(page.getByLabel('Correo electrónico')).toBeVisible()
  await other.close()

  await planner.enter(page)
  await answer(page, 'Recuperar')
  await expect(descriptionField(page)).toHaveValue('Sin guardar todavía.')
})

test('a guest can only read a session and fold its exercises', async ({ page, cloud, planner }) => {
  const library = await stock(page, cloud, planner.luisTree)
  library.session('s1', 'Lunes', {}, THREE_BLOCKS)
  await planner.enter(page, 'ana')
  await openItem(page, 'Lunes')
  await expect(page.locator('.keb button')).toHaveCount(1)
  await expect(page.locator('.editor-sheet :is(input, textarea):enabled')).toHaveCount(0)
  await button(page, 'Plegar todos los ejercicios de esta parte').last().click()
  await expect(page.locator('.block.fold')).toHaveCount(2)
  await leave(page)
})

test('a session on several days shows each of them, and can get another', async ({
  page,
  cloud,
  planner,
}) => {
  const library = await stock(page, cloud, planner.martaTree)
  library.session('s1', 'Lunes', {}, THREE_BLOCKS)
  for (const date of ['2026-03-02', '2026-03-16']) library.place('s1', date, 'Juvenil')
  await planner.enter(page)
  await openItem(page, 'Lunes')
  const day = page.getByRole('button', { name: /^Fecha:/ })
  await expect(day).toContainText('16 mar')
  await day.click()
  await page.getByRole('option').first().click()
  await expect(day).toContainText('2 mar')
  await expectSaved(page)

  await day.click()
  await page.getByRole('option', { name: 'Otra fecha…' }).click()
  await button(page, '23 de marzo de 2026').click()
  await save(page)
  await day.click()
  await expect(page.getByRole('option')).toHaveText([/2 mar/, /16 mar/, /23 mar/, 'Otra fecha…'])
})

test('a session without a team gets the preferred one when its date is chosen', async ({
  page,
  cloud,
  planner,
}) => {
  cloud.write(`${planner.martaTree}/opts/equipos`, { gr: [JUVENIL] })
  const library = await stock(page, cloud, planner.martaTree)
  library.session('s1', 'Lunes', {}, THREE_BLOCKS)
  const profiles = `${planner.tree}/a_${planner.uid}_profiles`
  const { v, json } = cloud.read(profiles) as { v: number; json: string }
  const { list, ...others } = JSON.parse(json)
  list[0].prefs = { team: 'Juvenil' }
  cloud.write(profiles, { v, json: JSON.stringify({ list, ...others }) })
  await planner.enter(page)
  await openItem(page, 'Lunes')
  await page.getByRole('button', { name: /^Fecha/ }).click()
  await button(page, 'Borrar').click()
  await expect(page.getByLabel('Nombre del equipo')).toHaveValue('')
  await page.getByRole('button', { name: /^Fecha/ }).click()
  await button(page, '12 de marzo de 2026').click()
  await expect(page.getByLabel('Nombre del equipo')).toHaveValue('Juvenil')
  await save(page)
  await expect(page.getByRole('button', { name: /^Fecha:/ })).toContainText('12 mar')
})

test('a mouse drag changes minutes, and moves a block to an empty part', async ({ page, cloud, planner }) => {
  const library = await stock(page, cloud, planner.martaTree)
  library.session('s1', 'Lunes', {}, THREE_BLOCKS)
  await planner.enter(page)
  await openItem(page, 'Lunes')
  const minutes = minutesField(page).first()
  const { x, y } = await middleOf(minutes)
  await page.mouse.move(x, y)
  await page.mouse.down()
  await page.mouse.move(x, y - 60)
  await expect(minutes).toHaveValue('20')
  await page.mouse.move(x, y - 2000)
  await expect(minutes).toHaveValue('180')
  await page.mouse.up()

  await nameField(page).first().hover()
  await page.mouse.down()
  await expect(page.locator('.block.fold')).toHaveCount(3)
  const zone = await middleOf(page.locator('.block-drop-zone[data-bt=calma]'))
  await page.mouse.move(zone.x, zone.y, { steps: 4 })
  await page.mouse.up()
  await expect(page.locator('.block.fold, .ovl')).toHaveCount(0)
  expect(await listedBlocks(page)).toEqual(['principal: Blocajes', 'principal: Salidas', 'calma: Rondo'])
  await expect(nameField(page).last()).toBeInViewport()
})

test('after something was removed, the space bar doesn’t remove the next thing', async ({
  page,
  cloud,
  planner,
}) => {
  const library = await stock(page, cloud, planner.martaTree)
  const mats = ['Aros', 'Conos', 'Picas'].map(name => ({ name, n: 2 }))
  const block = { type: 'principal', dmode: 'steps', text: 'Uno.\nDos.\nTres.\nCuatro.', mats }
  library.session('lunes', 'Lunes', {}, [block, { type: 'calma', name: 'Estirar' }])
  await planner.enter(page)
  await openItem(page, 'Lunes')
  for (const [removed, left, count] of [
    ['Quitar paso 4', /^Quitar paso/, 3],
    ['Quitar paso 1', /^Quitar paso/, 2],
    ['Quitar Picas', /^Quitar (Aros|Conos|Picas)/, 2],
  ] as const) {
    await button(page, removed).click()
    await expect(page.locator('.editor-sheet [tabindex="-1"]:focus')).toBeVisible()
    await page.keyboard.press('Space')
    await expect(button(page, left)).toHaveCount(count)
  }

  const last = blockCards(page).last()
  await button(last, 'Borrar ejercicio').click()
  await button(last, '¿Borrar?').click()
  // The focus moves to an element near the deleted exercise. The top of that element must be on the screen.
  const place = page.locator('.editor-sheet [tabindex="-1"]:focus')
  await expect.poll(() => place.evaluate(at => at.getBoundingClientRect().top)).toBeGreaterThanOrEqual(0)
})

test('at a zoom of 150 %, the bar doesn’t cover the text being edited, and nothing lies beyond the edge', async ({
  page,
  cloud,
  planner,
}) => {
  const library = await stock(page, cloud, planner.martaTree)
  library.session('pies', 'Pies', {}, [
    { type: 'calentamiento', name: 'Salidas', text: 'A los pies del delantero.' },
    { type: 'fisico', name: 'Saltos', ser: 3, rep: 8 },
  ])
  await planner.enter(page)
  await openItem(page, 'Pies')
  const description = descriptionField(blockCards(page).first())

  await page.setViewportSize({ width: 853, height: 533 })
  // When a text that has a caret gets the focus again, the browser only scrolls to the caret, not to the whole field.
  await placeCaret(description)
  await button(page, 'Añadir bloque').focus()
  while (!(await description.evaluate(field => field === document.activeElement)))
    await page.keyboard.press('Shift+Tab')
  const bar = (await page.locator('.keb').boundingBox())!
  await expect.poll(async () => (await description.boundingBox())!.y).toBeGreaterThan(bar.height)

  await page.getByLabel('Campo del entrenamiento').fill('Campo municipal de La Magdalena, anexo 2')
  await page.setViewportSize({ width: 260, height: 563 })
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(260)
})

test.describe('on a phone', () => {
  test.use(phone)

  test('back from its settings, the editor is scrolled to where it was, even on a slow phone', async ({
    page,
    cloud,
    planner,
  }) => {
    const library = await stock(page, cloud, planner.martaTree)
    library.session('s1', 'Lunes', {}, [...THREE_BLOCKS, ...THREE_BLOCKS])
    await planner.enter(page)
    await openItem(page, 'Lunes')
    await nameField(page).last().scrollIntoViewIfNeeded()
    const settings = button(page, 'Ajustes de la cabecera y del informe')
    await settings.focus()
    const place = await page.evaluate(() => window.scrollY)
    await settings.press('Enter')
    await page.getByRole('main', { name: 'Ajustes del editor' }).waitFor()
    const devtools = await page.context().newCDPSession(page)
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: 6 })
    await page.goBack()
    await untilEditorShown(page)
    await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(place)
  })

  test('a finger changes minutes when it drags them sideways, scrolls when it drags them up, and can move a block', async ({
    page,
    cloud,
    planner,
  }) => {
    const library = await stock(page, cloud, planner.martaTree)
    library.session('s1', 'Lunes', {}, THREE_BLOCKS)
    await planner.enter(page)
    await openItem(page, 'Lunes')
    const minutes = minutesField(page).first()
    const { x, y } = await middleOf(minutes)
    const swipe = (right: number, down: number) =>
      // All events at once: a finger that rests on the block would begin to drag it.
      Promise.all([
        sendTouch(page, 'touchStart', [{ x, y }]),
        ...[1, 2, 3].map(i =>
          sendTouch(page, 'touchMove', [{ x: x + (right * i) / 3, y: y + (down * i) / 3 }]),
        ),
        sendTouch(page, 'touchEnd', []),
      ])
    await swipe(60, 0)
    await expect(minutes).toHaveValue('20')
    await swipe(-20, -90)
    await expect.poll(() => page.evaluate(() => scrollY)).toBeGreaterThan(0)
    await expect(minutes).toHaveValue('20')

    await nameField(page).first().hover({ trial: true })
    await sendTouch(page, 'touchStart', [await middleOf(nameField(page).first())])
    await expect(page.locator('.block.dragging')).toBeVisible()
    const target = await middleOf(blockCards(page).nth(1))
    for (const below of [-40, 10]) await sendTouch(page, 'touchMove', [{ x: target.x, y: target.y + below }])
    await expect(blockCards(page).nth(1)).toHaveClass(/dropa/)
    await sendTouch(page, 'touchEnd', [])
    await expect(page.locator('.block.fold')).toHaveCount(0)
    expect(await listedBlocks(page)).toEqual([
      'principal: Blocajes',
      'principal: Rondo',
      'principal: Salidas',
    ])
  })
})

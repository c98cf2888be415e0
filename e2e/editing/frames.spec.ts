import type { Locator } from '@playwright/test'
import { storedLibrary } from '../figure/app.ts'
import { stepBack } from '../history.ts'
import { goTo, stock } from '../library/stock.ts'
import { expect, type Page, test } from '../planner/planner.ts'
import { addBlock, blockCards, button, leave, nameField, newSession, openItem, save } from './editor.ts'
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
  uploadPhoto,
} from './frames.ts'

const TOO_LARGE =
  'Las pizarras son demasiado grandes para guardarlas. Quita algún elemento o dibujo a mano alzada.'

const pictures = (page: Page) => page.getByAltText('Pizarra del ejercicio')

test('boards are drawn in the board app, become phases, and can be changed after a restart', async ({
  page,
  planner,
}) => {
  test.slow()
  await planner.enter(page)
  await newSession(page)
  const block = await addBlock(page, 'Parte principal', { text: 'Uno' })
  const thumbs = block.locator('.phase-thumb')

  await test.step('a board comes back as a picture, and its title names the exercise', async () => {
    await drawBoard(block)
    await expect(pictures(page)).toHaveJSProperty('naturalWidth', 1600)
    const board = await openBoard(button(block, 'Abrir la pizarra para editarla'))
    await expect(boardItems(page)).toHaveCount(4)
    await board.locator('#title').fill('Caídas 1/2')
    await page.keyboard.press('Enter')
    await saveBoard(page)
    await expect(nameField(block)).toHaveValue('Caídas 1/2')

    const download = page.waitForEvent('download')
    await button(block, 'Descargar imagen').click()
    expect((await download).suggestedFilename()).toMatch(/^[\d-]{10}_VELMAR_Norba_Caidas-1-2\.jpg$/)
    await expect(page.getByText('Imagen descargada')).toBeVisible()
  })

  await test.step('a photo added as the second picture becomes phase 1 when the exercise is made complex', async () => {
    await button(block, '+ Añadir pizarra').click()
    await uploadPhoto(button(block, 'o subir una imagen'), Buffer.from('no es una foto'))
    await expect(page.getByText('No se pudo leer la imagen.')).toBeVisible()
    await uploadPhoto(button(block, 'o subir una imagen'))
    await expect(pictures(page).nth(1)).toHaveJSProperty('naturalWidth', 640)

    await button(block, 'Complejo').click()
    await button(block, 'Fase siguiente').click()
    await expect(block.getByLabel('Explicación de la Fase 1')).toHaveValue('Uno')
    await expect(button(block, 'Quitar imagen')).toBeVisible()
    await expect(button(block, 'Fase siguiente')).toBeDisabled()
    await button(block, 'Normal').click()
    await expect(block.getByRole('heading', { name: 'Pizarra 2' })).toBeVisible()
    await button(block, 'Complejo').click()
  })

  await test.step('a phase added in the editor or the board app copies the board before it', async () => {
    await button(block, 'Añadir fase').click()
    const board = await openBoard(button(block, 'Dibujar pizarra · Fase 2'))
    await expect(boardItems(page)).toHaveCount(4)
    await placeOnBoard(page, 'Cono', [8, 12])
    await board.getByRole('button', { name: 'Añadir fase' }).click()
    await saveBoard(page)
    await expect(thumbs.locator('img')).toHaveCount(4)
    await expect(button(block, 'Añadir fase')).toBeHidden()
  })

  await test.step('steps are numbered on from phase to phase', async () => {
    for (const [phase, text] of ['Sale. Bloca. Vuelve.', 'Salta. Cae.', 'Saca.'].entries()) {
      await button(thumbs, `Fase ${phase + 1}`).click()
      await block.getByLabel(`Explicación de la Fase ${phase + 1}`).fill(text)
      await block.getByRole('switch', { name: 'Explicación por pasos numerados' }).click()
    }
    await expect(block.getByRole('textbox', { name: 'Paso 1' })).toHaveValue('Saca.')
    await block.getByRole('switch', { name: 'Pasos correlativos entre fases' }).click()
    await expect(block.getByRole('textbox', { name: 'Paso 6' })).toHaveValue('Saca.')
  })

  await test.step('a phase that has content is removed only at the second press', async () => {
    await button(block, 'Quitar Fase 3').dblclick()
    await expect(thumbs).toHaveCount(3)
    await expect(block.getByRole('textbox', { name: 'Paso 4' })).toHaveValue('Salta.')
  })

  await test.step('after saving and reloading, the boards can be drawn on again', async () => {
    await save(page, 'Martes')
    await leave(page)
    await page.reload()
    await openItem(page, 'Martes')
    await button(page.locator('.phase-thumb'), 'Fase 2').dblclick()
    await untilBoardShown(page)
    await expect(boardItems(page)).toHaveCount(5)
  })
})

test('a drawing too large to be saved stays open, and going back asks before it is lost', async ({
  page,
  planner,
  cloud,
}) => {
  const library = await stock(page, cloud, planner.martaTree)
  // With this text, the exercise is nearly as large as it may be: no board fits in.
  library.exercise('x', 'Rondo', { ph: [{ id: 'f', text: 'x'.repeat(790_000) }] })
  await planner.enter(page)
  await goTo(page, 'Ejercicios')
  await openItem(page, 'Rondo')

  const board = await openBoard(button(page, 'Dibujar pizarra'))
  await placeOnBoard(page, 'Portero', [0, 2])
  await board.locator('#bSave').click()
  await expect(page.getByText(TOO_LARGE)).toBeVisible()
  await button(page, 'Cerrar el aviso').click()
  await placeOnBoard(page, 'Cono', [4, 8])
  await expect(boardItems(page)).toHaveCount(2)

  await board.getByTitle('Pantalla completa').click()
  await page.waitForFunction(() => document.fullscreenElement)
  await board.locator('body').press('Control+s')
  await page.waitForFunction(() => !document.fullscreenElement)
  await expect(page.getByText(TOO_LARGE)).toBeVisible()

  const question = page.waitForEvent('dialog')
  await page.evaluate(() => void setTimeout(() => location.reload()))
  await (await question).dismiss()

  const pressEscape = () => page.locator('.teselfr').press('Escape')
  for (const back of [pressEscape, pressEscape, () => stepBack(page)]) {
    await back()
    await expect(board.getByText('Vas a salir sin guardar')).toBeVisible()
    await board.getByRole('button', { name: 'Cancelar' }).click()
  }
  await pressEscape()
  await board.getByRole('button', { name: 'Descartar' }).click()
  await untilFrameClosed(page)
  await expect(pictures(page)).toHaveCount(0)

  // The frame has left no entry in the history: the next step back leaves the editor.
  await expect.poll(() => page.evaluate(() => history.state)).toEqual({ kl: 1 })
  await stepBack(page)
  await expect(page.getByRole('heading', { name: 'Editar ejercicio' })).toBeHidden()
})

test('a physical exercise gets its sheet from the physical editor, which can change it later', async ({
  page,
  planner,
  cloud,
}) => {
  await planner.enter(page)
  await newSession(page)
  const block = await addBlock(page, 'Preparación física')
  const editor = physicalEditor(page)

  await button(block, 'Añadir lámina').click()
  await editor.getByRole('heading', { name: 'Preparación física' }).waitFor()
  await stepBack(page)
  await untilFrameClosed(page)

  await pickSheet(block)
  await expect(nameField(block)).toHaveValue('Sentadilla')
  const sheet = block.getByAltText('Lámina del ejercicio')
  const first = await sheet.getAttribute('src')

  await button(block, 'Modificar la lámina').click()
  await expect(editor.getByLabel('Nombre de la lámina')).toHaveValue('Sentadilla')
  await editor.getByLabel('Nombre de la lámina').fill('Zancada larga')
  await editor.getByRole('button', { name: 'Zancada' }).click()
  await editor.getByRole('button', { name: 'Guardar', exact: true }).click()
  await expect(sheet).not.toHaveAttribute('src', first!)
  await expect(nameField(block)).toHaveValue('Sentadilla')

  for (const name of ['Más series', 'Más series', 'Menos reps', 'Más reps']) await button(block, name).click()
  await button(block, 'Cómo se cuentan las repeticiones').click()
  await page.getByRole('menuitemradio', { name: 'Por pierna' }).click()
  await save(page, 'Fuerza')
  const jpeg = expect.stringMatching(/^data:image\/jpeg/)
  expect([...cloud.under(`${planner.martaTree}/exb/`).values()]).toMatchObject([
    { ser: 2, rep: 1, por: 'pierna', img: jpeg, imgD: jpeg, lam: expect.stringContaining('Zancada larga') },
  ])

  // In "Mis láminas", the exercise and its copy each have one sheet, however often it is changed.
  const change = async (block: Locator, posture: string) => {
    await button(block, 'Modificar la lámina').click()
    await editor.getByRole('button', { name: posture, exact: true }).click()
    await editor.getByRole('button', { name: 'Guardar', exact: true }).click()
    await untilFrameClosed(page)
    return (await storedLibrary(page)).length
  }
  expect(await change(block, 'Plancha')).toBe(1)
  await button(block, 'Copiar ejercicio').click()
  await expect(blockCards(page)).toHaveCount(2)
  expect(await change(blockCards(page).last(), 'Sentadilla')).toBe(2)

  await button(block, 'Quitar la lámina').click()
  await uploadPhoto(button(block, 'o subir una imagen'))
  await expect(sheet).toBeVisible()
  await expect(button(block, 'Modificar la lámina')).toBeHidden()
})

/** In the page that stands in for the board app: the messages that it has got. */
declare const heard: object[]
/** The native shell calls these two. */
declare function __velmarKbNorba(px: number): void
declare function __velmarSafeNorba(...insets: number[]): void

test('the board’s frame stores preferences, and tells the board app of keyboard and notches', async ({
  page,
  planner,
  cloud,
  consoleErrors,
}) => {
  consoleErrors.ignore(/status of 403|permission/i)
  const path = `${planner.martaTree}/opts/tesel`
  cloud.write(path, { defGrid: 2 })
  const body = '<script>heard = []; onmessage = event => heard.push(event.data)</script>'
  await page.route('**/tesel/index.html?embed=1', route => route.fulfill({ contentType: 'text/html', body }))
  await page.clock.install({ time: Date.now() })
  await planner.enter(page)
  await newSession(page)
  const block = await addBlock(page, 'Parte principal')

  const standIn = boardApp(page).locator('html')
  const sendAsBoard = (message: object) =>
    standIn.evaluate((_, message) => parent.postMessage({ source: 'velmar-tesel', ...message }, '*'), message)
  const lastHeard = () => standIn.evaluate(() => heard.at(-1))

  await test.step('an error shows if the board app doesn’t answer in time', async () => {
    await button(block, 'Dibujar pizarra').click()
    await standIn.waitFor({ state: 'attached' })
    // This message comes from the planner's own page, so it is no answer.
    await page.evaluate(() => postMessage({ source: 'velmar-tesel', type: 'ready' }, '*'))
    await page.clock.fastForward(10_000)
    await expect(page.getByText('No se pudo abrir la pizarra')).toBeVisible()
  })

  await test.step('preferences that could not be read are not overwritten', async () => {
    const endRefusal = cloud.testControls.addRule({ path, only: 'read', refuse: 'PERMISSION_DENIED' })
    await sendAsBoard({ type: 'ready' })
    await expect.poll(lastHeard).toMatchObject({ type: 'init', title: 'Pizarra', max: 2, cur: 0 })
    await expect(page.getByText('No se pudo abrir la pizarra')).toBeHidden()
    expect(await lastHeard()).not.toHaveProperty('prefs')
    await sendAsBoard({ type: 'prefs', prefs: { defGrid: 0 } })

    endRefusal()
    await sendAsBoard({ type: 'ready' })
    await expect.poll(lastHeard).toMatchObject({ prefs: { defGrid: 2 }, profile: { name: 'Marta Ruiz' } })
    // Only 20 preferences are stored.
    await sendAsBoard({
      type: 'prefs',
      prefs: Object.fromEntries(Array.from({ length: 25 }, (_, n) => [`p${n}`, n])),
    })
    await expect.poll(() => Object.keys(cloud.read(path)!).filter(key => /^p\d/.test(key))).toHaveLength(20)
  })

  await test.step('the native shell’s keyboard height and notches reach the board app', async () => {
    await page.evaluate(() => __velmarKbNorba(220))
    await expect.poll(lastHeard).toMatchObject({ type: 'kb', px: 220 })
    await page.evaluate(() => __velmarSafeNorba(30, 0, 0, 12))
    await expect.poll(lastHeard).toMatchObject({ type: 'safe', l: 30, t: 0, r: 0, b: 12 })
  })

  await test.step('a frame that is closed right after saving first stores the board', async () => {
    await standIn.evaluate(() => {
      const image = document.createElement('canvas').toDataURL()
      for (const message of [{ type: 'save', board: { id: 'a' }, image, title: 'Rondo' }, { type: 'close' }])
        parent.postMessage({ source: 'velmar-tesel', ...message }, '*')
    })
    await untilFrameClosed(page)
    expect(await nameField(block).inputValue()).toBe('Rondo')
    expect(await page.evaluate(() => '__velmarKbTesel' in window)).toBe(false)
  })

  await test.step('nobody can draw in the board app before it has the exercise’s boards', async () => {
    await button(block, 'Editar pizarra').click()
    cloud.testControls.addRule({ path, only: 'read', drop: true })
    await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 60_000)
    await sendAsBoard({ type: 'ready' })
    await expect(page.locator('.teselfr.ok > iframe')).toHaveAttribute('inert')
    await page.locator('.teselfr').press('Escape')
    await expect.poll(lastHeard).toMatchObject({ type: 'back' })
  })
})

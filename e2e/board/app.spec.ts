import { readFileSync } from 'node:fs'
import type { TokenItem } from '../../tesel/model/types.ts'
import { goBack, stepBack } from '../history.ts'
import {
  expect,
  onStage,
  placeItems,
  storeBoards,
  storedBoards,
  storedDraft,
  test,
  untilStarted,
} from './app.ts'

const toast = '#toast.show'

test('a coach draws and saves; after a restart, the board is as he left it', async ({ app, page }) => {
  await expect(page.locator('#title')).toHaveValue('Blocaje frontal tras pase del auxiliar')
  await expect(onStage(page)).toHaveCount(16)
  await expect
    .poll(async () => (await storedBoards(page)).map(({ thumb }) => thumb?.slice(0, 23)))
    .toEqual(Array(3).fill('data:image/jpeg;base64,'))

  await placeItems(app, 'tok:pl', [
    [-14, 6],
    [-14, 10],
  ])
  await expect(onStage(page)).toHaveCount(18)
  await expect(page.locator('#bSave .dot')).toBeVisible()
  // A change that nobody saved outlasts two starts, and still counts as unsaved.
  await expect.poll(async () => (await storedDraft(page)).items.length).toBe(18)
  for (let start = 0; start < 2; start++) {
    await page.reload()
    await untilStarted(page)
    await expect(onStage(page)).toHaveCount(18)
    await expect(page.locator('#bSave .dot')).toBeVisible()
  }

  await page.fill('#title', '   ')
  await page.press('#title', 'Enter')
  await expect(page.locator('#title')).toHaveValue('Pizarra sin título')
  await page.fill('#title', '')
  await page.press('#title', 'Control+s')
  await expect
    .poll(async () => (await storedBoards(page)).map(({ title }) => title))
    .toContain('Pizarra sin título')
  await page.fill('#title', 'Blocaje con rechace')
  await page.press('#title', 'Control+s')
  await expect(page.locator(toast)).toHaveText('Guardada en Mis pizarras')
  await expect(page.locator('#bSave .dot')).toHaveCount(0)
  const saved = (await storedBoards(page)).find(({ id }) => id === 'ej-blocaje')!
  expect([saved.title, saved.items.length, saved.folder, saved.example]).toEqual([
    'Blocaje con rechace',
    18,
    'ejemplos',
    undefined,
  ])

  // Adding a phase opens a copy of the board; the panel leads back to the original.
  await page.click('#pasos')
  // Hurried thumbs tap twice: only one phase may be added.
  await page.getByRole('button', { name: 'Añadir fase' }).evaluate((add: HTMLElement) => {
    add.click()
    add.click()
  })
  await expect(page.locator(toast)).toHaveText(
    'Fase 1/1 creada: es una copia de la anterior, mueve lo que cambia',
  )
  await app.tap(-14, 6)
  await page.keyboard.press('Delete')
  await page.click('[title="Disposición inicial"]')
  await page.getByRole('button', { name: 'Descartar' }).click()
  await expect(page.locator('#pasos .on')).toHaveText('Ini')
  expect(await storedBoards(page)).toHaveLength(4)
})

test('what was drawn is there after the next start, however slowly or quickly it was drawn', async ({
  app,
  page,
}) => {
  await test.step("painting the library's pictures never interrupts drawing", async () => {
    const [sample] = await storedBoards(page)
    const boards = Array.from({ length: 30 }, (_, i) => ({ ...sample, id: `b${i}`, thumb: undefined }))
    await storeBoards(page, boards)
    await page.reload()
    await untilStarted(page)
    await placeItems(app, 'tok:pl', [
      [-18, 4],
      [-18, 7],
      [-18, 10],
      [-18, 13],
      [-18, 16],
    ])
    await expect(onStage(page)).toHaveCount(21)
    await expect.poll(async () => (await storedDraft(page)).items.length).toBe(21)
    await page.reload()
    await untilStarted(page)
    await expect(page.locator('#title')).toHaveValue('Blocaje frontal tras pase del auxiliar')
    await expect(onStage(page)).toHaveCount(21)
  })

  await test.step('after a slow drag, the person is saved where the drag ended', async () => {
    await placeItems(app, 'tok:pl', [[14, 22]])
    const [from, to] = [await app.at(14, 22), await app.at(18, 24)]
    await page.mouse.move(from.x, from.y)
    await page.mouse.down()
    await page.mouse.move(from.x + 20, from.y, { steps: 4 })
    // The pointer rests so long that the draft is stored in the middle of the drag.
    await page.waitForTimeout(900)
    await page.mouse.move(to.x, to.y, { steps: 4 })
    await page.mouse.up()
    await expect
      .poll(async () => Math.round(((await storedDraft(page)).items.at(-1) as TokenItem).x))
      .toBe(18)
    await page.reload()
    await untilStarted(page)
    const isItemAt = ({ x, y }: typeof to) => !!document.elementFromPoint(x, y)?.closest('#gItems [data-id]')
    expect([await page.evaluate(isItemAt, from), await page.evaluate(isItemAt, to)]).toEqual([false, true])
  })

  await test.step('a zone can be copied to another board with its measured area', async () => {
    await page.goto('tesel/?embed=1')
    await untilStarted(page)
    await page.click('#tabs >> text=Zonas')
    await page.click('[data-tool="zone:rect"]')
    await app.drag([-5, 8], [5, 16])
    await page.click('[data-tool="meas:area"]')
    await app.tap(0, 10)
    await page.keyboard.press('Enter')
    await app.tap(-4, 9)
    await page.keyboard.down('Control')
    await app.tap(0, 12)
    await page.keyboard.up('Control')
    await expect(page.locator('#pop')).toContainText('2 elementos seleccionados')
    await page.keyboard.press('Control+c')
    await page.reload()
    await untilStarted(page)
    await expect(onStage(page)).toHaveCount(0)
    await page.click('#pasteGo')
    await expect(page.locator('#gItems .art')).toHaveCount(2)
    await expect(page.locator('#gItems .mh')).toHaveCount(1)
    await expect(page.locator('#paste')).toHaveCount(0)
  })
})

test('pictures have their exact size, two taps remove the grid, and "back" closes what is open before it leaves', async ({
  page,
  app,
}) => {
  await test.step('a picture is exported in its exact size, under its name', async () => {
    await page.click('#bExport')
    const download = page.waitForEvent('download')
    await page.getByRole('button', { name: 'Descargar PNG' }).click()
    const file = await download
    const today = await page.evaluate(() => new Date().toLocaleDateString('sv'))
    const name = `${today}_VELMAR_Tesel_Blocaje-frontal-tras-pase-del-auxiliar.png`
    expect(file.suggestedFilename()).toBe(name)
    await expect(page.locator(toast)).toHaveText(`Imagen guardada: ${name}`)
    const png = readFileSync(await file.path())
    expect([png.readUInt32BE(16), png.readUInt32BE(20)]).toEqual([2968, 2376])

    // Zooming in is remembered for the next picture, leaving out the header is not.
    const choice = (name: string) => page.getByRole('switch', { name })
    await choice('Acercar a la jugada').check()
    await choice('Cabecera con título y club').uncheck()
    await choice('Leyenda de flechas').uncheck()
    await expect(page.getByRole('button', { name: 'Leyenda: Debajo del campo' })).toBeDisabled()
    await page.getByRole('button', { name: 'Cerrar' }).click()
    await page.click('#bExport')
    await expect(choice('Acercar a la jugada')).toBeChecked()
    await expect(choice('Cabecera con título y club')).toBeChecked()
    await page.getByRole('button', { name: 'Cerrar' }).click()
  })

  await test.step('two taps on the grid button take the grid away', async () => {
    await page.click('#bGrid')
    await page.click('[data-g="2"]')
    await expect(page.locator('#bGrid')).toHaveAttribute('aria-pressed', 'true')
    // Otherwise the next tap would already complete a double tap.
    await page.waitForTimeout(400)
    await page.dblclick('#bGrid', { delay: 50 })
    await expect(page.locator(toast)).toHaveText('Cuadrícula quitada')
    await expect(page.locator('.views')).toHaveCount(0)
    await page.keyboard.press('Control+z')
    await expect(page.locator('#bGrid')).toHaveAttribute('aria-pressed', 'true')
  })

  await test.step('"back" closes what is open before it leaves', async () => {
    await app.tap(0, 17)
    await expect(page.locator('#pop')).toBeVisible()
    // The second click of a double click falls on what has opened, and must not close it.
    await page.dblclick('#bExport')
    await expect(page.getByRole('dialog', { name: 'Exportar pizarra' })).toBeVisible()
    await goBack(page)
    await expect(page.getByRole('dialog')).toHaveCount(0)
    await expect(page.locator('#bExport')).toBeFocused()
    await page.click('#bSk')
    await expect(page.locator('.sketching')).toBeVisible()
    await goBack(page)
    await expect(page.locator('.sketching')).toHaveCount(0)
    await goBack(page)
    await expect(page.locator(toast)).toHaveText('Vuelve a pulsar atrás para salir')
    await expect(page.locator('#title')).toBeVisible()
    await stepBack(page)
    // The grid is an unsaved change, so the app asks before it lets the coach leave.
    await page.getByRole('button', { name: 'Descartar' }).click()
    await expect.poll(() => page.url()).toBe('about:blank')
  })
})

import { readFileSync } from 'node:fs'
import { expect, onStage, place, started, storeBoards, storedBoards, test } from './app.ts'

const toast = '#toast.show'

test('a coach starts, draws, saves and goes on where they were', async ({ app, page }) => {
  await expect(page.locator('#title')).toHaveValue('Blocaje frontal tras pase del auxiliar')
  await expect(onStage(page)).toHaveCount(16)
  await expect
    .poll(async () => (await storedBoards(page)).map(({ thumb }) => thumb?.slice(0, 23)))
    .toEqual(Array(3).fill('data:image/jpeg;base64,'))

  await place(app, 'tok:pl', [
    [-14, 6],
    [-14, 10],
  ])
  await expect(onStage(page)).toHaveCount(18)
  await expect(page.locator('#bSave .dot')).toBeVisible()
  // A change that nobody saved outlasts two starts, and still counts as unsaved.
  await page.waitForTimeout(1000)
  for (let start = 0; start < 2; start++) {
    await page.reload()
    await started(page)
    await expect(onStage(page)).toHaveCount(18)
    await expect(page.locator('#bSave .dot')).toBeVisible()
  }

  await page.fill('#title', '   ')
  await page.press('#title', 'Enter')
  await expect(page.locator('#title')).toHaveValue('Pizarra sin título')
  await page.fill('#title', 'Blocaje con rechace')
  await page.press('#title', 'Enter')
  await page.keyboard.press('Control+s')
  await expect(page.locator(toast)).toHaveText('Guardada en Mis pizarras')
  await expect(page.locator('#bSave .dot')).toHaveCount(0)
  const saved = (await storedBoards(page)).find(({ id }) => id === 'ej-blocaje')!
  expect([saved.title, saved.items.length, saved.folder, saved.example]).toEqual([
    'Blocaje con rechace',
    18,
    'ejemplos',
    undefined,
  ])

  // The next phase is a copy; the panel leads back to the first.
  await page.click('#pasos')
  // Hurried thumbs tap twice.
  await page.getByRole('button', { name: 'Añadir fase' }).evaluate((add: HTMLElement) => {
    add.click()
    add.click()
  })
  await expect(page.locator(toast)).toHaveText(
    'Fase 1/1 creada: es una copia de la anterior, mueve lo que cambia',
  )
  await app.tap(-14, 6)
  await page.keyboard.press('Delete')
  await page.click('[aria-label="Disposición inicial"]')
  await page.getByRole('button', { name: 'Descartar' }).click()
  await expect(page.locator('#pasos .on')).toHaveText('Ini')
  expect(await storedBoards(page)).toHaveLength(4)
})

test('pictures for the library never take the pencil out of the hand', async ({ app, page }) => {
  const [sample] = await storedBoards(page)
  const boards = Array.from({ length: 30 }, (_, i) => ({ ...sample, id: `b${i}`, thumb: undefined }))
  await storeBoards(page, boards)
  await page.reload()
  await started(page)
  await place(app, 'tok:pl', [
    [-18, 4],
    [-18, 7],
    [-18, 10],
    [-18, 13],
    [-18, 16],
  ])
  await expect(onStage(page)).toHaveCount(21)
  await page.waitForTimeout(1000)
  await page.reload()
  await started(page)
  await expect(page.locator('#title')).toHaveValue('Blocaje frontal tras pase del auxiliar')
  await expect(onStage(page)).toHaveCount(21)
})

test('two taps on the grid button take the grid away', async ({ page }) => {
  await page.goto('tesel/')
  await started(page)
  await page.click('#bGrid')
  await page.click('[data-g="2"]')
  await expect(page.locator('#bGrid')).toHaveAttribute('aria-pressed', 'true')
  await page.waitForTimeout(400)
  await page.dblclick('#bGrid', { delay: 50 })
  await expect(page.locator(toast)).toHaveText('Cuadrícula quitada')
  await expect(page.locator('.views')).toHaveCount(0)
  await page.keyboard.press('Control+z')
  await expect(page.locator('#bGrid')).toHaveAttribute('aria-pressed', 'true')
})

test('back undoes what is open before it leaves', async ({ app, page }) => {
  await app.tap(0, 17)
  await expect(page.locator('#pop')).toBeVisible()
  // The second click of a hurried hand falls on what has opened, and must not close it.
  await page.dblclick('#bExport')
  await expect(page.getByRole('dialog', { name: 'Exportar pizarra' })).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.locator('#bExport')).toBeFocused()
  await page.click('#bSk')
  await expect(page.locator('.sketching')).toBeVisible()
  await page.goBack()
  await expect(page.locator('.sketching')).toHaveCount(0)
  await page.goBack()
  await expect(page.locator(toast)).toHaveText('Vuelve a pulsar atrás para salir')
  await expect(page.locator('#title')).toBeVisible()
  await page.evaluate(() => history.back())
  await expect.poll(() => page.url()).toBe('about:blank')
})

test('a picture is exported in its exact size, under its name', async ({ app: _, page }) => {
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

  // Some choices are kept for the next time, others are for this picture.
  const choice = (name: string) => page.getByRole('switch', { name })
  await choice('Acercar a la jugada').check()
  await choice('Cabecera con título y club').uncheck()
  await choice('Leyenda de flechas').uncheck()
  await expect(page.getByRole('button', { name: 'Leyenda: Debajo del campo' })).toBeDisabled()
  await page.getByRole('button', { name: 'Cerrar' }).click()
  await page.click('#bExport')
  await expect(choice('Acercar a la jugada')).toBeChecked()
  await expect(choice('Cabecera con título y club')).toBeChecked()
})

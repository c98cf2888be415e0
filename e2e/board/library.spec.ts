import { readFileSync } from 'node:fs'
import type { Locator } from '@playwright/test'
import type { Board } from '../../tesel/model/types.ts'
import { phoneSideways } from '../harness.ts'
import { goBack } from '../history.ts'
import { standInForShareSheet } from '../share-sheet.ts'
import {
  expect,
  openApp,
  type Page,
  placeItems,
  storeBoards,
  storedBoards,
  test,
  untilStarted,
} from './app.ts'
import type { Coach } from './editor.ts'

const toast = (page: Page) => page.locator('#toast.show')
const library = (page: Page) => page.getByRole('dialog', { name: 'Mis pizarras' })
const card = (page: Page, title: string) => page.locator('.board-card').filter({ hasText: title })
const folder = (page: Page, name: string) => page.locator('.folder-card').filter({ hasText: name })

async function answer(page: Page, name: string, text?: string): Promise<void> {
  const dialog = page.locator('.modal')
  if (text) await dialog.getByRole('textbox').fill(text)
  await dialog.getByRole('button', { name, exact: true }).click()
  await expect(dialog).toHaveCount(0)
}

/** Holds a card until it can be dragged, and drops it on another element. */
async function carry(page: Page, from: Locator, to: Locator): Promise<void> {
  await from.hover()
  await page.mouse.down()
  await expect(page.locator('.marked')).toBeVisible()
  await page.mouse.move(300, 300, { steps: 3 })
  await expect(page.locator('.dragged-card')).toBeVisible()
  const { x, y, width, height } = (await to.boundingBox())!
  await page.mouse.move(x + width / 2, y + height / 2, { steps: 4 })
  await page.mouse.up()
}

test('a coach finds boards, files them and begins new ones from them', async ({ app: _, page }) => {
  await page.click('#bBoards')
  const sheet = library(page)
  await expect(sheet.getByText('Todas tus pizarras están en carpetas.')).toBeVisible()
  await expect(sheet.locator('.info')).toHaveText(
    '3 pizarras y 1 carpeta en este dispositivo. No se suben a ningún servidor.',
  )
  await sheet.getByLabel('Buscar pizarras').fill('BALON')
  await expect(sheet.getByRole('button', { name: 'Resultados 1' })).toBeVisible()
  await expect(sheet.locator('.board-card > b')).toHaveText('Lanzador: balón con bote y estirada')
  await sheet.getByLabel('Borrar búsqueda').click()

  // Adds two phases, after which the exercise is still one card.
  for (const badge of ['Fase 1/1', 'Fase 2/2']) {
    if (!(await sheet.isVisible())) await page.click('#bBoards')
    await folder(page, 'Ejemplos').click()
    await card(page, 'Blocaje frontal').getByRole('button', { name: 'Añadir fase al ejercicio' }).click()
    await expect(toast(page)).toHaveText(`${badge} creada: es una copia de la anterior, mueve lo que cambia`)
    await expect(sheet).toHaveCount(0)
  }
  await page.click('#bBoards')
  await folder(page, 'Ejemplos').click()
  const exercise = card(page, 'Blocaje frontal')
  await expect(exercise.locator('small')).toContainText('Fase 2/2')
  await exercise.getByRole('button', { name: 'Fase anterior' }).click()
  await expect(exercise.locator('small')).toContainText('Fase 1/2')
  await expect(page.locator('#pasos .current')).toHaveText('1')

  await sheet.getByRole('button', { name: 'Añadir carpeta' }).click()
  await answer(page, 'Crear carpeta', 'X')
  await expect(folder(page, 'X')).toBeVisible()
  await carry(page, exercise.locator('.thumb'), folder(page, 'X'))
  await expect(toast(page)).toHaveText('3 pizarras movidas a «X»')
  await expect(folder(page, 'X')).toContainText('3 pizarras')

  // Back closes the folder tree, goes up folder by folder, and only then leaves the library.
  await folder(page, 'X').click()
  await sheet.getByRole('button', { name: 'Árbol de carpetas' }).click()
  await expect(page.locator('.tree-popup [aria-current="true"]')).toHaveText('X3')
  for (const where of ['Inicio/Ejemplos/X', 'Inicio/Ejemplos', 'Inicio']) {
    await goBack(page)
    await expect(sheet.getByLabel('Ruta de carpetas')).toHaveText(where)
  }
  await goBack(page)
  await expect(sheet).toHaveCount(0)

  await page.click('#bBoards')
  await sheet.getByLabel('Buscar pizarras').fill('centro')
  await card(page, 'Salida a centro').getByRole('button', { name: 'Guardar como plantilla' }).click()
  await answer(page, 'Guardar', 'Centros')
  await expect(toast(page)).toHaveText('Plantilla guardada: la tienes arriba en «Plantillas»')
  await sheet.getByLabel('Borrar búsqueda').click()
  await sheet.getByRole('button', { name: 'Nueva pizarra', exact: true }).click()
  await page.getByRole('button', { name: 'Desde plantilla' }).click()
  await page.getByLabel('Usar la plantilla Centros').click()
  await expect(page.locator('#title')).toHaveValue('Centros')
  await expect(page.locator('#title')).toBeFocused()
  await expect(page.locator('#bSave .dot')).toHaveCount(1)
  expect(await storedBoards(page)).toHaveLength(6)
})

test('an exported card shows what was drawn since the last save', async ({ app, page }) => {
  const exported = async () => {
    const preview = page.getByAltText('Vista previa de la imagen exportada')
    const picture = await preview.getAttribute('src')
    await page
      .getByRole('dialog', { name: 'Exportar pizarra' })
      .getByRole('button', { name: 'Cerrar' })
      .click()
    return picture
  }
  await placeItems(app, 'tok:pl', [[-14, 8]])
  await page.click('#bExport')
  const onStage = await exported()
  await page.click('#bBoards')
  await folder(page, 'Ejemplos').click()
  await card(page, 'Blocaje frontal').getByRole('button', { name: 'Exportar' }).click()
  expect((await exported()) === onStage).toBe(true)
})

test('if painting takes so long that the browser refuses to share, the next press shares the boards', async ({
  page,
}) => {
  await standInForShareSheet(page)
  await openApp(page)
  await page.click('#bBoards')
  await library(page).getByRole('button', { name: 'Seleccionar varias' }).click()
  await folder(page, 'Ejemplos').click()
  await library(page).getByRole('button', { name: 'Exportar' }).click()
  const share = page.getByRole('button', { name: 'Compartir' })
  await share.click()
  await expect(page.getByText('Todo listo. Pulsa «Compartir» otra vez.')).toBeVisible()
  await share.click()
  await expect(page).toHaveTitle(/Blocaje.*png,.*Salida.*png,.*png$/)

  // Opened from an iPhone's home screen, the app can't download: the archive, too, has to be shared soon after a press.
  await page.evaluate(() => Object.assign(navigator, { standalone: true }))
  await page.getByRole('button', { name: 'Descargar ZIP' }).click()
  await expect(page.getByText('Todo listo. Pulsa «Compartir» otra vez.')).toBeVisible()
})

test('selected boards are copied, moved and deleted together', async ({ app: _, page }) => {
  await page.click('#bBoards')
  const sheet = library(page)
  await sheet.getByRole('button', { name: 'Seleccionar varias' }).click()
  await folder(page, 'Ejemplos').click()
  await sheet.getByRole('button', { name: 'Duplicar' }).click()
  await expect(toast(page)).toHaveText('3 pizarras duplicadas')
  await expect(folder(page, 'Ejemplos')).toContainText('6 pizarras')

  await sheet.getByRole('button', { name: 'Hecho' }).click()
  await folder(page, 'Ejemplos').click()
  await sheet.getByRole('button', { name: 'Filtrar y ordenar' }).click()
  await sheet.getByLabel('Nombre A-Z').check()
  await sheet.getByRole('button', { name: 'Ver 6 pizarras' }).click()
  await expect(sheet.locator('.board-card > b').first()).toHaveText('Blocaje frontal tras pase del auxiliar')
  await sheet.getByRole('button', { name: 'Seleccionar varias' }).click()
  for (const title of ['auxiliar (copia)', 'oposición (copia)'])
    await sheet
      .getByRole('button', { name: new RegExp(`^Seleccionar .*${title.replace(/[()]/g, '.')}`) })
      .click()
  await sheet.getByRole('button', { name: 'Mover a…', exact: true }).last().click()
  const where = page.getByRole('dialog', { name: 'Mover o copiar a carpeta' })
  await expect(where).toContainText('Elige dónde quieres mover 2 elementos.')
  await expect(where.getByRole('button', { name: 'Mover aquí' })).toBeDisabled()
  await where.getByRole('button', { name: 'Nueva carpeta' }).click()
  await answer(page, 'Crear carpeta', 'Copias')
  await where.getByRole('button', { name: 'Mover aquí' }).click()
  await expect(toast(page)).toHaveText('2 pizarras movidas a «Copias»')

  // The open board is deleted with its folder, but stays on the stage, as an unsaved board.
  await sheet.getByRole('button', { name: 'Inicio' }).click()
  await sheet.getByRole('button', { name: 'Seleccionar varias' }).click()
  await folder(page, 'Ejemplos').click()
  await sheet.getByRole('button', { name: 'Borrar', exact: true }).click()
  await expect(page.locator('.modal')).toContainText(
    '¿Borrar 4 pizarras y 1 carpeta (con sus subcarpetas)? Se borran también todas las pizarras que hay dentro. No se puede deshacer.',
  )
  await answer(page, 'Borrar')
  await expect(toast(page)).toHaveText('Carpetas y pizarras borradas')
  expect((await storedBoards(page)).map(({ title }) => title.slice(-7))).toEqual(['(copia)', '(copia)'])
  await sheet.getByRole('button', { name: 'Cerrar' }).click()
  await expect(page.locator('#title')).toHaveValue('Blocaje frontal tras pase del auxiliar')
  await expect(page.locator('#bSave .dot')).toBeVisible()
})

test('a backup is restored, and changed settings take effect at once', async ({ app: _, page }) => {
  await test.step('a backup is restored, and no script hidden in its texts runs', async () => {
    await page.click('#bSettings')
    const settings = page.getByRole('dialog', { name: 'Ajustes' })
    await settings.getByRole('button', { name: /^Copia de seguridad/ }).click()
    await settings.getByRole('button', { name: 'Guardar copia…' }).click()
    await page.getByLabel('Seleccionar Blocaje frontal').click()
    const download = page.waitForEvent('download')
    await page.getByRole('button', { name: 'Guardar copia (2)' }).click()
    const backup = JSON.parse(readFileSync(await (await download).path(), 'utf8'))
    expect([backup.folders.length, backup.boards.length]).toEqual([1, 2])
    await expect(settings.getByText('Última copia: hoy')).toBeVisible()

    const hostile = '"/><image href="x" onerror="document.title=`hacked`">'
    const [sound] = backup.boards as [Board, Board]
    const foreign = {
      ...sound,
      id: 'ej-blocaje',
      title: `De fuera ${hostile}`,
      example: false,
      thumb: hostile,
      items: sound.items.map(item => ({ ...item, id: item.id + hostile, color: hostile })),
    }
    const restore = async (boards: unknown[]) => {
      const choosing = page.waitForEvent('filechooser')
      await settings.getByRole('button', { name: 'Restaurar copia' }).click()
      const buffer = Buffer.from(JSON.stringify({ ...backup, boards }))
      await (await choosing).setFiles({ name: 'copia.json', mimeType: 'application/json', buffer })
    }
    await restore([foreign, ...backup.boards])
    await expect(toast(page)).toHaveText('Copia restaurada: 3 pizarras')
    // The board that was open is one of the restored ones: the stage shows it as restored.
    await expect(page.locator('#title')).toHaveValue(foreign.title)
    await settings.getByRole('button', { name: 'Cerrar' }).click()
    await page.click('#bBoards')
    await folder(page, 'Ejemplos').click()
    await expect(card(page, 'De fuera')).toBeVisible()
    await expect(page).toHaveTitle('VELMAR Tesel')
  })

  await test.step('changed settings take effect at once, and are kept after a reload', async () => {
    await page.reload()
    await untilStarted(page)
    await page.click('#bSettings')
    const settings = page.getByRole('dialog', { name: 'Ajustes' })
    const row = (name: string) => settings.getByRole('button', { name: new RegExp(`^${name}`) })
    await expect(row('Pizarra')).toContainText('Área · sin cuadrícula · flechas numeradas')
    await expect(row('Exportación')).toContainText(
      'Campo verde · cabecera · leyenda abajo a la izquierda · con medidas',
    )

    await row('Exportación').click()
    const preview = page.getByAltText('Pizarra de ejemplo tal como saldrá la imagen')
    await expect(preview).toBeVisible()
    const before = await preview.getAttribute('src')
    await settings.getByLabel('Acercar a la jugada').check()
    await expect(preview).not.toHaveAttribute('src', before!)
    await goBack(page)
    await expect(preview).toHaveCount(0)

    await row('Pizarra').click()
    await settings.getByRole('button', { name: '2 m' }).click()
    await settings.getByRole('button', { name: 'Ajustes' }).click()

    await row('Tu nombre').click()
    await settings.getByLabel('Nombre del entrenador').fill('Marta Ruiz')
    await settings.getByLabel('Nombre del entrenador').press('Enter')
    const crest = settings.getByAltText('Escudo')
    const size = () => crest.evaluate((image: HTMLImageElement) => [image.naturalWidth, image.naturalHeight])
    const choosing = page.waitForEvent('filechooser')
    await settings.getByRole('button', { name: 'Subir escudo' }).click()
    await (await choosing).setFiles({
      name: 'escudo.png',
      mimeType: 'image/png',
      buffer: await crestOnWhite(page),
    })
    await expect(toast(page)).toHaveText('Escudo guardado')
    await expect.poll(size).toEqual([320, 160])
    await settings.getByRole('button', { name: 'Quitar fondo' }).click()
    await expect(toast(page)).toHaveText('Fondo quitado')
    await expect.poll(size).toEqual([80, 80])
    await settings.getByRole('button', { name: 'Recuperar fondo' }).click()
    await expect.poll(size).toEqual([320, 160])

    // A device that last ran an earlier version is shown what is new.
    await page.evaluate(() => localStorage.setItem('velmar-tesel-ver', '1.1.9'))
    await page.reload()
    await expect(page.getByRole('dialog', { name: 'Novedades' })).toContainText(
      'Novedades de la versión 1.1.11',
    )
    await expect(page.locator('.news li')).toHaveCount(4)
    await page.getByRole('button', { name: 'Entendido' }).click()
    await page.click('#bBoards')
    await page.getByRole('button', { name: 'Nueva pizarra', exact: true }).click()
    await expect(page.locator('#bGrid')).toHaveAttribute('aria-pressed', 'true')
    await page.click('#bSettings')
    await expect(row('Marta Ruiz')).toBeVisible()
  })
})

/** A red square on white, 1000 by 500. */
async function crestOnWhite(page: Page): Promise<Buffer> {
  const data = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1000, height: 500 })
    const pen = canvas.getContext('2d')!
    pen.fillStyle = '#fff'
    pen.fillRect(0, 0, 1000, 500)
    pen.fillStyle = '#c8262e'
    pen.fillRect(375, 125, 250, 250)
    return canvas.toDataURL()
  })
  return Buffer.from(data.slice(data.indexOf(',') + 1), 'base64')
}

test.describe('on a phone', () => {
  test.use(phoneSideways)

  /** Moves a finger from one place to another in `time` milliseconds. */
  async function swipe(
    app: Coach,
    from: [number, number],
    to: [number, number],
    time: number,
  ): Promise<void> {
    const at = (t: number) => [{ x: from[0] + (to[0] - from[0]) * t, y: from[1] + (to[1] - from[1]) * t }]
    await app.touch(at(0), at(0.5))
    await app.page.waitForTimeout(time)
    await app.touch(at(1), [])
  }

  test('a finger scrolls the library, selects a card by resting on it, and swipes the library away', async ({
    app,
    page,
  }) => {
    const boards = (await storedBoards(page)).map(board => ({ ...board, id: `${board.id}2`, folder: null }))
    await storeBoards(page, boards)
    await page.reload()
    await untilStarted(page)
    await page.tap('#bBoards')
    const sheet = library(page)
    const body = page.locator('.side-body')
    await expect(card(page, 'Lanzador')).toBeVisible()

    await swipe(app, [200, 330], [190, 200], 20)
    await expect.poll(() => body.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(50)
    await expect(page.locator('.marked')).toHaveCount(0)
    // A slow swipe doesn't close the library.
    await swipe(app, [300, 200], [200, 205], 400)
    await expect(sheet).toBeVisible()

    const thumb = card(page, 'Lanzador').locator('.thumb')
    await thumb.scrollIntoViewIfNeeded()
    const box = (await thumb.boundingBox())!
    const finger = { x: box.x + 60, y: box.y + 60 }
    await app.touch([finger])
    await expect(page.locator('.marked')).toHaveText('1 seleccionada')
    await app.touch([])
    await expect(page.locator('.marked')).toHaveText('1 seleccionada')
    await page.getByRole('button', { name: 'Hecho' }).tap()

    await swipe(app, [300, 200], [250, 202], 20)
    await expect(sheet).toHaveCount(0)
    await expect(page.locator('#title')).toBeVisible()
  })
})

import type { FrameLocator, Locator } from '@playwright/test'
import { expect, type Page } from '../harness.ts'
import { button } from './editor.ts'

/** Test steps that give an exercise its pictures: from the board app, from the physical editor, or from a photo. */

export function boardApp(page: Page): FrameLocator {
  return page.frameLocator('iframe[title="VELMAR Tesel"]')
}

export function physicalEditor(page: Page): FrameLocator {
  return page.frameLocator('iframe[title="VELMAR Preparación física"]')
}

/** Presses `opener`, which opens the board app, and waits until it can be drawn on. */
export async function openBoard(opener: Locator): Promise<FrameLocator> {
  await opener.click()
  return untilBoardShown(opener.page())
}

export async function untilBoardShown(page: Page): Promise<FrameLocator> {
  const board = boardApp(page)
  // The board app sets the title last when it takes over what the planner has sent.
  await expect(board.locator('#title')).not.toHaveValue(/^(Pizarra sin título)?$/)
  await expect(board.locator('#splash')).toHaveCount(0)
  return board
}

/** Puts the palette's `tool` on the open board, at each of `places`: metres from the middle of the goal line. */
export async function placeOnBoard(page: Page, tool: string, ...places: [number, number][]): Promise<void> {
  const board = boardApp(page)
  await board.getByLabel('Buscar herramienta').fill(tool)
  await board
    .locator('#tools [data-tool]', { has: board.getByText(tool, { exact: true }) })
    .first()
    .click()
  for (const place of places) {
    const at = await board.locator('#svg').evaluate((svg: SVGSVGElement, [x, y]) => {
      return new DOMPoint(x, y).matrixTransform(svg.getScreenCTM()!).toJSON() as DOMPoint
    }, place)
    await page.mouse.click(at.x, at.y)
  }
  await page.keyboard.press('Enter')
}

export function boardItems(page: Page): Locator {
  return boardApp(page).locator('#gItems [data-id]')
}

export async function saveBoard(page: Page): Promise<void> {
  await boardApp(page).locator('#bSave').click()
  await untilFrameClosed(page)
}

export async function untilFrameClosed(page: Page): Promise<void> {
  await expect(page.locator('.embedded-app')).toHaveCount(0)
}

/** Gives a block without a picture a board with a goalkeeper and three cones. */
export async function drawBoard(block: Locator): Promise<void> {
  const page = block.page()
  await openBoard(button(block, 'Dibujar pizarra'))
  await placeOnBoard(page, 'Portero', [0, 2])
  await placeOnBoard(page, 'Cono', [-4, 8], [0, 8], [4, 8])
  await saveBoard(page)
}

/** Gives a physical block the predefined sheet "Sentadilla". */
export async function pickSheet(block: Locator): Promise<void> {
  const editor = physicalEditor(block.page())
  await button(block, 'Añadir lámina').click()
  await editor.getByRole('tab', { name: /^Predeterminadas/ }).click()
  await editor.getByRole('button', { name: /^Fuerza/ }).click()
  await editor.getByRole('button', { name: /^Sentadilla De lado/ }).click()
  await expect(block.getByAltText('Lámina del ejercicio')).toBeVisible()
}

/** Presses `opener`, and chooses a file when the page asks for one: a green picture of 1280×800, or `bytes`. */
export async function uploadPhoto(opener: Locator, bytes?: Buffer): Promise<void> {
  const page = opener.page()
  const buffer = bytes ?? Buffer.from((await page.evaluate(paintPhoto)).split(',')[1]!, 'base64')
  const choosing = page.waitForEvent('filechooser')
  await opener.click()
  await (await choosing).setFiles({ name: 'foto.png', mimeType: 'image/png', buffer })
}

function paintPhoto(): string {
  const canvas = Object.assign(document.createElement('canvas'), { width: 1280, height: 800 })
  const pen = canvas.getContext('2d')!
  pen.fillStyle = 'seagreen'
  pen.fillRect(0, 0, 1280, 800)
  pen.strokeStyle = 'white'
  pen.lineWidth = 8
  pen.strokeRect(240, 100, 800, 480)
  return canvas.toDataURL()
}

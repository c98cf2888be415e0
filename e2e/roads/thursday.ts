import type { Locator } from '@playwright/test'
import { expectAccessible } from '../accessibility.ts'
import { day } from '../calendar/calendar.ts'
import { addBlock, answer, button, untilEditorShown, write } from '../editing/editor.ts'
import { boardApp, boardItems, openBoard, pickSheet, placeOnBoard, saveBoard } from '../editing/frames.ts'
import { expect, type Page, phoneSideways } from '../harness.ts'

/** The session that a coach plans at home and takes to the pitch. Today is Tuesday, 10 March 2026. */

export const THURSDAY = '2026-03-12'
export const SESSION = 'Tiros y rechaces'

/** Begins the session in an empty slot of the calendar's week. */
export async function startInEmptySlot(page: Page): Promise<void> {
  await button(day(page, THURSDAY), '+ Añadir entrenamiento').click()
  await answer(page, 'Nuevo entrenamiento')
  await untilEditorShown(page)
}

export async function addWarmUp(page: Page): Promise<Locator> {
  const content = { name: 'Movilidad con balón', minutes: 10, text: 'Trote suave entre conos.' }
  const block = await addBlock(page, 'Calentamiento', content)
  await button(block, 'Añadir material').click()
  for (const name of ['Conos', 'Aros']) await button(page.getByRole('dialog'), name).first().click()
  await answer(page, 'Listo')
  return block
}

export async function addSquats(page: Page): Promise<Locator> {
  const block = await addBlock(page, 'Preparación física', { minutes: 15 })
  await pickSheet(block)
  return block
}

/** Adds a complex exercise: its layout and three phases, each drawn on a copy of the previous board. */
export async function addShots(page: Page): Promise<Locator> {
  const block = await addBlock(page, 'Parte principal', { minutes: 25 })
  await button(block, 'Complejo').click()
  const board = await openBoard(button(block, 'Dibujar pizarra'))
  const upright = page.viewportSize()!
  if (upright.width < upright.height) {
    await expect(board.getByRole('heading', { name: 'Gira el móvil para dibujar' })).toBeVisible()
    await page.setViewportSize(phoneSideways.viewport)
  }
  await placeOnBoard(page, 'Portero', [0, 1])
  await placeOnBoard(page, 'Lanzador', [0, 14])
  await placeOnBoard(page, 'Compañero', [12, 12])
  await placeOnBoard(page, 'Cono', [-8, 8], [8, 6])
  await expect(boardItems(page)).toHaveCount(5)
  await expectAccessible(page)

  await addPhase(page, 'Disparo', [0, 14], [0, 1])
  await addPhase(page, 'Pase raso', [0, 14], [12, 12])
  await addPhase(page, 'Disparo', [12, 12], [0, 1])
  await saveBoard(page)
  await page.setViewportSize(upright)
  await write(block, { name: 'Doble tiro' })
  return block
}

async function addPhase(page: Page, line: string, ...ends: [number, number][]): Promise<void> {
  await boardApp(page).getByRole('button', { name: 'Añadir fase' }).click()
  await placeOnBoard(page, line, ...ends)
}

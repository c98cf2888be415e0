import type { Locator } from '@playwright/test'
import { button } from '../controls.ts'
import { card, goTo } from '../library/stock.ts'
import { expect, type Page } from '../planner/planner.ts'

/** A coach's steps in the session editor and the exercise editor. */

type Part = 'Calentamiento' | 'Preparación física' | 'Parte principal' | 'Vuelta a la calma'

export { button }

function editorBar(page: Page): Locator {
  return page.locator('.keb')
}

/** Waits until an editor has replaced the placeholder. */
export async function untilEditorShown(page: Page): Promise<void> {
  await page.locator('.editor-sheet h1').waitFor()
}

/** Begins a new session from the list of sessions. */
export async function newSession(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Nuevo Entrenamiento' }).click()
  await untilEditorShown(page)
}

export async function newExercise(page: Page): Promise<void> {
  await goTo(page, 'Ejercicios')
  await page.getByRole('button', { name: 'Nuevo Ejercicio' }).click()
  await untilEditorShown(page)
}

/** Opens a session or an exercise of the list that is shown. */
export async function openItem(page: Page, name: string): Promise<void> {
  // `hover` waits until nothing covers the card, which `press` doesn't do.
  await card(page, name).hover()
  await card(page, name).press('Enter')
  await untilEditorShown(page)
}

export function blockCards(page: Page): Locator {
  return page.locator('.editor-sheet .block')
}

export function nameField(block: Page | Locator): Locator {
  return block.getByLabel('Nombre del ejercicio (toca para cambiarlo)')
}

export function minutesField(block: Page | Locator): Locator {
  return block.getByLabel('Duración en minutos')
}

export function descriptionField(block: Page | Locator): Locator {
  return block.getByRole('textbox', { name: 'Descripción del ejercicio' })
}

interface BlockContent {
  name?: string
  minutes?: number
  text?: string
}

/** Adds a block to the session and returns its card. */
export async function addBlock(page: Page, part: Part, content: BlockContent = {}): Promise<Locator> {
  await openAddMenu(page)
  await button(page.locator('.add-block'), part).click()
  const section = page.locator('.session-part', { has: page.getByRole('heading', { name: part }) })
  const id = await section.locator('.block').last().getAttribute('data-id')
  const block = page.locator(`.block[data-id="${id}"]`)
  await write(block, content)
  return block
}

/** Opens the list of exercises in the editor's place, to choose one for the session. */
export async function startPick(page: Page): Promise<void> {
  await openAddMenu(page)
  await button(page, 'Desde mis ejercicios').click()
}

async function openAddMenu(page: Page): Promise<void> {
  const toggle = button(page, 'Añadir bloque')
  if ((await toggle.getAttribute('aria-expanded')) === 'false') await toggle.click()
}

/** The name comes last: naming a new exercise of the library saves it, and the other fields should be saved with it. */
export async function write(block: Locator, { name, minutes, text }: BlockContent): Promise<void> {
  if (minutes !== undefined) await minutesField(block).fill(String(minutes))
  if (text !== undefined) await descriptionField(block).fill(text)
  if (name === undefined) return
  const dialog = block.page().getByRole('dialog')
  await nameField(block).click()
  await dialog.getByLabel('Nombre', { exact: true }).fill(name)
  await answer(block.page(), 'Aceptar')
  await expect(dialog).toBeHidden()
}

/** Presses a button of the dialog that is open. */
export async function answer(page: Page, choice: string): Promise<void> {
  await button(page.getByRole('dialog'), choice).click()
}

export async function chooseOption(page: Page, entry: string): Promise<void> {
  await button(page, 'Más opciones').click()
  await page.getByRole('menuitem', { name: entry }).click()
}

/** Saves the open session or exercise. A session that was never saved before needs a `name`. */
export async function save(page: Page, name?: string): Promise<void> {
  await button(editorBar(page), 'Guardar').click()
  if (name !== undefined) {
    await page.getByRole('dialog').getByLabel('Nombre', { exact: true }).fill(name)
    await answer(page, 'Guardar')
    await expect(page.getByRole('heading', { name: 'Nombre del entrenamiento' })).toBeHidden()
  }
  await expectSaved(page)
}

export async function expectSaved(page: Page): Promise<void> {
  await expect(page.locator('.editor-save')).toHaveText('Guardado')
}

/** Leaves either editor. If there are unsaved changes, `choice` answers the question about them. */
export async function leave(page: Page, choice?: 'Guardar' | 'Descartar'): Promise<void> {
  await page.locator('.editor-leave').click()
  if (choice) await answer(page, choice)
  await expect(page.locator('.editor')).toHaveCount(0)
}

export async function middleOf(thing: Locator): Promise<{ x: number; y: number }> {
  const { x, y, width, height } = (await thing.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

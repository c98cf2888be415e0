import type { FrameLocator, Locator, Page } from '@playwright/test'
import { stepBack } from '../history.ts'
import { test as alone, expect } from './app.ts'
import { test as embedded } from './planner.ts'

/** Opens layers of the editor and of the library, and checks that each step back closes only the top one. */
async function backThroughAll(editor: Page | FrameLocator, back: () => Promise<void>) {
  const button = (name: string | RegExp) =>
    editor.getByRole('button', { name, exact: typeof name === 'string' })
  const dialog = (name: string) => editor.getByRole('dialog', { name })
  async function closes(top: Locator, under: Locator) {
    await expect(top).toBeVisible()
    await back()
    await expect(top).toBeHidden()
    await expect(under).toBeVisible()
  }

  await button('+ Nueva Lámina').click()
  const stage = editor.getByLabel('Dibujo de la lámina')
  await button('Zancada').click()
  await button('Más opciones').click()
  await button(/Descargar imagen PNG/).click()
  await button('Descargar PNG').click()
  await closes(dialog('Imagen de la lámina'), dialog('Descargar imagen'))
  await closes(dialog('Descargar imagen'), stage)
  const tools = button('Mostrar las herramientas')
  if (await tools.isVisible()) await tools.click()
  await button('Ajustes de vista').click()
  await closes(dialog('Ajustes de vista'), stage)
  await button('Buscar').click()
  await closes(button('Cerrar búsqueda'), stage)
  // Back puts away the active tool: the pen, and equipment that waits to be placed.
  await button('Mostrar las herramientas').click()
  await button('Boli de flechas').click()
  await closes(editor.getByRole('group', { name: 'Tipo de flecha' }), stage)
  await editor.getByRole('tab', { name: 'Material' }).click()
  await button('Cono').click()
  await closes(editor.getByRole('button', { name: 'Cono', pressed: true }), stage)

  const question = dialog('¿Salir sin guardar?')
  await back()
  await closes(question, stage)
  // A picture that is ready late opens over the question, and back closes the picture first.
  await button('Más opciones').click()
  await button(/Descargar imagen PNG/).click()
  await editor.locator('body').evaluate(body => {
    for (const press of ['download', 'home']) body.querySelector<HTMLElement>(`[data-do=${press}]`)!.click()
  })
  await closes(dialog('Imagen de la lámina'), question)
  await button('Salir sin guardar').click()

  await editor.getByRole('tab', { name: /^Predeterminadas/ }).click()
  await button(/^Fuerza/).click()
  const group = editor.getByRole('heading', { name: 'Fuerza' })
  // The first card needs no scrolling, which would close its menu.
  await button(/^Elevación de talones/).click({ button: 'right' })
  await closes(dialog('Opciones de la lámina'), group)
  await closes(group, button(/^Fuerza/))
}

alone('back closes what lies on top, and then leaves the page', async ({ app: _, page }) => {
  const before = page.url()
  await page.goto('fisico/?otra')
  // The page adds no history entry before the first touch: Safari's back would skip it and leave the page.
  await page.getByRole('button', { name: '+ Nueva Lámina' }).waitFor()
  expect(await page.evaluate(() => history.state)).toBeNull()
  await backThroughAll(page, () => stepBack(page))
  await stepBack(page)
  await expect(page).toHaveURL(before)
})

embedded('back in the planner closes what lies on top in the editor, then the frame', async ({ planner }) => {
  const back = () => planner.say({ type: 'back' })
  await backThroughAll(planner.editor, back)
  expect(await planner.sentTypes()).toEqual(['ready'])
  await back()
  await expect.poll(() => planner.sentTypes()).toEqual(['ready', 'close'])
})

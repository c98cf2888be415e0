import type { BrowserContext } from '@playwright/test'
import { sample } from '../../fisico/engine/sheet.ts'
import { App, expect, test } from './app.ts'

const resumeButton = (app: App) => app.button('Seguir con la lámina sin guardar')

async function openIn(context: BrowserContext): Promise<App> {
  const page = await context.newPage()
  await page.goto('fisico/')
  const app = new App(page)
  await app.tab(/^Mis láminas/).waitFor()
  return app
}

test('each window keeps its own unsaved sheet, also when it is closed', async ({ app, page, context }) => {
  const open = () => openIn(context)
  async function draw(app: App, name: string) {
    await app.newSheet()
    await app.nameField.fill(name)
    await app.sheet()
  }

  await draw(app, 'Una')
  const other = await open()
  await expect(resumeButton(other)).toBeHidden()
  await draw(other, 'Otra')
  for (const [window, name] of [
    [app, 'Una'],
    [other, 'Otra'],
  ] as const) {
    await window.page.reload()
    await resumeButton(window).click()
    await expect(window.nameField).toHaveValue(name)
  }
  await page.close()
  await other.page.close()

  // New windows offer both unsaved sheets, one after the other. "+ Nueva Lámina" asks before it replaces one.
  const next = await open()
  await next.button('+ Nueva Lámina').click()
  await next.button('Seguir con ella').click()
  const first = await next.nameField.inputValue()
  await next.button('Guardar').click()
  await next.expectToast('Guardado en Mis láminas')
  await next.page.close()
  const last = await open()
  await resumeButton(last).click()
  expect([first, await last.nameField.inputValue()].sort()).toEqual(['Otra', 'Una'])

  // A new sheet on which nothing was drawn isn't offered again.
  await last.page.reload()
  await last.newSheet()
  await expect(last.nameField).toHaveValue('')
  await last.sheet()
  await last.page.close()
  await expect(resumeButton(await open())).toBeHidden()
})

test('a sheet that another window has changed meanwhile is saved as a copy, also after a restart', async ({
  app,
  context,
}) => {
  const edit = async (app: App) => {
    await app.page.locator('.card', { hasText: 'Marta' }).click({ button: 'right' })
    await app.button('Editar').click()
  }
  await app.newSheet()
  await app.nameField.fill('Marta')
  await app.button('Guardar').click()
  await app.button('Volver a la lista').click()
  const other = await openIn(context)
  await edit(other)
  await edit(app)
  await app.pressTile('Posturas', 'Plancha')
  await app.button('Guardar').click()
  await app.expectToast('Guardado en Mis láminas')

  await other.pressTile('Posturas', 'Sentadilla')
  const { frames } = await other.sheet()
  await other.page.close()
  const next = await openIn(context)
  await resumeButton(next).click()
  await next.button('Guardar').click()
  await next.expectToast('Guardada como «Marta (copia)»: la otra se cambió en otra ventana')
  await expect(next.nameField).toHaveValue('Marta (copia)')
  // From now on, the copy itself is saved, and no further one is made.
  await next.pressTile('Posturas', 'De pie')
  await next.button('Guardar').click()
  await next.expectToast('Guardado en Mis láminas')
  await next.button('Deshacer').click()
  await next.button('Guardar').click()
  expect(await next.library()).toMatchObject([{ nombre: 'Marta (copia)', frames }, { nombre: 'Marta' }])
})

test.describe('with a sheet that an earlier version of the app left unsaved', () => {
  test.use({ stored: { 'velmar-fisico-draft': { ...sample(), sample: false, nombre: 'De antes' } } })

  test('one window can go on with it, and a second one does not offer it again', async ({ app, context }) => {
    await resumeButton(app).click()
    await expect(app.nameField).toHaveValue('De antes')
    await expect(resumeButton(await openIn(context))).toBeHidden()
  })
})

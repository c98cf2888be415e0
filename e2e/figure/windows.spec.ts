import { App, expect, type Page, test } from './app.ts'

test('each window keeps its own unsaved sheet, also when it is closed', async ({ app, page, context }) => {
  const resume = (app: App) => app.button('Seguir con la lámina sin guardar')
  async function draw(app: App, name: string) {
    await app.newSheet()
    await app.name.fill(name)
    await app.sheet()
  }
  async function open(): Promise<App> {
    const other: Page = await context.newPage()
    await other.goto('fisico/')
    const next = new App(other)
    await next.tab(/^Mis láminas/).waitFor()
    return next
  }

  await draw(app, 'Una')
  const other = await open()
  await expect(resume(other)).toBeHidden()
  await draw(other, 'Otra')
  for (const [window, name] of [
    [app, 'Una'],
    [other, 'Otra'],
  ] as const) {
    await window.page.reload()
    await resume(window).click()
    await expect(window.name).toHaveValue(name)
  }
  await page.close()
  await other.page.close()

  // One after the other comes back, and another sheet takes no one's place unasked.
  const next = await open()
  await next.button('+ Nueva Lámina').click()
  await next.button('Seguir con ella').click()
  const first = await next.name.inputValue()
  await next.button('Guardar').click()
  await next.toast('Guardado en Mis láminas')
  await next.page.close()
  const last = await open()
  await resume(last).click()
  expect([first, await last.name.inputValue()].sort()).toEqual(['Otra', 'Una'])

  await last.page.reload()
  await last.newSheet()
  await expect(last.name).toHaveValue('')
  await last.sheet()
  await last.page.close()
  await expect(resume(await open())).toBeHidden()
})

import { expect, openApp, type Page, place, storedBoards, test } from './app.ts'
import { Coach } from './editor.ts'

test('two windows share one library, and neither saves an older board over a newer one', async ({
  app,
  page,
  context,
}) => {
  const saved = (page: Page) => expect(page.locator('#toast')).toHaveText('Guardada en Mis pizarras')
  const open = async () => (await storedBoards(page)).find(({ title }) => title === 'Salidas')
  await page.fill('#title', 'Salidas')
  await place(app, 'tok:pl', [[-12, 4]])
  await page.keyboard.press('Control+s')
  await saved(page)
  const other = await context.newPage()
  await openApp(other)
  const before = (await open())!.items.length

  await page.bringToFront()
  await place(app, 'tok:pl', [[-14, 6]])
  await page.keyboard.press('Control+s')
  await expect.poll(async () => (await open())!.items.length).toBe(before + 1)
  await other.bringToFront()
  await place(new Coach(other), 'tok:pl', [[-10, 8]])
  await other.keyboard.press('Control+s')
  await saved(other)
  expect((await open())!.items).toHaveLength(before + 2)
})

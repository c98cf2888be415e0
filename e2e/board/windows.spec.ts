import type { BrowserContext } from '@playwright/test'
import { stepBack } from '../history.ts'
import { expect, onStage, openApp, type Page, placeItems, storedBoards, test, untilStarted } from './app.ts'
import { Coach } from './editor.ts'

test('two windows share one library, and neither saves an older board over a newer one', async ({
  app,
  page,
  context,
}) => {
  const expectSaved = (page: Page) => expect(page.locator('#toast')).toHaveText('Guardada en Mis pizarras')
  const storedBoard = async () => (await storedBoards(page)).find(({ title }) => title === 'Salidas')
  const switchView = async (page: Page, view: string) => {
    await page.click('#bView')
    await page.click(`[data-v=${view}]`)
  }
  await page.fill('#title', 'Salidas')
  await placeItems(app, 'tok:pl', [[-12, 4]])
  await page.keyboard.press('Control+s')
  await expectSaved(page)
  const other = await context.newPage()
  await openApp(other)
  const before = (await storedBoard())!.items.length

  await page.bringToFront()
  await switchView(page, 'medio')
  await placeItems(app, 'tok:pl', [[-14, 6]])
  await page.keyboard.press('Control+s')
  await expect.poll(async () => (await storedBoard())!.items.length).toBe(before + 1)
  await other.bringToFront()
  await switchView(other, 'area')
  await placeItems(new Coach(other), 'tok:pl', [[-10, 8]])
  await other.keyboard.press('Control+s')
  await expectSaved(other)
  expect((await storedBoard())!.items).toHaveLength(before + 2)
})

test('the unsaved boards of two windows come back after both were closed', async ({ page, context }) => {
  const title = (page: Page) => page.locator('#title')
  const drawUnsaved = async (page: Page, name: string) => {
    await page.fill('#title', name)
    await placeItems(new Coach(page), 'tok:pl', [[-14, 6]])
    // Unsaved changes are stored on the device a moment later.
    await page.waitForTimeout(600)
  }
  const other = await context.newPage()
  await openApp(page)
  await openApp(other)
  await drawUnsaved(page, 'Una')
  const count = await onStage(page).count()
  await other.click('#bBoards')
  await other.getByRole('button', { name: 'Nueva pizarra', exact: true }).click()
  await drawUnsaved(other, 'Otra')

  await page.reload()
  await untilStarted(page)
  await expect(title(page)).toHaveValue('Una')
  await expect(onStage(page)).toHaveCount(count)
  await other.close()
  await page.close()

  const names = await atNextStarts(context, next => title(next).inputValue())
  expect(names.sort()).toEqual(['Otra', 'Una'])
})

test('one board, drawn on in two windows and saved in one, keeps both drawings', async ({
  app,
  page,
  context,
}) => {
  const savedItemCount = async (page: Page) =>
    (await storedBoards(page)).find(({ title }) => title === 'Salidas')?.items.length
  const save = async (page: Page) => {
    await page.keyboard.press('Control+s')
    await expect(page.locator('#toast')).toHaveText('Guardada en Mis pizarras')
    await expect(page.locator('#bSave .dot')).toHaveCount(0)
  }
  await page.fill('#title', 'Salidas')
  await placeItems(app, 'tok:pl', [[-12, 4]])
  await page.waitForTimeout(600)
  const count = await onStage(page).count()

  // Another window opens the same unsaved drawing, and finishes it.
  const other = await context.newPage()
  await openApp(other)
  await expect(onStage(other)).toHaveCount(count)
  await placeItems(new Coach(other), 'tok:pl', [[-10, 8]])
  await save(other)
  await page.bringToFront()
  await expect(onStage(page)).toHaveCount(count + 1)
  await save(page)
  expect(await savedItemCount(page)).toBe(count + 1)

  // The coach goes on drawing in both windows, and each keeps its own drawing.
  await placeItems(app, 'tok:pl', [[-14, 6]])
  await other.bringToFront()
  await placeItems(new Coach(other), 'tok:pl', [
    [-14, 8],
    [-14, 10],
  ])
  await save(other)
  await page.bringToFront()
  await page.waitForTimeout(600)
  await other.close()
  await page.close()
  const next = await context.newPage()
  await openApp(next)
  // What was drawn in the first window, and never saved, comes back as a copy of the board.
  await expect(next.locator('#title')).toHaveValue('Salidas (copia)')
  await expect(onStage(next)).toHaveCount(count + 2)
  expect(await savedItemCount(next)).toBe(count + 3)
})

test('one board, drawn on in two windows and saved in none, comes back with both drawings', async ({
  app,
  page,
  context,
}) => {
  const drawOn = async (app: Coach, ...spots: [number, number][]) => {
    await app.page.bringToFront()
    await placeItems(app, 'tok:pl', spots)
    await app.page.waitForTimeout(600)
    return onStage(app.page).count()
  }
  await drawOn(app, [-12, 4])
  const other = new Coach(await context.newPage())
  await openApp(other.page)
  const theirs = await drawOn(other, [-10, 8], [-10, 10])
  const ours = await drawOn(app, [-14, 6])
  await other.page.reload()
  await untilStarted(other.page)
  await expect(onStage(other.page)).toHaveCount(theirs)
  await other.page.close()
  await page.close()

  const counts = await atNextStarts(context, next => onStage(next).count())
  expect(counts.sort()).toEqual([ours, theirs].sort())
})

/** What `look` sees at the next two starts: each brings back one unsaved drawing, which is then saved. */
async function atNextStarts<T>(context: BrowserContext, look: (page: Page) => Promise<T>): Promise<T[]> {
  const seen: T[] = []
  for (let start = 0; start < 2; start++) {
    const next = await context.newPage()
    await openApp(next)
    await expect(next.locator('#bSave .dot')).toBeVisible()
    seen.push(await look(next))
    await next.keyboard.press('Control+s')
    const asBoard = next.getByRole('button', { name: 'Como pizarra' })
    await expect(next.locator('#toast.show').or(asBoard)).toBeVisible()
    if (await asBoard.isVisible()) await asBoard.click()
    await expect(next.locator('#bSave .dot')).toHaveCount(0)
    await next.close()
  }
  return seen
}

test('"back" still works in a window that could not be closed on leaving the app', async ({
  app: _,
  page,
  context,
}) => {
  await context.addInitScript(() => {
    window.close = () => {
      window.name = 'stays'
    }
  })
  const opening = context.waitForEvent('page')
  await page.evaluate(() => void window.open(location.href, '_blank', 'noopener'))
  const board = await opening
  await untilStarted(board)
  const dialog = board.getByRole('dialog', { name: 'Exportar pizarra' })
  const closeByBack = async () => {
    await board.click('#bExport')
    await expect(dialog).toBeVisible()
    await stepBack(board)
    await expect(dialog).toBeHidden()
  }
  await closeByBack()
  await stepBack(board)
  await expect(board.locator('#toast')).toHaveText('Vuelve a pulsar atrás para salir')
  await stepBack(board)
  await expect.poll(() => board.evaluate(() => window.name)).toBe('stays')
  await closeByBack()
})

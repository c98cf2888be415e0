import { expect } from '../harness.ts'
import { addLoseStorage } from '../lost-storage.ts'
import { test } from './model.ts'

test('a change is kept even if the app is hidden or reloaded right after it', async ({ modelPage: page }) => {
  await page.evaluate(async () => {
    await model.boardStore.open()
    model.boardContext.board = {
      id: 'b',
      title: 'Sin guardar',
      view: 'area',
      items: [],
      legend: true,
      created: 0,
      updated: 0,
    }
    model.pushUndo()
    model.boardContext.board.legend = false
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  // The timer alone would write the draft only after 300 ms.
  await page.waitForTimeout(150)
  await page.reload()
  const draft = () =>
    page.evaluate(async () => {
      await model.boardStore.open()
      return model.readDraft()
    })
  expect(await draft()).toMatchObject({ dirty: true, board: { title: 'Sin guardar', legend: false } })

  await page.evaluate(async () => {
    model.boardContext.board = (await model.readDraft())!.board
    model.pushUndo()
    model.boardContext.board.title = 'Hasta el final'
    // Browsers may drop what a page writes in its last moment: here, all that comes after `beforeunload`.
    const put = () => Promise.reject(new Error('Dropped'))
    addEventListener('beforeunload', () => Object.assign(IDBObjectStore.prototype, { put }))
  })
  await page.reload()
  expect(await draft()).toMatchObject({ board: { title: 'Hasta el final' } })

  // Boards that were deleted just before a reload don't come back.
  await page.evaluate(async () => {
    const { boardStore, boardContext } = model
    const ids = Array.from({ length: 50 }, (_, i) => `b${i}`)
    const thumb = 'A'.repeat(30_000)
    await Promise.all(ids.map(id => boardStore.put({ ...boardContext.board!, id, thumb })))
    for (const id of ids) void boardStore.del(id)
    await new Promise(resolve => setTimeout(resolve))
    // The page is busy until it is reloaded: a deletion that needed another step of its code would stay unfinished.
    for (const end = performance.now() + 500; performance.now() < end; );
  })
  await page.reload()
  const left = await page.evaluate(async () => {
    await model.boardStore.open()
    return model.boardStore.all()
  })
  expect(left).toEqual([])
})

test('a page that has lost its database in the background can still store the draft', async ({
  context,
  modelPage: page,
}) => {
  await addLoseStorage(context)
  await page.reload()
  await page.evaluate(async () => {
    await model.boardStore.open()
    loseStorage()
    await model.boardStore.set('draft', { dirty: true })
  })
  await page.reload()
  const draft = await page.evaluate(async () => {
    await model.boardStore.open()
    return model.boardStore.get('draft')
  })
  expect(draft).toEqual({ dirty: true })
})

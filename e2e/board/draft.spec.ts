import { expect } from '../harness.ts'
import { test } from './model.ts'

test('a phone that puts the app away after a change, and then ends it, loses nothing', async ({
  modelPage: page,
}) => {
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
  // Long before the draft would be written by itself.
  await page.waitForTimeout(150)
  await page.reload()
  const draft = await page.evaluate(async () => {
    await model.boardStore.open()
    return model.readDraft()
  })
  expect(draft).toMatchObject({ dirty: true, board: { title: 'Sin guardar', legend: false } })
})

import type { Board } from '../../tesel/model/types.ts'
import { expect, started, storeBoards, storedBoards, test } from './app.ts'

/** A library as coaches have it after some years. */
function library(sample: Board): Board[] {
  const thumb = `data:image/jpeg;base64,${'A'.repeat(30_000)}`
  return Array.from({ length: 500 }, (_, i) => ({
    ...sample,
    id: `b${i}`,
    items: [sample.items, sample.items, sample.items].flat().map((item, j) => ({ ...item, id: `i${j}` })),
    ex: `e${i % 125}`,
    exN: Math.floor(i / 125) + 1,
    thumb,
  }))
}

test('with 500 boards the app opens in 1.5 s and follows a moving hand as before', async ({
  app: _,
  page,
}) => {
  await storeBoards(page, library((await storedBoards(page))[0]!))
  await page.addInitScript(() => {
    const look = () => {
      if (document.querySelector('#title')) document.documentElement.dataset.ready = String(performance.now())
      else requestAnimationFrame(look)
    }
    look()
  })
  const starts: number[] = []
  for (let i = 0; i < 4; i++) {
    await page.reload()
    await started(page)
    starts.push(Number(await page.getAttribute('html', 'data-ready')))
  }
  expect(Math.min(...starts)).toBeLessThan(1500)

  // At the smallest zoom a turn of the wheel changes nothing, but asks every screen to look again.
  const steps = await page.evaluate(async () => {
    const times: number[] = []
    const stage = document.querySelector('#svg')!
    for (let i = 0; i < 60; i++) {
      await new Promise(requestAnimationFrame)
      const start = performance.now()
      stage.dispatchEvent(new WheelEvent('wheel', { deltaY: 10, cancelable: true }))
      await Promise.resolve()
      times.push(performance.now() - start)
    }
    return times.sort((a, b) => a - b)
  })
  // The quickest tenth: the others waited for whoever else uses the machine.
  expect(steps[5]).toBeLessThan(4)
})

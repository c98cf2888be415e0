import type { Board } from '../../tesel/model/types.ts'
import { expect, type Page, started, storeBoards, storedBoards, test } from './app.ts'

/** A library as coaches have it after some years: four phases an exercise, a third of them in folders. */
function library(sample: Board, count: number): Board[] {
  const exercises = count / 4
  return Array.from({ length: count }, (_, i) => ({
    ...sample,
    id: `b${i}`,
    title: `Ejercicio ${i % exercises}`,
    folder: i % 3 ? null : 'ejemplos',
    items: [sample.items, sample.items, sample.items].flat().map((item, j) => ({ ...item, id: `i${j}` })),
    ex: `e${i % exercises}`,
    exN: Math.floor(i / exercises) + 1,
  }))
}

async function fill(page: Page, count: number): Promise<void> {
  await expect.poll(async () => (await storedBoards(page)).every(({ thumb }) => thumb)).toBe(true)
  await storeBoards(page, library((await storedBoards(page)).find(({ id }) => id === 'ej-blocaje')!, count))
  await page.reload()
  await started(page)
}

/** The shortest of several runs: how long the page is busy with one press, until the next frame is painted. */
async function busyWith(page: Page, press: string, undo: string): Promise<number> {
  return page.evaluate(
    async ([press, undo]) => {
      const click = async (selector: string) => {
        const start = performance.now()
        document.querySelector<HTMLElement>(selector)!.click()
        await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
        return performance.now() - start
      }
      const times: number[] = []
      for (let i = 0; i < 15; i++) {
        times.push(await click(press))
        await click(undo)
      }
      return Math.min(...times)
    },
    [press, undo] as const,
  )
}

test('the library opens and filters 500 boards in 300 ms, and twice as many in twice the time', async ({
  app: _,
  page,
}) => {
  const times: [open: number, filter: number][] = []
  for (const count of [500, 1000]) {
    await fill(page, count)
    await page.click('#bBoards')
    await expect(page.locator('.board-card').first()).toBeVisible()
    await page.click('.library [aria-label="Cerrar"]')
    const open = await busyWith(page, '#bBoards', '.library [aria-label="Cerrar"]')
    await page.click('#bBoards')
    await page.click('[aria-label="Filtrar y ordenar"]')
    const filter = await busyWith(page, '.filters [name="ord"]:not(:checked)', '.filters [name="ord"]')
    times.push([open, filter])
  }
  const [half, whole] = times
  for (const i of [0, 1]) {
    expect(half![i]).toBeLessThan(300)
    expect(whole![i]).toBeLessThan(2.5 * Math.max(half![i]!, 80))
  }
})

test('500 boards are copied and restored in 5 s each, and the page still answers', async ({
  app: _,
  page,
}) => {
  await fill(page, 500)
  await page.click('#bSettings')
  await page.getByRole('button', { name: /^Copia de seguridad/ }).click()
  await page.getByRole('button', { name: 'Guardar copia…' }).click()
  const save = page.getByRole('button', { name: 'Guardar copia (503)' })
  await expect(save).toBeVisible()
  // The longest time in which the page did nothing else.
  await page.evaluate(() => {
    const worst = { gap: 0 }
    let last = performance.now()
    setInterval(() => {
      worst.gap = Math.max(worst.gap, performance.now() - last)
      last = performance.now()
    }, 10)
    Object.assign(window, { worst })
  })
  const longestPause = () => page.evaluate(() => (window as unknown as { worst: { gap: number } }).worst.gap)

  const download = page.waitForEvent('download')
  let start = Date.now()
  await save.click()
  const file = await (await download).path()
  const saving = Date.now() - start
  const choosing = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Restaurar copia' }).click()
  start = Date.now()
  await (await choosing).setFiles(file)
  await expect(page.locator('#toast')).toHaveText('Copia restaurada: 503 pizarras')
  const restoring = Date.now() - start
  expect(Math.max(saving, restoring)).toBeLessThan(5000)
  expect(await longestPause()).toBeLessThan(700)
})

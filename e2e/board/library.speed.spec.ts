import { readFile, writeFile } from 'node:fs/promises'
import { expectUnder, expectUsuallyUnder } from '../speed.ts'
import { workOf, workUntilShown } from '../work.ts'
import { expect, type Page, test, untilStarted } from './app.ts'

/**
 * Puts `count` boards on the device, as many as coaches have after some years. They are crowded copies of an example, four
 * to an exercise, and a third of them are in a folder.
 */
async function fillLibrary(page: Page, count: number): Promise<void> {
  await page.evaluate(
    count =>
      new Promise<void>(resolve => {
        const opening = indexedDB.open('velmar-tesel')
        opening.onsuccess = () => {
          const writing = opening.result.transaction('boards', 'readwrite')
          const boards = writing.objectStore('boards')
          const reading = boards.get('ej-blocaje')
          reading.onsuccess = () => {
            const sample = reading.result
            const items = [1, 2, 3].flatMap(copy =>
              sample.items.map((item: { id: string }) => ({ ...item, id: `${item.id}-${copy}` })),
            )
            const thumb = `data:image/jpeg;base64,${'A'.repeat(30_000)}`
            const exercises = count / 4
            for (let i = 0; i < count; i++) {
              const place = {
                id: `b${i}`,
                example: false,
                ex: `e${i % exercises}`,
                exN: Math.floor(i / exercises) + 1,
              }
              const title = `Ejercicio ${i % exercises}`
              boards.put({ ...sample, ...place, title, folder: i % 3 ? null : 'ejemplos', items, thumb })
            }
          }
          writing.oncomplete = () => {
            opening.result.close()
            resolve()
          }
        }
      }),
    count,
  )
}

/** How long a start takes until the board can be used. */
async function startTime(page: Page): Promise<number> {
  await page.reload()
  await untilStarted(page)
  return Number(await page.getAttribute('html', 'data-ready'))
}

/** How long the page works on a press. */
function workOfPress(page: Page, selector: string): Promise<number> {
  return workUntilShown(page, () =>
    page.evaluate(selector => document.querySelector<HTMLElement>(selector)!.click(), selector),
  )
}

test('hundreds of boards hold up neither the start, nor the pointer, nor the library, nor a backup', async ({
  app: _,
  page,
}) => {
  await page.addInitScript(() => {
    const look = () => {
      if (document.querySelector('#title')) document.documentElement.dataset.ready = String(performance.now())
      else requestAnimationFrame(look)
    }
    look()
  })
  // Shows how busy the machine is: the limits for starts and backups grow with this time.
  const alone = await startTime(page)
  await fillLibrary(page, 500)
  await expectUsuallyUnder(async () => [
    ['a start with 500 boards', await startTime(page), Math.max(1500, 1.5 * alone)],
  ])

  // At the smallest zoom a turn of the wheel changes nothing, but has every component that reads the board rendered again.
  const workOfTurn = async () => {
    const turns = 10
    const work = await workOf(page, () =>
      page.evaluate(async turns => {
        for (let i = 0; i < turns; i++) {
          const turn = new WheelEvent('wheel', { deltaY: 10, cancelable: true })
          document.querySelector('#svg')!.dispatchEvent(turn)
          await new Promise(requestAnimationFrame)
        }
      }, turns),
    )
    return work / turns
  }
  await expectUsuallyUnder(async () => [['a turn of the wheel', await workOfTurn(), 4]])

  const { saving, restoring, pause } = await backUpAndRestore(page)
  expectUnder('saving or restoring a copy', Math.max(saving, restoring), Math.max(5000, 10 * alone))
  expectUnder('the longest pause meanwhile', pause, Math.max(700, (saving + restoring) / 4))

  // A library of 500 boards opens in 80 ms; one of twice the size may take 2.5 times as long.
  await fillLibrary(page, 1000)
  await startTime(page)
  await page.click('#bBoards')
  await expect(page.locator('.board-card').first()).toBeVisible()
  const openAgain = async () => {
    await workOfPress(page, '.library [title="Cerrar"]')
    return workOfPress(page, '#bBoards')
  }
  await expectUsuallyUnder(async () => [['opening a library of 1,000', await openAgain(), 200]])
  await workOfPress(page, '[title="Filtrar y ordenar"]')
  await expectUsuallyUnder(async () => [
    ['sorting it', await workOfPress(page, '.filters [name="ord"]:not(:checked)'), 200],
  ])
})

/** Saves all boards to a file and restores them; `pause` is the longest time for which that blocked the page. */
async function backUpAndRestore(page: Page): Promise<{ saving: number; restoring: number; pause: number }> {
  await page.click('#bSettings')
  await page.getByRole('button', { name: /^Copia de seguridad/ }).click()
  await page.getByRole('button', { name: 'Guardar copia…' }).click()
  const save = page.getByRole('button', { name: 'Guardar copia (503)' })
  await expect(save).toBeVisible()
  const pause = await page.evaluateHandle(() => {
    const pause = { longest: 0 }
    let last = performance.now()
    setInterval(() => {
      pause.longest = Math.max(pause.longest, performance.now() - last)
      last = performance.now()
    }, 10)
    return pause
  })
  const download = page.waitForEvent('download')
  let begun = Date.now()
  await save.click()
  const file = await (await download).path()
  const saving = Date.now() - begun
  // Boards with changed times make restoring slower: each is compared with the stored one that it replaces.
  await writeFile(file, (await readFile(file, 'utf8')).replaceAll('"updated":', '"updated":1'))
  const choosing = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Restaurar copia' }).click()
  begun = Date.now()
  await (await choosing).setFiles(file)
  await expect(page.locator('#toast')).toHaveText('Copia restaurada: 503 pizarras')
  return { saving, restoring: Date.now() - begun, pause: (await pause.jsonValue()).longest }
}

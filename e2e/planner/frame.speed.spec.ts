import { expectUnder, expectUsuallyUnder } from '../speed.ts'
import { workOf } from '../work.ts'
import { expect, type Page, test } from './planner.ts'

/** How long the page works, at most, on one of several inputs and on what follows from it. */
async function mostWork(page: Page, inputs: (() => Promise<void>)[]): Promise<number> {
  const times: number[] = []
  for (const input of inputs) {
    const work = workOf(page, async () => {
      await input()
      await page.waitForTimeout(100)
    })
    times.push(await work)
  }
  return Math.max(...times)
}

test('a thousand sessions and two hundred folders slow nobody down', async ({ page, planner, cloud }) => {
  for (let i = 0; i < 1000; i++)
    cloud.write(`${planner.luis}/saved/t${i}`, { name: `Sesión ${i}`, savedAt: i, count: 6, cx: 0, tmin: {} })
  const folder = (_: unknown, i: number) => ({ id: `f${i}`, name: `Carpeta ${i}` })
  cloud.write(`${planner.luis}/opts/lists`, { fold: { tr: Array.from({ length: 200 }, folder), ex: [] } })

  await planner.enter(page, 'luis')
  await expect(page.locator('#khn')).toHaveText('1000')

  // From the second time on the device knows them: after the greeting's second they come within one and a half more.
  const enterAgain = async () => {
    await page.reload()
    await page.locator('.loading-overlay').waitFor()
    await page.locator('.loading-overlay').waitFor({ state: 'detached' })
  }
  expectUnder('entering again', await mostWork(page, [enterAgain]), 1500)
  await page.locator('#spl').waitFor({ state: 'detached' })

  await page.getByRole('searchbox').focus()
  const keys = [...'salida'].map(key => () => page.keyboard.press(key))
  expectUnder('a key in the search', await mostWork(page, keys), 50)
  await page.getByRole('button', { name: 'Mostrar las carpetas de Entrenamientos' }).focus()
  const unfold = async () => {
    const work = await mostWork(page, [() => page.keyboard.press('Enter')])
    await page.keyboard.press('Enter')
    return work
  }
  await expectUsuallyUnder(async () => [['unfolding 200 folders', await unfold(), 50]])
})

import { expectUsuallyUnder } from '../speed.ts'
import { workOf } from '../work.ts'
import { expect, type Page, test } from './planner.ts'

/** How long the page works on an input and on what follows from it. */
function workAfter(page: Page, input: () => Promise<void>): Promise<number> {
  return workOf(page, async () => {
    await input()
    await page.waitForTimeout(100)
  })
}

test('a thousand sessions and two hundred folders slow nobody down', async ({ page, planner, cloud }) => {
  for (let i = 0; i < 1000; i++)
    cloud.write(`${planner.luisTree}/saved/t${i}`, {
      name: `Sesión ${i}`,
      savedAt: i,
      count: 6,
      cx: 0,
      tmin: {},
    })
  const folder = (_: unknown, i: number) => ({ id: `f${i}`, name: `Carpeta ${i}` })
  cloud.write(`${planner.luisTree}/opts/lists`, { fold: { tr: Array.from({ length: 200 }, folder), ex: [] } })

  await planner.enter(page, 'luis')
  await expect(page.locator('#khn')).toHaveText('1000')

  // This time the device has a copy of the sessions, so entering may take at most 1.5 s of work.
  const enterAgain = async () => {
    await page.reload()
    await page.locator('.loading-overlay').waitFor()
    await page.locator('.loading-overlay').waitFor({ state: 'detached' })
  }
  await expectUsuallyUnder(async () => [['entering again', await workAfter(page, enterAgain), 1500]])
  await page.locator('#spl').waitFor({ state: 'detached' })

  await page.getByRole('searchbox').focus()
  const keys = [...'salid']
  const type = () => page.keyboard.press(keys.shift()!)
  await expectUsuallyUnder(async () => [['a key in the search', await workAfter(page, type), 50]])
  await page.getByRole('button', { name: 'Mostrar las carpetas de Entrenamientos' }).focus()
  const unfold = async () => {
    const work = await workAfter(page, () => page.keyboard.press('Enter'))
    await page.keyboard.press('Enter')
    return work
  }
  await expectUsuallyUnder(async () => [['unfolding 200 folders', await unfold(), 50]])
})

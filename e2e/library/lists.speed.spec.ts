import { expect, type Page, type Planner, phone, test } from '../planner/planner.ts'
import { expectUsuallyUnder, medianOfTries } from '../speed.ts'
import { workUntilShown } from '../work.ts'
import { goTo } from './stock.ts'
import { stockYears } from './years.ts'

const LISTS = ['Ejercicios', 'Entrenamientos']

/**
 * The most work that one key causes, while a word that matches a fifth of the list is typed and deleted again. Callers
 * take the median of five tries: in one or two, the page may also be busy subscribing to changes of the list.
 */
async function costliestKey(page: Page): Promise<number> {
  await page.getByRole('searchbox').focus()
  const work: number[] = []
  for (const key of [...'sal', ...Array(3).fill('Backspace')])
    work.push(await workUntilShown(page, () => page.keyboard.press(key)))
  // Cards below the screen are only rendered once the typing pauses. The next try must begin after that.
  await page.locator('.item-card').nth(20).waitFor()
  return Math.max(...work)
}

async function workOfOpening(page: Page, list: string): Promise<number> {
  await goTo(page, 'Configuración')
  const entry = page.getByRole('navigation').getByRole('button', { name: list, exact: true })
  await entry.focus()
  return workUntilShown(page, async () => {
    await page.keyboard.press('Enter')
    await page.waitForFunction(() => document.querySelector('.card-name'))
  })
}

/** Reloads the planner as the profile `pid`, whose lists have `share` of the full length, and waits until both are read. */
async function enterWith(page: Page, planner: Planner, pid: string, share: number) {
  const kept = [`velmar-norba-keep-${planner.uid}`, JSON.stringify({ on: true, pid })] as const
  await page.evaluate(([key, value]) => localStorage.setItem(key, value), kept)
  await page.reload()
  const expectPatiently = expect.configure({ timeout: 90_000 })
  await expectPatiently(page.locator('#khn')).toHaveText(String(1000 * share))
  await goTo(page, 'Ejercicios')
  await expectPatiently(page.locator('.part-group .group-header').first()).toContainText(String(150 * share))
}

for (const [device, options] of Object.entries({ phone, desktop: {} }))
  test.describe(device, () => {
    test.use(options)

    test('lists with years of work are opened and searched without delay', async ({
      page,
      planner,
      cloud,
    }) => {
      test.setTimeout(300_000)
      await stockYears(page, cloud, planner.martaTree, 0.5)
      await stockYears(page, cloud, planner.luisTree, 1)
      await planner.enter(page, 'marta')
      await enterWith(page, planner, 'marta', 0.5)
      const workWithHalf = new Map<string, number>()
      for (const list of LISTS) {
        await workOfOpening(page, list)
        workWithHalf.set(list, await medianOfTries(() => costliestKey(page)))
      }

      await enterWith(page, planner, 'luis', 1)
      for (const list of LISTS) {
        await expectUsuallyUnder(async () => [[`${list}: opening`, await workOfOpening(page, list), 300]], 3)
        await expectUsuallyUnder(async () => {
          const key = await costliestKey(page)
          return [
            [`${list}: a key in the search`, key, 50],
            [`${list}: against half the data`, key / workWithHalf.get(list)!, 2.5, 'times'],
          ]
        })
      }
    })
  })

import { expect } from '../harness.ts'
import { expectUnder, expectUsuallyUnder } from '../speed.ts'
import { workOf } from '../work.ts'
import { limitNetwork, test } from './pages.ts'

const ENTRIES = 150

test('a large library is there at once at the second start, whatever the network is like', async ({
  open,
  newAccount,
  cloud,
}) => {
  const account = newAccount()
  const tree = `${account.tree}/plan`
  const picture = `data:image/jpeg;base64,${'A'.repeat(100_000)}`
  for (let i = 0; i < ENTRIES; i++) cloud.write(`${tree}/ex/x${i}`, { name: `Ejercicio ${i}`, th: picture })
  /** How long a coach waits for the library, in milliseconds. */
  const start = async () => {
    const page = await open(account)
    // Within one machine a download takes no time, and this would only measure how quickly the browser writes its storage.
    await limitNetwork(page, 100)
    const { ms } = await page.evaluate(tree => {
      planner.showTree(tree)
      return planner.timed(() => planner.loadExercises(planner.cloudStore, tree))
    }, tree)
    expect(await page.evaluate(() => planner.exercises().exs.length)).toBe(ENTRIES)
    await page.close()
    return ms
  }
  const first = await start()
  // From now on the server leaves every question unanswered.
  cloud.testControls.addRule({ path: `${tree}/ex`, drop: true })
  await expectUsuallyUnder(async () => [['the second start', await start(), first / 5]])
})

test('sorting and encoding take no time that anybody feels', async ({ open, newAccount }) => {
  const page = await open(newAccount())
  const tenTimes = async (work: () => Promise<unknown>) => {
    await work()
    return (await workOf(page, work)) / 10
  }
  const sorting = await tenTimes(() =>
    page.evaluate(() => {
      const items = Array.from({ length: 1000 }, (_, i) => ({
        id: `t${i}`,
        name: `Sesión ${(i * 7919) % 1000}`,
      }))
      for (let time = 0; time < 10; time++) planner.sortItems({ k: 'name', d: 'asc' }, items)
    }),
  )
  const encoding = await tenTimes(() =>
    page.evaluate(() => {
      const pictures = { ph: [{ img: 'x'.repeat(450_000) }, { img: 'y'.repeat(449_000) }], mats: [[1]] }
      for (let time = 0; time < 10; time++) planner.encodeCloudDoc(pictures)
    }),
  )
  expectUnder('sorting 1,000 sessions', sorting, 10)
  expectUnder('encoding a full document', encoding, 30)
})

test("the device's copy answers after 8 s if the server is slow, and at once when offline", async ({
  open,
  newAccount,
  cloud,
  context,
  consoleErrors,
}) => {
  consoleErrors.ignore(/Failed to load resource|net::ERR|Firestore/)
  const account = newAccount()
  const page = await open(account)
  const path = `${account.tree}/plan/opts/ui`
  const read = async () =>
    (
      await page.evaluate(
        path =>
          planner.timed(() =>
            planner.cloudStore
              .doc(path)
              .get()
              .then(() => {}),
          ),
        path,
      )
    ).ms
  await read()
  const endDelay = cloud.testControls.addRule({ path, only: 'read', delay: 9000 })
  expectUnder('a read from a slow server', await read(), 8500)
  endDelay()
  await context.setOffline(true)
  expectUnder('a read offline', await read(), 100)
})

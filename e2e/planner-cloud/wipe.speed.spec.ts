import { expect } from '../harness.ts'
import { expectUnder } from '../speed.ts'
import { workWithCloud } from '../work.ts'
import { test } from './pages.ts'

const coach = { dk: 'pf', admin: false } as const

test('wiping a profile takes hardly longer per session when there are many, and leaves none', async ({
  open,
  newAccount,
  cloud,
}) => {
  const account = newAccount()
  const page = await open(account)
  const wipe = async (sessions: number) => {
    const tree = `${account.tree}/a_pf_p${sessions}`
    for (let s = 0; s < sessions; s++) {
      cloud.write(`${tree}/saved/s${s}`, { name: `Sesión ${s}`, count: 6 })
      for (let b = 0; b < 6; b++) cloud.write(`${tree}/saved/s${s}/blocks/b${b}`, { nota: 'Blocaje' })
    }
    // Opening a session gives the device a copy of it: such sessions are deleted in a different way.
    await page.evaluate(tree => planner.loadSessionBlocks(planner.cloudStore, tree, 's0'), tree)
    const work = await workWithCloud(page, () =>
      page.evaluate(
        async ([tree, coach]) => {
          await planner.wipeProfileData(planner.cloudStore, tree, coach)
          await planner.cloudStore.flush(60_000)
        },
        [tree, coach] as const,
      ),
    )
    expect(cloud.under(tree).size).toBe(0)
    return work
  }
  const some = await wipe(40)
  // Each doubling may take 2.3 times as long.
  expectUnder('wiping 160 sessions', await wipe(160), some * 2.3 ** 2)
})

import { expect } from '../harness.ts'
import { test } from './pages.ts'

const coach = { dk: 'pf', admin: false } as const

test('twice as many sessions take twice the time to delete, and none is left', async ({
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
    const { result, ms } = await page.evaluate(
      async ([tree, coach]) => {
        // Of what was opened here, the device has a copy.
        await planner.loadSessionBlocks(planner.cloudStore, tree, 's0')
        return planner.timed(async () => {
          await planner.wipeProfileData(planner.cloudStore, tree, coach)
          await planner.cloudStore.flush(60_000)
        })
      },
      [tree, coach] as const,
    )
    expect(result).toBeUndefined()
    expect(cloud.under(tree).size).toBe(0)
    return ms
  }
  const some = await wipe(150)
  expect(await wipe(300)).toBeLessThan(some * 2.3)
})

import { expect } from '../harness.ts'
import { expectUnder } from '../speed.ts'
import { workWithCloud } from '../work.ts'
import { test } from './clients.ts'

test('1,000 documents of 1 KB reach an empty cache within 2 s', async ({ open, signedIn, cloud }) => {
  const page = await open()
  const uid = await signedIn(page)
  for (let i = 0; i < 1000; i++) cloud.write(`data/users/${uid}/plan/ex/x${i}`, { n: 'x'.repeat(1000) })
  let size = 0
  const work = await workWithCloud(page, async () => {
    size = await page.evaluate(async () => (await sdk.getDocs(sdk.myCollection('plan/ex'))).size)
  })
  expect(size).toBe(1000)
  expectUnder('reading 1,000 documents', work, 2000)
})

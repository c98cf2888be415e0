import { join } from 'node:path'
import type { BrowserContext } from '@playwright/test'
import { bundlePage, servePage } from '../bundle.ts'
import { test as base, type Page, type TestAccount } from '../harness.ts'
import type {} from './page.ts'

/** Tests with pages that load the planner's stores but none of its screens. */
export const test = base.extend<{
  open: (account: TestAccount, where?: BrowserContext) => Promise<Page>
  plannerPage: string
}>({
  // biome-ignore lint/correctness/noEmptyPattern: the test tool reads the names from this pattern
  plannerPage: async ({}, use) => use(await bundlePage(join(import.meta.dirname, 'page.ts'))),

  open: async ({ context, site, plannerPage }, use) => {
    await use(async ({ email, password }, where = context) => {
      await servePage(where, 'planner-cloud.html', plannerPage)
      const page = await where.newPage()
      await page.goto(`${site}planner-cloud.html`)
      await page.evaluate(([email, password]) => planner.signIn(email, password), [email, password] as const)
      return page
    })
  },
})

/** Limits a page's network, in both directions, to some megabits a second. */
export async function limitNetwork(page: Page, megabits: number): Promise<void> {
  const bytesPerSecond = (megabits * 1e6) / 8
  const tools = await page.context().newCDPSession(page)
  await tools.send('Network.enable')
  await tools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 0,
    downloadThroughput: bytesPerSecond,
    uploadThroughput: bytesPerSecond,
  })
}

import { join } from 'node:path'
import { bundlePage, servePage } from '../bundle.ts'
import { test as base, type Page } from '../harness.ts'
import type {} from './screens.tsx'

export * from '../harness.ts'

/** For tests of the account screens without the rest of the app: the state around them is made up, the sign-in is real. */
export const test = base.extend<{ open: () => Promise<Page> }>({
  open: async ({ context, site }, use) => {
    const screens = await bundlePage(join(import.meta.dirname, 'screens.tsx'))
    await use(async () => {
      await servePage(context, 'accounts.html', screens)
      const page = await context.newPage()
      await page.goto(`${site}accounts.html`)
      await page.waitForFunction(() => accounts.state.phase !== 'boot')
      return page
    })
  },
})

import { join } from 'node:path'
import type { BrowserContext } from '@playwright/test'
import { bundlePage, servePage } from '../bundle.ts'
import { test as base, type Page, type TestAccount } from '../harness.ts'
import type {} from './sdk-page.ts'

/** For tests of the local cloud itself: their pages load only the cloud's web clients (`sdk-page.ts`), not the app. */
export const test = base.extend<{
  open: (context?: BrowserContext) => Promise<Page>
  /** Signs in with a new account, or with the given one, and returns the account's id. */
  signedIn: (page: Page, account?: TestAccount) => Promise<string>
}>({
  open: async ({ context, site }, use) => {
    const sdkPage = await bundlePage(join(import.meta.dirname, 'sdk-page.ts'))
    await use(async (where = context) => {
      await servePage(where, 'sdk.html', sdkPage)
      const page = await where.newPage()
      await page.goto(`${site}sdk.html`)
      await page.evaluate(() => sdk.open())
      return page
    })
  },

  signedIn: async ({ newAccount }, use) => {
    await use(async (page, { email, password, uid } = newAccount()) => {
      await page.evaluate(([email, password]) => sdk.signInWithEmailAndPassword(sdk.auth, email, password), [
        email,
        password,
      ] as const)
      return uid
    })
  },
})

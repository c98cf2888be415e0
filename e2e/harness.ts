import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import {
  type BrowserContext,
  type BrowserContextOptions,
  test as base,
  expect,
  type Page,
  type WebError,
} from '@playwright/test'
import { GAPI_SCRIPT } from '../cloud/pages.ts'
import { type LocalCloud, startCloud } from '../cloud/server.ts'
import { keepToasts } from './toasts.ts'

export { expect, type Page }

/** Sizes to test at: `test.use(phone)`. The default is a desktop of 1280×800. */
export const phone = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
} satisfies BrowserContextOptions

export const phoneSideways = {
  ...phone,
  viewport: { width: 844, height: 390 },
} satisfies BrowserContextOptions

export interface TestAccount {
  uid: string
  email: string
  password: string
  /** The path of its documents: `cloud.read(`${account.tree}/a_${account.uid}_profiles`)` returns the list of profiles. */
  tree: string
}

interface WorkerFixtures {
  /** The built app's address, with a slash at its end. */
  site: string
  /** A local cloud of this worker's own; the pages of every context use it. */
  cloud: LocalCloud
}

interface TestFixtures {
  /** Makes a verified account with an e-mail of its own. */
  newAccount: () => TestAccount
  /** A page on a device of its own, which knows nothing of the test's other pages. */
  newDevice: (options?: BrowserContextOptions) => Promise<Page>
  /** Fails the test when a page reports an error in its console; `ignore` lets expected ones pass. */
  consoleErrors: { ignore: (text: RegExp) => void }
}

let accountCount = 0

export const test = base.extend<TestFixtures, WorkerFixtures>({
  // biome-ignore lint/correctness/noEmptyPattern: the test tool reads the names from this pattern
  site: [async ({}, use) => use(process.env.VELMAR_SITE!), { scope: 'worker' }],

  cloud: [
    // biome-ignore lint/correctness/noEmptyPattern: the test tool reads the names from this pattern
    async ({}, use) => {
      const folder = mkdtempSync(join(tmpdir(), 'velmar-cloud-'))
      const cloud = await startCloud({ port: 0, folder })
      await use(cloud)
      await cloud.close()
      rmSync(folder, { recursive: true, force: true })
    },
    { scope: 'worker' },
  ],

  baseURL: async ({ site }, use) => use(site),

  context: async ({ context, cloud }, use) => {
    await prepareContext(context, cloud)
    await use(context)
  },

  newDevice: async ({ browser, cloud, site }, use) => {
    const contexts: BrowserContext[] = []
    await use(async options => {
      const context = await browser.newContext({ baseURL: site, ...options })
      contexts.push(context)
      await prepareContext(context, cloud)
      return context.newPage()
    })
    for (const context of contexts) await context.close()
  },

  newAccount: async ({ cloud }, use) => {
    await use(() => {
      const email = `entrenador${++accountCount}.${Date.now().toString(36)}@ejemplo.es`
      const password = 'Portero1!'
      const uid = cloud.addAccount(email, password)
      return { uid, email, password, tree: `data/users/${uid}` }
    })
  },

  consoleErrors: [
    async ({ context }, use) => {
      const expected: RegExp[] = []
      const errors: string[] = []
      const noteError = (text: string, { url, line, column }: ReturnType<WebError['location']>) => {
        if (!expected.some(pattern => pattern.test(text)))
          errors.push(`${text}\n    at ${url}:${line + 1}:${column + 1}`)
      }
      context.on(
        'console',
        message => message.type() === 'error' && noteError(message.text(), message.location()),
      )
      // Errors made by the browser itself, such as an AbortError, have an empty stack.
      context.on('weberror', error =>
        noteError(error.error().stack || String(error.error()), error.location()),
      )
      await use({ ignore: pattern => expected.push(pattern) })
      expect(errors, 'errors in the console').toEqual([])
    },
    { auto: true },
  ],
})

async function prepareContext(context: BrowserContext, cloud: LocalCloud): Promise<void> {
  await connectToCloud(context, cloud.port)
  await context.addInitScript(keepToasts)
  // A test that needs a map service answers for it with a route of its own.
  await context.route(/^https:\/\/[^/]*(openstreetmap\.org|komoot\.io)\//, route => route.abort())
}

/** Makes a page's requests for an address wait until the returned function is called. */
export async function holdRequests(page: Page, url: string | RegExp): Promise<() => void> {
  let letGo = () => {}
  const free = new Promise<void>(resolve => {
    letGo = resolve
  })
  await page.route(url, async route => {
    await free
    await route.continue()
  })
  return letGo
}

/** Lets the pages of a context take their browser for Safari, which the apps recognise by its `vendor`. */
export async function poseAsSafari(context: BrowserContext): Promise<void> {
  await context.addInitScript(() =>
    Object.defineProperty(Navigator.prototype, 'vendor', { value: 'Apple Computer, Inc.' }),
  )
}

/** Tells the pages of a context which local cloud to use, as the dev server does. */
export async function connectToCloud(context: BrowserContext, port: number) {
  await context.addInitScript(`globalThis.velmarCloudPort = ${port}; ${GAPI_SCRIPT}`)
}

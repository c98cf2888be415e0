import type { BrowserContext } from '@playwright/test'

/**
 * Bundles a module of the tests, with all that it imports, into one page, so that tests can use parts of the apps
 * without starting them. Nothing of it is in the product's build.
 */
export async function bundlePage(entry: string): Promise<string> {
  const response = await fetch(`${process.env.VELMAR_SITE}test-page?entry=${encodeURIComponent(entry)}`)
  const page = await response.text()
  if (!response.ok) throw new Error(page)
  return page
}

/** Serves such a page in a context, as the file `name` beside the built apps, even while the context is offline. */
export async function servePage(context: BrowserContext, name: string, body: string): Promise<void> {
  // To the browser, such a page comes from the Internet: only with this permission may it reach the local cloud.
  await context.grantPermissions(['local-network-access'])
  await context.route(`**/${name}`, route => route.fulfill({ contentType: 'text/html', body }))
}

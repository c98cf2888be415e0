import type { BrowserContext } from '@playwright/test'

/**
 * Bundles a module of the tests, with all that it imports, into one page, so that tests can use parts of the apps
 * without starting them. Nothing of it is in the product's build.
 */
export async function bundlePage(entry: string): Promise<string> {
  const answer = await fetch(`${process.env.VELMAR_SITE}test-page?entry=${encodeURIComponent(entry)}`)
  const page = await answer.text()
  if (!answer.ok) throw new Error(page)
  return page
}

/** Serves such a page in a context, at the same address as the built app and also while "offline". */
export async function servePage(context: BrowserContext, name: string, body: string): Promise<void> {
  // The browser takes such a page for one from the Internet, which needs this to reach the tests' cloud on this machine.
  await context.grantPermissions(['local-network-access'])
  await context.route(`**/${name}`, route => route.fulfill({ contentType: 'text/html', body }))
}

import type { BrowserContext } from '@playwright/test'
import react from '@vitejs/plugin-react'
import { build } from 'vite'

/**
 * Bundles a module of the tests with all that it imports into one page, for looking at pieces of the apps before
 * or beside the apps themselves. Nothing of it is in the product's build.
 */
export async function bundlePage(entry: string): Promise<string> {
  const result = await build({
    configFile: false,
    logLevel: 'error',
    plugins: [react()],
    build: {
      write: false,
      assetsInlineLimit: Number.MAX_SAFE_INTEGER,
      rolldownOptions: { input: entry, output: { format: 'iife' } },
    },
  })
  const [built] = [result].flat() as { output: { fileName: string; code?: string; source?: string }[] }[]
  const files = built!.output
  const styles = files
    .filter(file => file.fileName.endsWith('.css'))
    .map(file => `<style>${file.source}</style>`)
  const code = files.find(file => file.fileName.endsWith('.js'))!.code!.replaceAll('</script', '<\\/script')
  return `<!doctype html><html lang="es"><meta charset="utf-8" />
<meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover" />
${styles.join('')}<body><div id="app"></div><script>${code}</script></body></html>`
}

/** Serves such a page in a context, at the same address as the built app and also while "offline". */
export async function servePage(context: BrowserContext, name: string, body: string): Promise<void> {
  // A page made up here has no address of its own, so the browser asks before it may reach this machine.
  await context.grantPermissions(['local-network-access'])
  await context.route(`**/${name}`, route => route.fulfill({ contentType: 'text/html', body }))
}

import { existsSync } from 'node:fs'
import { join } from 'node:path'
import react from '@vitejs/plugin-react'
import { build, type Plugin, preview } from 'vite'

/** Serves the built apps to all test workers, and beside them the tests' own pages, each bundled once. */
export default async function serve() {
  const server = await preview({
    preview: { port: 4300, host: 'localhost' },
    logLevel: 'error',
    plugins: [testPages()],
  })
  if (!existsSync(join(server.config.build.outDir, 'index.html'))) throw new Error('Build the apps first.')
  process.env.VELMAR_SITE = server.resolvedUrls!.local[0]
  return () => server.close()
}

function testPages(): Plugin {
  const pages = new Map<string, Promise<string>>()
  return {
    name: 'test-pages',
    configurePreviewServer({ middlewares }) {
      middlewares.use('/test-page', async (request, response) => {
        const entry = new URL(request.url!, 'http://localhost').searchParams.get('entry')!
        const page = pages.get(entry) ?? bundle(entry)
        pages.set(entry, page)
        try {
          response.end(await page)
        } catch (problem) {
          response.writeHead(500).end(String(problem))
        }
      })
    },
  }
}

async function bundle(entry: string): Promise<string> {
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

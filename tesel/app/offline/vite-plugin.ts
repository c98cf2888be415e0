import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Plugin, Rolldown } from 'vite'

const APP = 'tesel'

/** Writes the board app's service worker, which knows every file that this build of the app consists of. */
export function offlineBoard(publicFolder: string): Plugin {
  return {
    name: 'offline-board',
    apply: 'build',
    enforce: 'post',
    generateBundle(_, bundle) {
      const page = bundle[`${APP}/index.html`]
      const entry = Object.values(bundle).find(
        (file): file is Rolldown.OutputChunk => file.type === 'chunk' && file.isEntry && file.name === APP,
      )
      if (page?.type !== 'asset' || !entry) throw new Error('The build has no board app.')
      const icons = join(publicFolder, APP)
      const names = readdirSync(icons)
      // Every browser with service workers reads WOFF2, so the larger WOFF files are left out.
      const built = [...filesOf(entry, bundle)].filter(file => !file.endsWith('.woff'))

      const hash = createHash('sha256')
      for (const part of [
        WORKER,
        page.source,
        ...built,
        ...names.map(name => readFileSync(join(icons, name))),
      ])
        hash.update(part)
      const files = [
        './',
        './index.html',
        ...names.map(name => `./${name}`),
        ...built.map(file => `../${file}`),
      ]
      const constants = {
        VERSION: `velmar-tesel-${hash.digest('hex').slice(0, 10)}`,
        FILES: files.sort(),
      }
      const head = Object.entries(constants).map(
        ([name, value]) => `const ${name} = ${JSON.stringify(value)}\n`,
      )
      this.emitFile({ type: 'asset', fileName: `${APP}/sw.js`, source: head.join('') + WORKER })
    },
  }
}

const WORKER = readFileSync(join(import.meta.dirname, 'worker.js'), 'utf8')

/** The names of a script and of all files that it loads, now or later. Each contains a hash of the file's content. */
function filesOf(
  chunk: Rolldown.OutputChunk,
  bundle: Rolldown.OutputBundle,
  found = new Set<string>(),
): Set<string> {
  if (found.has(chunk.fileName)) return found
  found.add(chunk.fileName)
  const { importedCss, importedAssets } = chunk.viteMetadata ?? {}
  for (const file of [...(importedCss ?? []), ...(importedAssets ?? [])]) found.add(file)
  for (const name of [...chunk.imports, ...chunk.dynamicImports]) {
    const next = bundle[name]
    if (next?.type === 'chunk') filesOf(next, bundle, found)
  }
  return found
}

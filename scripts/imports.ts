import { posix } from 'node:path'
import { FOLDER_ORDER } from './folder-order.ts'

/** The imports by which a file breaks the order of the folders, a sentence each. Paths begin at the repository's root. */
export function importProblems(file: string, source: string): string[] {
  const home = folderOf(file)
  if (!home) return [`${posix.dirname(file)} is not in scripts/folder-order.ts: give it its place there.`]
  const isTest = /\.(?:test|sheet)\.tsx?$/.test(file)

  return importsOf(source).flatMap(({ path, typesOnly }) => {
    const target = posix.join(posix.dirname(file), path)
    const folder = folderOf(target)
    if (!folder || folder.app === 'common') return []
    if (folder.app === home.app) {
      // A test may put several layers together.
      if (folder.rank <= home.rank || isTest) return []
      return [`imports ${target}, but ${folder.name} may import ${home.name}, not the other way round.`]
    }
    if (home.app === 'planner' && (typesOnly || isTest)) return []
    const rule =
      home.app === 'planner'
        ? `planner may import only types from ${folder.app}`
        : `${home.app} may not import ${folder.app}`
    return [`imports ${target}, but ${rule}.`]
  })
}

function folderOf(file: string) {
  const [app = '', ...below] = posix.dirname(file).split('/')
  const folder = below.join('/') || '.'
  const order = FOLDER_ORDER[app] ?? []
  const rank = order.findIndex(
    name => name === folder || (name.endsWith('/**') && `${folder}/`.startsWith(name.slice(0, -2))),
  )
  return rank < 0 ? undefined : { app, rank, name: posix.join(app, order[rank]!.replace('/**', '')) }
}

/** The formatter keeps imports regular enough for a pattern: static, re-exported, bare and dynamic ones. */
const IMPORT = /(?:^(?:import|export)\s+(type\s)?[^'=]*?\bfrom\s+|^import\s+|\bimport\(\s*)'(\.[^']*)'/gm

function importsOf(source: string) {
  return [...source.matchAll(IMPORT)].map(([, type, path]) => ({ path: path!, typesOnly: !!type }))
}

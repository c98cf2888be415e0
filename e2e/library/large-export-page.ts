import { backUpSelection } from '../../planner/library/backup/write-backup.ts'
import { memoryLibrary, TREE } from '../../planner/library/filing/memory-library.ts'

/** 200 sessions of 1.5 MB each, in the in-memory cloud. */
const library = memoryLibrary()
const ids = Array.from({ length: 200 }, (_, i) => `t${i}`)
const picture = { img: 'x'.repeat(500_000) }
for (const id of ids) library.session(id, '', {}, { b1: picture, b2: picture, b3: picture })

/** `answers` counts how often a timer could run during the export, and so how often the page could react to its user. */
async function exportAll() {
  await library.enter()
  let answers = 1
  const timer = setInterval(() => answers++)
  const { blob } = await backUpSelection(library.store, TREE, 'Luis', { tr: new Set(ids), ex: new Set() })
  clearInterval(timer)
  return { bytes: blob.size, end: await blob.slice(-30).text(), answers }
}

declare global {
  var largeExport: typeof exportAll
}

globalThis.largeExport = exportAll

import { loadSeasonArchive, resetSeasonArchive } from '../../club/base/season-archive.ts'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { loadExercises } from '../../core/exercises/exercise-store.ts'
import { loadFolders } from '../../core/folders/folder-store.ts'
import {
  type Folder,
  folderAncestry,
  folderOfItem,
  type ListKind,
  readFolderTree,
} from '../../core/folders/folder-tree.ts'
import { loadSessions } from '../../core/sessions/session-store.ts'
import { showTree } from '../../core/shown-tree.ts'
import { bindTeamStore, openTeamStore, readTeamStore, resetTeamStore } from '../../core/teams/team-store.ts'

export const TREE = 'data/users/u1/a_u1_plan'

export const JUVENIL = {
  id: 'q1',
  n: 'Juvenil',
  t: '2025-26',
  ms: [
    { id: 'm1', n: 'Verano', a: '2025-07-15', b: '2025-08-31' },
    { id: 'm2', n: 'Invierno', a: '2025-12-01', b: '2026-02-28' },
  ],
}
export const CADETE = { id: 'q2', n: 'Cadete', t: '2025-26', ms: [] }

/** A date in each of Juvenil's mesocycles, one between them and one in the season before. */
export const DAY = { summer: '2025-08-20', autumn: '2025-10-01', winter: '2026-01-10', past: '2024-10-01' }

export type MemoryLibrary = ReturnType<typeof memoryLibrary>

/**
 * A profile in the in-memory cloud, for tests: fill it, `enter` it, and ask what the server holds afterwards. Folders
 * are written as paths, "Juvenil/2025-26", which are also their ids; those below a team's name are automatic.
 */
export function memoryLibrary(teams: readonly { readonly n: string }[] = [JUVENIL, CADETE]) {
  const server = new MemoryServer()
  const { store, client } = server.device()
  const write = (path: string, document: object) => server.write(`${TREE}/${path}`, document)
  const read = (path: string) => server.read(`${TREE}/${path}`)
  const ids = (collection: string) =>
    server
      .below(`${TREE}/${collection}`)
      .map(path => path.slice(`${TREE}/${collection}/`.length))
      .filter(id => !id.includes('/'))
      .sort()
  const storedFolders = () => readFolderTree(read('opts/lists'))
  const pathOf = (kind: ListKind, folderId: string) =>
    folderAncestry(storedFolders(), kind, folderId)
      .map(folder => folder.name)
      .join('/')
  const folderOf = (kind: ListKind, id: string) => pathOf(kind, folderOfItem(storedFolders(), kind, id))

  const fold: Record<ListKind, Folder[]> = { tr: [], ex: [] }
  const fmap: Record<string, string> = {}
  function folder(path: string, kind: ListKind = 'tr', itemId?: string) {
    const names = path.split('/').filter(Boolean)
    const team = teams.find(({ n }) => n === names[0])?.n
    for (const [level, name] of names.entries()) {
      const [parent, id] = [level, level + 1].map(end => names.slice(0, end).join('/')) as [string, string]
      const auto = team ? (['team', 'season', 'meso'] as const)[level] : undefined
      if (!fold[kind].some(other => other.id === id))
        fold[kind].push({ id, name, parent, ...(auto && { auto, team }) })
    }
    if (itemId && path) fmap[`${kind}:${itemId}`] = path
    write('opts/lists', { ...read('opts/lists'), fold, fmap })
  }

  showTree('')
  resetTeamStore()
  resetSeasonArchive()
  write('opts/equipos', { gr: teams })

  return {
    server,
    store,
    client,
    write,
    read,
    ids,
    folder,
    folderOf,
    pathOf,

    /** Stores a session. It has one block, "b1", unless others are given. */
    session(name: string, path = '', fields: object = {}, blocks: Record<string, object> = { b1: {} }) {
      write(`saved/${name}`, { name, count: Object.keys(blocks).length, ...fields })
      for (const [ord, [id, block]] of Object.entries(blocks).entries())
        write(`saved/${name}/blocks/${id}`, { name: `${name} ${id}`, ord, ...block })
      folder(path, 'tr', name)
    },

    exercise(name: string, path = '', fields: object = {}) {
      write(`ex/${name}`, { name, ...fields })
      write(`exb/${name}`, { name, text: `Cómo se hace ${name}` })
      folder(path, 'ex', name)
    },

    place(tid: string, team: string, date: string, fields: object = {}) {
      write(`cal/${tid} ${team} ${date}`, { tid, team, date, ...fields })
    },

    /** Shows the profile and reads what can be read of it. */
    async enter() {
      showTree(TREE)
      bindTeamStore(store)
      openTeamStore({ dk: 'u1', base: TREE, root: true, actorAdmin: true, canWrite: true })
      await readTeamStore()
      await Promise.allSettled(
        [loadSessions, loadExercises, loadFolders, loadSeasonArchive].map(load => load(store, TREE)),
      )
    },

    /** What the server has once all is uploaded: folders as paths, sessions as "path: name", days as "team date name". */
    async stored() {
      await client.uploaded()
      const folders = (kind: ListKind) => storedFolders().fd[kind].map(({ id }) => pathOf(kind, id))
      const sessionLine = (id: string) => {
        const { name, delAt } = read(`saved/${id}`)!
        return `${delAt ? 'trash' : folderOf('tr', id)}: ${name}`
      }
      const dayLine = (id: string) => {
        const { team, date, tid } = read(`cal/${id}`)!
        return `${team} ${date} ${read(`saved/${tid}`)?.name}`
      }
      return {
        folders: folders('tr').sort(),
        exerciseFolders: folders('ex').sort(),
        sessions: ids('saved').map(sessionLine).sort(),
        days: ids('cal').map(dayLine).sort(),
      }
    },

    /** The paths that were written or deleted, in their order. */
    async writes() {
      await client.uploaded()
      return server.log
        .filter(({ kind }) => kind === 'write' || kind === 'delete')
        .map(({ kind, path }) => `${kind} ${path.slice(TREE.length + 1)}`)
    },
  }
}

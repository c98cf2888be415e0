import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MemoryServer } from '../cloud/memory-client.ts'
import { loadExercises } from '../exercises/exercise-store.ts'
import { getSessionStore, loadSessions } from '../sessions/session-store.ts'
import { showTree } from '../shown-tree.ts'
import { updateListsDoc } from '../trees/lists-doc.ts'
import {
  canMoveFolders,
  changeFolders,
  getFolderStore,
  loadFolders,
  moveItemsToFolder,
  patchFolderStore,
  reorderFolder,
  selectedIds,
  setHiddenTeamNames,
  showFolderNote,
  startSelection,
  toggleSelection,
  trashItems,
  trashSelection,
} from './folder-store.ts'
import {
  type Folder,
  flattenFolders,
  folderAncestry,
  folderOfItem,
  putFolder,
  readFolderTree,
  subfolders,
} from './folder-tree.ts'

const ANA = 'data/users/u1/a_u1_plan'
const LUIS = 'data/users/u1/a_u1_pf_p2'

let server: MemoryServer

beforeEach(() => {
  vi.useFakeTimers()
  server = new MemoryServer()
  showTree('')
})
afterEach(() => vi.useRealTimers())

/** "b/c" is a folder "c" in "b". */
function folders(...paths: string[]): Folder[] {
  return paths.map(path => {
    const [id, parent] = path.split('/').reverse()
    return { id: id!, name: id!, ...(parent && { parent }) }
  })
}

async function shownWith(lists: object) {
  server.write(`${ANA}/opts/lists`, lists)
  const device = server.device()
  showTree(ANA)
  await loadFolders(device.store, ANA)
  return device
}

const stored = () => readFolderTree(server.read(`${ANA}/opts/lists`))
const order = () => stored().fd.tr.map(({ id }) => id)

test('a stored tree is repaired: missing parents, circles, colours that could do harm', () => {
  const tree = readFolderTree({
    fold: {
      tr: [
        ...folders('a', 'gone/b', 'd/c', 'c/d', 'c/e'),
        { id: 'f', name: 'F', col: 'url(https://x.example)', auto: 'odd' },
        { id: 'a', name: 'Twin', parent: 'a' },
        'nonsense',
        { name: 'without id' },
      ],
    },
    fmap: { 'tr:t1': 'a', 'tr:t2': 'gone', 'ex:x1': 7 },
  })
  expect(flattenFolders(tree, 'tr').map(({ folder, depth }) => folder.id + depth)).toEqual([
    'a0',
    'b0',
    'c0',
    'e1',
    'd0',
    'f0',
  ])
  expect(tree.fd.tr.at(-1)).toEqual({ id: 'f', name: 'F' })
  expect([folderOfItem(tree, 'tr', 't1'), folderOfItem(tree, 'tr', 't2')]).toEqual(['a', ''])
  expect(folderAncestry(tree, 'tr', 'e').map(({ id }) => id)).toEqual(['c', 'e'])
})

test('folders nest at most five levels deep, and never in themselves', async () => {
  await shownWith({ fold: { tr: folders('1', '1/2', '2/3', '3/4', 'x', 'x/y') } })
  expect(canMoveFolders('tr', ['x'], '3')).toBe(true)
  expect(canMoveFolders('tr', ['x'], '4')).toBe(false)
  expect(canMoveFolders('tr', ['y'], '4')).toBe(true)
  expect(canMoveFolders('tr', ['1'], '1')).toBe(false)
  expect(canMoveFolders('tr', ['2'], '4')).toBe(false)
  expect(canMoveFolders('tr', ['4'], '')).toBe(true)
})

test("a switched-off team's folders are hidden among the sessions, but not among the exercises", async () => {
  const team = { id: 'j', name: 'Juvenil', auto: 'team', team: 'Juvenil' }
  const list = [team, ...folders('j/s')]
  await shownWith({ fold: { tr: list, ex: list }, fmap: { 'tr:t1': 's', 'ex:t1': 's' } })
  patchFolderStore({ fo: { w: 'tr', id: 's' } })
  setHiddenTeamNames([' juvenil '])
  const tree = getFolderStore()
  expect(tree.fo).toBeUndefined()
  expect([subfolders(tree, 'tr', ''), subfolders(tree, 'ex', '')].map(list => list.length)).toEqual([0, 1])
  setHiddenTeamNames([])
})

test('filing and ordering change only their part of the document', async () => {
  const { store } = await shownWith({
    cats: ['Propia'],
    fold: { tr: folders('a', 'a/b', 'c', 'a/d') },
    fmap: { 'tr:t1': 'a' },
  })
  expect(await moveItemsToFolder(store, ANA, 'tr', ['t1', 't2'], 'b')).toMatchObject({ id: 'b' })
  expect(await moveItemsToFolder(store, ANA, 'tr', ['t2'], '')).toBeUndefined()
  await reorderFolder(store, ANA, 'tr', 'c', 'a')
  await reorderFolder(store, ANA, 'tr', 'b')
  await store.flush()
  expect(order()).toEqual(['c', 'a', 'd', 'b'])
  expect(server.read(`${ANA}/opts/lists`)).toMatchObject({ cats: ['Propia'], fmap: { 'tr:t1': 'b' } })
})

test('folders can be changed only once they have been read, and while their profile is shown', async () => {
  server.write(`${ANA}/opts/lists`, { fold: { tr: folders('a') } })
  const { store } = server.device()
  const lift = server.rule({ refuse: 'unavailable' })
  showTree(ANA)
  const refused = { code: 'velmar/offline-no-data' }
  await expect(loadFolders(store, ANA)).rejects.toMatchObject(refused)
  await expect(moveItemsToFolder(store, ANA, 'tr', ['t1'], 'a')).rejects.toMatchObject(refused)
  lift()
  await loadFolders(store, ANA)
  showTree(LUIS)
  await expect(moveItemsToFolder(store, ANA, 'tr', ['t1'], 'a')).rejects.toMatchObject(refused)
  await loadFolders(store, LUIS)
  // Luis has no stored folders: they count as read, and the first one can be added.
  await changeFolders(store, LUIS, tree => putFolder(tree, 'tr', folders('n')[0]!))
  await store.flush()
  expect(server.read(`${LUIS}/opts/lists`)).toMatchObject({ fold: { tr: [{ id: 'n' }] } })
  expect(order()).toEqual(['a'])
})

test('what another device or another screen changed meanwhile stays changed', async () => {
  const { store } = await shownWith({ fold: { tr: folders('a', 'b') }, fmap: {} })
  server.write(`${ANA}/opts/lists`, { fold: { tr: folders('a', 'b', 'phone') }, fmap: { 'tr:t9': 'phone' } })
  server.rule({ delay: 100 })
  const changes = [
    moveItemsToFolder(store, ANA, 'tr', ['t1'], 'a'),
    updateListsDoc(store, ANA, () => ({ cats: ['Nueva'] })),
    moveItemsToFolder(store, ANA, 'tr', ['t2'], 'b'),
  ]
  expect(folderOfItem(getFolderStore(), 'tr', 't2')).toBe('b')
  await vi.advanceTimersByTimeAsync(150)
  // The answer of the first change doesn't undo the third on the screen.
  expect(folderOfItem(getFolderStore(), 'tr', 't2')).toBe('b')
  await vi.advanceTimersByTimeAsync(1000)
  await Promise.all(changes)
  expect(server.read(`${ANA}/opts/lists`)).toMatchObject({
    cats: ['Nueva'],
    fold: { tr: folders('a', 'b', 'phone') },
    fmap: { 'tr:t1': 'a', 'tr:t2': 'b', 'tr:t9': 'phone' },
  })
  expect(folderOfItem(getFolderStore(), 'tr', 't9')).toBe('phone')
})

test('on the screen, only the change that the device has no room to store is undone', async () => {
  const { store, client } = await shownWith({ fold: { tr: folders('a') } })
  await moveItemsToFolder(store, ANA, 'tr', ['t1'], 'a')
  client.isFull = true
  await expect(moveItemsToFolder(store, ANA, 'tr', ['t2'], 'a')).rejects.toThrow()
  expect(getFolderStore().fm).toEqual(new Map([['tr:t1', 'a']]))
})

test('a selection belongs to one list; moving it to the trash takes its sessions off the calendar', async () => {
  const { store } = await shownWith({})
  for (const id of ['t1', 't2', 't3']) server.write(`${ANA}/saved/${id}`, { name: id })
  server.write(`${ANA}/cal/p1`, { tid: 't1' })
  server.write(`${ANA}/cal/p3`, { tid: 't3' })
  await loadSessions(store, ANA)
  startSelection('tr', 'dash||', 't3')
  startSelection('tr', 'favs|tr|', 't1')
  startSelection('tr', 'favs|tr|', 't2')
  toggleSelection('t2')
  toggleSelection('t2')
  toggleSelection('deleted elsewhere')
  expect(selectedIds().sort()).toEqual(['t1', 't2'])

  await trashSelection(store, ANA)
  expect(getFolderStore()).toMatchObject({ msel: undefined, note: '2 eliminados. Están en la papelera.' })
  expect(getSessionStore().saved.map(({ id }) => id)).toEqual(['t3'])
  await store.flush()
  expect(server.below(`${ANA}/cal`)).toEqual([`${ANA}/cal/p3`])

  // Each message stays for its own 3.5 seconds.
  await vi.advanceTimersByTimeAsync(2000)
  showFolderNote('otra')
  await vi.advanceTimersByTimeAsync(3000)
  expect(getFolderStore().note).toBe('otra')
  await vi.advanceTimersByTimeAsync(500)
  expect(getFolderStore().note).toBe('')
  startSelection('tr', 'x', 't3')
  toggleSelection('t3')
  expect(getFolderStore().msel).toBeUndefined()
})

test('sessions put in the trash leave the calendar also when another profile is entered meanwhile', async () => {
  const { store } = await shownWith({})
  server.write(`${ANA}/saved/t1`, { name: 't1' })
  server.write(`${ANA}/cal/p1`, { tid: 't1' })
  await loadSessions(store, ANA)
  server.rule({ delay: 100 })
  const trashing = trashItems(store, ANA, 'tr', ['t1'])
  showTree(LUIS)
  await vi.advanceTimersByTimeAsync(1000)
  expect(await trashing).toBe(0)
  expect(server.below(`${ANA}/cal`)).toEqual([])
})

test('an exercise is put in the trash, but not a session with the same id', async () => {
  const { store } = await shownWith({})
  for (const path of ['ex/a', 'ex/b', 'saved/a']) server.write(`${ANA}/${path}`, { name: path })
  await Promise.all([loadExercises(store, ANA), loadSessions(store, ANA)])
  expect(await trashItems(store, ANA, 'ex', ['a'])).toBe(0)
  await store.flush()
  expect(server.below(ANA).filter(path => server.read(path)?.delAt)).toEqual([`${ANA}/ex/a`])
})

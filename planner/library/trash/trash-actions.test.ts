import { beforeEach, expect, test } from 'vitest'
import { getSessionStore } from '../../core/sessions/session-store.ts'
import { JUVENIL, type MemoryLibrary, memoryLibrary, TREE } from '../filing/memory-library.ts'
import { deleteForGood, emptyTrash, restoreItem } from './trash-actions.ts'

let library: MemoryLibrary

beforeEach(() => {
  library = memoryLibrary()
  const delAt = Date.now()
  library.session('A', 'Plan', { delAt })
  library.session('B', '', { delAt })
  library.exercise('X', '', { delAt })
})

const leftPaths = async () => {
  await library.client.uploaded()
  return ['saved', 'ex', 'exb']
    .flatMap(name => library.server.below(`${TREE}/${name}`))
    .map(path => path.slice(TREE.length + 1))
}

test('a restored item returns to its folder, and gets a number if its name is taken', async () => {
  library.session('a')
  library.exercise('x')
  await library.enter()
  await restoreItem(library.store, TREE, 'tr', 'A')
  await restoreItem(library.store, TREE, 'tr', 'B')
  await restoreItem(library.store, TREE, 'ex', 'X')
  expect((await library.stored()).sessions).toEqual([': B', ': a', 'Plan: A (2)'])
  expect(library.read('saved/A')).toMatchObject({ title: 'A (2)' })
  expect(library.read('ex/X')).toMatchObject({ name: 'X (2)' })
  expect(library.read('exb/X')).toEqual({ name: 'X (2)', text: 'Cómo se hace X' })
  expect(getSessionStore().trash).toEqual([])
})

test('a session from a folder of a team that is switched off is restored to no folder', async () => {
  const switchedOff = { ...JUVENIL, hid: true }
  library = memoryLibrary([switchedOff])
  library.session('A', 'Juvenil/2025-26', { delAt: Date.now() })
  await library.enter()
  await restoreItem(library.store, TREE, 'tr', 'A')
  expect((await library.stored()).sessions).toEqual([': A'])
})

test('what another device has deleted for good is not restored', async () => {
  await library.enter()
  library.server.documents.delete(`${TREE}/saved/A`)
  await restoreItem(library.store, TREE, 'tr', 'A')
  expect(await library.writes()).toEqual([])
  expect(getSessionStore().trash.map(({ id }) => id)).toEqual(['B'])
})

test('an item that was restored offline stays deleted if it was meanwhile deleted for good', async () => {
  await library.enter()
  library.client.online = false
  await restoreItem(library.store, TREE, 'tr', 'A')
  for (const path of library.server.below(`${TREE}/saved`)) library.server.documents.delete(path)
  library.client.online = true
  expect(await leftPaths()).toEqual(['ex/X', 'exb/X'])
})

test('what another device has restored is not deleted, and shows again', async () => {
  await library.enter()
  library.session('A')
  await deleteForGood(library.store, TREE, 'tr', 'A')
  expect(getSessionStore().saved.map(({ id }) => id)).toEqual(['A'])
  await emptyTrash(library.store, TREE)
  expect(await leftPaths()).toEqual(['saved/A', 'saved/A/blocks/b1'])
})

test('emptying the trash goes on after an item that cannot be deleted, and fails at the end', async () => {
  await library.enter()
  library.server.rule({ path: `${TREE}/saved/A/blocks`, refuse: 'permission-denied' })
  await expect(emptyTrash(library.store, TREE)).rejects.toThrow()
  expect(await leftPaths()).toEqual(['saved/A', 'saved/A/blocks/b1'])
})

import { describe, expect, test } from 'vitest'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { listsPath } from '../../core/trees/lists-doc.ts'
import {
  type ListsEdit,
  withCategory,
  withEditedMaterial,
  withMaterial,
  withoutCategory,
  withoutMaterial,
  withoutSubcategory,
  withSubcategory,
} from './own-lists.ts'
import { editOwnLists, loadOwnLists, ownListsStore } from './own-lists-store.ts'

const sledge = { name: 'Trineo', e: '', g: 1 }
const STORED = {
  cats: ['Reflejos'],
  subs: { Reflejos: ['Cerca', 'Lejos'] },
  mats: [sledge],
  matsF: [sledge],
  fmap: { 'tr:t1': 'f1' },
}

let profiles = 0

function aProfile() {
  const tree = `data/users/u1/a_u1_pf_${++profiles}`
  const server = new MemoryServer()
  server.write(listsPath(tree), STORED)
  return { tree, server, store: server.device().store, stored: () => server.read(listsPath(tree)) }
}

const shown = () => ownListsStore.getState().own

test.each<[string, ListsEdit, object]>([
  ['a new category', lists => withCategory(lists, 'Pies'), { cats: ['Reflejos', 'Pies'] }],
  ['a category that exists already', lists => withCategory(lists, 'REFLEJOS'), {}],
  ['a removed category', lists => withoutCategory(lists, 'Reflejos'), { cats: [], subs: {} }],
  [
    'a subcategory, whatever its category is called',
    lists => withSubcategory(lists, 'constructor', 'Uno'),
    { subs: { ...STORED.subs, constructor: ['Uno'] } },
  ],
  [
    'a removed subcategory',
    lists => withoutSubcategory(lists, 'Reflejos', 'Cerca'),
    { subs: { Reflejos: ['Lejos'] } },
  ],
  [
    'a new material',
    lists => withMaterial(lists, 'matsF', 'Saco'),
    { matsF: [sledge, { name: 'Saco', e: '' }] },
  ],
  ['a material that exists already', lists => withMaterial(lists, 'mats', 'trineo'), {}],
  [
    'an existing material with a new group',
    lists => withMaterial(lists, 'mats', 'trineo', 0),
    { mats: [{ ...sledge, g: 0 }] },
  ],
  [
    'a renamed material',
    lists => withEditedMaterial(lists, 'mats', 'Trineo', 'Carro'),
    { mats: [{ name: 'Carro', e: '' }] },
  ],
  ['a removed material', lists => withoutMaterial(lists, 'mats', 'Trineo'), { mats: [] }],
])('%s changes nothing else in the document', async (_, edit, changed) => {
  const { tree, store, stored } = aProfile()
  await editOwnLists(store, tree, edit)
  expect(stored()).toEqual({ ...STORED, ...changed })
})

describe('no entry is lost', () => {
  const addFeet: ListsEdit = lists => withCategory(lists, 'Pies')

  test('after a failed read', async () => {
    const { tree, server, store, stored } = aProfile()
    const allow = server.rule({ refuse: 'permission-denied' })
    await loadOwnLists(store, tree)
    await expect(editOwnLists(store, tree, addFeet)).rejects.toThrow()
    expect(shown().cats).toEqual(['Pies'])
    allow()
    await editOwnLists(store, tree, addFeet)
    expect(stored()?.cats).toEqual(['Reflejos', 'Pies'])
  })

  test('during the first read', async () => {
    const { tree, store, stored } = aProfile()
    await Promise.all([loadOwnLists(store, tree), editOwnLists(store, tree, addFeet)])
    expect(shown().cats).toEqual(['Reflejos', 'Pies'])
    expect(stored()?.cats).toEqual(['Reflejos', 'Pies'])
  })

  test('when another device has added one', async () => {
    const { tree, server, store, stored } = aProfile()
    await loadOwnLists(store, tree)
    server.write(listsPath(tree), { cats: ['Reflejos', 'Manos'] })
    await editOwnLists(store, tree, addFeet)
    expect(stored()?.cats).toEqual(['Reflejos', 'Manos', 'Pies'])
  })
})

import { expect, test } from 'vitest'
import { KnownTrees } from './known-trees.ts'
import { treeStore } from './tree-store.ts'

const ANA = 'data/users/u1/a_u1_plan'
const LUIS = 'data/users/u1/a_u1_pf_p2'

test('a tree that is opened again shows at once what was read before; the search text stays', async () => {
  const store = treeStore({ list: '' }, async tree => ({ list: `of ${tree}` }), { search: '' })
  const known = new KnownTrees(store)
  known.open(ANA)
  await store.reload()
  store.setState({ search: 'centros' })
  known.open(LUIS)
  expect(store.getState()).toEqual({ tree: LUIS, loaded: false, list: '', search: 'centros' })
  store.setState({ search: 'blocajes' })
  known.open(ANA)
  expect(store.getState()).toEqual({ tree: ANA, loaded: true, list: `of ${ANA}`, search: 'blocajes' })
  known.forget('u1')
  known.open(ANA)
  expect(store.getState()).toMatchObject({ loaded: false, list: '' })
})

import { expect, test } from 'vitest'
import { getFolderStore, selectedIds, startSelection } from '../../core/folders/folder-store.ts'
import { getSessionStore } from '../../core/sessions/session-store.ts'
import { dropInFolder } from './moves.ts'
import { favouriteSelection, listedCards, toggleAll } from './selection.ts'
import { showLibrary, TREE } from './test-library.ts'

/** The stores refuse to write for a profile that is not the one shown. */
const NOT_SHOWN = 'data/users/u1/a_u1_pf_p2'

async function selecting(ids: string[]) {
  const library = await showLibrary({
    'saved/liked': { name: 'A', fav: true },
    'saved/filed': { name: 'B' },
    'saved/placed': { name: 'C' },
    'cal/p': { tid: 'placed', team: 'Cadete', date: '2026-03-05' },
    'opts/lists': { fold: { tr: [{ id: 'f', name: 'Plan' }] }, fmap: { 'tr:filed': 'f' } },
  })
  for (const id of ids) startSelection('tr', 'dash||', id)
  return library
}

test.each([
  [['liked'], 'f', ['A', 'B'], '1 movido a «Plan».'],
  [['liked', 'filed'], '', [], '2 movidos fuera de la carpeta.'],
  [['placed'], 'f', ['B', 'C'], '1 movido a «Plan».'],
])('moving %j to "%s" leaves %j in the folder', async (ids, destination, names, note) => {
  const { store } = await selecting(ids)
  await dropInFolder(store, TREE, getFolderStore().msel!, ids, destination)
  const filed = getSessionStore().saved.filter(({ id }) => getFolderStore().fm.has(`tr:${id}`))
  expect(filed.map(({ name }) => name).sort()).toEqual(names)
  expect(getFolderStore()).toMatchObject({ note, msel: undefined })
})

test('a move that fails says so', async () => {
  const { store } = await selecting(['liked'])
  await dropInFolder(store, NOT_SHOWN, getFolderStore().msel!, ['liked'], 'f')
  expect(getFolderStore()).toMatchObject({ note: 'No se pudo mover.', msel: undefined })
})

test('what is selected while a move is being written stays selected', async () => {
  const { store } = await selecting(['liked'])
  const moving = dropInFolder(store, TREE, getFolderStore().msel!, ['liked'], 'f')
  startSelection('tr', 'dash||', 'filed')
  await moving
  expect(selectedIds()).toEqual(['filed'])
})

test.each([
  [['liked', 'filed'], TREE, ['filed', 'liked'], '2 añadidos a favoritos.'],
  [['liked'], TREE, [], '1 quitados de favoritos.'],
  [['filed', 'placed'], NOT_SHOWN, ['liked'], 'No se pudieron actualizar todos los favoritos.'],
])('"Favorito" for %j in %s leaves %j as favourites', async (ids, tree, favourites, note) => {
  const { store, server } = await selecting(ids)
  await favouriteSelection(store, tree)
  expect(['filed', 'liked', 'placed'].filter(id => server.read(`${TREE}/saved/${id}`)?.fav)).toEqual(
    favourites,
  )
  expect(getFolderStore()).toMatchObject({ note, msel: undefined })
})

test('"Todos" selects all listed cards or, if they are selected already, ends the selection', async () => {
  await selecting(['filed'])
  listedCards.items = [{ id: 'liked' }]
  toggleAll()
  expect(selectedIds().sort()).toEqual(['filed', 'liked'])
  toggleAll()
  expect(getFolderStore().msel).toBeUndefined()
})

import { expect, test } from 'vitest'
import { normalizeExerciseSummary } from '../../core/exercises/exercise-store.ts'
import { emptyFolderTree } from '../../core/folders/folder-tree.ts'
import { itemsInScope, type ListScope, searchWords } from './list-scope.ts'
import { emptyText } from './list-texts.ts'
import { exerciseLister } from './listed-exercises.ts'

const ITEMS = [
  { id: 'loose', text: 'caidas laterales', folderId: '', fav: false },
  { id: 'filed', text: 'caidas frontales', folderId: 'plan', fav: true },
  { id: 'deeper', text: 'caidas y saques', folderId: 'week', fav: false },
  { id: 'hidden', text: 'caidas', folderId: 'cadete', fav: true, isHidden: true },
]

function scope({ query = '', folderId = '', favOnly = false }): ListScope {
  return { words: searchWords(query), folderId, favOnly }
}

test.each([
  [{}, ['loose']],
  [{ query: '  ' }, ['loose']],
  [{ query: 'CAÍDAS' }, ['loose', 'filed', 'deeper']],
  [{ query: 'front caí' }, ['filed']],
  [{ folderId: 'plan' }, ['filed']],
  [{ folderId: 'plan', query: 'saques' }, []],
  [{ favOnly: true }, ['filed']],
  [{ favOnly: true, query: 'laterales' }, []],
])('the list for %j shows %j', (asked, ids) => {
  expect(itemsInScope(ITEMS, scope(asked)).map(item => item.id)).toEqual(ids)
})

test.each([
  [{ folderId: 'plan' }, [], 'Esta carpeta está vacía.'],
  [{ folderId: 'parent', query: 'x' }, ITEMS, 'Ningún ejercicio coincide'],
  [{ favOnly: true, query: 'x' }, ITEMS, 'Ningún favorito coincide'],
  [{ favOnly: true, query: 'x' }, ITEMS.slice(0, 1), 'Ningún ejercicio coincide'],
  [{ query: 'x' }, ITEMS, 'Ningún ejercicio coincide'],
  [{ favOnly: true }, ITEMS, 'Aún no tienes ejercicios favoritos.'],
  [{}, ITEMS, 'Todos tus ejercicios están dentro'],
  [{}, ITEMS.slice(3), 'de equipos apagados'],
  [{}, [], 'Aún no tienes ejercicios. Pulsa'],
])('an empty list says why: %j', (asked, all, reason) => {
  expect(emptyText('ex', scope(asked), all)).toContain(reason)
})

test('a list that this device has never read is not called empty', () => {
  expect(emptyText('ex', scope({}), [], { isUnread: true })).toContain('Conéctate a Internet')
})

test.each([{}, { folderId: 'plan' }])('an empty list does not ask a guest to add anything: %j', asked => {
  expect(emptyText('ex', scope(asked), [], { isGuest: true })).not.toMatch(/Pulsa|arrástra/)
})

test.each(['rondo', 'invierno', 'parte principal', 'aereo', 'balon'])(
  'an exercise is found by "%s"',
  query => {
    const stored = { name: 'Rondo', tag: 'Invierno', type: 'unknown', cats: ['Juego aéreo'], mats: ['Balón'] }
    const exercises = [stored, { type: 'calma' }].map((fields, place) => ({
      ...normalizeExerciseSummary(fields),
      id: `x${place}`,
    }))
    const found = itemsInScope(exercises.map(exerciseLister(emptyFolderTree)), scope({ query }))
    expect(found.map(exercise => exercise.id)).toEqual(['x0'])
  },
)

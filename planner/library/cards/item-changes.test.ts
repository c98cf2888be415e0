import { expect, test } from 'vitest'
import { getExerciseStore } from '../../core/exercises/exercise-store.ts'
import { getFolderStore } from '../../core/folders/folder-store.ts'
import { getSessionStore } from '../../core/sessions/session-store.ts'
import { showLibrary, TREE } from '../folders/test-library.ts'
import { duplicateExercise, duplicateSession, renameExercise, renameSession } from './item-changes.ts'

test.each([
  ['Saques', 'Saques (copia)'],
  ['Caídas (copia)', 'Caídas (copia) (2)'],
  ['Centros (copia) (2)', 'Centros (copia)'],
  ['', 'Entrenamiento (copia)'],
])('the copy of "%s" is "%s"', async (name, copy) => {
  const { store } = await showLibrary({ 'saved/a': { name } })
  await duplicateSession(store, TREE, 'a', false)
  expect(getSessionStore().saved.map(session => session.name)).toEqual([copy, name])
})

test.each([false, true])(
  'a copied session keeps blocks, colour and folder; the copy is a favourite: %s',
  async fav => {
    const { store, server } = await showLibrary({
      'saved/a': {
        name: 'A',
        fav: !fav,
        ccol: '#C62828',
        tag: 'x',
        mo: 3,
        team: 'Cadete',
        date: '2026-03-05',
        tcopy: 'b',
      },
      'saved/a/blocks/b1': { name: 'Rondo', ord: 0 },
      'cal/p': { tid: 'a', team: 'Cadete', date: '2026-03-05' },
      'opts/lists': { fold: { tr: [{ id: 'f', name: 'Plan' }] }, fmap: { 'tr:a': 'f' } },
    })
    await duplicateSession(store, TREE, 'a', fav)
    const { id, mo, tcopy, ...copy } = getSessionStore().saved[0]!
    expect(copy).toMatchObject({ title: 'A (copia)', fav, ccol: '#C62828', tag: 'x', team: '', date: '' })
    expect([mo, tcopy]).toEqual([undefined, undefined])
    expect(server.read(`${TREE}/saved/${id}/blocks/b1`)).toMatchObject({ name: 'Rondo' })
    expect(getFolderStore().fm.get(`tr:${id}`)).toBe('f')
    expect(getSessionStore().places).toHaveLength(1)
  },
)

test('a copied exercise keeps its body, colour and folder, and no other mark', async () => {
  const { store, server } = await showLibrary({
    'ex/a': { name: 'Rondo', type: 'calma', fav: true, ccol: '#C62828', tag: 'x', mo: 3 },
    'exb/a': { name: 'Rondo', dur: 12 },
    'opts/lists': { fold: { ex: [{ id: 'f', name: 'Pies' }] }, fmap: { 'ex:a': 'f' } },
  })
  await duplicateExercise(store, TREE, 'a', false)
  const { id, mo, tag, ...copy } = getExerciseStore().exs[0]!
  expect(copy).toMatchObject({ name: 'Rondo (copia)', type: 'calma', fav: false, ccol: '#C62828' })
  expect([mo, tag || undefined]).toEqual([undefined, undefined])
  expect(server.read(`${TREE}/exb/${id}`)).toMatchObject({ name: 'Rondo (copia)', dur: 12 })
  expect(getFolderStore().fm.get(`ex:${id}`)).toBe('f')
})

test.each([
  ['  Centros ', 'Centros'],
  ['caidas', 'caidas (2)'],
  ['SAQUES', 'SAQUES'],
  [' Saques ', undefined],
  ['   ', undefined],
])('renaming "Saques" to "%s" writes %s', async (text, name) => {
  const [own, other] = [{ name: 'Saques' }, { name: 'Caídas' }]
  const { store, server } = await showLibrary({
    'saved/a': own,
    'saved/b': other,
    'ex/a': own,
    'exb/a': own,
    'ex/b': other,
  })
  await renameSession(store, TREE, { id: 'a', ...own }, text)
  await renameExercise(store, TREE, { id: 'a', ...own }, text)
  if (!name) return expect(server.log.filter(({ kind }) => kind === 'write')).toEqual([])
  expect(server.read(`${TREE}/saved/a`)).toMatchObject({ name, title: name })
  expect(server.read(`${TREE}/ex/a`)).toMatchObject({ name })
  expect(server.read(`${TREE}/exb/a`)).toMatchObject({ name })
})

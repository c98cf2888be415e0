import { expect, test } from 'vitest'
import type { Folder, FolderTree } from '../../core/folders/folder-tree.ts'
import {
  countItems,
  editedFolderProblem,
  folderDestinations,
  newFolderProblem,
  possibleParents,
  tidyName,
  withFolderDissolved,
  withFoldersMoved,
  withoutBranch,
} from './folder-rules.ts'
import { contentsTexts, folderMoveMessage } from './folder-texts.ts'

/** Session folders by their paths, which are their ids too; "*" marks a team's folder. */
function treeOf(paths: string[], filed: Record<string, string> = {}): FolderTree {
  const tr = paths.map((path): Folder => {
    const steps = path.replace('*', '').split('/')
    const [id, name] = [steps.join('/'), steps.pop()!]
    return {
      id,
      name,
      parent: steps.join('/') || undefined,
      ...(path.endsWith('*') && { auto: 'team', team: name }),
    }
  })
  return { fd: { tr, ex: [] }, fm: new Map(Object.entries(filed)) }
}

const DEEP = ['1', '1/2', '1/2/3', '1/2/3/4', '1/2/3/4/5']

const parents = (tree: FolderTree) =>
  Object.fromEntries(tree.fd.tr.map(({ id, parent = '' }) => [id, parent]))
const idsOf = (choices: { folder: Folder }[]) => choices.map(({ folder }) => folder.id)

test.each([
  ['   ', '', 'Escribe un nombre.'],
  ['  tecnica   BASE ', '', 'Ya hay una carpeta con ese nombre en este sitio.'],
  ['Técnica base', '1', ''],
  ['Cadete', '', 'Ya hay una carpeta con ese nombre en este sitio.'],
  ['Nueva', '1/2/3/4', ''],
  ['Nueva', '1/2/3/4/5', 'No se pueden crear más de 5 niveles de carpetas.'],
])('creating a folder "%s" in "%s" gives the problem "%s"', (typed, parent, problem) => {
  const tree = { ...treeOf([...DEEP, 'Técnica base', 'Cadete*']), hidden: new Set(['cadete']) }
  expect(newFolderProblem(tree, 'tr', { id: 'new', name: tidyName(typed), parent })).toBe(problem)
})

test.each([
  ['', '', 'Escribe un nombre.'],
  ['PLAN', '', ''],
  ['b', '', 'Ya hay una carpeta con ese nombre en ese sitio.'],
  ['Plan', 'B', 'Ya hay una carpeta con ese nombre en ese sitio.'],
])('saving the folder "Plan" as "%s" in "%s" gives the problem "%s"', (name, parent, problem) => {
  expect(editedFolderProblem(treeOf(['Plan', 'B', 'B/Plán']), 'tr', { id: 'Plan', name, parent })).toBe(
    problem,
  )
})

test('a folder cannot be moved into itself, its subfolders, a hidden folder or too deep', () => {
  const tree = {
    ...treeOf([...DEEP, 'A', 'A/B', 'A/B/C', 'Cadete*', 'Cadete/X']),
    hidden: new Set(['cadete']),
  }
  expect(idsOf(possibleParents(tree, 'tr', ['A']))).toEqual(['1', '1/2'])
})

test.each([
  [['A'], ['B', 'B/X', 'B/Y'], false],
  [['B/X', 'B/Y'], ['A'], true],
  [['A', 'B/X'], ['B', 'B/Y'], true],
  [['A', 'B'], [], false],
])('selected folders %j can go to %j', (selected, destinations, topLevel) => {
  const offer = folderDestinations(treeOf(['A', 'B', 'B/X', 'B/Y']), 'tr', selected)
  expect([idsOf(offer.folders), offer.topLevel]).toEqual([destinations, topLevel])
})

const CLASH = 'allí ya hay una carpeta con ese nombre.'

test.each([
  [['X', 'Y'], 'B', ['Y'], `1 carpeta movida a «B». Una no se ha movido: ${CLASH}`],
  [['X', 'B/x'], 'Y', ['X'], `1 carpeta movida a «Y». Una no se ha movido: ${CLASH}`],
  [['B/x', 'B/Cadete'], '', [], `2 no se han movido: ${CLASH}`],
  [['B/Ý', '1/2'], '', ['1/2', 'B/Ý'], '2 carpetas movidas arriba del todo.'],
  [['X', 'Y'], '', [], 'No se ha movido nada.'],
  [['Cadete', 'gone'], 'Y', [], 'No se ha movido nada.'],
  [['B'], 'B/x', [], 'No se ha movido nada.'],
  [['B', 'X'], '1/2/3/4', ['X'], '1 carpeta movida a «4».'],
])('moving %j into "%s" moves only %j', (ids, destination, moved, note) => {
  const before = treeOf([...DEEP, 'B', 'B/x', 'B/Ý', 'B/Cadete', 'X', 'Y', 'Cadete*'])
  const move = withFoldersMoved(before, 'tr', ids, destination)
  const expected = { ...parents(before), ...Object.fromEntries(moved.map(id => [id, destination])) }
  expect(parents(move.tree)).toEqual(expected)
  expect(
    folderMoveMessage(
      move,
      before.fd.tr.find(({ id }) => id === destination),
    ),
  ).toBe(note)
})

const FILED = { 'tr:a': 'A', 'tr:b': 'A/B', 'tr:c': 'A/B/C', 'ex:b': 'A/B' }

test.each([
  ['alone', 'A/B', { A: '', 'A/B/C': 'A' }, { ...FILED, 'tr:b': 'A' }],
  ['alone', 'A', { 'A/B': '', 'A/B/C': 'A/B' }, { ...FILED, 'tr:a': undefined }],
  ['with its contents', 'A/B', { A: '' }, { 'tr:a': 'A', 'ex:b': 'A/B' }],
])('deleting a folder %s: %s', (how, id, folders, filed) => {
  const remove = how === 'alone' ? withFolderDissolved : withoutBranch
  const after = remove(treeOf(['A', 'A/B', 'A/B/C'], FILED), 'tr', id)
  expect(parents(after)).toEqual(folders)
  expect(Object.fromEntries(after.fm)).toEqual(filed)
})

test('a folder counts the items in it and below it, but not those in the trash', () => {
  const tree = treeOf(['A', 'A/B', 'A/B/C'], { ...FILED, 'tr:trashed': 'A', 'tr:lost': 'gone' })
  const { direct, total } = countItems(
    tree,
    'tr',
    ['a', 'c', 'lost'].map(id => ({ id })),
  )
  expect(Object.fromEntries(direct)).toEqual({ A: 1, 'A/B/C': 1, '': 1 })
  expect(Object.fromEntries(total)).toEqual({ A: 2, 'A/B': 1, 'A/B/C': 1 })
})

test.each([
  [1, 0, true, /^Dentro hay 1 ejercicio\. ¿.* con él\? .* sube a la carpeta de arriba\.$/],
  [1, 1, false, /^Dentro hay 1 ejercicio y 1 subcarpeta\. ¿.* con ellos\? .* vuelve a la lista general\.$/],
  [0, 2, false, /^Dentro hay 0 ejercicios y 2 subcarpetas\. /],
])('the question before a deletion names %i items and %i subfolders', (items, folders, isSubfolder, text) => {
  expect(contentsTexts('ex', items, folders, 0, isSubfolder)[0]).toMatch(text)
})

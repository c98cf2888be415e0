import { expect, test } from 'vitest'
import { diffTexts } from './diff-texts.ts'
import { editMarkedText, removeLine } from './edit-marked-text.ts'
import { markRuns, runLines } from './mark-runs.ts'
import { decideMark, type MarkedText, resolveMarkedText } from './marked-text.ts'

/** `typed` is the field's text after the keystroke, with "|" at the caret; `shown` is what the field then shows. */
function type(st: MarkedText, typed: string) {
  const caret = typed.indexOf('|')
  const edited = editMarkedText(st, typed.replace('|', ''), caret)
  const at = caret - edited.antesDelCursor
  return { st: edited.st, shown: `${edited.st.txt.slice(0, at)}|${edited.st.txt.slice(at)}` }
}

const painted = (st: MarkedText, caret?: number) =>
  markRuns(st, caret).flatMap(({ t, c }) => (c ? `${c}:${t}` : []))

// The field shows this as "POR salta sale con el balón alto."
const pending = diffTexts('POR salta con el balón.', 'POR sale con el balón alto.', false)

test.each([
  ['text before a mark', 'POR ya |salta sale con el balón alto.', 'POR ya |salta sale con el balón alto.', 2],
  ['a blank after a mark', 'POR salta sale | con el balón alto.', 'POR salta sale | con el balón alto.', 2],
  ['a letter added to a mark', 'POR salta salen| con el balón alto.', 'POR salen| con el balón alto.', 1],
  ['one of the old letters deleted', 'POR sa|ta sale con el balón alto.', 'POR sa|ta con el balón alto.', 1],
  ['the new words replaced', 'POR salta x| con el balón alto.', 'POR x| con el balón alto.', 1],
  ['parts of old and new words replaced', 'POR sa|e con el balón alto.', 'POR sa|e con el balón alto.', 1],
  ['the old words deleted', 'POR |sale con el balón alto.', 'POR |sale con el balón alto.', 1],
  ['the new words deleted', 'POR salta |con el balón alto.', 'POR salta |con el balón alto.', 1],
  ['everything replaced', 'x|', 'x|', 0],
])('with %s, $3 of 2 marks are left', (_, typed, shown, marks) => {
  const edited = type(pending, typed)
  expect(edited.shown).toBe(shown)
  expect(edited.st.h.map(({ r }) => edited.st.txt.slice(...r))).toEqual(
    ['salta sale', 'alto'].slice(2 - marks),
  )
})

test('typing in an accepted mark takes its placeholder away', () => {
  expect(type(decideMark(pending, 0, 'si'), 'POR \u2003 salen| con el balón alto.').shown).toBe(
    'POR salen| con el balón alto.',
  )
})

test('what is typed beside a mark keeps its own spacing', () => {
  const { st } = type(pending, 'POR salta sale con el balón alto y cae|.')
  expect(resolveMarkedText(st, true, false)).toBe('POR sale con el balón alto y cae.')
  expect(resolveMarkedText(st, false, false)).toBe('POR salta con el balón y cae.')
})

test('what is typed after a proposed full stop or sentence stays apart when that is rejected', () => {
  const after = (typed: string) =>
    resolveMarkedText(type(diffTexts('L1 pasa', 'L1 pasa. POR cae.', false), typed).st, false, false)
  expect(after('L1 pasa. Bien| POR cae.')).toBe('L1 pasa. Bien')
  expect(after('L1 pasa. POR cae. Bien|')).toBe('L1 pasa\nBien')
})

// The old and the proposed line begin alike.
const steps = diffTexts('El juego es libre\nFin', 'El portero bloca un tiro\nFin', true)

test.each([
  [0, 'El portero bloca un tiro\nFin', 0],
  [1, 'El juego es libre\nFin', 0],
  [2, 'El juego es libre\nEl portero bloca un tiro', 1],
])('removing step %d takes no other with it', (line, txt, marks) => {
  expect(removeLine(steps, line)).toMatchObject({ txt, h: { length: marks } })
})

test('editing a step never joins it with the next', () => {
  const st = diffTexts('POR salta alto\nFin', 'POR salta lejos\nFin', true)
  expect(type(st, 'POR salta alt| lejos\nFin').shown).toBe('POR salta alt|\nFin')
  expect(type(steps, 'El juego es libre\nEl portero bloca un tiros|\nFin').shown).toBe(
    'El portero bloca un tiros|\nFin',
  )
})

test('a step that a decision has emptied is removed, one that the coach left empty stays', () => {
  const { st } = type(diffTexts('Uno\nSobra\nFin', 'Uno\nFin', true), 'Uno\nSobra\n\n|Fin')
  expect(resolveMarkedText(st, true, true)).toBe('Uno\n\nFin')
})

test('paints marks by their decision, and typed words once they are finished', () => {
  expect(painted(pending)).toEqual(['r:salta', 'y:sale', 'y:alto'])
  expect(painted(decideMark(decideMark(pending, 0, 'si'), 1, 'no'))).toEqual([
    'm:\u2003',
    'g:sale',
    'mg:\u2003',
  ])
  const { st } = type(diffTexts('', 'POR bloca.', false), 'POR bloca. Muy bien hecho|')
  expect(painted(st, st.txt.length)).toEqual(['b:Muy bien'])
  expect(painted(st)).toEqual(['b:Muy bien hecho'])
  expect(runLines(markRuns(steps)).map(line => line.map(run => run.c))).toEqual([['r'], ['y'], [undefined]])
})

import { describe, expect, test } from 'vitest'
import { diffTexts } from './diff-texts.ts'
import { editMarkedText } from './edit-marked-text.ts'
import { equalPairs, lcsPairs } from './lcs.ts'
import { type Decision, decideMark, type MarkedText, resolveMarkedText } from './marked-text.ts'

/** The text with its marks in brackets. */
function bracketed({ txt, h }: MarkedText): string {
  return h.reduceRight((text, { r }) => `${text.slice(0, r[0])}[${text.slice(...r)}]${text.slice(r[1])}`, txt)
}

function decided(st: MarkedText, decisions: readonly Decision[]): MarkedText {
  return decisions.reduce((text, decision, index) => decideMark(text, index, decision), st)
}

test('of equally good pairs, the earliest is taken, and words of the current text are skipped first', () => {
  const pairsOf = (a: string, b: string) => lcsPairs([...a], [...b], (x, y) => Number(x === y))
  expect(pairsOf('aa', 'a')).toEqual([[0, 0]])
  expect(pairsOf('ab', 'ba')).toEqual([[1, 0]])
})

test('the quick pairing of equal words agrees with the general one', () => {
  // Short lists of only three different words, so that there are many ties.
  const words = Array.from({ length: 40 }, (_, n) => [...(n * 7).toString(3)])
  for (const a of words)
    for (const b of words) expect(equalPairs(a, b)).toEqual(lcsPairs(a, b, (x, y) => Number(x === y)))
})

test.each([
  [' ', 'Salta.\nCae.', 'Salta.\nCae.'],
  ['Salta.\nCae.', 'Salta. Cae.', 'Salta.\nCae.'],
  ['Salta.\nPOR cae bien.', 'Salta. L1 cae bien.', 'Salta.\n[POR L1] cae bien.'],
  ['El portero salta.', 'El portero salta alto.', 'El portero salta [alto].'],
  ['El portero salta alto.', 'El portero bloca alto.', 'El portero [salta bloca] alto.'],
  ['POR salta y cae de lado.', 'POR bloca y rueda de lado.', 'POR [salta y cae bloca y rueda] de lado.'],
  [
    'POR salta con peso de lado.',
    'POR bloca con balón de lado.',
    'POR [salta bloca] con [peso balón] de lado.',
  ],
  ['Juego libre. Fin. Agua.', 'POR bloca. Fin.', '[Juego libre. POR bloca.] Fin. [Agua.]'],
  ['A 1.5 m del cono.', 'A 1.5 m del aro.', 'A 1.5 m del [cono aro].'],
  ['Cae de lado, a 1.5 m (máx. 3).', 'Cae de lado.', 'Cae de lado[, a 1.5 m (máx. 3)].'],
  ['Sale 1.5 m, p. ej. al n.º 3. Fin.', 'POR bloca. Fin.', '[Sale 1.5 m, p. ej. al n.º 3. POR bloca.] Fin.'],
])('marks %j against %j', (current, proposal, shown) => {
  expect(bracketed(diffTexts(current, proposal, false))).toBe(shown)
})

test('a step that the proposal replaces shows as two lines, the old and the new one', () => {
  expect(bracketed(diffTexts('Uno. Dos.\n\nFin', 'POR bloca\nFin\nAgua', true))).toBe(
    '[Uno. Dos.\nPOR bloca]\nFin\n[Agua]',
  )
})

test('a decision shows at once, and the same decision again takes it back', () => {
  const st = diffTexts('POR salta con peso y cae.', 'POR bloca con peso y cae bien.', false)
  expect(bracketed(decided(st, ['si', 'no']))).toBe('POR [\u2003 bloca] con peso y cae [\u2003].')
  expect(bracketed(decided(st, ['no', 'si']))).toBe('POR [salta] con peso y cae [bien].')
  expect(decided(decided(st, ['si', 'no']), ['si', 'no'])).toEqual(st)
})

describe('resolving keeps the spacing of both texts', () => {
  const pairs: [current: string, proposal: string, steps?: true][] = [
    ['Salta 1.5 m y cae.', 'Salta 1.5 m y rueda.'],
    ['Salta 1.5 m.', 'POR bloca el balón raso.'],
    ['El portero (POR) bloca.', 'El portero (P1) bloca.'],
    ['El portero bloca.', 'El portero (P1) bloca.'],
    ['Entre conos hay 5,5 m.', 'Entre conos hay 5,8 m.'],
    ['Entre conos hay 5 m.', 'Entre conos hay 5,8 m.'],
    ['Pasa. Después, L1 tira a puerta.', 'Pasa. L1 tira a puerta.'],
    ['Zona «A» en el centro... ¡ya!', 'Zona «B 2» en el centro.'],
    ['Uno, dos y tres', 'Uno y dos, tres'],
    ['L1 pasa. POR grita "¡mía!" y sale hacia delante.', 'L1 pasa. POR sale hacia delante.'],
    ['Salta\nPOR bloca raso\nCae bien', 'POR bloca\nLuego cae bien\nFin', true],
    ['Uno\nDos\nTres', 'Dos', true],
  ]

  test.each(pairs)('%j and %j', (current, proposal, steps) => {
    const st = diffTexts(current, proposal, !!steps)
    expect(resolveMarkedText(st, true, !!steps)).toBe(proposal)
    expect(resolveMarkedText(st, false, !!steps)).toBe(current)
    expect(
      resolveMarkedText(
        decided(
          st,
          st.h.map(() => 'no'),
        ),
        true,
        !!steps,
      ),
    ).toBe(current)
  })

  test.each(pairs)('%j and %j, with something typed elsewhere', (current, proposal, steps) => {
    const start = steps ? 'Inicio.\n' : 'Inicio. '
    const st = diffTexts(start + current, start + proposal, !!steps)
    const typed = editMarkedText(st, `¡${st.txt}`, 1).st
    expect(resolveMarkedText(typed, true, !!steps)).toBe(`¡${start}${proposal}`)
    expect(resolveMarkedText(typed, false, !!steps)).toBe(`¡${start}${current}`)
  })

  test.each([
    ['Todos atentos', ['no', 'no', 'si'], 'Todos atentos\nP3 cae.'],
    ['Todos atentos', ['si', 'no', 'si'], 'P1 mira. P3 cae.'],
    ['P1 mira', ['no', 'si', 'si'], 'P1 mira\nP2 pasa. P3 cae.'],
    ['P1 mira.\n- manos firmes', ['no', 'si'], 'P1 mira.\n- manos firmes\nP3 cae.'],
  ] as const)('no sentence runs into another: %j, with the decisions %j', (current, decisions, resolved) => {
    const st = diffTexts(current, 'P1 mira. P2 pasa. P3 cae.', false)
    expect(resolveMarkedText(decided(st, decisions), true, false)).toBe(resolved)
  })

  test('with mixed decisions', () => {
    const st = diffTexts(
      'Luego, el portero (POR) salta hasta 5,5 m.',
      'el portero (P1) salta hasta 5 m.',
      false,
    )
    expect(resolveMarkedText(decided(st, ['no', 'si', 'no']), true, false)).toBe(
      'Luego, el portero (P1) salta hasta 5,5 m.',
    )
    expect(resolveMarkedText(decided(st, ['si', 'no', 'si']), true, false)).toBe(
      'el portero (POR) salta hasta 5 m.',
    )
  })
})

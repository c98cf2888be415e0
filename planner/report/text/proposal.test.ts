import { describe, expect, test } from 'vitest'
import { sampleBoards } from '../../../tesel/app/library/samples.ts'
import { countExerciseBoards } from './counts.ts'
import { boardsChanged, proposalSignature, proposeFromBoards } from './proposal.ts'
import { attached, exercise, line, material, phase, token } from './test-boards.ts'

const POR = token('gk', 'POR', 0, 1)
const LAN = token('aux', 'LAN', 0, 14)
const J1 = token('pl', 'J1', -8, 12)
const J2 = token('pl', 'J2', 14, 20)

test('proposes the texts for the first sample board', () => {
  const block = exercise(sampleBoards()[0]!.items)
  expect(proposeFromBoards(block)).toMatchObject({
    setup:
      'El portero (POR) en la portería, junto al palo izquierdo, delante de una pica vertical. Dos lanzadores ' +
      'dentro del área, uno a cada lado (AUX 1 a la izquierda y AUX 2 a la derecha). AUX 1, delante de un cono y ' +
      'a la derecha de un balón; AUX 2, delante de un cono y a la izquierda de un balón. Frente a ellos está el ' +
      'entrenador, en la frontal del área. Una pica vertical en el área pequeña, a la derecha.',
    desc: [
      {
        prop:
          'AUX 1 pasa raso al entrenador. A continuación, el entrenador dispara hacia el área pequeña, en el centro. ' +
          'Después, POR se desplaza hasta el área pequeña, en el centro. Por último, AUX 2 se mueve.',
      },
    ],
    nombre: 'Desplazamiento tras disparo',
    cats: ['Bajo palos › Desplazamientos'],
    reps: '',
    dos: '',
  })
  expect(proposalSignature(block)).toMatch(
    '[1,2,[["Balones",2],["Conos",2],["Pica vertical",2]]]|["El portero',
  )
})

test('the signature depends on the boards and on the choice of steps or running text, not on the coach’s own texts', () => {
  const block = exercise([POR, LAN, line('pass', LAN, POR), line('dive', POR, [0, 1])])
  const rl = proposalSignature(block)
  expect(rl).toBe(
    '[1,1,[]]|["El portero (POR) en el centro de la portería. El lanzador (LAN) dentro del área, en el centro.",' +
      '["LAN pasa raso a POR. A continuación, POR hace una caída."],"Caída tras pase raso",["Bajo palos › Caídas"]]',
  )
  expect(boardsChanged(block)).toBe(false)
  expect(boardsChanged({ ...block, rl, text: 'Otro', note: 'Nota' })).toBe(false)
  expect(boardsChanged({ ...block, rl, dmode: 'steps' })).toBe(true)
  expect(boardsChanged({ ...block, rl, board: attached([POR]) })).toBe(true)
})

test('counts the most that any board needs, and each person once', () => {
  const steps = [1, 2, 3].map(ps => token('gk', '', ps, 1, { pg: 'g', ps, ball: true }))
  const helpers = [token('co', '', 0, 20, { ball: true }), token('gk', 'aux 1', 5, 5), token('rv', '', 9, 9)]
  const cones = (count: number) => Array.from({ length: count }, (_, x) => material('cone', x, 30))
  const block = exercise(
    [...steps, ...helpers, material('wall', 0, 9), material('goal', 0, 40), ...cones(2)],
    {
      ph: [phase('a', cones(3)), phase('unused', cones(9))],
    },
  )
  expect(countExerciseBoards(block)).toEqual({
    gk: 1,
    aux: 2,
    mats: new Map(Object.entries({ Maniquí: 3, Conos: 3, Balones: 2 })),
  })
})

test('reads a damaged board as far as it goes', () => {
  // The names `constructor`, `toString` and `__proto__` are properties of every object.
  const items = [
    null,
    'tok',
    {
      t: 'tok',
      kind: 'constructor',
      label: { text: 'X' },
      color: 7,
      x: 'far',
      y: Number.NaN,
      act: 'toString',
    },
    { t: 'mat', kind: 'constructor' },
    { t: 'line', kind: '__proto__', a1: 5 },
    { t: 'line', kind: 'gk', fin: 'constructor', n: '1', a2: { id: {} } },
    { t: 'zone', name: [] },
  ]
  expect(proposalSignature(exercise(items))).toBe(
    '[0,1,[]]|["El jugador en el centro de la portería.",["El jugador se desplaza."],' +
      '"Desplazamiento del portero",["Bajo palos › Desplazamientos"]]',
  )
  expect(proposalSignature(exercise([], { board: { v: 1, board: { items: 3 } } }))).toBe(
    '[0,0,[]]|["",[],"",[]]',
  )
  expect(proposalSignature(exercise([], { board: { v: 1, board: null } }))).toBe('')
})

describe('a second board', () => {
  const twoBoards = (first: readonly unknown[], second: readonly unknown[]) =>
    exercise(first, { dmode: 'steps', ph: [phase('f', second)] })

  test.each<[string, readonly unknown[], readonly unknown[]]>([
    ['c', [line('run', [0, 0], [1, 1], { n: 3 })], [line('run', [0, 0], [1, 1], { n: 4 })]],
    ['v', [line('run', [0, 0], [1, 1], { n: 3 })], [line('run', [0, 0], [1, 1], { n: 3 })]],
    ['c', [POR, line('gk', POR, [4, 1])], [{ ...POR, x: 4 }]],
    ['v', [POR, line('gk', POR, [4, 1])], [POR]],
    ['c', [LAN, J1, line('pass', LAN, J1)], [J1, line('shot', J1, [0, 0])]],
    ['v', [LAN, J1, line('pass', J1, LAN), line('pass', LAN, J1)], [J1, line('shot', J1, [0, 0])]],
  ])('is taken for a continuation ("c") or a variant ("v"): %j (%#)', (dos, first, second) => {
    expect(proposeFromBoards(twoBoards(first, second)).dos).toBe(dos)
  })

  test('continues the description, or is described as a variant', () => {
    const moved = { ...J1, x: -6, y: 10 }
    const block = twoBoards(
      [POR, LAN, J1, line('pass', LAN, J1, { n: 1 })],
      [POR, LAN, moved, material('cone', -6, 11), line('shot', moved, POR, { n: 2 })],
    )
    const change = 'J1 se coloca delante de un cono y se añade un cono junto a J1.'
    expect(proposeFromBoards(block)).toMatchObject({
      desc: [{ prop: `LAN pasa raso a J1.\nPara continuar, ${change}\nA continuación, J1 dispara a POR.` }],
      reps: '',
    })
    const variant = { desc: [{ prop: 'LAN pasa raso a J1.' }], reps: `Variante: ${change} J1 dispara a POR.` }
    expect(proposeFromBoards({ ...block, rl2: 'v' })).toMatchObject(variant)
    expect(proposeFromBoards({ ...block, rl2: 'c' }, 'v')).toMatchObject(variant)
  })

  const cone = material('cone', 10, 8)
  test.each<[readonly unknown[], string]>([
    [[POR, J1, { ...cone, x: 11.5 }, material('ball', 9, 9)], ''],
    [[POR, J1, { ...cone, x: 1, y: 2 }], 'Variante: un cono cambia de sitio y queda junto a POR.'],
    [[POR], 'Variante: J1 no participa y se quita un cono.'],
    [[POR, { ...J1, y: 7 }, cone], 'Variante: J1 se coloca a la izquierda de POR.'],
    [
      [POR, J1, cone, token('rv', 'R1', 0, 20), material('ring', 5, 8), material('ring', 6, 8)],
      'Variante: se añade un rival (R1) en la frontal del área, en el centro; se añaden dos aros dentro del área, a la derecha.',
    ],
    [[POR, J1, cone, line('run', [0, 30], [0, 25])], 'Variante: carrera.'],
  ])('names what changes (%#)', (second, reps) => {
    expect(proposeFromBoards(twoBoards([POR, J1, cone], second), 'v').reps).toBe(reps)
  })
})

test('a complex exercise gets a text for each phase with a board', () => {
  const shots = (...players: (typeof J1)[]) => [
    POR,
    ...players,
    ...players.map(from => line('shot', from, [3, 0])),
  ]
  const ph = [phase('a', shots(J1)), phase('b'), phase('c', shots(J1, J2), { dmode: 'steps' })]
  expect(proposeFromBoards(exercise([POR], { cx: true, ph }))).toMatchObject({
    setup: 'El portero (POR) en el centro de la portería.',
    desc: [
      {
        id: 'a',
        titulo: 'Fase 1 · Explicación',
        prop: 'El compañero (J1) dispara a portería.',
      },
      {
        id: 'c',
        titulo: 'Fase 3 · Explicación',
        prop: 'J1 dispara a portería.\nSe repite con el compañero (J2).',
      },
    ],
    reps: 'En la fase 3, dos repeticiones en total, por turnos: primero J1 y después J2.',
  })
})

test('arrows without people are described by their actions alone', () => {
  const block = exercise([line('gk', [0, 1], [3, 1], { fin: 'dive' }), line('shot', [0, 12], [2, 0])])
  expect(proposeFromBoards(block).desc[0]?.prop).toBe('Desplazamiento. A continuación, disparo a portería.')
})

const rival = token('rv', '', 0, 9)
const unnamed = [token('gk', '', -2, 1), token('gk', '', 2, 1)] as const

test.each<[readonly unknown[], string, string[]]>([
  [[{ ...POR, act: 'catch' }, line('shot', LAN, POR)], 'Blocaje tras disparo', ['Bajo palos › Blocaje']],
  [
    [POR, line('gkick', POR, [0, 40])],
    'Juego con los pies: saque de puerta',
    ['Juego con los pies › Pase largo'],
  ],
  [[...unnamed, line('lob', LAN, unnamed[1])], '', ['Juego aéreo › Centros']],
  [
    [POR, line('gk', POR, [0, 5], { fin: 'exit' })],
    'Salida del portero',
    ['Bajo palos › Desplazamientos', 'Juego aéreo › Salida por alto'],
  ],
  [
    [POR, rival, line('lob', [-5, 50], [3, 24]), line('exit', POR, [2, 22])],
    'Salida tras pase aéreo',
    ['Duelos y salidas › Salida a los pies'],
  ],
  [
    [POR, rival, line('exit', POR, rival), line('punch', POR, [0, 9]), line('dribble', rival, POR)],
    'Despeje de puños del portero',
    [
      'Juego aéreo › Despeje de puños',
      'Duelos y salidas › Salida a los pies',
      'Duelos y salidas › 1 contra 1',
    ],
  ],
])('suggests a name and categories (%#)', (items, nombre, cats) => {
  expect(proposeFromBoards(exercise([LAN, ...items]))).toMatchObject({ nombre, cats })
})

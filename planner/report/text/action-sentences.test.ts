import { expect, test } from 'vitest'
import { actionSentences } from './action-sentences.ts'
import { readScene } from './actions.ts'
import { readBoard } from './boards.ts'
import { PeopleIndex } from './people.ts'
import { repetitionsText } from './repetition.ts'
import { line, material, token } from './test-boards.ts'

const POR = token('gk', 'POR', 0, 1)
const LAN = token('aux', 'LAN', 0, 11)
const L2 = token('aux', 'L2', 1.8, 11)
const J1 = token('pl', 'J1', -8, 14)
const J2 = token('pl', 'J2', 8, 14)
const J3 = token('pl', 'J3', 16, 14)
const miniGoal = material('minigoal', 9, 14)
const farGoal = material('minigoal', 20, 40)

const pole = material('pole', 0, 5)
const goal = material('goal', 0, 0)

/** The texts for these arrows. Everybody counts as introduced, so that they say "POR", not "el portero (POR)". */
function textsOf(lines: readonly unknown[], form: 'steps' | 'text' = 'steps') {
  const board = readBoard({ items: [POR, LAN, J1, J2, J3, miniGoal, ...lines] })
  const index = PeopleIndex.of([board])
  for (const person of index.personas) index.presentar(person)
  const scene = readScene(board, index)
  return { text: actionSentences([scene], index, form).join(' '), reps: repetitionsText(scene) }
}

const secondSpot = token('gk', 'POR', 3, 1, { id: 'second', act: 'low' })
const runEnd = token('pl', 'J1', -8, 4, { id: 'run-end' })

const spot = [-3, 7] as const
const finishOf = (player: typeof J1) => [line('run', player, spot), line('shot', spot, [3, 0])]

test.each<[readonly unknown[], string]>([
  [
    [line('pass', LAN, POR), line('hthrow', POR, LAN), line('pass', LAN, POR)],
    'LAN pasa raso a POR, que se la devuelve con la mano. A continuación, LAN pasa raso a POR.',
  ],
  [[line('pass', [1, 12], [-7, 13])], 'LAN pasa raso a J1.'],
  [
    [pole, line('gk', POR, [3, 2], { fin: 'dive' }), line('gk', POR, pole, { x2: 0, y2: 3.1 })],
    'POR se desplaza a su izquierda y termina con una caída. A continuación, POR se desplaza hacia delante.',
  ],
  [[line('pass', LAN, miniGoal)], 'LAN pasa raso hacia la mini portería.'],
  // Even far from the goal, a shot goes to what its arrow is tied to.
  [[farGoal, line('shot', J1, farGoal)], 'J1 dispara hacia la mini portería.'],
  [[line('shot', [0, 45], [0, 30])], 'Disparo a portería.'],
  // The arrow is tied to the goal, but the dive goes to the corner where it ends, not to the goal's middle.
  [[goal, line('dive', POR, goal, { x2: -3.6 })], 'POR hace una caída a su derecha.'],
  [[line('lob', [20, 30], [-6, 3])], 'Pase por alto hacia el área pequeña, a la izquierda.'],
  [[line('gk', POR, [2, 3])], 'POR se desplaza hacia delante y a su izquierda.'],
  [[line('gk', POR, [0.3, 1.4])], 'POR se desplaza.'],
  [
    [secondSpot, line('gk', POR, secondSpot, { fin: 'dive' })],
    'POR se desplaza a su izquierda y termina con una caída y hace una recogida baja.',
  ],
  [[runEnd, line('run', J1, runEnd)], 'J1 se mueve hasta el área pequeña, a la izquierda.'],
  [
    [line('run', [20, 30], LAN), line('dribble', [20, 30], [20, 25])],
    'Carrera hacia LAN. A continuación, se conduce.',
  ],
  // Numbered arrows come first, in their order. A plain line shows no action.
  [
    [
      line('run', J1, [0, 30]),
      line('plain', J1, J2),
      line('dribble', J2, [0, 30], { n: 3 }),
      line('exit', POR, J3, { n: 2 }),
    ],
    'POR sale hacia J3. A continuación, J2 conduce. Por último, J1 se mueve.',
  ],
  // The shot is tied to the beginning of a line, which is tied to J2.
  [
    [line('plain', J2, [0, 30], { id: 'x' }), line('shot', [0, 30], POR, { a1: { id: 'x', e: '1' } })],
    'J2 dispara a POR.',
  ],
  [
    [
      line('exit', POR, [0, 5], { id: 'exit' }),
      line('punch', [0, 5], [-8, 14], { a1: { id: 'exit', e: '2' } }),
      line('run', J1, [-8, 13.5]),
      line('shot', [-8, 13.5], [3, 0]),
    ],
    'POR sale hacia delante. A continuación, POR despeja de puños hacia delante y a su derecha. Después, J1 se mueve. Por último, J1 dispara a portería.',
  ],
  [
    [
      secondSpot,
      line('shot', J1, POR),
      line('gk', POR, secondSpot),
      line('shot', J2, secondSpot),
      line('gk', secondSpot, POR),
    ],
    'J1 dispara a POR. A continuación, POR se desplaza a su izquierda. Después, J2 dispara a POR, que hace una recogida baja. Por último, POR se desplaza hasta el centro de la portería.',
  ],
  // The shot of a shot cone (`cn`) has no number: it follows the numbered arrows that were drawn before it.
  [
    [
      line('pass', LAN, J2, { n: 1 }),
      line('shot', [7.5, 13], [4.6, 7.7], { cn: 'cone' }),
      line('dive', POR, [2, 1], { n: 2 }),
    ],
    'LAN pasa raso a J2. A continuación, J2 dispara hacia dentro del área. Por último, POR hace una caída a su izquierda.',
  ],
  [
    [line('pass', J2, [-3.8, 3]), line('run', J1, [-3.8, 3.4])],
    'J2 pasa raso hacia el área pequeña, a la izquierda. A continuación, J1 se mueve.',
  ],
  // A player never passes to a rival, even if one stands where the ball lands.
  [
    [token('pl', 'J4', 14, 8, { ball: true }), token('rv', '', 1, 6), line('lob', [14, 8], [0, 5])],
    'J4 pasa por alto hacia el área pequeña, en el centro.',
  ],
  // The goalkeeper looks out of his goal, so his left is on the right of the board.
  [
    [line('volley', J1, [2.5, 0.3]), line('dive', POR, [2.4, 1])],
    'J1 golpea de volea hacia la portería. A continuación, POR hace una caída a su izquierda.',
  ],
  // Whoever has the ball plays it next, even if a rival is nearer to the arrow's start.
  [
    [token('rv', '', 1.5, 2), line('lob', J1, POR), line('gkick', [1, 1.6], J3)],
    'J1 pasa por alto a POR. A continuación, POR saca de puerta hacia J3.',
  ],
  // But of two who stand side by side, each plays his own ball.
  [
    [L2, line('hroll', POR, LAN), line('shot', L2, POR)],
    'POR pasa rodado con la mano a LAN. A continuación, L2 dispara a POR.',
  ],
  // A goalkeeper who comes out for a ball has it, unless it is shot at his goal.
  [
    [
      ...[line('dribble', J1, spot), line('exit', POR, spot), line('shot', spot, [3, 0])],
      ...[line('dribble', J2, spot), line('exit', POR, spot), line('strike', spot, J3)],
    ],
    'J1 conduce. A continuación, POR sale hacia delante. Después, J1 dispara a portería. Luego, J2 conduce. A continuación, POR sale hacia delante. Por último, POR golpea el balón hacia J3.',
  ],
  // POR, who has dived, plays the ball, not P2 beside the goal. A pass to where POR was before the dive isn't for him.
  [
    [
      ...[token('gk', 'P2', 5.8, 1), line('exit', POR, spot), line('dive', POR, [3.3, 0.6])],
      ...[line('hroll', [3.3, 0.6], LAN), line('pass', LAN, spot)],
    ],
    'POR sale hacia delante. A continuación, POR hace una caída a su izquierda. Después, POR pasa rodado con la mano a LAN. Por último, LAN pasa raso hacia dentro del área, a la izquierda.',
  ],
  // A second ball to the same spot is for the player who runs there next, not for the goalkeeper.
  [
    [line('lob', J3, spot), line('exit', POR, spot), line('pass', J3, spot), ...finishOf(J1)],
    'J3 pasa por alto hacia dentro del área, a la izquierda. A continuación, POR sale hacia delante. Después, J3 pasa raso hacia dentro del área, a la izquierda. Luego, J1 se mueve. Por último, J1 dispara a portería.',
  ],
  [
    [line('run', J1, spot), line('pass', spot, LAN), line('mid', LAN, spot)],
    'J1 se mueve. A continuación, J1 pasa raso a LAN, que se la devuelve a media altura.',
  ],
  [[line('catch', POR, [2, 3])], 'POR bloca a su izquierda.'],
  // The goalkeeper catches from where he has walked to, wherever the arrow begins.
  [
    [line('gk', POR, [3, 1]), line('shot', LAN, [3, 1]), line('catch', POR, [1.5, 1.5])],
    'POR se desplaza a su izquierda. A continuación, LAN dispara a POR. Por último, POR bloca a su derecha.',
  ],
  // A player who runs to another takes the next shot there only if the other has already had his.
  [[line('run', J2, J1), line('shot', J1, POR)], 'J2 se mueve hacia J1. A continuación, J1 dispara a POR.'],
  [
    [line('shot', J1, POR), line('run', J2, J1), line('shot', J1, POR)],
    'J1 dispara a POR. A continuación, J2 se mueve hacia J1. Por último, J2 dispara a POR.',
  ],
  [
    [line('strike', LAN, POR), line('hroll', POR, LAN)],
    'LAN golpea el balón hacia POR. A continuación, POR pasa rodado con la mano a LAN.',
  ],
  // "Hacia POR" is only said if POR is there: not when P2 takes the place that he has left, but when he is back.
  [
    [token('gk', 'P2', 7, 1), line('pass', J3, spot), line('exit', POR, spot), line('gk', [7, 1], POR)],
    'J3 pasa raso hacia dentro del área, a la izquierda. A continuación, POR sale hacia delante. Por último, P2 se desplaza hasta el centro de la portería.',
  ],
  [
    [
      ...[line('pass', J3, spot), line('exit', POR, spot), line('pass', spot, LAN)],
      ...[line('pass', LAN, POR), line('run', J1, POR)],
    ],
    'J3 pasa raso hacia dentro del área, a la izquierda. A continuación, POR sale hacia delante. Después, POR pasa raso a LAN, que se la devuelve. Por último, J1 se mueve hacia POR.',
  ],
  // The goalkeeper has dived to one side. A second shot to that side is described as one at the goal, not at him.
  [
    [line('shot', LAN, [2.6, 0.3]), line('dive', POR, [2.4, 0.8]), line('shot', J1, [2.6, 0.3])],
    'LAN dispara a portería. A continuación, POR hace una caída a su izquierda. Por último, J1 dispara a portería.',
  ],
  // Of two who go for a ball, the nearer one gets it.
  [
    [
      line('pass', J3, [0, 7]),
      line('run', J1, [0, 8.6]),
      line('run', J2, [0, 7]),
      line('shot', [0, 7], [3, 0]),
    ],
    'J3 pasa raso hacia dentro del área, en el centro. A continuación, J1 se mueve. Después, J2 se mueve. Por último, J2 dispara a portería.',
  ],
  // An arrow that is tied to itself.
  [[line('shot', [0, 30], POR, { id: 'ring', a1: { id: 'ring', e: '1' } })], 'Disparo a POR.'],
])('describes arrows in sentences (%#)', (lines, text) => {
  expect(textsOf(lines)).toEqual({ text, reps: '' })
})

test('running text leaves out a subject that stays the same', () => {
  const lines = [
    line('pass', LAN, POR),
    line('pass', POR, LAN),
    line('dribble', LAN, [0, 5]),
    line('shot', LAN, [3, 0.3]),
  ]
  expect(textsOf(lines, 'text').text).toBe(
    'LAN pasa raso a POR, que se la devuelve. A continuación, conduce. Por último, dispara a portería.',
  )
})

const turnOf = (player: typeof J1) => [line('pass', LAN, player), line('shot', player, POR)]

test.each<[readonly unknown[], string, string]>([
  [
    [J1, J2, J3].map(player => line('shot', player, POR)),
    'J1 dispara a POR. Se repite con J2 y J3.',
    'POR encadena tres repeticiones, una con cada compañero. Empieza con J1 y continúa con J2 y J3.',
  ],
  [
    [...turnOf(J1), ...turnOf(J2), line('gkick', POR, LAN)],
    'LAN pasa raso a J1. A continuación, J1 dispara a POR. Se repite la secuencia con J2. Después, POR saca de puerta hacia LAN.',
    'POR encadena dos repeticiones, una con cada compañero. Empieza con J1 y termina con J2.',
  ],
  [
    [J1, J2, J3].flatMap(player => [line('shot', player, POR), line('gk', POR, [3, 1])]).slice(0, -1),
    'J1 dispara a POR. A continuación, POR se desplaza a su izquierda. Se repite la secuencia con J2 y J3.',
    'POR encadena tres repeticiones, una con cada compañero, desplazándose para pasar de uno a otro. Empieza con J1 y continúa con J2 y J3.',
  ],
  // The goalkeeper is back for the second turn, and catches the ball on the same side.
  [
    [J1, J2].flatMap(player => [
      line('shot', player, POR),
      line('catch', POR, [1.5, 1]),
      line('gk', POR, [2.5, 1.5]),
    ]),
    'J1 dispara a POR. A continuación, POR bloca a su izquierda. Después, POR se desplaza a su izquierda. Se repite la secuencia con J2.',
    'POR encadena dos repeticiones, una con cada compañero, desplazándose para pasar de uno a otro. Empieza con J1 y termina con J2.',
  ],
  [
    [J1, J2].flatMap(player => [line('pass', J3, spot), ...finishOf(player)]),
    'J3 pasa raso hacia dentro del área, a la izquierda. A continuación, J1 se mueve. Después, J1 dispara a portería. Se repite la secuencia con J2.',
    'J3 encadena dos repeticiones, una con cada compañero. Empieza con J1 y termina con J2.',
  ],
  [
    [J1, LAN].map(player => line('shot', player, [3, 0])),
    'J1 dispara a portería. Se repite con LAN.',
    'Dos repeticiones en total, por turnos: primero J1 y después LAN.',
  ],
  [
    [line('shot', J1, [3, 0]), line('shot', J2, [3, 0]), line('shot', J3, POR)],
    'J1 dispara a portería. Se repite con J2. A continuación, J3 dispara a POR.',
    '',
  ],
  [
    [line('shot', J1, POR), line('shot', J2, POR), line('shot', J2, POR)],
    'J1 dispara a POR. Se repite con J2. A continuación, J2 dispara a POR.',
    '',
  ],
  [
    [line('run', J1, [-3, 6]), line('run', J2, [3, 6]), line('lob', LAN, POR)],
    'J1 se mueve. A continuación, J2 se mueve. Por último, LAN pasa por alto a POR.',
    '',
  ],
  [
    [line('shot', J1, POR), line('volley', J2, POR)],
    'J1 dispara a POR. A continuación, J2 golpea de volea hacia POR.',
    '',
  ],
  [[line('pass', J1, J2), line('pass', J2, J3)], 'J1 pasa raso a J2. A continuación, J2 pasa raso a J3.', ''],
])('describes a repeated sequence only once (%#)', (lines, text, reps) => {
  expect(textsOf(lines)).toEqual({ text, reps })
})

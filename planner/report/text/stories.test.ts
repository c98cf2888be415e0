import { expect, test } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { newLine, snapEnd, snapLineEnd } from '../../../tesel/editor/items/create.ts'
import { withBoard } from '../../../tesel/model/context.ts'
import { resolveAnchors } from '../../../tesel/model/resolve-anchors.ts'
import type { Board, LineKind, Point } from '../../../tesel/model/types.ts'
import { walks } from './action-words.ts'
import { readScene } from './actions.ts'
import type { BoardAction } from './board-action.ts'
import { readBoard } from './boards.ts'
import { drawnBoard } from './drawn-boards.ts'
import { PeopleIndex } from './people.ts'

/**
 * Exercises as coaches have them in mind: a title, then who and what is on the board (written as for `drawnBoard`), then who
 * does what. "L1 shot P1" goes to where P1 is at that moment. "P1 back" means that he has returned to his first place
 * without an arrow.
 */
const stories = `
Uno contra uno, y el portero sale antes del disparo
area: P1 0,1; r8 -3,17; r9 3,17
P1 exit 0,7; r8 shot P1; P1 back; P1 exit 0,7; r9 shot P1; P1 gk 0,1; r8 shot goal

Uno contra uno, y el portero sale a por el balón
area: P1 0,1; r8 -6,19; r9 6,19
r8 dribble -2,10; P1 exit -2,10; P1 strike 15,19; P1 back; r9 dribble 2,10; P1 exit 1,6; r9 shot P1

Dos lanzadores por turnos
area: P1 0,1; L1 -6,12; L2 6,12
L1 volley P1; P1 hroll L1; L2 volley P1; P1 hroll L2; L1 shot goal; P1 dive goal; L2 shot goal; P1 dive goal

Centros de los dos lados, y dos rematadores por turnos
area: P1 0,1; L1 19,8; L2 -19,8; c2 3.5,17; c3 -3.5,17
L1 lob 0,9; c2 run 0,9; c2 shot goal; P1 dive goal; L2 lob 0,9; c3 run 0,9; c3 volley goal

Cola de rematadores: el siguiente ocupa el sitio del que ha ido al centro
area: P1 0,1; L1 20,9; c7 0,17; c8 0,20; c9 0,23
L1 lob 0,9; c7 run 0,9; c7 shot goal; c8 run 0,17; L1 lob 0,9; c8 run 0,9; c8 shot goal; c9 run 0,17; L1 lob 0,9; c9 run 0,9; c9 shot goal

Los rematadores llegan antes que el centro
area: P1 0,1; L1 19,8; L2 -19,8; c2 3.5,17; c3 -3.5,17
c2 run 0,9; L1 lob c2; c2 shot goal; c3 run 0,9; L2 lob c3; c3 shot goal

Dos centros para el portero, y un pase atrás
area: P1 0,1; L1 19,8; L2 -19,8; c2 3.5,17
L1 lob 0,5; P1 exit 0,5; P1 hthrow L2; P1 back; L2 lob 0,5; P1 exit 0,5; P1 back; L1 pass 0.4,7.4; c2 run 0.4,7.4; c2 shot goal

Bloca delante y devuelve
area: P1 0,1; L1 -4,12; L2 4,12
L1 mid P1; P1 catch 0,2.4; P1 hroll L1; L2 mid P1; P1 catch 0,2.4; P1 hroll L2

Paso adelante, blocaje y paso atrás
area: P1 0,1; L1 -5,13; L2 5,13
P1 gk 0,4.5; L1 htense P1; P1 hroll L1; L2 htense P1; P1 hthrow L2; P1 gk 0,1; P1 gk 0,4.5; L1 mid P1

Tres porteros entran por turnos
area: P1 5.5,0; P2 7.5,0; P3 9.5,0; L1 0,12
P1 gk 0,1; L1 shot P1; P1 gk -6,0; P2 gk 0,1; L1 shot P2; P2 hroll L1; P2 gk -8,0; P3 gk 0,1; L1 shot goal; P3 dive goal

Triángulo: pasa y sigue el balón
libre: P1 0,4; P2 8,16; P3 -8,16; P4 0,1.2
P1 pass P2; P1 gk P2; P2 pass P3; P2 gk P3; P3 pass P4; P3 gk 0,-2; P4 pass P1

Cuadrado de pases
libre: P1 -6,5; P2 6,5; P3 6,16; P4 -6,16
P1 pass P2; P2 pass P3; P3 pass P4; P4 pass P1; P1 pass P2

Cola de tiradores
area: P1 0,1; c7 0,15; c8 0,17.5; c9 0,20
c7 shot goal; c7 run 6,20; c8 run 0,15; c8 pass P1; P1 pass c8; c8 shot goal; c8 run -6,20; c9 run 0,15; c9 shot goal

Conduce, pasa y recibe
area: P1 0,1; c7 13,18; c8 -13,23
c8 dribble -10,13; c8 pass c7; c7 lob P1; P1 pass c8; c8 shot goal

Llega a un pase y hace la pared
area: P1 0,1; L1 14,10; c8 -3,20; c9 3,20
L1 pass 0,12; c8 run 0,12; c8 pass L1; L1 pass c8; c8 shot goal; L1 pass 0,12; c9 run 0,12; c9 pass L1; L1 pass c9; c9 shot goal

Baja a recibir, vuelve, juega, y llega al centro
area: P1 0,1; L1 0,30; c9 0,14; c10 8,18; c7 20,12
L1 pass 0,21; c9 run 0,21; c9 pass L1; c9 back; L1 pass c9; c10 run 0,13.5; c9 pass c7; c9 run 3,6; c7 lob c9; c9 shot goal

Salida desde el saque de puerta, con presión
medio: P1 0,4; c4 -12,10; c5 12,10; c3 -24,20; r9 4,26
P1 gkick c4; r9 run -9.5,12.5; c4 pass P1; P1 pass c5; c5 mid c3

Despeje, rechace y segunda jugada
area: P1 0,1; L1 18,8; r9 6,15
L1 lob 0,5; P1 exit 0,5; P1 punch 4,11; r9 run 4,11; r9 shot goal; P1 dive goal; P1 deflect 6,6; r9 run 6,6; r9 shot goal

Máquina y red de rebote
area: P1 0,1.5; L1 4,11; cannon 15,14; rebounder -5,8
cannon lob 0,5.5; P1 exit 0,5.5; P1 back; L1 pass rebounder; rebounder bounce P1; P1 hroll L1; cannon shot P1

Dos mini porterías en un campo libre
libre: P1 -11,11; P2 11,11; minigoal -13,11 13,11
P1 hthrow P2; P2 pass P1; P1 shot 11.4,14.4; P2 dive 11,14; P2 pass P1

El portero y quien le sirve cambian de sitio
area: P1 0,1; P2 0,12
P2 volley P1; P1 gk 0,12; P2 gk 0,1; P1 volley P2; P2 hroll P1

Relevo en la portería
area: P1 0,1; P2 6,-1; L1 0,13
L1 shot goal; P1 dive goal; P1 gk 6,-2; P2 gk 0,1; L1 shot goal; P2 dive goal; P2 hroll L1

Sale a un pase, y se queda para el siguiente
medio: P1 0,2; L1 -6,28; L2 8,28
L1 pass 0,16; P1 exit 0,16; P1 pass L1; L2 pass P1; P1 pass L2

Sale a un pase, le presionan, y conduce
area: P1 0,1; c4 -12,14; c5 14,16; r9 0,22
c4 pass 0,12; P1 exit 0,12; r9 run P1; P1 dribble 6,12; P1 pass c5

Tres rotan: para, va a servir, y entra otro
area: P1 0,1; P2 0,13; P3 7,0
P2 volley P1; P1 gk 0,13; P2 gk 7,0; P3 gk 0,1; P1 volley P3

Conduce, el defensa le cierra, y pasa
area: P1 0,1; c7 -6,20; r5 0,11; c9 6,13
c7 dribble -3,14; r5 run -2.5,13; c7 pass c9; c9 shot goal; P1 dive goal

Pared con un defensa que llega
area: P1 0,1; L1 12,12; c8 -3,20; r5 -2,8
L1 pass 0,12; c8 run 0,12; c8 pass L1; L1 pass c8; r5 run 0,11; c8 shot goal
`

/** Each seed shifts the ends of the arrows a little. With odd seeds, people's arrows aren't tied to anybody. */
const SEEDS = Array.from({ length: 40 }, (_, at) => at + 1)

test.each(stories.trim().split('\n\n'))('recognises who does what, and who gets each ball: %s', story => {
  const [, drawn = '', acts = ''] = story.split('\n')
  const meant = acts.split('; ').filter(act => !act.endsWith(' back'))
  for (const seed of SEEDS) {
    const board = readBoard(drawnStory(drawn, acts.split('; '), seed))
    const { deeds } = readScene(board, PeopleIndex.of([board]))
    const recognised = deeds.map((deed, at) => inWords(deed, meant[at]!))
    expect({ seed, told: recognised }).toEqual({ seed, told: meant })
  }
})

/** Draws the story like a coach who is never quite exact. The board app's own code ties the arrows. */
function drawnStory(drawn: string, acts: readonly string[], seed: number) {
  const random = randomNumbers(seed)
  const roughly = ({ x, y }: Point) => ({ x: x + 0.6 * random() - 0.3, y: y + 0.6 * random() - 0.3 })
  const [view = '', things = ''] = drawn.split(': ')
  const board = drawnBoard(view, things.split('; '), []).board as unknown as Board
  const figures = new Map(board.items.map(item => [item.id, item as Point]))
  /** Where everybody is at this point of the story. */
  const places = new Map(figures)

  function draw(by: string, kind: string, to: string): void {
    const isTied = seed % 2 === 0 || !isPerson(by)
    const free = (at: Point) => ({ at, anchor: null })
    const start = roughly(places.get(by)!)
    const end = roughly(places.get(to) ?? spotOf(to, random()))
    const from = isTied ? snapEnd(start) : free(start)
    const line = newLine(kind as LineKind, from, isTied ? snapLineEnd(end, from) : free(end))
    board.items.push({ ...line, n: board.items.length })
    resolveAnchors()
    if (kind === 'exit' || walks.includes(kind)) places.set(by, { x: line.x2, y: line.y2 })
  }

  withBoard(board, () => {
    for (const act of acts) {
      const [by = '', kind = '', to = ''] = act.split(' ')
      if (kind === 'back') places.set(by, figures.get(by)!)
      else draw(by, kind, to)
    }
  })
  return { ...board }
}

function spotOf(words: string, chance: number): Point {
  if (words === 'goal') return { x: chance < 0.5 ? chance - 3.1 : chance + 2.1, y: 0.3 }
  const [x = 0, y = 0] = words.split(',').map(Number)
  return { x, y }
}

function isPerson(name: string): boolean {
  return /^[PLcr]\d/.test(name)
}

/**
 * Writes a deed as the stories do, "L1 pass P1", with "nobody" for a person who wasn't recognised. A shot at "goal" may
 * also be read as one at the goalkeeper.
 */
function inWords({ tipo, kind, subject, object }: BoardAction, meant: string): string {
  const [by = '', , to = ''] = meant.split(' ')
  const nameOf = (person: typeof subject, meant: string) =>
    person?.pos[0]?.id ?? (isPerson(meant) ? 'nobody' : meant)
  return [nameOf(subject, by), kind, to === 'goal' || tipo === 'mueve' ? to : nameOf(object, to)].join(' ')
}

import { categorySeparator } from '../../core/blocks/catalogues.ts'
import { capitalize } from '../../core/time/dates.ts'
import { badgeNouns, ballWords, HIGH_BALLS, movementWords, namingActions } from './action-words.ts'
import type { Scene } from './actions.ts'
import type { BoardAction } from './board-action.ts'
import type { Line } from './boards.ts'
import { bareNoun } from './grammar.ts'
import { isKeeper } from './people.ts'

/** Balls that goalkeepers play far. */
const LONG_BALLS = ['lob', 'gkick']

/** Proposes a name and categories for an exercise, by what the goalkeepers do on its boards. */
export function suggestNameAndCategories(scenes: readonly Scene[]) {
  const deeds = scenes.flatMap(scene => scene.deeds)
  const lines = scenes.flatMap(({ board }) => board.lines)
  const tokens = scenes.flatMap(({ board }) => board.tokens)
  const badge = tokens.find(({ kind, act }) => kind === 'gk' && badgeNouns.has(act))?.act ?? ''
  const balls = deeds.filter(isBall)
  const ownBalls = balls.filter(({ subject }) => isKeeper(subject))
  const ownBall = ownBalls.find(ball => !isByHand(ball)) ?? ownBalls[0]
  const nombre =
    workOf(deeds, lines, badge) ||
    (ownBall ? `Juego con ${isByHand(ownBall) ? 'las manos' : 'los pies'}: ${nounOf(ownBall)}` : '')

  const has = (...kinds: string[]) =>
    lines.some(({ kind, fin }) => kinds.includes(kind) || (kind === 'gk' && kinds.includes(fin)))
  const hasRival = tokens.some(({ kind }) => kind === 'rv')
  const highBalls = balls.filter(({ kind, subject }) => HIGH_BALLS.includes(kind) && !isKeeper(subject))
  // Outside the penalty area the goalkeeper may not use his hands, so he doesn't come out to catch a high ball.
  const isOutside = scenes.some(
    ({ board }) =>
      board.view === 'goal' && board.lines.some(({ kind, to }) => kind === 'exit' && to.y > 16.5),
  )
  const isAtFeet = hasRival && (highBalls.length === 0 || isOutside)
  const rules: readonly [applies: boolean, category: string, subcategory: string][] = [
    [has('catch') || ['catch', 'mid', 'low'].includes(badge), 'Bajo palos', 'Blocaje'],
    [has('dive'), 'Bajo palos', 'Caídas'],
    [has('deflect'), 'Bajo palos', 'Desvíos'],
    [has('gk'), 'Bajo palos', 'Desplazamientos'],
    [has('punch'), 'Juego aéreo', 'Despeje de puños'],
    [highBalls.some(({ object, isCross }) => isCross || isKeeper(object)), 'Juego aéreo', 'Centros'],
    [has('exit') && isAtFeet, 'Duelos y salidas', 'Salida a los pies'],
    [has('exit') && !isAtFeet, 'Juego aéreo', 'Salida por alto'],
    [
      ownBall !== undefined && !isByHand(ownBall),
      'Juego con los pies',
      LONG_BALLS.includes(ownBall?.kind ?? '') ? 'Pase largo' : 'Pase corto',
    ],
    [badge === 'first', 'Juego con los pies', 'Control y orientación'],
    [hasRival && has('dribble'), 'Duelos y salidas', '1 contra 1'],
  ]
  const cats = rules.filter(([applies]) => applies).map(([, ...names]) => names.join(categorySeparator))
  return { nombre: capitalize(nombre), cats }
}

/** "caída tras disparo": what the goalkeeper does, and the ball that he does it for. */
function workOf(deeds: readonly BoardAction[], lines: readonly Line[], badge: string): string {
  const end = lines.find(({ kind, fin }) => kind === 'gk' && movementWords.has(fin))?.fin
  const action = namingActions.find(name => deeds.some(({ kind }) => kind === name)) ?? end
  const walk = deeds.some(({ kind }) => kind === 'gk') && 'un desplazamiento'
  const work = movementWords.get(action ?? '')?.noun ?? badgeNouns.get(badge) ?? walk
  if (!work) return ''
  const at = deeds.findIndex(({ kind, ending, badge }) =>
    [movementWords.get(kind)?.noun, ending, badge].includes(work),
  )
  const before = deeds.slice(0, Math.max(at, 0)).findLast(isBall)
  // A save follows its ball, even where the goalkeeper's way to it is drawn first.
  const isSave = work !== 'un desplazamiento' && work !== 'una salida'
  const faced = deeds.find(({ object }) => isKeeper(object)) ?? deeds.find(({ kind }) => kind === 'shot')
  const ball = before ?? (isSave ? faced : undefined)
  const isForHim = ball && ball.subject !== deeds[at]?.subject
  return `${bareNoun(work)} ${isForHim ? `tras ${nounOf(ball)}` : 'del portero'}`
}

function isBall({ tipo }: BoardAction): boolean {
  return tipo === 'balon'
}

function nounOf({ kind, isCross }: BoardAction): string {
  return isCross ? 'centro' : ballWords.get(kind)!.noun
}

function isByHand({ kind }: BoardAction): boolean {
  return ballWords.get(kind)!.byHand === true
}

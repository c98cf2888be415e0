import { categorySeparator } from '../../core/blocks/catalogues.ts'
import { capitalize } from '../../core/time/dates.ts'
import { badgeNouns, ballWords, CROSSED, movementWords, namingActions } from './action-words.ts'
import type { Scene } from './actions.ts'
import type { Deed } from './deeds.ts'
import { isKeeper } from './people.ts'

/** Balls that goalkeepers play far, and near. */
const LONG_BALLS = ['lob', 'gkick', 'volley']
const SHORT_BALLS = ['pass', 'mid', 'bounce']

/** What they shoot at each other. */
const SHOTS = ['disparo', 'volea']

const CROSSES = ['centro', 'córner', 'saque de banda']
const GROUND_BALLS = ['pass', 'hroll']

/** What the goalkeepers do and face on all the boards of an exercise. */
interface KeeperWork {
  readonly deeds: readonly Deed[]
  /** What a later phase begins with has nothing to do with the ball before. */
  readonly scenes: readonly Scene[]
  readonly has: (action: string) => boolean
  /** The first action that is marked on a goalkeeper's token. */
  readonly badge: string
  /** The balls that goalkeepers play. */
  readonly ownBalls: readonly Deed[]
  readonly hasRival: boolean
  /** Whether somebody dribbles at the goal, and not out from the back. */
  readonly hasDribbler: boolean
}

export function suggestNameAndCategories(scenes: readonly Scene[]) {
  const boards = scenes.map(({ board }) => board)
  const deeds = scenes.flatMap(scene => scene.deeds)
  const lines = boards.flatMap(board => board.lines)
  const tokens = boards.flatMap(board => board.tokens)
  const work: KeeperWork = {
    deeds,
    scenes,
    has: action => lines.some(({ kind, fin }) => kind === action || (kind === 'gk' && fin === action)),
    badge: tokens.find(({ kind, act }) => kind === 'gk' && badgeNouns.has(act))?.act ?? '',
    ownBalls: deeds.filter(
      ({ tipo, noun = '', subject }) => tipo === 'balon' && !SHOTS.includes(noun) && isKeeper(subject),
    ),
    hasRival: tokens.some(token => token.kind === 'rv'),
    hasDribbler: boards.some(({ view, lines }) =>
      lines.some(({ kind, from, to }) => kind === 'dribble' && (view === 'libre' || to.y <= from.y)),
    ),
  }
  return { nombre: nameOf(work), cats: categoriesOf(work) }
}

/** What the goalkeeper does and the ball that he does it for: "Caída tras disparo". */
function nameOf({ deeds, scenes, has, badge, ownBalls }: KeeperWork): string {
  const action = namingActions.find(kind => deeds.some(deed => deed.kind === kind)) ?? namingActions.find(has)
  const noun = movementWords.get(action ?? '')?.noun ?? badgeNouns.get(badge)
  const isForKeeper = ({ tipo, keeper, object }: Deed) =>
    tipo === 'balon' && (keeper !== undefined || !object)
  if (noun) {
    const isNamed = ({ kind, ending }: Deed) =>
      kind === action || ending?.some(words => words.endsWith(` ${noun}`))
    const scene = scenes.find(scene => scene.deeds.some(isNamed))?.deeds ?? deeds
    const at = scene.findIndex(isNamed)
    const last = scene.slice(0, Math.max(at, 0)).findLast(({ tipo }) => tipo === 'balon')
    const ball = last ?? scene.find(isForKeeper)
    // Whoever comes out before the ball is played waits for nothing.
    const isFirst = !last && action === 'exit'
    const isKnown = ball && isForKeeper(ball)
    if ((isFirst || !isKnown) && deeds.some(isAtFeet)) return 'Salida a los pies'
    if (!isKnown) return capitalize(`${noun} del portero`)
    return capitalize(isFirst ? `${ball.noun} tras ${noun}` : `${noun} tras ${ball.noun}`)
  }
  const move = deeds.findIndex(deed => deed.kind === 'gk')
  if (move >= 0) {
    const ball = deeds.findIndex(isForKeeper)
    if (ball < 0) return 'Desplazamiento del portero'
    const [first, then] =
      ball < move ? [deeds[ball]!.noun, 'desplazamiento'] : ['desplazamiento', deeds[ball]!.noun]
    return capitalize(`${then} tras ${first}`)
  }
  // The other hand only serves.
  const own = ownBalls.find(({ kind }) => !ballWords.get(kind)!.byHand) ?? ownBalls[0]
  if (!own) return ''
  if (own.noun === 'saque con la mano') return 'Saque con la mano'
  return `Juego con ${ballWords.get(own.kind)!.byHand ? 'las manos' : 'los pies'}: ${own.noun}`
}

function categoriesOf({ deeds, has, badge, ownBalls, hasRival, hasDribbler }: KeeperWork): string[] {
  const balls = deeds.filter(({ tipo }) => tipo === 'balon')
  const hasCross = balls.some(
    ({ keeper, object, kind, noun = '' }) =>
      CROSSED.includes(kind) && ((keeper && object) || CROSSES.includes(noun)),
  )
  // He comes out for the ball before, or for the first one.
  const ballsOfExits = deeds.flatMap(({ kind, ending }, at) => {
    const ball = deeds.slice(0, at).findLast(({ tipo }) => tipo === 'balon') ?? balls[0]
    return kind === 'exit' || ending?.includes('termina con una salida') ? (ball?.kind ?? '') : []
  })
  const atFeet =
    deeds.some(isAtFeet) ||
    ballsOfExits.some(ball => GROUND_BALLS.includes(ball) || (hasRival && !CROSSED.includes(ball)))
  // A shot that is parried may go up or along the ground.
  const isHigh = !atFeet && ballsOfExits.some(ball => ball !== 'shot')
  const ownBall = ownBalls.find(({ kind }) => [...LONG_BALLS, ...SHORT_BALLS].includes(kind))
  const rules: readonly [applies: boolean, category: string, subcategory: string][] = [
    [has('catch') || ['catch', 'mid', 'low'].includes(badge), 'Bajo palos', 'Blocaje'],
    [has('dive'), 'Bajo palos', 'Caídas'],
    [has('deflect'), 'Bajo palos', 'Desvíos'],
    [has('gk'), 'Bajo palos', 'Desplazamientos'],
    [has('punch'), 'Juego aéreo', 'Despeje de puños'],
    [hasCross, 'Juego aéreo', 'Centros'],
    [atFeet, 'Duelos y salidas', 'Salida a los pies'],
    [isHigh, 'Juego aéreo', 'Salida por alto'],
    [
      ownBall !== undefined,
      'Juego con los pies',
      LONG_BALLS.includes(ownBall?.kind ?? '') ? 'Pase largo' : 'Pase corto',
    ],
    [badge === 'first', 'Juego con los pies', 'Control y orientación'],
    [hasRival && hasDribbler, 'Duelos y salidas', '1 contra 1'],
  ]
  return rules.filter(([applies]) => applies).map(([, ...names]) => names.join(categorySeparator))
}

function isAtFeet({ words }: Deed): boolean {
  return words.includes('a los pies de')
}

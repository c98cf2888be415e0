import { categorySeparator } from '../../core/blocks/catalogues.ts'
import { ballActionNouns, nameActionWords, nameTokenActionWords } from './action-words.ts'
import { type Anchor, type Board, firstById, type Line } from './boards.ts'
import { isKeeper, type PeopleIndex } from './people.ts'

/** What the goalkeepers do and face on all the boards of an exercise. */
interface KeeperWork {
  readonly lines: readonly Line[]
  /** The first action that is marked on a goalkeeper's token. */
  readonly tokenAction: string
  readonly ballsAtKeeper: readonly Line[]
  /** The first ball that a goalkeeper plays. */
  readonly ownBall: Line | undefined
  readonly hasRival: boolean
}

export function suggestNameAndCategories(boards: readonly Board[], index: PeopleIndex) {
  const lines = boards.flatMap(board => board.lines)
  const tokens = boards.flatMap(board => board.tokens)
  const tokenById = firstById(tokens)
  const atKeeper = (anchor: Anchor | undefined) => isKeeper(anchor && index.de(tokenById.get(anchor.id)))
  const balls = lines.filter(line => ballActionNouns.has(line.kind))
  const work: KeeperWork = {
    lines,
    tokenAction: tokens.find(({ kind, act }) => kind === 'gk' && nameTokenActionWords.has(act))?.act ?? '',
    ballsAtKeeper: balls.filter(line => atKeeper(line.a2)),
    ownBall: balls.find(line => atKeeper(line.a1)),
    hasRival: tokens.some(token => token.kind === 'rv'),
  }
  return { nombre: nameOf(work), cats: categoriesOf(work) }
}

function nameOf({ lines, tokenAction, ballsAtKeeper, ownBall }: KeeperWork): string {
  const movements = lines.filter(line => line.kind === 'gk')
  const endAction =
    [...nameActionWords.keys()].find(kind => lines.some(line => line.kind === kind)) ??
    movements.find(line => line.fin)?.fin
  const head =
    nameActionWords.get(endAction ?? '') ??
    nameTokenActionWords.get(tokenAction) ??
    (movements.length > 0 && 'Desplazamiento')
  if (!head) return ownBall ? `Juego con los pies: ${ballActionNouns.get(ownBall.kind)}` : ''
  const ball = ballsAtKeeper[0] ?? lines.find(line => line.kind === 'shot')
  return ball ? `${head} tras ${ballActionNouns.get(ball.kind)}` : `${head} del portero`
}

function categoriesOf({ lines, tokenAction, ballsAtKeeper, ownBall, hasRival }: KeeperWork): string[] {
  const has = (action: string) => lines.some(({ kind, fin }) => kind === action || fin === action)
  const playsLong = ownBall?.kind === 'lob' || ownBall?.kind === 'gkick'
  const rules: readonly [applies: boolean, category: string, subcategory: string][] = [
    [has('catch') || ['catch', 'mid', 'low'].includes(tokenAction), 'Bajo palos', 'Blocaje'],
    [has('dive'), 'Bajo palos', 'Caídas'],
    [has('deflect'), 'Bajo palos', 'Desvíos'],
    [has('gk'), 'Bajo palos', 'Desplazamientos'],
    [has('punch'), 'Juego aéreo', 'Despeje de puños'],
    [ballsAtKeeper.some(({ kind }) => kind === 'lob' || kind === 'hthrow'), 'Juego aéreo', 'Centros'],
    [has('exit') && hasRival, 'Duelos y salidas', 'Salida a los pies'],
    [has('exit') && !hasRival, 'Juego aéreo', 'Salida por alto'],
    [ownBall !== undefined, 'Juego con los pies', playsLong ? 'Pase largo' : 'Pase corto'],
    [tokenAction === 'first', 'Juego con los pies', 'Control y orientación'],
    [hasRival && has('dribble'), 'Duelos y salidas', '1 contra 1'],
  ]
  return rules.filter(([applies]) => applies).map(([, ...names]) => names.join(categorySeparator))
}

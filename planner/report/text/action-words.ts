import type { EndAction, KeeperActionKey, LineKind } from '../../../tesel/model/types.ts'

/** The words for the board app's kinds of lines and for what goalkeepers do. */

type BallRow = readonly [verb: string, title: string, returned: string, noun: string]

const BALL_LINES: Partial<Record<LineKind, BallRow>> = {
  pass: ['pasa raso', 'Pase raso', 'raso', 'pase raso'],
  mid: ['pasa a media altura', 'Pase a media altura', 'a media altura', 'pase a media altura'],
  lob: ['pasa por alto', 'Pase por alto', 'por alto', 'pase aéreo'],
  bounce: ['pasa con bote', 'Pase con bote', 'con bote', 'balón con bote'],
  gkick: ['saca de puerta', 'Saque de puerta', 'con un saque', 'saque de puerta'],
  volley: ['golpea de volea', 'Volea', 'de volea', 'volea'],
  hroll: ['pasa rodado con la mano', 'Balón rodado', 'rodado con la mano', 'balón rodado'],
  htense: ['pasa tenso con la mano', 'Balón tenso', 'tenso con la mano', 'balón tenso'],
  hthrow: ['lanza con la mano', 'Balón lanzado', 'con la mano', 'balón lanzado'],
  shot: ['dispara', 'Disparo', 'con un disparo', 'disparo'],
  strike: ['golpea', 'Golpeo', 'de un golpeo', 'golpeo'],
}

export const ballActionVerbs = ballColumn(0)
/** For a ball that nobody plays. */
export const ballActionTitles = ballColumn(1)
export const returnPassWords = ballColumn(2)
/** For the exercise's name. */
export const ballActionNouns = ballColumn(3)

export const movementVerbs = table<LineKind>({
  gk: 'se desplaza',
  dive: 'hace una caída',
  exit: 'sale',
  catch: 'bloca',
  punch: 'despeja de puños',
  deflect: 'desvía',
  dribble: 'conduce',
  run: 'se mueve',
})

export const goalkeeperEndNouns = table<EndAction>({
  dive: 'una caída',
  catch: 'un blocaje',
  punch: 'un despeje de puños',
  exit: 'una salida',
  deflect: 'un desvío',
})

export const tokenActionNouns = table<KeeperActionKey>({
  catch: 'un blocaje',
  mid: 'una recogida media',
  low: 'una recogida baja',
  cross: 'una parada en cruz',
  first: 'un primer toque',
})

/** How a name begins. Where a board has several of these actions, the earliest here names it. */
export const nameActionWords = table<EndAction>({
  catch: 'Blocaje',
  dive: 'Caída',
  punch: 'Despeje de puños',
  deflect: 'Desvío',
  exit: 'Salida',
})

export const nameTokenActionWords = table<KeeperActionKey>({
  catch: 'Blocaje',
  mid: 'Recogida media',
  low: 'Recogida baja',
  cross: 'Parada en cruz',
  first: 'Primer toque',
})

/** Written with the board app's own keys, but asked with whatever a stored board holds. */
function table<Key extends string>(words: Partial<Record<Key, string>>): ReadonlyMap<string, string> {
  return new Map(Object.entries(words) as [Key, string][])
}

function ballColumn(column: 0 | 1 | 2 | 3): ReadonlyMap<string, string> {
  return new Map(Object.entries(BALL_LINES).map(([kind, row]) => [kind, row[column]]))
}

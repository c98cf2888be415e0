import type { EndAction, KeeperActionKey, LineKind } from '../../../tesel/model/types.ts'
import type { Noun } from './grammar.ts'

/** The words for the board app's kinds of lines and for what goalkeepers do. */

interface BallWords {
  readonly verb: string
  /** For the exercise's name, and for a ball that nobody on the board plays. */
  readonly noun: string
  /** Replaces `noun` for a ball that nobody plays. */
  readonly unplayed?: string
  /** How the ball comes back, after "se la devuelve". */
  readonly returned: string
  readonly byHand?: true
  /** A ball that is struck or thrown goes "hacia P1", passes and shots go "a P1". */
  readonly isStruck?: true
}

export const ballWords = table<LineKind, BallWords>({
  pass: { verb: 'pasa raso', noun: 'pase raso', returned: 'rasa' },
  mid: { verb: 'pasa a media altura', noun: 'pase a media altura', returned: 'a media altura' },
  lob: { verb: 'pasa por alto', noun: 'pase aéreo', unplayed: 'pase por alto', returned: 'por alto' },
  bounce: { verb: 'pasa con bote', noun: 'balón con bote', unplayed: 'pase con bote', returned: 'con bote' },
  gkick: { verb: 'saca de puerta', noun: 'saque de puerta', returned: 'con un saque', isStruck: true },
  volley: { verb: 'golpea de volea', noun: 'volea', returned: 'de volea', isStruck: true },
  hroll: {
    verb: 'pasa rodado con la mano',
    noun: 'balón rodado',
    returned: 'rodada con la mano',
    byHand: true,
  },
  htense: {
    verb: 'pasa tenso con la mano',
    noun: 'balón tenso',
    returned: 'tensa con la mano',
    byHand: true,
  },
  hthrow: {
    verb: 'lanza con la mano',
    noun: 'balón lanzado',
    returned: 'con la mano',
    byHand: true,
    isStruck: true,
  },
  shot: { verb: 'dispara', noun: 'disparo', returned: 'con un disparo' },
  strike: { verb: 'golpea el balón', noun: 'golpeo', returned: 'de un golpeo', isStruck: true },
})

/** Balls that come down from high up. */
export const HIGH_BALLS: readonly string[] = ['lob', 'hthrow'] satisfies LineKind[]

interface MovementWords {
  readonly verb: string
  /** For the exercise's name, for how a movement ends, and for an arrow that belongs to nobody. */
  readonly noun: Noun
}

export const movementWords = table<LineKind, MovementWords>({
  gk: { verb: 'se desplaza', noun: 'un desplazamiento' },
  dive: { verb: 'hace una caída', noun: 'una caída' },
  exit: { verb: 'sale', noun: 'una salida' },
  catch: { verb: 'bloca', noun: 'un blocaje' },
  punch: { verb: 'despeja de puños', noun: 'un despeje de puños' },
  deflect: { verb: 'desvía el balón', noun: 'un desvío' },
  dribble: { verb: 'conduce', noun: 'una conducción' },
  run: { verb: 'se mueve', noun: 'una carrera' },
})

/** Movements to a place, and not to a ball. */
export const walks: readonly string[] = ['gk', 'run', 'dribble'] satisfies LineKind[]

/** What a goalkeeper does where a badge on the board says so. */
export const badgeNouns = table<KeeperActionKey, Noun>({
  catch: 'un blocaje',
  mid: 'una recogida media',
  low: 'una recogida baja',
  cross: 'una parada en cruz',
  first: 'un primer toque',
})

/** Where a board has several of these, the earliest here names the exercise. */
export const namingActions: readonly EndAction[] = ['catch', 'dive', 'punch', 'deflect', 'exit']

/** The compiler checks the keys that are written here. But any text that a stored board holds can be looked up. */
function table<Key extends string, Words>(words: Partial<Record<Key, Words>>): ReadonlyMap<string, Words> {
  return new Map(Object.entries(words) as [Key, Words][])
}

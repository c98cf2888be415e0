import type { BoardPerson } from './people.ts'

/** What one arrow of a board tells, or a few that are one deed. */
export interface BoardAction {
  readonly tipo: 'balon' | 'mueve'
  readonly kind: string
  readonly subject: BoardPerson | undefined
  /** Whoever gets the ball. */
  readonly object: BoardPerson | undefined
  /** The sentence from its verb on. */
  readonly words: Words
  /** Set when the ball comes straight back. */
  vuelta?: true
}

/** People are named as the text goes. */
export type Words = (string | BoardPerson)[]

/** An action before it is known where a goalkeeper's save is told: with the ball or with his movement. */
export interface Deed extends BoardAction {
  /** What the goalkeeper does where his movement ends, one after the other. */
  readonly ending?: readonly string[]
  /** The goalkeeper for whom a ball is meant, and what he does where he stands. */
  readonly keeper?: BoardPerson | undefined
  readonly badge?: string | undefined
  /** What names a ball: "centro", "disparo". */
  readonly noun?: string
}

/** Goes on with what the same person, or the one named, does next: "sale, hace una caída y bloca". */
export function addDeed(words: Words, ...deed: Words): void {
  const before = words.lastIndexOf('y')
  if (before > 0) words[before] = ','
  const hasTwoWays = words.some(word => typeof word === 'string' && word.includes(' y '))
  words.push(hasTwoWays ? ', y' : 'y', ...deed)
}

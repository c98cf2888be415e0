import type { Noun } from './grammar.ts'
import type { BoardPerson } from './people.ts'

/** What one arrow of a board shows, or two arrows: a pass, and the one that brings the ball straight back. */
export interface BoardAction {
  readonly tipo: 'balon' | 'mueve'
  readonly kind: string
  readonly subject: BoardPerson | undefined
  /** Whoever gets the ball. */
  readonly object: BoardPerson | undefined
  /** The sentence from its verb on. People get their names when the text is written. */
  readonly words: (string | BoardPerson)[]
  /** What a goalkeeper's movement ends with: "una caída". */
  readonly ending?: Noun | undefined
  /** What a badge at the movement's end says that he does: "un blocaje". */
  readonly badge?: Noun | undefined
  /** A high ball from the wing into the box. */
  readonly isCross?: boolean
  /** Set when the ball comes straight back. */
  vuelta?: true
}

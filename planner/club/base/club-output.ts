import { provided } from '../../core/base/provided.ts'
import type { ClubIdentity } from '../../core/teams/club-sections.ts'

/** How the club's store shows messages and colours. It is provided from outside, so that the store needs no page. */
export interface ClubOutput {
  alert(message: string): void
  toast(text: string, action?: { texto: string; hacer: () => void }): void
  /** A toast about what could not be done. */
  warn(text: string): void
  /** Gives the page the club's colours. */
  theme(club: ClubIdentity | null): void
  /** Stores what the login screen shows of the signed-in account's club; `undefined` deletes it. */
  keepCard(card: ClubCard | undefined): void
}

export const [clubOutput, provideClubOutput] = provided<ClubOutput>('a screen for the club')

/** What the login screen shows of a club. */
interface ClubCard {
  readonly name: string
  readonly logo: string
  readonly color: string
}

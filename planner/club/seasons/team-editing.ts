import type { DraftTeam } from '../base/club-draft.ts'

/** What the tabs of a team's card work on. */
export interface TeamEditing {
  readonly team: DraftTeam
  /** `change` writes into a copy of the team, which takes its place. */
  readonly edit: (change: (team: DraftTeam) => void) => void
}

/** Removes the card's message once the user has changed what it is `about`. */
export function clearMessage(team: DraftTeam, about: RegExp): void {
  if (team.err && about.test(team.err)) team.err = undefined
}

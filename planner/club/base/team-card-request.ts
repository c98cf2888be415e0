/** The calendar asks for a team's card, which the list of teams opens when it is shown next. */

export interface TeamCardRequest {
  readonly name: string
  /** Whether the card opens with the dialog for a new season. */
  readonly newSeason: boolean
}

let request: TeamCardRequest | undefined

export function requestTeamCard(name: string): void {
  request = { name, newSeason: false }
}

export function requestSeasonDialog(name: string): void {
  request = { name, newSeason: true }
}

/** Returns the request and forgets it, so that the card opens only once. */
export function takeTeamCardRequest(): TeamCardRequest | undefined {
  const taken = request
  request = undefined
  return taken
}

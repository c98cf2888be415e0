/** What the accounts' screens show of the club. */
export interface ShownClub {
  readonly name: string
  readonly logo: string
}

export function useShownClub(): ShownClub | undefined {
  return undefined
}

export function forgetClubData(_uid: string): void {}

import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { provided } from '../base/provided.ts'
import type { CloudStore } from '../cloud/store.ts'
import type { SignupClub } from '../profile/context.ts'
import type { ArchivedSeason } from '../time/seasons.ts'
import type { ClubIdentity, ClubInfo } from './club-sections.ts'

/** The club as every screen sees it; empty until the store in `club/` has one to show. */
interface ShownClub {
  /** That of the draft while the club is being edited. */
  readonly identity: ClubIdentity | null
  readonly info: ClubInfo
}

export const shownClub = createStore<ShownClub>(() => ({ identity: null, info: {} }))

/** Select single fields: the identity is a new object after every edit of the draft, and would cause a render. */
export function useShownClub<S>(select: (club: ShownClub) => S): S {
  return useStore(shownClub, select)
}

/** A profile's view of the club. */
export interface ClubView {
  /** The tree of the profile that is shown. */
  readonly base: string
  /** `base` is the account's main tree, which also holds the club. */
  readonly root: boolean
  /** The shown profile is the administrator's (`admin`), or that of a coach with club rights (`power`). */
  readonly admin: boolean
  readonly power: boolean
  /** The club teams that the shown profile's coach coaches. */
  readonly teams?: readonly string[]
  /** Whether the profile in use is the administrator's (`actorAdmin`), and whether it isn't a guest's (`canWrite`). */
  readonly actorAdmin: boolean
  readonly canWrite: boolean
  /** Stores these club teams in the shown profile, if it doesn't name any yet. */
  onTeams?(teams: readonly string[]): void
}

/** What lower folders need of `club/`, which they may not import. */
export const [clubServices, provideClubServices] = provided<ClubServices>('the club')

export interface ClubServices {
  /** Called once, when the app starts. */
  setClubCloud(store: CloudStore): void
  /**
   * Shows the club of an account: first as it was last read, then as it is stored now. Without a `view`, as long as no
   * profile is open, it shows what the administrator sees. Fails if the club can't be read, unless another load has begun.
   */
  loadClubForProfile(account: string, view?: ClubView): Promise<void>
  /** Stores the club given at sign-up. Never fails: a problem is shown on the screen. */
  saveSignupClub(account: string, club: SignupClub & { readonly c2?: string }): Promise<void>
  /** Updates the account's card on the login screen, which shows the club. */
  rememberClubCard(): Promise<void>
  forgetClubData(account: string): void
  /** Called at sign-out. */
  resetClubStore(): void
  /** Returns true if the club has unsaved changes. Its page then asks about them before it changes the view with `go`. */
  clubLeaveGuard(go: () => void): boolean
  /** Runs `go`, which leaves the shown profile, as soon as the club has no unsaved changes. */
  leaveClub(go: () => void): Promise<void>
  archivedSeasonsOf(teamName: string): readonly ArchivedSeason[]
}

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
  /** That tree is the administrator's. */
  readonly root: boolean
  /** The shown profile is the administrator's (`admin`), or that of a coach with club rights (`power`). */
  readonly admin: boolean
  readonly power: boolean
  /** The club teams that the shown profile carries. */
  readonly teams?: readonly string[]
  /** The profile that is in is the administrator's (`actorAdmin`), and not a guest's (`canWrite`). */
  readonly actorAdmin: boolean
  readonly canWrite: boolean
  /** Stores the club teams that the shown profile carries, if its record doesn't name any yet. */
  onTeams?(teams: readonly string[]): void
}

/** What lower folders need of `club/`, which they may not import. */
export const [clubServices, provideClubServices] = provided<ClubServices>('the club')

interface ClubServices {
  /** Once, at the start. */
  setClubCloud(store: CloudStore): void
  /**
   * Shows the club of an account, at once as far as it is known. Without a view, while no profile is in, it shows what
   * the administrator sees. Fails when the club can't be read, unless another load has begun since.
   */
  loadClubForProfile(account: string, view?: ClubView): Promise<void>
  /** Stores the club given at sign-up. Never fails: a problem is shown on the screen. */
  saveSignupClub(account: string, club: SignupClub & { readonly c2?: string }): Promise<void>
  /** Keeps the login screen's picture of the club up to date. */
  rememberClubCard(): Promise<void>
  forgetClubData(account: string): void
  /** At sign-out. */
  resetClubStore(): void
  /** Answers true when the change of view has to wait until unsaved changes of the club are settled. */
  clubLeaveGuard(go: () => void): boolean
  /** Runs `go`, which leads out of the profile, once nothing of the club is unsaved any more. */
  leaveClub(go: () => void): Promise<void>
  archivedSeasonsOf(teamName: string): readonly ArchivedSeason[]
}

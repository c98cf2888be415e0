import { type ClubServices, provideClubServices } from './club-services.ts'

/** Stands in for `club/` in tests of other folders, with an account that has no club. A test may have services of its `own`. */
export function provideNoClub(own: Partial<ClubServices> = {}): void {
  provideClubServices({
    setClubCloud() {},
    async loadClubForProfile() {},
    async saveSignupClub() {},
    async rememberClubCard() {},
    forgetClubData() {},
    resetClubStore() {},
    clubLeaveGuard: () => false,
    leaveClub: async go => go(),
    archivedSeasonsOf: () => [],
    ...own,
  })
}

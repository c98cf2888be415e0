import { provideClubServices } from './club-services.ts'

/** For tests of what lies around the club: an account that has none. */
export function provideNoClub(): void {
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
  })
}

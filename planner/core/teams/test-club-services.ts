import { provideClubServices } from './club-services.ts'

/** Stands in for `club/` in tests of other folders, with an account that has no club. */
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

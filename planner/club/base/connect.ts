import { provideClubServices } from '../../core/teams/club-services.ts'
import { popToast, popWarning } from '../../shell/dialogs/toast.ts'
import { rememberClubCard } from './club-card.ts'
import { type ClubOutput, provideClubOutput } from './club-output.ts'
import { clubLeaveGuard, holdUnsavedPage, leaveClub } from './club-saving.ts'
import { forgetClubData, loadClubForProfile, resetClubStore, setClubCloud } from './club-store.ts'
import { archivedSeasonsOf } from './season-archive.ts'
import { watchClub } from './shown-club.ts'
import { saveSignupClub } from './signup-club.ts'
import { applyClubTheme, watchColourScheme } from './theme.ts'

/**
 * Connects the club, once, as the app starts: lower folders get its services, and it gets ways to show messages and
 * colours. The caller passes `keepCard`, as only the sign-in knows for which account the login screen shows the club.
 */
export function connectClub({ keepCard }: Pick<ClubOutput, 'keepCard'>): void {
  provideClubOutput({
    alert: message => alert(message),
    toast: popToast,
    warn: popWarning,
    theme: applyClubTheme,
    keepCard,
  })
  provideClubServices({
    setClubCloud,
    loadClubForProfile,
    saveSignupClub,
    rememberClubCard,
    forgetClubData,
    resetClubStore,
    clubLeaveGuard,
    leaveClub,
    archivedSeasonsOf,
  })
  watchClub()
  watchColourScheme()
  window.addEventListener('beforeunload', holdUnsavedPage)
}

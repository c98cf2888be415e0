import { providePreWipeBackup } from '../accounts/profiles/pre-wipe-backup.tsx'
import { provideTeamFolders } from '../core/teams/team-folders.ts'
import { askForBackup } from '../library/backup/wipe-request.ts'
import { provideScreens } from '../shell/views/screens.ts'
import { lazyScreen } from './lazy-screen.tsx'

/** Screens whose code is not loaded at the start, but fetched later in this order, the most urgent first. */

export const AppFrame = lazyScreen(async () => (await import('../shell/frame/app-frame.tsx')).AppFrame)

export const SignupWizard = lazyScreen(
  async () => (await import('../accounts/sign-in/signup.tsx')).SignupWizard,
)

/** Shown after a sign-up in which the coach chose to complete the club's data at once. */
export const ClubSetup = lazyScreen(async () => (await import('../club/page/club-setup.tsx')).ClubSetupWizard)

provideScreens({
  views: {
    dash: lazyScreen(async () => (await import('../library/lists/session-list.tsx')).SessionList),
    edit: lazyScreen(async () => (await import('../editing/session/session-editor.tsx')).SessionEditor),
    exlist: lazyScreen(async () => (await import('../library/lists/exercise-library.tsx')).ExerciseLibrary),
    exedit: lazyScreen(async () => (await import('../editing/exercise/exercise-editor.tsx')).ExerciseEditor),
    cal: lazyScreen(async () => (await import('../calendar/views/calendar-page.tsx')).CalendarPage),
    setteams: lazyScreen(async () => (await import('../club/teams/teams-page.tsx')).TeamsPage),
    setme: lazyScreen(async () => (await import('../accounts/profiles/my-profile.tsx')).MyProfilePage),
    setclub: lazyScreen(async () => (await import('../club/page/club-page.tsx')).ClubPage),
    setusers: lazyScreen(async () => (await import('../accounts/profiles/users-page.tsx')).UsersPage),
    setbackup: lazyScreen(async () => (await import('../library/backup/backup-page.tsx')).BackupPage),
    settrash: lazyScreen(async () => (await import('../library/trash/trash-page.tsx')).TrashPage),
  },
  layers: [
    lazyScreen(async () => (await import('../library/folders/folder-layers.tsx')).FolderLayers),
    lazyScreen(async () => (await import('../library/drag/card-drag-layer.tsx')).CardDragLayer),
  ],
  headerSettings: lazyScreen(
    async () => (await import('../report/settings/header-settings.tsx')).HeaderSettings,
  ),
  reportSettings: lazyScreen(
    async () => (await import('../report/settings/report-settings.tsx')).ReportSettings,
  ),
  calendarSearch: {
    Popup: lazyScreen(async () => (await import('../calendar/views/search-popup.tsx')).CalendarSearchPopup),
    // Fails silently: if the search's code can't be fetched, the popup says so.
    goToBest: query =>
      void import('../calendar/model/search.ts').then(
        ({ calendarSuggestions }) => calendarSuggestions(query)[0]?.go(),
        () => {},
      ),
  },
})

const wipeDialog = () => import('../library/backup/wipe-dialog.tsx')

export const BackupBeforeWipeDialog = lazyScreen(async () => (await wipeDialog()).BackupBeforeWipeDialog)

// Fetches the dialog's code before it asks: if that fails, nothing is wiped.
providePreWipeBackup({ ask: (profiles, verb) => wipeDialog().then(() => askForBackup(profiles, verb)) })

const upkeep = () => import('../library/filing/upkeep.ts')
const formerNames = () => import('../library/filing/former-names.ts')
const migration = () => import('../library/filing/migration.ts')

provideTeamFolders({
  fetchCode: () => Promise.all([formerNames(), upkeep(), migration()]),
  followFormerNames: async (...args) => (await formerNames()).followFormerNames(...args),
  syncTeamFolders: async (...args) => (await upkeep()).syncTeamFolders(...args),
  applyClubTeamChanges: async (...args) => (await upkeep()).applyClubTeamChanges(...args),
  migratePlacedSessions: async (...args) => (await migration()).migratePlacedSessions(...args),
})

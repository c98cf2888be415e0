import { preWipeBackup } from '../accounts/profiles/pre-wipe-backup.tsx'
import { teamFolderHooks } from '../core/teams/team-folders.ts'
import { askForBackup } from '../library/backup/wipe-request.ts'
import { frameScreens } from '../shell/views/screens.ts'
import { lazyScreen } from './lazy-screen.tsx'

/** The screens that are fetched apart from the start's code, the most urgent first. */

export const AppFrame = lazyScreen(async () => (await import('../shell/frame/app-frame.tsx')).AppFrame)

export const SignupWizard = lazyScreen(
  async () => (await import('../accounts/sign-in/signup.tsx')).SignupWizard,
)

/** Follows a sign-up that asked for it. */
export const ClubSetup = lazyScreen(async () => (await import('../club/page/club-setup.tsx')).ClubSetupWizard)

Object.assign(frameScreens.views, {
  setteams: lazyScreen(async () => (await import('../club/teams/teams-page.tsx')).TeamsPage),
  dash: lazyScreen(async () => (await import('../library/lists/session-list.tsx')).SessionList),
  exlist: lazyScreen(async () => (await import('../library/lists/exercise-library.tsx')).ExerciseLibrary),
  edit: lazyScreen(async () => (await import('../editing/session/session-editor.tsx')).SessionEditor),
  exedit: lazyScreen(async () => (await import('../editing/exercise/exercise-editor.tsx')).ExerciseEditor),
  cal: lazyScreen(async () => {
    const { CalendarPage, calendarSearch } = await import('../calendar/views/calendar-page.tsx')
    frameScreens.calendarSearch = calendarSearch
    return CalendarPage
  }),
  setme: lazyScreen(async () => (await import('../accounts/profiles/my-profile.tsx')).MyProfilePage),
  setclub: lazyScreen(async () => (await import('../club/page/club-page.tsx')).ClubPage),
  setusers: lazyScreen(async () => (await import('../accounts/profiles/users-page.tsx')).UsersPage),
  setbackup: lazyScreen(async () => (await import('../library/backup/backup-page.tsx')).BackupPage),
  settrash: lazyScreen(async () => (await import('../library/trash/trash-page.tsx')).TrashPage),
} satisfies typeof frameScreens.views)

const wipeDialog = () => import('../library/backup/wipe-dialog.tsx')

export const BackupBeforeWipeDialog = lazyScreen(async () => (await wipeDialog()).BackupBeforeWipeDialog)

// Without the dialog's code the question fails, and nothing is wiped.
preWipeBackup.ask = (profiles, verb) => wipeDialog().then(() => askForBackup(profiles, verb))

const upkeep = () => import('../library/filing/upkeep.ts')

Object.assign(teamFolderHooks, {
  syncTeamFolders: async (...args) => (await upkeep()).syncTeamFolders(...args),
  applyClubTeamChanges: async (...args) => (await upkeep()).applyClubTeamChanges(...args),
  migratePlacedSessions: async (...args) =>
    (await import('../library/filing/migration.ts')).migratePlacedSessions(...args),
} satisfies typeof teamFolderHooks)

frameScreens.layers = [
  lazyScreen(async () => (await import('../library/folders/folder-layers.tsx')).FolderLayers),
  lazyScreen(async () => (await import('../library/drag/card-drag-layer.tsx')).CardDragLayer),
]

frameScreens.headerSettings = lazyScreen(
  async () => (await import('../report/settings/header-settings.tsx')).HeaderSettings,
)
frameScreens.reportSettings = lazyScreen(
  async () => (await import('../report/settings/report-settings.tsx')).ReportSettings,
)

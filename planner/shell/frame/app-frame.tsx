import './app-frame.css'
import { Suspense, useEffect } from 'react'
import { patchExerciseStore, useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { useFolderStore } from '../../core/folders/folder-store.ts'
import { isEditorView, useApp, type View } from '../../core/profile/context.ts'
import { classes } from '../base/classes.ts'
import { glide } from '../base/screen.ts'
import { useBackStep } from '../base/use-back-step.ts'
import { LoadingRows } from '../controls/placeholders.tsx'
import { Icon } from '../pictures/icons.tsx'
import { useSettingsTransition } from '../settings/settings-transition.ts'
import { useBackupStore } from '../views/backup-picker.ts'
import { ScreenGuard } from '../views/screen-failure.tsx'
import { frameScreens } from '../views/screens.ts'
import { isListView } from '../views/views.ts'
import { useBarAutoHide } from './bar-auto-hide.ts'
import { useCalendarHighlight } from './calendar-highlight.ts'
import { useTeamFolders } from './follow-teams.ts'
import { FrameContent } from './frame-content.tsx'
import { FrameHeader } from './frame-header.tsx'
import { NavRail } from './nav-rail.tsx'
import { PickCancelDialog } from './pick-guard.tsx'
import { useProfileData } from './profile-data.ts'
import { useRailCollapse } from './rail-collapse.ts'
import { useCorrector } from './use-corrector.ts'
import { useFolderBack, useViewChanges } from './view-changes.ts'
import { ViewingBanner } from './viewing-banner.tsx'

/**
 * What surrounds every screen once a profile is entered: the bar with its search, the navigation, the title. The session
 * and the exercise editor have the whole page; while an exercise is picked for a session, the library takes the
 * place of the editor, which stays mounted but hidden.
 */
export function AppFrame() {
  const { view, go } = useApp()
  const isPicking = useExercisePick(view)
  const shown = isPicking ? 'exlist' : view
  useProfileData()
  useTeamFolders()
  useCorrector()
  useViewChanges(view)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the address matters only at the start
  useEffect(() => {
    if (location.hash === '#pizarra') go('pizarra')
  }, [])

  const { edit: SessionEditor, exedit: ExerciseEditor } = frameScreens.views
  return (
    <>
      <ScreenGuard key={view}>
        <Suspense fallback={<LoadingRows />}>
          {view === 'edit' && (
            <div hidden={isPicking}>
              <SessionEditor />
            </div>
          )}
          {view === 'exedit' && <ExerciseEditor />}
        </Suspense>
      </ScreenGuard>
      {!isEditorView(shown) && <FramedView view={shown} />}
      <ViewingBanner />
    </>
  )
}

function FramedView({ view }: { view: View }) {
  const [isCollapsed, toggleRail] = useRailCollapse()
  const isSelecting = useFolderStore(state => !!state.msel)
  const picksForBackup = useBackupStore(state => state.isPicking)
  useBarAutoHide(view)
  useFolderBack(view)
  useCalendarHighlight()
  useSettingsTransition(view)

  return (
    <div
      className={classes(
        'kd',
        isCollapsed && 'kmin',
        isSelecting && 'msel',
        view === 'setbackup' && picksForBackup && 'kpkm',
      )}
    >
      <FrameHeader view={view} />
      <NavRail view={view} isCollapsed={isCollapsed} onCollapse={toggleRail} />
      <FrameContent view={view} />
      <ToTheTop view={view} />
      <Suspense>
        {frameScreens.layers.map((Layer, place) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the table never changes once the app runs
          <Layer key={place} />
        ))}
      </Suspense>
      <PickCancelDialog />
      <FolderNote />
    </div>
  )
}

/** Whether an exercise is being picked for the session in the editor. Back and any other view end that. */
function useExercisePick(view: View): boolean {
  const isAsked = useExerciseStore(state => !!state.xpick)
  const isPicking = isAsked && view === 'edit'
  useBackStep(isPicking, forgetExercisePick)
  useEffect(() => {
    if (isAsked && !isPicking) forgetExercisePick()
  }, [isPicking, isAsked])
  return isPicking
}

function forgetExercisePick() {
  patchExerciseStore({ xpick: undefined })
}

function ToTheTop({ view }: { view: View }) {
  if (!isListView(view) && !view.startsWith('set')) return null
  return (
    <button
      type="button"
      className="scroll-to-top"
      title="Volver arriba"
      onClick={() => {
        document.body.classList.remove('kup')
        window.scrollTo({ top: 0, behavior: glide() })
      }}
    >
      <Icon k="up" z={22} />
    </button>
  )
}

/** Short messages, such as how many sessions were deleted, or where they were moved. */
function FolderNote() {
  const note = useFolderStore(state => state.note)
  return (
    <p id="note" role="status" aria-live="polite">
      {note}
    </p>
  )
}

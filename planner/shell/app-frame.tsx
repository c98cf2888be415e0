import './app-frame.css'
import { Suspense, useEffect } from 'react'
import { isEditorView, useApp, type View } from '../core/app/context.ts'
import { patchExerciseStore, useExerciseStore } from '../core/exercise-store.ts'
import { useFolderStore } from '../core/folder-store.ts'
import { classes } from './classes.ts'
import { useBackupStore } from './frame/backup-picker.ts'
import { useBarAutoHide } from './frame/bar-auto-hide.ts'
import { useCalendarHighlight } from './frame/calendar-highlight.ts'
import { useTeamFolders } from './frame/follow-teams.ts'
import { FrameContent } from './frame/frame-content.tsx'
import { FrameHeader } from './frame/frame-header.tsx'
import { NavRail } from './frame/nav-rail.tsx'
import { PickCancelDialog } from './frame/pick-guard.tsx'
import { useProfileData } from './frame/profile-data.ts'
import { useRailCollapse } from './frame/rail-collapse.ts'
import { ScreenGuard } from './frame/screen-failure.tsx'
import { frameScreens } from './frame/screens.ts'
import { useCorrector } from './frame/use-corrector.ts'
import { useFolderBack, useViewChanges } from './frame/view-changes.ts'
import { ViewingBanner } from './frame/viewing-banner.tsx'
import { isListView } from './frame/views.ts'
import { Icon } from './icons.tsx'
import { LoadingRows } from './placeholders.tsx'
import { glide } from './screen.ts'
import { useSettingsTransition } from './settings-transition.ts'
import { useBackStep } from './use-back-step.ts'

/**
 * What surrounds every screen of a profile that is in: the bar with its search, the navigation, the title. The session
 * and the exercise editor have the whole page; while an exercise is picked for a session, the library takes the
 * editor's place, which goes on below.
 */
export function AppFrame() {
  const { view, go } = useApp()
  const isPicking = useExercisePick(view)
  const shown = isPicking ? 'exlist' : view
  useProfileData()
  useTeamFolders()
  useCorrector()
  useViewChanges(view)

  // biome-ignore lint/correctness/useExhaustiveDependencies: the address says where to begin, once
  useEffect(() => {
    if (location.hash === '#pizarra') go('pizarra')
  }, [])

  const { edit: SessionEditor, exedit: ExerciseEditor } = frameScreens.views
  return (
    <>
      <ScreenGuard key={view}>
        <Suspense fallback={<LoadingRows />}>
          {view === 'edit' && SessionEditor && (
            <div hidden={isPicking}>
              <SessionEditor />
            </div>
          )}
          {view === 'exedit' && ExerciseEditor && <ExerciseEditor />}
        </Suspense>
      </ScreenGuard>
      {(!isEditorView(shown) || !frameScreens.views[shown]) && <FramedView view={shown} />}
      <ViewingBanner />
    </>
  )
}

function FramedView({ view }: { view: View }) {
  const [isCollapsed, toggleRail] = useRailCollapse()
  const isSelecting = useFolderStore(state => !!state.msel)
  const picksForBackup = useBackupStore(state => state.pick)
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
      className="ktop"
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

/** What the folders have to say: how many were deleted, where something went. */
function FolderNote() {
  const note = useFolderStore(state => state.note)
  return (
    <p id="note" role="status" aria-live="polite">
      {note}
    </p>
  )
}

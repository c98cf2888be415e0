import { refreshThumbnails } from '../../core/exercises/exercise-library.ts'
import { loadExercises, markExercise } from '../../core/exercises/exercise-store.ts'
import { backfillSummaries, loadSessions, markSession } from '../../core/sessions/session-store.ts'
import { ExercisePreview } from '../previews/exercise-preview.tsx'
import { exerciseReport, sessionReport } from '../previews/item-report.ts'
import { SessionPreview } from '../previews/session-preview.tsx'
import { duplicateExercise, duplicateSession, renameExercise, renameSession } from './item-changes.ts'

/** What the lists of sessions (`tr`) and exercises (`ex`) both do, but each in its own way. */
export const ITEM_KINDS = {
  tr: {
    load: loadSessions,
    complete: backfillSummaries,
    completeAfterMs: 1800,
    mark: markSession,
    rename: renameSession,
    duplicate: duplicateSession,
    trashFailure: 'No se pudo eliminar el entrenamiento.',
    report: sessionReport,
    Preview: SessionPreview,
  },
  ex: {
    load: loadExercises,
    complete: refreshThumbnails,
    completeAfterMs: 1500,
    mark: markExercise,
    rename: renameExercise,
    duplicate: duplicateExercise,
    trashFailure: 'No se pudo eliminar el ejercicio.',
    report: exerciseReport,
    Preview: ExercisePreview,
  },
} as const

import { useState } from 'react'
import { patchCalendarStore } from '../core/agenda/calendar-store.ts'
import { patchExerciseStore } from '../core/exercises/exercise-store.ts'
import { useApp } from '../core/profile/context.ts'
import {
  clearRecoverySnapshot,
  type EditorKind,
  pendingRecovery,
  type RecoverySnapshot,
  readRecoverySnapshot,
} from '../core/profile/editor-handover.ts'
import { isViewer } from '../core/profile/roles.ts'
import { patchSessionStore } from '../core/sessions/session-store.ts'
import { Button } from '../shell/controls/button.tsx'
import { ConfirmDialog } from '../shell/dialogs/confirm-dialog.tsx'

type Found = RecoverySnapshot & { readonly kind: EditorKind }

/** Offers the editors' unsaved work again after the app was closed over it. */
export function RecoveryPrompt() {
  const { prof, dataPath, go } = useApp()
  const [tree] = useState(() => dataPath())
  // A guest looks at somebody else's data: their unsaved work waits for its owner.
  const [found, setFound] = useState(() =>
    isViewer(prof) ? [] : (['tr', 'ex'] as const).flatMap(kind => snapshotOf(kind, tree)),
  )
  const [first, ...others] = found
  if (!first) return null

  function recover({ kind, id, state }: Found) {
    setFound([])
    pendingRecovery[kind] = { id, state }
    if (kind === 'tr') {
      patchCalendarStore({ efrom: undefined, pre: undefined, newx: false })
      patchSessionStore({ editId: id || undefined })
      go('edit')
    } else {
      patchExerciseStore({ exId: id || undefined })
      go('exedit')
    }
  }

  function discard({ kind }: Found) {
    clearRecoverySnapshot(kind, tree)
    setFound(others)
  }

  const what = first.kind === 'tr' ? 'del entrenamiento' : 'del ejercicio'
  return (
    <ConfirmDialog
      key={first.kind}
      fixed
      onClose={() => {}}
      titulo="Cambios sin guardar"
      texto={`La app se cerró con cambios sin guardar ${what} «${first.name}». ¿Quieres recuperarlos?`}
      botones={
        <Button tipo="acento" onClick={() => recover(first)}>
          Recuperar
        </Button>
      }
      segunda={<Button onClick={() => discard(first)}>Descartar</Button>}
    />
  )
}

function snapshotOf(kind: EditorKind, tree: string): Found[] {
  const snapshot = readRecoverySnapshot(kind, tree)
  return snapshot ? [{ ...snapshot, kind }] : []
}

import { useEffect, useState } from 'react'
import { sameJson } from '../core/base/same-json.ts'
import { isEditorView, useApp } from '../core/profile/context.ts'
import { dropWork } from '../core/profile/device-work.ts'
import { RESOLVED_ELSEWHERE, type UnsavedWork, unsavedWorkIn } from '../core/profile/editor-handover.ts'
import { Button } from '../shell/controls/button.tsx'
import { ConfirmDialog } from '../shell/dialogs/confirm-dialog.tsx'
import { popWarning } from '../shell/dialogs/toast.ts'
import { getApp } from './app-state.ts'

/** If the app was closed while an editor had unsaved work, offers to recover it. */
export function RecoveryPrompt() {
  const { prof, datap, dataPath, go, view } = useApp()
  // Whose unsaved work is offered: that of the data's owner (''), or that of the administrator who looks at them.
  const visitorId = prof?.id === datap?.id ? '' : prof?.id
  const [tree] = useState(() => dataPath())
  const [found, setFound] = useState<readonly UnsavedWork[]>([])
  useEffect(() => {
    // On a slow device, the user may have opened an editor meanwhile. Then the question waits for the next start.
    void unsavedWorkIn(tree, visitorId).then(found => isEditorView(getApp().view) || setFound(found))
  }, [tree, visitorId])
  const [first, ...others] = found
  if (!first) return null

  /** Any other unsaved work waits for the next start. */
  function recover({ kind, id, folder, spot, key, state }: UnsavedWork) {
    setFound([])
    const [editor, list] = kind === 'tr' ? (['edit', 'dash'] as const) : (['exedit', 'exlist'] as const)
    go(editor, { from: view === 'favs' ? view : list, id, folder, spot, recovered: { key, state } })
  }

  function discard({ key }: UnsavedWork) {
    void dropWork(key)
    setFound(others)
  }

  /** Each restored tab asks this. Only the first answer counts: a later one could delete newer work under the same key. */
  async function decide(choice: (work: UnsavedWork) => void) {
    const now = (await unsavedWorkIn(tree, visitorId)).find(({ key, at }) =>
      sameJson([key, at], [first!.key, first!.at]),
    )
    if (now) return choice(now)
    popWarning(RESOLVED_ELSEWHERE)
    setFound(others)
  }

  const what = first.kind === 'tr' ? 'del entrenamiento' : 'del ejercicio'
  return (
    <ConfirmDialog
      key={first.key.join()}
      fixed
      onClose={() => {}}
      titulo="Cambios sin guardar"
      texto={`La app se cerró con cambios sin guardar ${what} «${first.name}». ¿Quieres recuperarlos?`}
      botones={
        <Button tipo="acento" onClick={() => decide(recover)}>
          Recuperar
        </Button>
      }
      segunda={<Button onClick={() => decide(discard)}>Descartar</Button>}
    />
  )
}

import { useStore } from 'zustand'
import { useApp } from '../core/profile/context.ts'
import { dropUnsavedWorkIn } from '../core/profile/editor-handover.ts'
import { Button } from '../shell/controls/button.tsx'
import { ConfirmDialog } from '../shell/dialogs/confirm-dialog.tsx'
import { appStore, setApp } from './app-state.ts'
import { moveOn } from './follow-profiles.ts'

/** Asks whoever has unsaved work in a profile that is gone, or that they may no longer see. */
export function OutDialog() {
  const { prof, datap, profs, dataPath } = useApp()
  const isOut = useStore(appStore, state => state.isOut)
  if (!isOut || !prof || !datap) return null
  const isGone = !profs.some(({ id }) => id === prof.id)
  // To copy what is worth it; the question comes again when the editor is left.
  const stay = () => setApp({ isOut: false })
  function leave() {
    // Given up here, the work must not be offered again to whoever's data these are.
    void dropUnsavedWorkIn(dataPath())
    moveOn()
  }
  return (
    <ConfirmDialog
      cls="out-dialog"
      titulo={isGone ? 'Este perfil ya no existe' : `Ya no puedes ver los datos de ${datap.name}`}
      texto={`${isGone ? 'Se ha eliminado en otro dispositivo. ' : ''}Lo que tienes aquí sin guardar ya no se puede guardar: si sales, se pierde.`}
      onClose={stay}
      botones={
        <Button tipo="acento" onClick={leave}>
          Salir
        </Button>
      }
      segunda={<Button onClick={stay}>Seguir aquí</Button>}
    />
  )
}

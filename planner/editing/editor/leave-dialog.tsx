import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'

interface LeaveDialogProps {
  text: string
  onSave: () => void
  onDiscard: () => void
  onCancel: () => void
}

export function LeaveDialog({ text, onSave, onDiscard, onCancel }: LeaveDialogProps) {
  return (
    <ConfirmDialog
      onClose={onCancel}
      titulo="Vas a salir sin guardar"
      texto={text}
      botones={
        <>
          <Button tipo="acento" onClick={() => onSave()}>
            Guardar
          </Button>
          <Button peligro onClick={onDiscard}>
            Descartar
          </Button>
          <Button onClick={onCancel}>Cancelar</Button>
        </>
      }
    />
  )
}

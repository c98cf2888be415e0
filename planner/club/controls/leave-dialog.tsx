import { useState } from 'react'
import { useStore } from 'zustand'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { draftStore, openClubDraft, setClubEditing } from '../base/club-draft.ts'

interface LeaveDialogProps {
  texto: string
  /** Returns false if nothing was saved, after showing the reason. */
  save: () => Promise<boolean>
}

/** When the coach is leaving the page, asks what to do with the draft's unsaved changes. */
export function LeaveDialog({ texto, save }: LeaveDialogProps) {
  const leaveGo = useStore(draftStore, state => state.editing?.leaveGo)
  const [saving, setSaving] = useState(false)
  if (!leaveGo) return null

  const stay = () => setClubEditing({ leaveGo: undefined })
  const saveAndLeave = async () => {
    setSaving(true)
    const isSaved = await save()
    setSaving(false)
    stay()
    if (isSaved) leaveGo()
  }
  const discard = () => {
    // The page may stay open, and must then show the saved club again.
    openClubDraft()
    leaveGo()
  }
  return (
    <ConfirmDialog
      titulo="Vas a salir sin guardar"
      texto={texto}
      fixed={saving}
      onClose={stay}
      botones={
        <>
          <Button tipo="acento" disabled={saving} onClick={saveAndLeave}>
            {saving ? 'Guardando…' : 'Guardar'}
          </Button>
          <Button peligro disabled={saving} onClick={discard}>
            Descartar
          </Button>
          <Button disabled={saving} onClick={stay}>
            Cancelar
          </Button>
        </>
      }
    />
  )
}

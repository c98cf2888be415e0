import { useRef, useState } from 'react'
import { selectText } from '../../../common/select-text.ts'
import { DialogEnd } from '../../accounts/dialog-end.tsx'
import { useApp } from '../../core/profile/context.ts'
import { canSave, needsAnotherPress, saveOrShareFile } from '../../shell/base/save-file.ts'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { backupFileName, defaultBackupName, type PerKind } from './backup-file.ts'
import { FileNameField } from './file-name-field.tsx'
import type { Outcome } from './outcome-line.tsx'
import { type BackupFile, backUpSelection, TOO_LARGE } from './write-backup.ts'

interface ExportDialogProps {
  chosen: PerKind<ReadonlySet<string>>
  onCancel: () => void
  /** `outcome` is missing if the coach has cancelled the dialog in which the file is shared. */
  onEnd: (outcome?: Outcome) => void
}

const FAILED = { ok: false, text: 'No se pudo guardar la copia.' }
const MUST_CHOOSE_LESS = { ok: false, text: `${TOO_LARGE} Elige menos cosas, o hazla desde un navegador.` }
/** The file is ready, but the browser lets the app save it only after another press. */
const READY = { ok: true, text: '' }

/** Asks for a file name, and saves a backup of the chosen items under it. */
export function ExportDialog({ chosen, onCancel, onEnd }: ExportDialogProps) {
  const { store, dataPath, prof, datap } = useApp()
  const profile = (datap ?? prof)?.name ?? ''
  const [name, setName] = useState(() => defaultBackupName(profile))
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState('')
  const prepared = useRef<BackupFile>(undefined)

  async function exportSelected(): Promise<Outcome | undefined> {
    prepared.current ??= await backUpSelection(store, dataPath(), profile, chosen)
    const { blob, sessions, exercises, folders } = prepared.current
    if (!canSave(blob)) return MUST_CHOOSE_LESS
    if (needsAnotherPress()) return READY
    const answer = await saveOrShareFile(blob, backupFileName(name))
    if (answer === 'cancelled') return undefined
    if (answer === 'fail') return FAILED
    const filed = folders ? ` · ${folders} carpetas` : ''
    return { ok: true, text: `Copia guardada: ${sessions} entrenamientos y ${exercises} ejercicios${filed}.` }
  }

  async function download() {
    if (busy) return
    setBusy(true)
    const outcome = await exportSelected().catch(() => FAILED)
    if (outcome !== MUST_CHOOSE_LESS && outcome !== READY) return onEnd(outcome)
    // The dialog stays open: the coach can press again, or go back and choose less.
    setError(outcome.text)
    setBusy(false)
  }

  return (
    <Modal avisa fixed={busy} onClose={onCancel}>
      <h3>Exportar copia</h3>
      <p className="svm">
        {chosen.tr.size} entrenamientos y {chosen.ex.size} ejercicios seleccionados.
      </p>
      <FileNameField
        autoFocus
        value={name}
        onFocus={selectText}
        onChange={event => setName(event.target.value)}
        onKeyDown={event => event.key === 'Enter' && download()}
      />
      <DialogEnd task={{ busy, error }} busyText="Preparando…" onClick={download} onCancel={onCancel}>
        Descargar
      </DialogEnd>
    </Modal>
  )
}

import { Fragment, useEffect, useRef, useState } from 'react'
import './backup.css'
import { native } from '../../../common/native.ts'
import { DialogEnd } from '../../accounts/dialog-end.tsx'
import { getExerciseStore } from '../../core/exercises/exercise-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { getSessionStore } from '../../core/sessions/session-store.ts'
import { canSave, saveOrShareFiles } from '../../shell/base/save-file.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { popWarning } from '../../shell/dialogs/toast.ts'
import { backupFileName, defaultBackupName, distinctBackupNames } from './backup-file.ts'
import { FileNameField } from './file-name-field.tsx'
import { ProgressDialog } from './progress-dialog.tsx'
import type { WipeRequest } from './wipe-request.ts'
import { type BackupFile, readProfileBackup, TOO_LARGE } from './write-backup.ts'

/** Reads the profiles that are about to be wiped, and lets the wipe go on only once their files are saved. */
export function BackupBeforeWipeDialog(request: WipeRequest) {
  const { store, dataPath } = useApp()
  const [files, setFiles] = useState<BackupFile[]>()
  const version = useRef('')
  const reading = useTask()

  async function readFiles() {
    version.current = shownVersion()
    const filled: BackupFile[] = []
    for (const profile of request.profiles) {
      const file = await readProfileBackup(store, dataPath(profile), profile.name)
      if (file.sessions || file.exercises) filled.push(file)
    }
    if (filled.length) setFiles(filled)
    else request.answer(true)
  }
  const read = () => void reading.run(readFiles, () => failureText(request))
  // biome-ignore lint/correctness/useExhaustiveDependencies: each request has a dialog of its own
  useEffect(read, [])

  function wipe() {
    if (shownVersion() === version.current) return request.answer(true)
    popWarning('Se ha guardado algo nuevo desde la copia: descárgala otra vez.')
    setFiles(undefined)
    read()
  }

  const turnBack = () => request.answer(false)
  if (files) return <SaveFilesDialog request={request} files={files} onSaved={wipe} />
  if (!reading.error) return <ProgressDialog cls="bkaskd" title="Revisando datos…" text="Un momento." />
  return (
    <Modal cls="bkaskd" onClose={turnBack}>
      <h3>Copia de seguridad</h3>
      <p className="svm">No se han podido leer todos los datos. Comprueba la conexión a Internet.</p>
      <DialogEnd task={reading} onClick={read} cancel="Volver" onCancel={turnBack}>
        Reintentar
      </DialogEnd>
    </Modal>
  )
}

/** A text that changes whenever any device saves something in the profile that is shown. */
function shownVersion(): string {
  const { saved, places } = getSessionStore()
  const items = [...saved, ...getExerciseStore().exs]
  return [items.length, places.length, ...items.map(item => item.savedAt).sort()].join()
}

interface SaveFilesDialogProps {
  request: WipeRequest
  files: readonly BackupFile[]
  onSaved: () => void
}

function SaveFilesDialog({ request, files, onSaved }: SaveFilesDialogProps) {
  const [name, setName] = useState(() => defaultBackupName(files[0]!.profile))
  const [isDownloaded, setIsDownloaded] = useState(false)
  const saving = useTask()
  const turnBack = () => request.answer(false)
  const names = files.length > 1 ? distinctBackupNames(files.map(file => file.profile)) : [name]
  const fileNames = names.map(backupFileName)

  function failure() {
    if (files.every(({ blob }) => canSave(blob))) return failureText(request)
    return `${TOO_LARGE} Hazla antes en partes en Configuración > Copia de seguridad, o desde un navegador.`
  }

  async function save() {
    const answer = await saveOrShareFiles(
      files.map(({ blob }, index) => new File([blob], fileNames[index]!, { type: blob.type })),
    )
    if (answer === 'fail' || answer === 'cancelled') throw new Error(answer)
    // A browser doesn't tell whether it has kept the file.
    if (native) onSaved()
    else setIsDownloaded(true)
  }

  if (isDownloaded)
    return (
      <ConfirmDialog
        cls="bkaskd"
        onClose={() => setIsDownloaded(false)}
        titulo="¿Se ha guardado la copia?"
        texto={`Mira en tus descargas si ${fileNames.length > 1 ? 'están' : 'está'} ${fileNames.map(name => `«${name}»`).join(', ')}. Después no habrá otra copia.`}
        botones={
          <>
            <Button peligro onClick={onSaved}>
              Sí, {request.verb}
            </Button>
            <Button onClick={() => setIsDownloaded(false)}>No, volver</Button>
          </>
        }
      />
    )

  return (
    <Modal cls="bkaskd" avisa fixed={saving.busy} onClose={turnBack}>
      <h3>Copia de seguridad</h3>
      <p className="svm">
        Se guardará una copia de:{' '}
        {files.map(({ profile, sessions, exercises }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the list never changes, and names may repeat
          <Fragment key={index}>
            {index > 0 && '; '}
            <b>{profile}</b> ({sessions} entrenamientos, {exercises} ejercicios)
          </Fragment>
        ))}
        {`. Después se ${request.verb}á. La copia se puede importar después desde Configuración > Copia de seguridad. No lleva la papelera, los equipos con sus horarios ni las notas del calendario.`}
      </p>
      {files.length > 1 ? (
        <p className="svm">Se descargará un archivo por perfil, con el nombre del perfil y la fecha.</p>
      ) : (
        <FileNameField value={name} onChange={event => setName(event.target.value)} />
      )}
      <DialogEnd
        task={saving}
        busyText="Guardando…"
        onClick={() => saving.run(save, failure)}
        cancel="Volver"
        onCancel={turnBack}
      >
        Descargar copia y {request.verb}
      </DialogEnd>
    </Modal>
  )
}

function failureText({ verb }: WipeRequest): string {
  return `No se pudo guardar la copia. No se ha ${verb === 'reiniciar' ? 'reiniciado' : 'eliminado'} nada.`
}

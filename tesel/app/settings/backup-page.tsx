import { useEffect, useState } from 'react'
import { jsonFileTypes } from '../../../common/json-file.ts'
import { UI_ICONS } from '../../editor/controls/icons.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import { session } from '../../model/session.ts'
import { bumpRev, useRev } from '../../model/ui-store.ts'
import { restoreBackup } from '../library/backup.ts'
import { counted } from '../library/counted.ts'
import { openBackupLibrary } from '../library/open-library.tsx'
import { pickFile } from './pick-file.ts'
import { backupAgeText, isBackupOld } from './summaries.ts'

export function BackupPage() {
  useRev()
  const protection = useProtection()
  const [restoring, setRestoring] = useState(false)

  async function restore(): Promise<void> {
    const file = await pickFile(jsonFileTypes())
    if (!file) return
    setRestoring(true)
    await restoreBackup(file)
    setRestoring(false)
  }

  return (
    <>
      <p className="hint">
        Las pizarras solo viven en este dispositivo. Si borras los datos del navegador o cambias de móvil, se
        pierden. Guarda una copia en un archivo de vez en cuando y ábrela aquí en el otro dispositivo.
      </p>
      <p className="backup-age">
        {isBackupOld() && <i className="reminder" />}
        Última copia: <b>{backupAgeText()}</b>
      </p>
      <button type="button" className="btn primary wide" onClick={() => void openBackupLibrary(bumpRev)}>
        <InlineSvg html={UI_ICONS.down} />
        Guardar copia…
      </button>
      <button type="button" className="btn wide" disabled={restoring} onClick={() => void restore()}>
        {restoring && <i className="ring" />}
        Restaurar copia
      </button>
      <p className="hint">
        {counted(session.saved.size, 'pizarra')} en este dispositivo.{protection}
      </p>
    </>
  )
}

/** Says whether the browser may delete the boards when it runs out of space. Empty if the browser doesn't tell. */
function useProtection(): string {
  const [text, setText] = useState('')
  useEffect(() => {
    const tell = (isSafe: boolean) =>
      setText(
        isSafe
          ? ' El navegador protege estos datos.'
          : ' El navegador podría liberar estos datos si se queda sin espacio.',
      )
    navigator.storage?.persisted?.().then(tell, () => {})
  }, [])
  return text
}

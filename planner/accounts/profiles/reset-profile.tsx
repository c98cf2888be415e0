import { useState } from 'react'
import { isWithoutData } from '../../core/cloud/cloud-error.ts'
import { wipeProfileData } from '../../core/profile/account-docs.ts'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { showTree } from '../../core/shown-tree.ts'
import { messageOf, useTask } from '../../shell/base/use-task.ts'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { DialogEnd } from '../dialog-end.tsx'
import { BackupFirstToggle, backUpFirst } from './pre-wipe-backup.tsx'

/** Empties the profile in use; its name, PIN and role stay. */
export function ResetMyProfileDialog({ onClose }: { onClose: () => void }) {
  const { prof, profs, store, dataPath, patchSelf, enterProfile } = useApp()
  const [backup, setBackup] = useState(true)
  const task = useTask()
  const isGuest = isViewer(prof)

  async function reset() {
    if (!prof) return
    const tree = dataPath(prof)
    if (isGuest)
      await store
        .doc(`${tree}/opts/gprefs`)
        .delete()
        .catch(() => {})
    else {
      // In accounts from earlier versions two profiles may own the same data.
      const other = profs.find(profile => profile.id !== prof.id && dataPath(profile) === tree)
      if (other)
        return task.setError(
          `No se puede reiniciar: ${other.name} usa los mismos entrenamientos y ejercicios.`,
        )
      if (!(await backUpFirst(backup, [prof], 'reiniciar'))) return
      await wipeProfileData(store, tree, prof)
    }
    const plain = await patchSelf(profile => ({
      ...profile,
      theme: undefined,
      prefs: undefined,
      pinNote: undefined,
    }))
    showTree('')
    await enterProfile(plain)
  }

  return (
    <Modal onClose={onClose} fixed={task.busy}>
      <h3>¿Reiniciar mi perfil?</h3>
      <p className="svm">
        {isGuest
          ? 'Se borrarán tus favoritos, notas, colores y ajustes personales.'
          : 'Se borrarán todos tus entrenamientos, ejercicios, favoritos, papelera y ajustes personales.'}{' '}
        Solo se conservan tu nombre, PIN y rol. No se puede deshacer.
      </p>
      {!isGuest && <BackupFirstToggle on={backup} onChange={setBackup} disabled={task.busy} />}
      <DialogEnd
        task={task}
        peligro
        busyText="Reiniciando…"
        onClick={() => task.run(reset, errorText)}
        onCancel={onClose}
      >
        Reiniciar
      </DialogEnd>
    </Modal>
  )
}

function errorText(failure: unknown): string {
  if (isWithoutData(failure)) return 'Sin conexión. Conéctate a Internet para reiniciar tu perfil.'
  return `No se pudo reiniciar el perfil${messageOf(failure)}.`
}

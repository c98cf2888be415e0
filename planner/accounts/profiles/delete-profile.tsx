import { useState } from 'react'
import { wipeProfiles } from '../../core/profile/account-docs.ts'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { DialogEnd } from '../dialog-end.tsx'
import { dependentGuests, heirsOf, latestProfiles, soleOwners, withoutProfiles } from './admin-change.ts'
import { BackupFirstToggle, backUpFirst } from './pre-wipe-backup.tsx'
import { ProfilePickerList } from './profile-picker.tsx'

/** The choice to delete the guests that would have nothing left to see. */
const GUESTS_TOO = 'guests'

export function DeleteProfileDialog({ pid }: { pid: string }) {
  const app = useApp()
  const { keep, store, dataPath, saveProfiles, setKeep, setDlg } = app
  const [profiles] = useState(app.profs)
  const target = profiles.find(({ id }) => id === pid)
  const guests = target ? dependentGuests(profiles, target) : []
  const heirs = target ? heirsOf(profiles, target) : []
  const [choice, setChoice] = useState((heirs.find(({ admin }) => admin) ?? heirs[0])?.id ?? GUESTS_TOO)
  const [backup, setBackup] = useState(true)
  const task = useTask()
  const close = () => setDlg(undefined)

  async function remove() {
    if (!target || target.admin) return close()
    const latest = await latestProfiles(app)
    // Keeps guests that have meanwhile been given another profile to see.
    const dependent = dependentGuests(latest, target).filter(({ id }) =>
      guests.some(guest => guest.id === id),
    )
    const gone = choice === GUESTS_TOO ? [target, ...dependent] : [target]
    // The backup includes guests: one that used to be a coach still has sessions. If there are no data, nothing is asked.
    if (!(await backUpFirst(backup, gone, 'eliminar'))) return
    const heirId = choice === GUESTS_TOO ? undefined : choice
    const left = withoutProfiles(latest, gone, heirId)
    await wipeProfiles(
      store,
      soleOwners(gone, left).map(owner => ({ tree: dataPath(owner), owner })),
    )
    // This device must not try to open the deleted profile at its next start.
    if (gone.some(({ id }) => id === keep.pid)) setKeep({ on: keep.on })
    await saveProfiles(left, undefined, latest)
    close()
  }

  return (
    <Modal onClose={close} fixed={task.busy}>
      <h3>¿Eliminar el perfil «{target?.name}»?</h3>
      <p className="svm">Se borrarán también todos sus entrenamientos y ejercicios. No se puede deshacer.</p>
      {guests.length > 0 && (
        <>
          <p className="svm">
            Estos perfiles Invitado leen sus datos: <b>{guests.map(({ name }) => name).join(', ')}</b>. ¿Qué
            hacemos con ellos?
          </p>
          <ProfilePickerList
            label="Qué hacer con los invitados"
            current={choice}
            onPick={setChoice}
            entries={[
              ...heirs.map(profile => ({
                id: profile.id,
                profile,
                title: `Que vean los datos de ${profile.name}`,
                line: `Conservan acceso al perfil de ${profile.name}`,
              })),
              { id: GUESTS_TOO, title: 'Eliminarlos también', line: 'Se eliminan los perfiles Invitado.' },
            ]}
          />
        </>
      )}
      {!isViewer(target) && <BackupFirstToggle on={backup} onChange={setBackup} disabled={task.busy} />}
      <DialogEnd
        task={task}
        peligro
        busyText="Eliminando…"
        onClick={() => task.run(remove, () => 'No se pudo eliminar el perfil.')}
        onCancel={close}
      >
        Eliminar
      </DialogEnd>
    </Modal>
  )
}

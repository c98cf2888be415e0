import './choice-cards.css'
import { useState } from 'react'
import { wipeProfiles } from '../../core/profile/account-docs.ts'
import { useApp } from '../../core/profile/context.ts'
import type { Profile } from '../../core/profile/profile.ts'
import { isAdmin } from '../../core/profile/roles.ts'
import { resetListStores } from '../../core/shown-tree.ts'
import { clubServices } from '../../core/teams/club-services.ts'
import { useTeamStore } from '../../core/teams/team-store.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { DialogEnd } from '../dialog-end.tsx'
import {
  type AdminRemoval,
  coachProfiles,
  latestProfiles,
  planAdminRemoval,
  withNewAdmin,
} from './admin-change.ts'
import { BackupFirstToggle, backUpFirst } from './pre-wipe-backup.tsx'
import { ProfilePickerList } from './profile-picker.tsx'
import { coachedTeamNames } from './profile-texts.ts'

/** Makes a coach the administrator; nobody's data change. */
export function TransferAdminDialog() {
  const app = useApp()
  const { prof, go, saveProfiles, setDlg } = app
  const [heirId, setHeirId] = useState<string>()
  const task = useTask()
  const close = () => setDlg(undefined)

  function transfer() {
    if (!heirId) return task.setError('Elige un entrenador.')
    if (!isAdmin(prof)) return
    task.run(
      async () => {
        // From the server: with an old list, the account could get a second administrator.
        const latest = await latestProfiles(app)
        const list = withNewAdmin(latest, heirId)
        // Leaves the page that this dialog was opened from: only the administrator may see it.
        go('dash')
        await saveProfiles(list, undefined, latest)
        close()
      },
      () => 'No se pudo transferir.',
    )
  }

  return (
    <Modal onClose={close} fixed={task.busy}>
      <h3>Transferir administrador</h3>
      <p className="svm">
        El perfil que elijas pasa a ser administrador y tú pasas a Entrenador. No se borra ningún perfil ni
        dato.
      </p>
      <CoachPicker
        current={heirId}
        onPick={id => {
          setHeirId(id)
          task.setError('')
        }}
      />
      <DialogEnd task={task} onClick={transfer} onCancel={close}>
        Transferir
      </DialogEnd>
    </Modal>
  )
}

const DELETE_ADMIN_OPTIONS: readonly (readonly [AdminRemoval, title: string, description: string])[] = [
  [
    'vaciar',
    'Vaciar la app',
    'Se borran todos los entrenamientos, ejercicios y favoritos de todos los perfiles, y tu perfil de administrador. Se mantienen el resto de perfiles, el club y los ajustes. Después crearás un nuevo administrador.',
  ],
  [
    'transfer',
    'Transferir y eliminar mi perfil',
    'El perfil que elijas pasa a ser administrador. Tu perfil se elimina junto con sus entrenamientos y ejercicios.',
  ],
  [
    'reiniciar',
    'Reiniciar del todo',
    'Se borra todo: perfiles, entrenamientos, ejercicios, club y ajustes. Volverás a empezar creando un nuevo administrador.',
  ],
]

/** Deletes the administrator's profile in one of three ways; each leads to a new administrator. */
export function DeleteAdminDialog() {
  const { setDlg } = useApp()
  const [removal, setRemoval] = useState<AdminRemoval>()
  const [heirId, setHeirId] = useState<string>()
  const [isSure, setIsSure] = useState(false)
  const [error, setError] = useState('')
  const coaches = useCoaches()
  const close = () => setDlg(undefined)

  if (isSure && removal)
    return (
      <ConfirmRemoval
        removal={removal}
        heir={removal === 'transfer' ? coaches.find(({ id }) => id === heirId) : undefined}
        onBack={() => setIsSure(false)}
      />
    )
  return (
    <Modal onClose={close}>
      <h3>Eliminar perfil de administrador</h3>
      <p className="svm">Para no dejar la app sin administrador, elige qué quieres hacer.</p>
      <RadioGroup clase="choices" etiqueta="Qué quieres hacer">
        {DELETE_ADMIN_OPTIONS.map(([key, title, description]) => {
          const isPossible = key !== 'transfer' || coaches.length > 0
          return (
            <RadioButton
              key={key}
              on={key === removal}
              disabled={!isPossible}
              onClick={() => {
                setRemoval(key)
                setError('')
              }}
            >
              <b>{title}</b>
              <small>{isPossible ? description : 'No hay ningún entrenador al que transferirlo.'}</small>
            </RadioButton>
          )
        })}
      </RadioGroup>
      {removal === 'transfer' && (
        <CoachPicker
          current={heirId}
          onPick={id => {
            setHeirId(id)
            setError('')
          }}
        />
      )}
      <DialogEnd
        task={{ busy: false, error }}
        disabled={!removal}
        onClick={() => {
          if (removal === 'transfer' && !heirId) setError('Elige el nuevo administrador.')
          else setIsSure(true)
        }}
        onCancel={close}
      >
        Continuar
      </DialogEnd>
    </Modal>
  )
}

interface ConfirmRemovalProps {
  removal: AdminRemoval
  heir: Profile | undefined
  onBack: () => void
}

function ConfirmRemoval({ removal, heir, onBack }: ConfirmRemovalProps) {
  const app = useApp()
  const { prof, store, identity, dataPath, saveProfiles, setKeep, switchProfile, setDlg } = app
  const [backup, setBackup] = useState(true)
  const task = useTask()
  const [, title, description] = DELETE_ADMIN_OPTIONS.find(([key]) => key === removal)!

  async function remove() {
    const latest = await latestProfiles(app)
    const admin = latest.find(isAdmin) ?? prof!
    const profilesToBackUp = removal === 'transfer' ? [admin] : latest
    if (!(await backUpFirst(backup, profilesToBackUp, 'eliminar'))) return
    const { wipes, list } = planAdminRemoval(latest, admin, removal, heir?.id)
    await wipeProfiles(
      store,
      wipes.map(wipe => ({ ...wipe, tree: dataPath(wipe.owner) })),
    )
    if (removal === 'reiniciar') clubServices.forgetClubData(identity.uid())
    await saveProfiles(list, removal === 'reiniciar' ? [] : undefined, latest)
    resetListStores()
    setKeep({ on: false })
    switchProfile()
    setDlg(removal === 'transfer' ? undefined : { k: 'pform', mode: 'new', first: true })
  }

  return (
    <Modal onClose={() => setDlg(undefined)} fixed={task.busy}>
      <h3>¿Seguro?</h3>
      <p className="svm">
        <b>{title}.</b> {description}
        {heir && (
          <>
            {' '}
            Nuevo administrador: <b>{heir.name}</b>.
          </>
        )}{' '}
        No se puede deshacer.
      </p>
      <BackupFirstToggle on={backup} onChange={setBackup} disabled={task.busy} />
      <DialogEnd
        task={task}
        peligro
        busyText="Procesando…"
        onClick={() => task.run(remove, () => 'No se pudo completar. Inténtalo de nuevo.')}
        onCancel={onBack}
        cancel="Volver"
      >
        Confirmar y eliminar
      </DialogEnd>
    </Modal>
  )
}

function CoachPicker({ current, onPick }: { current: string | undefined; onPick: (id: string) => void }) {
  const clubTeams = useTeamStore(state => state.club.eq)
  const entries = useCoaches().map(profile => ({
    id: profile.id,
    profile,
    title: profile.name,
    line: ['Entrenador', coachedTeamNames(profile, clubTeams)].filter(Boolean).join(' · '),
  }))
  return <ProfilePickerList label="Nuevo administrador" current={current} entries={entries} onPick={onPick} />
}

/** The coaches as they were when the dialog opened: its own change to them mustn't show before it closes. */
function useCoaches(): Profile[] {
  const { profs } = useApp()
  const [coaches] = useState(() => coachProfiles(profs))
  return coaches
}

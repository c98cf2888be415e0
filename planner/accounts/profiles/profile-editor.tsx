import './choice-cards.css'
import './profile-editor.css'
import { type FormEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { type DialogRequest, useApp } from '../../core/profile/context.ts'
import { isViewer, profileInitials } from '../../core/profile/roles.ts'
import { useTeamStore } from '../../core/teams/team-store.ts'
import { messageOf, useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { TextField } from '../../shell/controls/field.tsx'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { SwitchRow } from '../../shell/controls/switch.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { DialogEnd } from '../dialog-end.tsx'
import { showProblem } from '../form-problem.ts'
import { holdSignUp } from '../sign-in/unfinished-signup.ts'
import { PinField } from './pin-field.tsx'
import { ColourField, FieldGroup, PhotoField, ToggleList } from './profile-fields.tsx'
import {
  mayBeViewer,
  type ProfileForm,
  type ProfileFormSubject,
  profileFormError,
  profileFormOf,
  savedProfile,
  withOthersChanges,
} from './profile-form.ts'

export function ProfileEditor({ request }: { request: Extract<DialogRequest, { k: 'pform' }> }) {
  const { first, self, mode, pid } = request
  const { profs, prof, phase, reloadProfiles, saveProfiles, enterProfile, setDlg } = useApp()
  const edited = mode === 'edit' ? profs.find(({ id }) => id === pid) : undefined
  const subject: ProfileFormSubject = { profiles: profs, edited, first, self }
  const [initial] = useState(() => profileFormOf(subject))
  const [form, setForm] = useState(initial)
  const task = useTask()
  function change(part: Partial<ProfileForm>) {
    setForm(form => ({ ...form, ...part }))
    task.setError('')
  }
  const isOpen = useRef(false)
  // `close` must not close a dialog that has replaced this one during a save. Only a layout effect is cleaned up in time.
  useLayoutEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])
  function close() {
    if (isOpen.current) setDlg(undefined)
  }
  // A sign-up that began elsewhere is finished here: if the app is closed meanwhile, its next start keeps the account.
  useEffect(() => (first ? holdSignUp() : undefined), [first])

  function submit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault()
    if (task.busy) return
    const made = withOthersChanges(form, initial, subject)
    const problem = profileFormError(made, subject)
    if (problem) return showProblem(event.currentTarget, task, problem)
    task.run(
      async () => {
        await reloadProfiles()
        const { list, profile } = await savedProfile(made, subject, prof)
        // If another profile is the administrator now, reading the profiles has closed this dialog, and it must not save.
        if (!isOpen.current) return
        await saveProfiles(list)
        if (first) await enterProfile(profile)
        else close()
      },
      failure => `No se pudo guardar el perfil${messageOf(failure)}.`,
    )
  }

  return (
    <Modal
      cls="profile-editor"
      onClose={close}
      fixed={!!first || task.busy}
      avisa={() => JSON.stringify(form) !== JSON.stringify(initial)}
    >
      <h3>{titleOf(request)}</h3>
      {first && (
        <p className="svm">La app necesita un administrador. Crea el nuevo perfil con todos los permisos.</p>
      )}
      <form id="profile-editor" onSubmit={submit}>
        <TextField
          label="Nombre"
          name="name"
          aria-label="Nombre del perfil"
          maxLength={24}
          autoComplete="off"
          placeholder="Ej.: Ana"
          value={form.name}
          onChange={event => change({ name: event.target.value })}
        />
        <PhotoField
          photo={form.photo}
          color={form.color}
          initials={profileInitials(form.name)}
          onChange={photo => change({ photo })}
          onError={task.setError}
        />
        <ColourField color={form.color} onChange={color => change({ color })} />
        {!first &&
          !self &&
          (edited?.admin ? <AdminNote /> : <RoleFields form={form} subject={subject} onChange={change} />)}
        <div className="profile-editor-pins">
          <PinField
            label={edited ? 'PIN de 4 dígitos (déjalo vacío para no cambiarlo)' : 'PIN de 4 dígitos'}
            name="PIN"
            value={form.pin}
            onChange={pin => change({ pin })}
          />
          <PinField
            label="Repite el PIN"
            name="Repetir PIN"
            value={form.repeated}
            onChange={repeated => change({ repeated })}
          />
        </div>
        {edited && phase === 'app' && !self && (
          <Button
            type="button"
            className="profile-editor-delete"
            peligro
            disabled={task.busy}
            onClick={() => setDlg(edited.admin ? { k: 'adel' } : { k: 'pdel', pid: edited.id })}
          >
            {edited.admin ? 'Eliminar mi perfil de administrador' : 'Eliminar perfil'}
          </Button>
        )}
      </form>
      <DialogEnd
        task={task}
        type="submit"
        form="profile-editor"
        busyText="Guardando…"
        onCancel={first ? undefined : close}
      >
        Guardar
      </DialogEnd>
    </Modal>
  )
}

function titleOf({ first, self, mode }: Extract<DialogRequest, { k: 'pform' }>): string {
  if (first) return 'Crea tu perfil de administrador'
  if (self) return 'Mi perfil'
  return mode === 'edit' ? 'Editar perfil' : 'Nuevo perfil'
}

function AdminNote() {
  return (
    <p className="profile-editor-note">
      <b>Administrador / Director de Metodología.</b> Un único perfil. Ve los entrenamientos de todos los
      perfiles («Ver datos de…» en el menú de perfil) y gestiona club, usuarios y estructura global.
    </p>
  )
}

interface RoleFieldsProps {
  form: ProfileForm
  subject: ProfileFormSubject
  onChange: (part: Partial<ProfileForm>) => void
}

function RoleFields({ form, subject, onChange }: RoleFieldsProps) {
  const clubTeams = useTeamStore(state => state.club.eq)
  const { profiles, edited } = subject
  const guestsLeft = mayBeViewer(subject)
  return (
    <>
      <FieldGroup label="Rol">
        <RadioGroup clase="choices" etiqueta="Rol">
          <RadioButton on={form.role === 'coach'} onClick={() => onChange({ role: 'coach' })}>
            <b>Entrenador Principal</b>
            <small>Crea y edita sus propias sesiones y ejercicios.</small>
          </RadioButton>
          <RadioButton
            on={form.role === 'viewer'}
            disabled={!guestsLeft}
            onClick={() => onChange({ role: 'viewer' })}
          >
            <b>Viewer / Invitado</b>
            <small>
              Solo lectura sobre los datos del perfil que se le asigne. Ideal para porteros o directiva.
              {!guestsLeft && ' · Máximo de 10 invitados.'}
            </small>
          </RadioButton>
        </RadioGroup>
      </FieldGroup>
      {form.role === 'viewer' ? (
        <ToggleList
          label="Perfiles que puede ver"
          name="views"
          empty="Primero crea un entrenador al que vincularlo."
          // Guests can't be chosen, but one that was chosen while it was still a coach can be deselected.
          items={profiles.filter(
            other => other.id !== edited?.id && (!isViewer(other) || edited?.views?.includes(other.id)),
          )}
          chosen={form.views}
          onChange={views => onChange({ views })}
        />
      ) : (
        <>
          <ToggleList
            label="Equipos que lleva"
            name="teams"
            empty="Aún no hay equipos en la lista del club. Créalos en Configuración → Club → Organización."
            items={clubTeams.map(({ id, n }) => ({ id, name: n }))}
            chosen={form.teams}
            onChange={teams => onChange({ teams })}
          />
          <p className="profile-editor-hint">
            Elige uno o varios de la lista del club. Al entrar, el entrenador los recibe con tus horarios,
            mesociclos y temporada como punto de partida (si tú no los tienes, en blanco) y con su equipación
            y cuerpo técnico; desde ahí los cambia a su gusto. Un equipo que le quites se queda en su perfil
            como grupo propio.
          </p>
          <SwitchRow
            titulo="Potestad total"
            sub="Puede editar los ajustes del Club (no los perfiles)"
            on={form.power}
            onClick={() => onChange({ power: !form.power })}
          />
        </>
      )}
    </>
  )
}

import './account-dialogs.css'
import { type FormEvent, useState } from 'react'
import { codeOf } from '../../core/cloud/cloud-error.ts'
import { showFolderNote } from '../../core/folders/folder-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { popToast } from '../../shell/dialogs/toast.ts'
import { DialogEnd } from '../dialog-end.tsx'
import { authService } from './auth.ts'
import { PasswordField } from './password-field.tsx'
import { passwordStrength } from './password-strength.ts'
import { StrengthMeter } from './strength-meter.tsx'

export function ChangePasswordDialog() {
  const { account, setDlg } = useApp()
  const [current, setCurrent] = useState('')
  const [next, setNext] = useState('')
  const [repeated, setRepeated] = useState('')
  const task = useTask()
  const close = () => setDlg(undefined)

  async function submit(event: FormEvent) {
    event.preventDefault()
    const problem = newPasswordError(current, next, repeated)
    if (problem) return task.setError(problem)
    const isChanged = await task.run(
      () => authService.changePassword(current, next),
      failure => {
        setCurrent('')
        return codeOf(failure) === 'auth/wrong-password'
          ? 'La contraseña actual no es correcta.'
          : 'No se pudo cambiar la contraseña.'
      },
    )
    if (!isChanged) return
    close()
    showFolderNote('Contraseña cambiada.')
  }

  return (
    <Modal onClose={close} fixed={task.busy} avisa>
      <h3>Cambiar contraseña</h3>
      <p className="svm">Cuenta: {account?.email}</p>
      <form id="pwchg" className="account-dialog" onSubmit={submit}>
        <PasswordField
          label="Contraseña actual"
          autoComplete="current-password"
          value={current}
          onChange={event => setCurrent(event.target.value)}
        />
        <PasswordField
          label="Nueva contraseña"
          autoComplete="new-password"
          value={next}
          onChange={event => setNext(event.target.value)}
        />
        <StrengthMeter password={next} />
        <PasswordField
          label="Repite la nueva contraseña"
          autoComplete="new-password"
          value={repeated}
          onChange={event => setRepeated(event.target.value)}
        />
      </form>
      <DialogEnd task={task} type="submit" form="pwchg" busyText="Guardando…" onCancel={close}>
        Cambiar contraseña
      </DialogEnd>
    </Modal>
  )
}

function newPasswordError(current: string, next: string, repeated: string): string | undefined {
  if (!current) return 'Escribe tu contraseña actual.'
  if (!passwordStrength(next).ok)
    return 'La nueva contraseña debe tener al menos 8 caracteres, una letra y un número.'
  if (next !== repeated) return 'Las contraseñas nuevas no coinciden.'
  return next === current ? 'La nueva contraseña debe ser distinta de la actual.' : undefined
}

export function DeleteAccountDialog() {
  const { account, deleteAccount, setDlg } = useApp()
  const [needsPassword] = useState(() => authService.methods().password)
  const [password, setPassword] = useState('')
  const task = useTask()
  const close = () => setDlg(undefined)

  async function submit(event: FormEvent) {
    event.preventDefault()
    if (needsPassword && !password) return task.setError('Escribe tu contraseña actual para confirmar.')
    const isDeleted = await task.run(
      () => deleteAccount(password || undefined),
      failure => {
        if (codeOf(failure) === 'auth/wrong-password') setPassword('')
        return DELETE_ERRORS.get(codeOf(failure)) ?? 'No se pudo eliminar la cuenta. Inténtalo de nuevo.'
      },
    )
    // Not `showFolderNote`: by now the login screen is shown, which has no place for that message.
    if (isDeleted) popToast('Tu cuenta se ha eliminado.')
  }

  return (
    <Modal onClose={close} fixed={task.busy} avisa>
      <h3>Eliminar mi cuenta</h3>
      <p className="svm">
        Se borrará tu cuenta ({account?.email}) y los datos de todos sus perfiles. No se puede deshacer.
      </p>
      <form id="acdel" className="account-dialog" onSubmit={submit}>
        {needsPassword ? (
          <PasswordField
            label="Contraseña actual"
            autoComplete="current-password"
            value={password}
            onChange={event => setPassword(event.target.value)}
          />
        ) : (
          <p>Para confirmar, volverás a identificarte con Google.</p>
        )}
      </form>
      <DialogEnd task={task} type="submit" form="acdel" peligro busyText="Eliminando…" onCancel={close}>
        {needsPassword ? 'Eliminar mi cuenta' : 'Confirmar con Google y eliminar'}
      </DialogEnd>
    </Modal>
  )
}

const DELETE_ERRORS = new Map([
  ['auth/cancelled', ''],
  ['auth/wrong-google', 'Has elegido otra cuenta de Google. Elige la misma con la que entraste.'],
  ['auth/wrong-password', 'La contraseña no es correcta.'],
  ['auth/network-request-failed', 'Sin conexión. Conéctate a Internet para eliminar la cuenta.'],
  ['auth/too-many-requests', 'Demasiados intentos. Espera un momento y vuelve a intentarlo.'],
  ['auth/requires-recent-login', 'Por seguridad, cierra sesión, vuelve a entrar e inténtalo de nuevo.'],
])

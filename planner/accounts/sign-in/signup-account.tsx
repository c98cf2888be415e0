import { type Dispatch, type FormEvent, type ReactNode, type SetStateAction, useState } from 'react'
import { codeOf } from '../../core/cloud/cloud-error.ts'
import { useApp } from '../../core/profile/context.ts'
import type { Task } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { CheckBox } from '../../shell/controls/check-box.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { type FormProblem, showProblem } from '../form-problem.ts'
import { authService } from './auth.ts'
import { isValidEmail, normalizeEmail } from './auth-service.ts'
import { EmailField } from './email-field.tsx'
import { GoogleButton } from './google-button.tsx'
import { handover } from './handover.ts'
import { LegalDialog } from './legal-dialog.tsx'
import type { LegalText } from './legal-texts.ts'
import { PasswordField } from './password-field.tsx'
import { passwordStrength } from './password-strength.ts'
import { StrengthMeter } from './strength-meter.tsx'

/** What the sign-up's first step holds. It is kept while the other steps are shown. */
interface AccountForm {
  readonly email: string
  readonly password: string
  readonly repeated: string
  readonly consent: boolean
  /** The last account that was made with this form. */
  readonly made: { readonly email: string; readonly password: string }
}

export function emptyAccount(email: string): AccountForm {
  return { email, password: '', repeated: '', consent: false, made: { email: '', password: '' } }
}

interface AccountStepProps {
  bar: ReactNode
  task: Task
  /** The user tried to sign in with a Google account that has no account here yet. */
  unknownGoogle: boolean
  account: AccountForm
  onChange: Dispatch<SetStateAction<AccountForm>>
  verified: string
  remember: boolean
  onSent: () => void
  onDone: (next: 2 | 3) => void
  onGoogle: (email: string) => void
}

export function AccountStep(props: AccountStepProps) {
  const { task, account, onChange, verified, remember } = props
  const { email, password, repeated, consent } = account
  const { setPhase, afterAuth } = useApp()
  const [shown, setShown] = useState(false)
  const [legal, setLegal] = useState<LegalText>()
  function change(part: Partial<AccountForm>) {
    onChange(account => ({ ...account, ...part }))
    task.setError('')
  }

  function submit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault()
    if (task.busy) return
    const problem = accountError(account)
    if (problem) return showProblem(event.currentTarget, task, problem)
    task.run(() => makeAccount(normalizeEmail(email)), signUpErrorText)
  }

  async function makeAccount(address: string) {
    const { made } = account
    const isMadeHere = address === made.email
    const isVerified = address === verified && authService.current()?.email === address
    const isPending = isMadeHere && authService.pending()?.email === address
    if (!isVerified && !isPending) {
      await authService.signUp(address, password)
      props.onSent()
      change({ made: { email: address, password } })
    } else if (!isMadeHere && authService.methods().password) {
      // The account was made before the page was loaded anew. Signing in fails unless this is the account's password.
      await authService.signIn(address, password, remember)
      change({ made: { email: address, password } })
    } else if (isMadeHere && password !== made.password) {
      // The user has gone back and typed another password: it replaces the first.
      await authService.changePassword(made.password, password)
      change({ made: { email: address, password } })
    }
    change({ email: address })
    props.onDone(isVerified ? 3 : 2)
  }

  function signupWithGoogle() {
    if (!consent)
      return task.setError(
        'Para continuar con Google, acepta antes los Términos y la Política de privacidad.',
      )
    task.run(async () => {
      const { user, isNew } = await authService.signInGoogle(remember, 'signup')
      if (!isNew) return afterAuth()
      change({ email: user.email })
      props.onGoogle(user.email)
    }, googleErrorText)
  }

  return (
    <form noValidate onSubmit={submit}>
      <h1>Crear cuenta</h1>
      <p className="auth-subtitle">Solo te llevará un minuto</p>
      {props.bar}
      {props.unknownGoogle && (
        <p className="signup-note" role="status">
          Aún no tienes cuenta con este Google{email && ` (${email})`}. Acepta las condiciones para crearla.
        </p>
      )}
      <EmailField
        name="email"
        placeholder="ana.garcia@correo.es"
        value={email}
        onChange={event => change({ email: event.target.value })}
      />
      <PasswordField
        label="Contraseña"
        name="password"
        autoComplete="new-password"
        placeholder="Crea una contraseña"
        value={password}
        onChange={event => change({ password: event.target.value })}
        shown={shown}
        onToggleShown={() => setShown(!shown)}
      />
      <StrengthMeter password={password} />
      <PasswordField
        label="Repite la contraseña"
        name="repeated"
        autoComplete="new-password"
        placeholder="Repite la contraseña"
        value={repeated}
        onChange={event => change({ repeated: event.target.value })}
        shown={shown}
        error={repeated && repeated !== password ? 'Las contraseñas no coinciden.' : undefined}
      />
      <CheckBox checked={consent} onChange={on => change({ consent: on })}>
        Tengo 14 años o más, acepto los{' '}
        <button type="button" className="auth-link" onClick={() => setLegal('t')}>
          Términos y condiciones
        </button>{' '}
        y he leído la{' '}
        <button type="button" className="auth-link" onClick={() => setLegal('p')}>
          Política de privacidad
        </button>
      </CheckBox>
      <ErrorLine>{task.error}</ErrorLine>
      <Button type="submit" className="auth-submit" disabled={task.busy}>
        {task.busy ? 'Un momento…' : 'Continuar'}
      </Button>
      <GoogleButton disabled={task.busy} onClick={signupWithGoogle} />
      <p className="auth-links">
        <span>
          ¿Ya tienes cuenta?{' '}
          <button
            type="button"
            className="auth-link"
            onClick={() => {
              handover.email = email || handover.email
              setPhase('login')
            }}
          >
            Iniciar sesión
          </button>
        </span>
      </p>
      {legal && <LegalDialog text={legal} onChange={setLegal} onClose={() => setLegal(undefined)} />}
    </form>
  )
}

function accountError({ email, password, repeated, consent }: AccountForm): FormProblem | undefined {
  if (!isValidEmail(email)) return { field: 'email', text: 'Escribe un correo válido.' }
  if (!passwordStrength(password).ok)
    return {
      field: 'password',
      text: 'La contraseña debe tener al menos 8 caracteres, una letra y un número.',
    }
  if (password !== repeated) return { field: 'repeated', text: 'Las contraseñas no coinciden.' }
  return consent ? undefined : { text: 'Debes aceptar los Términos y la Política de privacidad.' }
}

function signUpErrorText(failure: unknown): string {
  switch (codeOf(failure)) {
    case 'auth/email-already-in-use':
      return 'Este correo ya tiene una cuenta. Inicia sesión.'
    case 'auth/invalid-credential':
      return 'Ese correo ya tiene cuenta, con otra contraseña. Escríbela, o pulsa «Iniciar sesión» para recuperarla.'
    case 'auth/network-request-failed':
      return 'Sin conexión. Conéctate a Internet para crear la cuenta.'
    case 'auth/too-many-requests':
      return 'Demasiados intentos. Espera un momento y vuelve a intentarlo.'
    default:
      return 'No se pudo crear la cuenta. Inténtalo de nuevo.'
  }
}

function googleErrorText(failure: unknown): string {
  switch (codeOf(failure)) {
    case 'auth/cancelled':
      return ''
    case 'auth/account-exists':
      return 'Ya existe una cuenta con ese correo. Inicia sesión con tu correo y contraseña.'
    case 'auth/network-request-failed':
      return 'Sin conexión. Conéctate a Internet para crear la cuenta.'
    default:
      return 'No se pudo continuar con Google. Inténtalo de nuevo.'
  }
}

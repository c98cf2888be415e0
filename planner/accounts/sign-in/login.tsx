import './auth-form.css'
import { type FormEvent, useEffect, useRef, useState } from 'react'
import { settings } from '../../../common/settings.ts'
import { codeOf, isWithoutData } from '../../core/cloud/cloud-error.ts'
import { useApp } from '../../core/profile/context.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { CheckBox } from '../../shell/controls/check-box.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { formatMmSs, useRenderEverySecond } from '../countdown.ts'
import { authService } from './auth.ts'
import type { AuthError } from './auth-error.ts'
import { AuthPage, authThemeColours } from './auth-page.tsx'
import { normalizeEmail } from './auth-service.ts'
import { EmailField } from './email-field.tsx'
import { GoogleButton } from './google-button.tsx'
import { handover } from './handover.ts'
import { DetectedAccount, RecentAccounts } from './known-accounts.tsx'
import { PasswordField } from './password-field.tsx'
import { holdSignUp } from './unfinished-signup.ts'

export function LoginScreen() {
  const { setPhase, afterAuth } = useApp()
  const [email, setEmail] = useState(() => handover.email || recentEmails()[0] || '')
  const [password, setPassword] = useState('')
  const [shown, setShown] = useState(false)
  const [remember, setRemember] = useState(true)
  const task = useTask()
  const [unverified, setUnverified] = useState(false)
  const [helping, setHelping] = useState(false)
  const [recents, setRecents] = useState(recentEmails)
  const emailField = useRef<HTMLInputElement>(null)
  const passwordField = useRef<HTMLInputElement>(null)

  useEffect(() => (unverified ? holdSignUp() : undefined), [unverified])

  const card = authService.clubOf(email)
  const lock = authService.lockedMs(email)
  useRenderEverySecond(lock > 0)

  /** Signs in, by password or with Google, and loads the account's data. */
  async function enter(signIn: () => Promise<unknown>, textOf: (failure: unknown) => string) {
    setUnverified(false)
    if (!(await task.run(signIn, textOf)) || (await task.run(afterAuth, loadErrorText))) return
    // The account's data couldn't be loaded.
    setPassword('')
    authService.signOut()
  }

  function submitLogin(event: FormEvent) {
    event.preventDefault()
    const signIn = () => authService.signIn(email, password, remember)
    enter(signIn, failure => {
      const code = codeOf(failure)
      if (code === 'auth/invalid-credential' || code === 'auth/too-many-requests') setPassword('')
      setUnverified(code === 'auth/email-not-verified')
      const field = code === 'auth/invalid-email' ? emailField : passwordField
      setTimeout(() => field.current?.focus())
      return loginErrorText(failure)
    })
  }

  function loginWithGoogle() {
    const signIn = () => authService.signInGoogle(remember, 'login')
    enter(signIn, failure => {
      const code = codeOf(failure)
      if (code === 'auth/google-no-account') {
        handover.email = (failure as AuthError).email ?? ''
        handover.unknownGoogle = true
        setPhase('signup')
        return ''
      }
      return code === 'auth/cancelled' ? '' : loginErrorText(failure)
    })
  }

  return (
    <AuthPage
      theme={authThemeColours(card)}
      col={card?.club ? card.color : undefined}
      brand={card?.club ? { logo: card.logo, name: card.club } : undefined}
    >
      <form noValidate onSubmit={submitLogin}>
        <h1>Iniciar sesión</h1>
        <p className="auth-subtitle">Entra con tu correo y contraseña</p>

        {recents.length > 0 && (
          <RecentAccounts
            emails={recents}
            onPick={setEmail}
            onForget={email => {
              authService.forgetRecent(email)
              setRecents(recentEmails)
            }}
          />
        )}
        {card && !recents.includes(normalizeEmail(email)) && <DetectedAccount card={card} />}

        <EmailField
          ref={emailField}
          placeholder="entrenador@miclub.es"
          value={email}
          onChange={event => setEmail(event.target.value)}
        />
        <PasswordField
          ref={passwordField}
          label="Contraseña"
          autoComplete="current-password"
          placeholder="Tu contraseña"
          value={password}
          onChange={event => setPassword(event.target.value)}
          shown={shown}
          onToggleShown={() => setShown(!shown)}
        />
        <CheckBox checked={remember} onChange={setRemember}>
          Recordarme en este dispositivo
        </CheckBox>

        <ErrorLine>
          {lock > 0 ? (
            <>
              Demasiados intentos. Vuelve a intentarlo en <span role="timer">{formatMmSs(lock)}</span>.
            </>
          ) : (
            task.error
          )}
        </ErrorLine>
        {unverified && <ResendVerification />}
        <Button type="submit" className="auth-submit" disabled={task.busy || lock > 0}>
          {task.busy ? 'Entrando…' : 'Continuar'}
        </Button>
        <GoogleButton disabled={task.busy} onClick={loginWithGoogle} />
      </form>

      <div className="auth-links">
        <button type="button" className="auth-link" onClick={() => setHelping(true)}>
          ¿Problemas para entrar?
        </button>
        <p>
          ¿No tienes cuenta?{' '}
          <button
            type="button"
            className="auth-link"
            disabled={task.busy}
            onClick={() => {
              handover.email = email
              setPhase('signup')
            }}
          >
            Crear cuenta
          </button>
        </p>
        {settings.site && (
          <a href={`${settings.site}/privacidad`} target="_blank" rel="noopener noreferrer">
            Política de privacidad
          </a>
        )}
      </div>
      {helping && <HelpDialog email={email} onClose={() => setHelping(false)} />}
    </AuthPage>
  )
}

function recentEmails(): string[] {
  return authService.recents().map(({ email }) => email)
}

function ResendVerification() {
  const task = useTask()
  const [sent, setSent] = useState(false)
  async function resend() {
    setSent(false)
    setSent(await task.run(() => authService.sendVerification(), loginErrorText))
  }
  return (
    <p className="auth-ok" role="status">
      {sent ? 'Te hemos reenviado el correo de verificación.' : task.error}{' '}
      <button type="button" className="auth-link" disabled={task.busy} onClick={resend}>
        Reenviar correo de verificación
      </button>
    </p>
  )
}

function HelpDialog({ email, onClose }: { email: string; onClose: () => void }) {
  const task = useTask()
  const [sent, setSent] = useState(false)
  async function reset() {
    setSent(false)
    setSent(await task.run(() => authService.reset(email), loginErrorText))
  }
  return (
    <Modal onClose={onClose}>
      <h3>¿Problemas para entrar?</h3>
      <ol className="auth-help">
        <li>Comprueba que el correo esté bien escrito.</li>
        <li>
          Si no recuerdas la contraseña, escribe tu correo y pulsa «Restablecer contraseña»: te enviaremos un
          enlace.
        </li>
        <li>Tras varios intentos fallidos el acceso se bloquea unos segundos.</li>
        <li>¿Sigues sin poder entrar? Pide ayuda al administrador de tu club.</li>
      </ol>
      <ErrorLine>{task.error}</ErrorLine>
      <div role="status">
        {sent && (
          <p className="auth-ok">
            Si el correo tiene una cuenta, te hemos enviado un enlace para crear una contraseña nueva. Revisa
            también la carpeta de spam.
          </p>
        )}
      </div>
      <div className="nmbtns">
        <Button disabled={task.busy} onClick={reset}>
          Restablecer contraseña
        </Button>
        <Button tipo="acento" onClick={onClose}>
          Cerrar
        </Button>
      </div>
    </Modal>
  )
}

function loadErrorText(failure: unknown): string {
  return isWithoutData(failure) ? failure.message : 'No se pudieron cargar los datos. Inténtalo de nuevo.'
}

function loginErrorText(failure: unknown): string {
  const code = codeOf(failure)
  if (code === 'auth/too-many-requests')
    return `Demasiados intentos. Vuelve a intentarlo en ${formatMmSs((failure as AuthError).retryMs ?? 0)}.`
  return LOGIN_ERRORS.get(code) ?? 'No se pudo iniciar sesión. Inténtalo de nuevo.'
}

const LOGIN_ERRORS = new Map([
  ['auth/invalid-email', 'Escribe un correo válido.'],
  ['auth/missing-password', 'Escribe tu contraseña.'],
  ['auth/invalid-credential', 'Correo o contraseña incorrectos.'],
  [
    'auth/email-not-verified',
    'Aún no has verificado tu correo. Abre el enlace que te enviamos y vuelve a pulsar «Continuar».',
  ],
  ['auth/network-request-failed', 'Sin conexión. Conéctate a Internet para iniciar sesión.'],
  ['auth/account-exists', 'Ya existe una cuenta con ese correo. Entra con tu correo y contraseña.'],
])

import { type FormEvent, type ReactNode, useEffect } from 'react'
import { codeOf } from '../../core/cloud/cloud-error.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import type { Task } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine } from '../../shell/controls/field.tsx'
import { formatMmSs, useRenderEverySecond } from '../countdown.ts'
import { authService } from './auth.ts'

/** How often to look whether the link in the mail has been opened. */
const LOOK_MS = 3000
/** How long to wait before the mail may be sent again. */
const RESEND_MS = 60_000

interface VerifyStepProps {
  bar: ReactNode
  task: Task
  email: string
  isVerified: boolean
  sentAt: number
  onSent: () => void
  onVerified: () => void
  onBack: () => void
}

export function VerifyStep({ bar, task, email, isVerified, sentAt, ...on }: VerifyStepProps) {
  const resendIn = sentAt + RESEND_MS - Date.now()
  useRenderEverySecond(!isVerified && resendIn > 0)
  useVerification(!isVerified, on.onVerified)

  async function submit(event: FormEvent) {
    event.preventDefault()
    if (isVerified || (await task.run(() => authService.verify(), verifyErrorText))) on.onVerified()
  }

  async function resend() {
    if (await task.run(() => authService.sendVerification(), resendErrorText)) on.onSent()
  }

  const changeEmail = (
    <button type="button" className="auth-link" disabled={task.busy} onClick={on.onBack}>
      Cambiar correo
    </button>
  )
  if (isVerified)
    return (
      <form onSubmit={submit}>
        <h1>Correo verificado</h1>
        <p className="auth-subtitle">
          <b>{email}</b> ya está verificado. No necesitas un código nuevo.
        </p>
        {bar}
        <ErrorLine>{task.error}</ErrorLine>
        <Button type="submit" className="auth-submit">
          Continuar
        </Button>
        <p className="auth-links">{changeEmail}</p>
      </form>
    )
  return (
    <form onSubmit={submit}>
      <h1>Verifica tu correo</h1>
      <p className="auth-subtitle">
        Te hemos enviado un enlace a tu correo <b>{email}</b>. Ábrelo y vuelve aquí. Revisa también la carpeta
        de spam.
      </p>
      {bar}
      <ErrorLine>{task.error}</ErrorLine>
      <Button type="submit" className="auth-submit" disabled={task.busy}>
        {task.busy ? 'Comprobando…' : 'Ya lo he verificado'}
      </Button>
      <p className="auth-links">
        <span>
          {resendIn > 0 ? (
            `Podrás reenviarlo en ${formatMmSs(resendIn)}`
          ) : (
            <button type="button" className="auth-link" disabled={task.busy} onClick={resend}>
              Reenviar correo
            </button>
          )}
          {' · '}
          {changeEmail}
        </span>
      </p>
    </form>
  )
}

/** Goes on as soon as the link in the mail has been opened, which happens in another tab or app. */
function useVerification(waiting: boolean, onVerified: () => void): void {
  const latest = useLatest(onVerified)
  useEffect(() => {
    if (!waiting) return
    let looking = false
    let over = false
    async function look() {
      if (looking || over || document.hidden) return
      looking = true
      const isVerified = await authService.verify().catch(() => false)
      looking = false
      if (isVerified && !over) latest.current()
    }
    const timer = setInterval(look, LOOK_MS)
    document.addEventListener('visibilitychange', look)
    window.addEventListener('focus', look)
    return () => {
      over = true
      clearInterval(timer)
      document.removeEventListener('visibilitychange', look)
      window.removeEventListener('focus', look)
    }
  }, [waiting, latest])
}

function verifyErrorText(failure: unknown): string {
  switch (codeOf(failure)) {
    case 'auth/email-not-verified':
      return 'Todavía no está verificado. Abre el enlace del correo y vuelve a pulsar «Ya lo he verificado».'
    case 'auth/network-request-failed':
      return 'Sin conexión. Conéctate a Internet para comprobarlo.'
    default:
      return 'No se pudo comprobar. Inténtalo de nuevo.'
  }
}

function resendErrorText(failure: unknown): string {
  return codeOf(failure) === 'auth/too-many-requests'
    ? 'Demasiados envíos. Espera unos minutos.'
    : 'No se pudo reenviar el correo.'
}

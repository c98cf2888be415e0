import './auth-form.css'
import './signup.css'
import { useEffect, useState } from 'react'
import { codeOf } from '../../core/cloud/cloud-error.ts'
import { type PendingSignup, useApp } from '../../core/profile/context.ts'
import { useBackStep } from '../../shell/base/use-back-step.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { authService } from './auth.ts'
import { AuthError } from './auth-error.ts'
import { AuthPage, PreparingClub } from './auth-page.tsx'
import { handover } from './handover.ts'
import { AccountStep, emptyAccount } from './signup-account.tsx'
import { emptyFirstProfile, FirstProfileStep, signupOf } from './signup-profile.tsx'
import { VerifyStep } from './signup-verify.tsx'
import { holdSignUp } from './unfinished-signup.ts'

type Step = 1 | 2 | 3

/** An account in three steps: e-mail and password, the confirmed e-mail, the account's first profile. */
export function SignupWizard() {
  const { afterAuth } = useApp()
  const [{ unknownGoogle = false, step: firstStep = 1 }] = useState(() => ({ ...handover }))
  useEffect(() => {
    handover.unknownGoogle = undefined
    handover.step = undefined
    return holdSignUp()
  }, [])

  const task = useTask()
  const [step, setStep] = useState<Step>(firstStep)
  const [account, setAccount] = useState(() => emptyAccount(handover.email))
  const [verified, setVerified] = useState(firstStep === 3 ? handover.email : '')
  const [madeByGoogle, setMadeByGoogle] = useState(() => firstStep === 3 && !authService.methods().password)
  const [profile, setProfile] = useState(emptyFirstProfile)
  /** When the confirmation mail was last sent. */
  const [sentAt, setSentAt] = useState(0)

  function goTo(next: Step) {
    task.setError('')
    setStep(next)
  }

  const [timesStayed, setTimesStayed] = useState(0)
  // Without this step in the browser's history, "back" would leave the app in the middle of the sign-up. While a task is
  // running, "back" does nothing but use up the step: `timesStayed` then adds a new one.
  useBackStep(
    step > 1,
    () => (task.busy ? setTimesStayed(times => times + 1) : goTo(1)),
    `${step} ${timesStayed}`,
  )

  function confirm(email: string) {
    setVerified(email)
    goTo(3)
  }

  async function finish(signup: PendingSignup) {
    await authService.setRemember(profile.remember)
    // Another device may have deleted the account as an unfinished sign-up. Then the sign-up begins again at its first step.
    if (!(await authService.exists()) || !authService.current()) {
      setVerified('')
      setStep(1)
      throw new AuthError('auth/email-not-verified')
    }
    await afterAuth(signup)
  }

  const signup = signupOf(profile)
  const bar = <SignupStepBar step={step} onBack={madeByGoogle ? undefined : goTo} disabled={task.busy} />
  return (
    <AuthPage col={step === 3 ? signup.club?.c1 : undefined} brand={step === 3 ? signup.club : undefined}>
      {step === 1 && (
        <AccountStep
          bar={bar}
          task={task}
          unknownGoogle={unknownGoogle}
          account={account}
          onChange={setAccount}
          verified={verified}
          remember={profile.remember}
          onSent={() => setSentAt(Date.now())}
          onDone={goTo}
          onGoogle={email => {
            setMadeByGoogle(true)
            confirm(email)
          }}
        />
      )}
      {step === 2 && (
        <VerifyStep
          bar={bar}
          task={task}
          email={account.email}
          isVerified={account.email === verified}
          sentAt={sentAt}
          onSent={() => setSentAt(Date.now())}
          onVerified={() => confirm(account.email)}
          onBack={() => goTo(1)}
        />
      )}
      {step === 3 &&
        (task.busy && signup.setup ? (
          <PreparingClub />
        ) : (
          <FirstProfileStep
            bar={bar}
            task={task}
            profile={profile}
            onChange={setProfile}
            onBack={() => goTo(1)}
            onDone={() => task.run(() => finish(signup), finishErrorText)}
          />
        ))}
    </AuthPage>
  )
}

function finishErrorText(failure: unknown): string {
  switch (codeOf(failure)) {
    case 'auth/email-not-verified':
      return 'Hay que verificar el correo para continuar.'
    case 'auth/network-request-failed':
    case 'velmar/offline-no-data':
      return 'Sin conexión. Conéctate a Internet para crear la cuenta.'
    default:
      return 'No se pudo crear la cuenta. Inténtalo de nuevo.'
  }
}

interface SignupStepBarProps {
  step: Step
  /** Absent when there is no way back. */
  onBack: ((step: Step) => void) | undefined
  disabled: boolean
}

function SignupStepBar({ step, onBack, disabled }: SignupStepBarProps) {
  return (
    <ol className="signup-steps">
      {(['Cuenta', 'Verificar', 'Perfil'] as const).map((name, i) => {
        const number = (i + 1) as Step
        const content = (
          <>
            <span>{number < step ? '✓' : number}</span> {name}
          </>
        )
        return (
          <li key={name} aria-current={number === step ? 'step' : undefined}>
            {number < step && onBack ? (
              <button
                type="button"
                aria-label={`Volver al paso ${number}: ${name}`}
                title={`Volver a «${name}»`}
                disabled={disabled}
                onClick={() => onBack(number)}
              >
                {content}
              </button>
            ) : (
              content
            )}
          </li>
        )
      })}
    </ol>
  )
}

import {
  type Dispatch,
  type FormEvent,
  lazy,
  type ReactNode,
  type SetStateAction,
  Suspense,
  useEffect,
  useRef,
  useState,
} from 'react'
import type { PendingSignup } from '../../core/profile/context.ts'
import type { Task } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { CheckBox } from '../../shell/controls/check-box.tsx'
import { ErrorLine, TextField } from '../../shell/controls/field.tsx'
import { SwitchRow } from '../../shell/controls/switch.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { type FormProblem, showProblem } from '../form-problem.ts'
import { newPinProblem } from '../profiles/pin.ts'
import { PinField } from '../profiles/pin-field.tsx'
import type { PickedCrest } from './crest-field.tsx'

/** Loaded only once the form's part about the club is opened: it brings the code that works on pictures. */
const CrestField = lazy(() => import('./crest-field.tsx'))

/** What the sign-up's last step holds: the account's first profile and, if wanted, its club. */
interface FirstProfile {
  readonly name: string
  readonly pin: string
  readonly repeated: string
  readonly remember: boolean
  readonly withClub: boolean
  readonly clubName: string
  readonly crest?: PickedCrest | undefined
  /** Whether to ask for the club's other data next. */
  readonly setup: boolean
}

export const emptyFirstProfile: FirstProfile = {
  name: '',
  pin: '',
  repeated: '',
  remember: true,
  withClub: false,
  clubName: '',
  setup: false,
}

export function signupOf(profile: FirstProfile): PendingSignup {
  const { name, pin, clubName, crest, withClub, setup } = profile
  const { logo, c1, c2 } = crest ?? { logo: '', c1: '', c2: '' }
  const club = { name: clubName.trim(), logo, c1, c2 }
  return {
    name: name.trim(),
    pin,
    ...(club.name || club.logo ? { club } : {}),
    setup: withClub && setup,
  }
}

interface FirstProfileStepProps {
  bar: ReactNode
  task: Task
  profile: FirstProfile
  onChange: Dispatch<SetStateAction<FirstProfile>>
  onBack: () => void
  onDone: () => void
}

export function FirstProfileStep({ bar, task, profile, onChange, onBack, onDone }: FirstProfileStepProps) {
  const nameField = useRef<HTMLInputElement>(null)
  const doneButton = useRef<HTMLButtonElement>(null)
  // When the form is shown again after a failure, focusing the submit button scrolls a phone to the reason beside it.
  const [isBack] = useState(task.error !== '')
  useEffect(() => (isBack ? doneButton : nameField).current?.focus(), [isBack])
  function change(part: Partial<FirstProfile>) {
    onChange(profile => ({ ...profile, ...part }))
    task.setError('')
  }

  function submit(event: FormEvent<HTMLFormElement>) {
    event.preventDefault()
    const problem = firstProfileError(profile)
    if (problem) showProblem(event.currentTarget, task, problem)
    else onDone()
  }

  return (
    <form onSubmit={submit}>
      <h1>Tu perfil</h1>
      <p className="auth-subtitle">
        Es el perfil principal de tu cuenta. Podrás añadir más después, si trabajas con otras personas.
      </p>
      {bar}
      <TextField
        label="Tu nombre"
        ref={nameField}
        name="name"
        maxLength={24}
        autoComplete="given-name"
        placeholder="Ej.: Álex"
        value={profile.name}
        onChange={event => change({ name: event.target.value })}
      />
      <div className="signup-pins">
        <PinField label="PIN de 4 dígitos" value={profile.pin} onChange={pin => change({ pin })} />
        <PinField
          label="Repite el PIN"
          value={profile.repeated}
          onChange={repeated => change({ repeated })}
        />
      </div>

      <section className="signup-club">
        <button
          type="button"
          aria-expanded={profile.withClub}
          onClick={() => change({ withClub: !profile.withClub })}
        >
          <span>
            <b>Personalizar con tu club o equipo</b>
            <small>Opcional · nombre, escudo y color</small>
          </span>
          <Icon k="cd" z={20} />
        </button>
        {profile.withClub && (
          <div>
            <TextField
              label="Nombre del club o equipo"
              maxLength={40}
              autoComplete="off"
              placeholder="Ej.: C.D. Robledal"
              value={profile.clubName}
              onChange={event => change({ clubName: event.target.value })}
            />
            <Suspense>
              <CrestField
                crest={profile.crest}
                onChange={crest => change({ crest })}
                onError={task.setError}
              />
            </Suspense>
            <SwitchRow
              titulo="Completar los datos del club ahora"
              sub="5 pasos más, todos opcionales"
              on={profile.setup}
              onClick={() => change({ setup: !profile.setup })}
            />
          </div>
        )}
      </section>

      <CheckBox checked={profile.remember} onChange={remember => change({ remember })}>
        Recordarme en este dispositivo
      </CheckBox>
      <ErrorLine>{task.error}</ErrorLine>
      <div className="signup-end">
        <Button type="button" disabled={task.busy} onClick={onBack}>
          Atrás
        </Button>
        <Button type="submit" ref={doneButton} className="auth-submit" disabled={task.busy}>
          {task.busy ? 'Creando…' : profile.withClub && profile.setup ? 'Siguiente' : 'Crear y entrar'}
        </Button>
      </div>
    </form>
  )
}

function firstProfileError(profile: FirstProfile): FormProblem | undefined {
  if (!profile.name.trim()) return { field: 'name', text: 'Escribe tu nombre.' }
  return newPinProblem(profile)
}

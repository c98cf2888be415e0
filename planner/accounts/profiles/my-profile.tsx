import './settings-pages.css'
import { type FormEvent, useEffect, useState } from 'react'
import { useApp } from '../../core/profile/context.ts'
import { type Profile, profilePalette } from '../../core/profile/profile.ts'
import { firstLetters, isViewer, ROLE_LABELS, roleOf } from '../../core/profile/roles.ts'
import { messageOf, type Task, useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ErrorLine, TextField } from '../../shell/controls/field.tsx'
import { CollapsibleSection } from '../../shell/controls/section.tsx'
import { SwitchRow } from '../../shell/controls/switch.tsx'
import { ProfileAvatar } from '../../shell/pictures/profile-avatar.tsx'
import { SettingsHeader } from '../../shell/settings/settings-header.tsx'
import { opensByFinger, turnFingerprint, useFingerprintReader, verifyFingerprint } from './fingerprint.ts'
import { checkPin, isPin, newPinHash } from './pin.ts'
import { PinField } from './pin-field.tsx'
import { ColourField, PhotoField } from './profile-fields.tsx'
import { isNameTaken } from './profile-form.ts'
import { ResetMyProfileDialog } from './reset-profile.tsx'

/** How long a card shows the outcome of its button. */
const MESSAGE_MS = 6000

export function MyProfilePage() {
  const { prof } = useApp()
  const task = useTask()
  const hasReader = useFingerprintReader()
  if (!prof) return null
  return (
    <>
      <SettingsHeader t="Mi perfil" />
      <div className="settings-page">
        <LookCard profile={prof} task={task} />
        <PinCard profile={prof} task={task} />
        {hasReader && <FingerprintCard profile={prof} task={task} />}
        <ResetCard profile={prof} />
      </div>
    </>
  )
}

interface CardProps {
  profile: Profile
  /** Shared by all cards, so that only one of them saves at a time. */
  task: Task
}

function LookCard({ profile, task }: CardProps) {
  const { profs, patchSelf } = useApp()
  // Only what was changed here is saved: the administrator may change the rest meanwhile.
  const [changes, setChanges] = useState<Partial<Pick<Profile, 'name' | 'color' | 'photo'>>>({})
  const { name, color = profilePalette[0], photo } = { ...profile, ...changes }
  const { messageLine, say, fail, run } = useCard(task)
  const shownName = name.trim() || profile.name

  function change(part: typeof changes) {
    // What is changed while a photo is being read must stay.
    setChanges(changes => ({ ...changes, ...part }))
    say('')
  }

  function save(event: FormEvent) {
    event.preventDefault()
    if (!name.trim()) return fail('Escribe un nombre.')
    if (isNameTaken(name, profs, profile.id)) return fail('Ya existe un perfil con ese nombre.')
    run(
      async () => {
        await patchSelf(profile => ({ ...profile, ...changes, name: name.trim() }))
        setChanges(now => (now === changes ? {} : now))
        say('Perfil actualizado.')
      },
      failure => `No se pudo guardar${messageOf(failure)}.`,
    )
  }

  return (
    <CollapsibleSection cls="kcard" t="Nombre, foto y color">
      <form onSubmit={save}>
        <p className="account-page-muted">Cómo te ven en la pantalla de perfiles y en el avatar de arriba.</p>
        <div className="account-page-me">
          <ProfileAvatar profile={{ name: shownName, color, photo }} size={44} />
          <span className="account-page-text">
            <b>{shownName}</b>
            <small>{ROLE_LABELS[roleOf(profile)]}</small>
          </span>
        </div>
        <TextField
          label="Nombre"
          maxLength={24}
          autoComplete="off"
          value={name}
          onChange={event => change({ name: event.target.value })}
        />
        <PhotoField
          photo={photo}
          color={color}
          initials={firstLetters(shownName)}
          onChange={photo => change({ photo })}
          onError={fail}
        />
        <ColourField color={color} onChange={color => change({ color })} />
        {messageLine}
        <SaveButton task={task}>Guardar cambios</SaveButton>
      </form>
    </CollapsibleSection>
  )
}

function PinCard({ profile, task }: CardProps) {
  const { patchSelf } = useApp()
  const isCurrentPin = usePinCheck(profile)
  const [current, setCurrent] = useState('')
  const [next, setNext] = useState('')
  const [repeated, setRepeated] = useState('')
  const { messageLine, say, fail, run } = useCard(task)

  function save(event: FormEvent) {
    event.preventDefault()
    if (!isPin(current)) return fail('Escribe tu PIN actual (4 dígitos).')
    if (!isPin(next)) return fail('El PIN nuevo debe tener 4 dígitos.')
    if (next !== repeated) return fail('Los PIN nuevos no coinciden.')
    run(
      async () => {
        if (!(await isCurrentPin(current))) return fail('El PIN actual no es correcto.')
        if (next === current) return fail('El PIN nuevo es igual al actual.')
        const hash = await newPinHash(next)
        await patchSelf(profile => ({ ...profile, ...hash, pinNote: undefined }))
        for (const empty of [setCurrent, setNext, setRepeated]) empty('')
        say('PIN cambiado correctamente.')
      },
      failure => `No se pudo guardar el PIN${messageOf(failure)}.`,
    )
  }

  return (
    <CollapsibleSection cls="kcard" t="Mi PIN">
      <form onSubmit={save}>
        <p className="account-page-muted">
          Cambia el PIN de 4 dígitos con el que entras en tu perfil («{profile.name}»).
        </p>
        <PinField label="PIN actual" value={current} onChange={setCurrent} />
        <PinField label="PIN nuevo (4 dígitos)" name="PIN nuevo" value={next} onChange={setNext} />
        <PinField label="Repite el PIN nuevo" value={repeated} onChange={setRepeated} />
        {messageLine}
        <SaveButton task={task}>Guardar PIN</SaveButton>
      </form>
    </CollapsibleSection>
  )
}

/** Reads the profiles first: the administrator may have set another PIN since the page was opened. */
function usePinCheck({ id }: Profile) {
  const { reloadProfiles } = useApp()
  return async (pin: string) => {
    const profile = (await reloadProfiles()).find(other => other.id === id)
    return !!profile && checkPin(pin, profile)
  }
}

function FingerprintCard({ profile, task }: CardProps) {
  const { patchSelf } = useApp()
  const isCurrentPin = usePinCheck(profile)
  const isOn = opensByFinger(profile)
  const [asksPin, setAsksPin] = useState(false)
  const [pin, setPin] = useState('')
  const { messageLine, say, fail, run } = useCard(task)

  function turn(on: boolean) {
    run(
      async () => {
        if (on && !(await isCurrentPin(pin))) return fail('El PIN no es correcto.')
        if (on && !(await verifyFingerprint('Activar huella', 'Comprueba que funciona')))
          return fail('No se ha activado: la huella no se ha podido comprobar.')
        await turnFingerprint(on, patchSelf)
        setAsksPin(false)
        setPin('')
        say(on ? 'Huella activada.' : 'Huella desactivada.')
      },
      failure => `No se pudo guardar${messageOf(failure)}.`,
    )
  }

  return (
    <CollapsibleSection cls="kcard" t="Desbloqueo con huella">
      <p className="account-page-muted">
        Entra con la huella del móvil. Si falla o la cancelas, se pide el PIN de siempre.
      </p>
      <SwitchRow
        titulo="Desbloquear con huella"
        sub={isOn ? 'Activado en este perfil' : 'Desactivado'}
        on={isOn}
        disabled={task.busy}
        onClick={() => {
          say('')
          setPin('')
          if (isOn) turn(false)
          else setAsksPin(!asksPin)
        }}
      />
      {asksPin && !isOn && (
        <form
          onSubmit={event => {
            event.preventDefault()
            if (isPin(pin)) turn(true)
            else fail('Escribe tu PIN (4 dígitos).')
          }}
        >
          <PinField
            label="Escribe tu PIN para activarla"
            name="PIN para activar la huella"
            value={pin}
            onChange={setPin}
          />
          <SaveButton task={task}>Activar</SaveButton>
        </form>
      )}
      {messageLine}
    </CollapsibleSection>
  )
}

function ResetCard({ profile }: { profile: Profile }) {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <CollapsibleSection cls="kcard" t="Reiniciar mi perfil">
      <p className="account-page-muted">
        {isViewer(profile)
          ? 'Borra tus favoritos, notas, colores y ajustes personales.'
          : 'Borra todos tus entrenamientos, ejercicios, favoritos, papelera y ajustes personales.'}{' '}
        Solo se conservan tu nombre, PIN y rol. No se puede deshacer.
      </p>
      <div className="account-page-buttons">
        <Button tipo="contorno" peligro onClick={() => setIsOpen(true)}>
          Reiniciar mi perfil
        </Button>
      </div>
      {isOpen && <ResetMyProfileDialog onClose={() => setIsOpen(false)} />}
    </CollapsibleSection>
  )
}

function SaveButton({ task, children }: { task: Task; children: string }) {
  return (
    <div className="account-page-buttons">
      <Button type="submit" tipo="contorno" disabled={task.busy}>
        {children}
      </Button>
    </div>
  )
}

const NOTHING = { text: '', isFailure: false }

/** A card shows the outcome of its button for a while, in a line of its own. */
function useCard(task: Task) {
  const [message, setMessage] = useState(NOTHING)
  const { text, isFailure } = message
  const say = (text: string) => setMessage({ text, isFailure: false })
  const fail = (text: string) => setMessage({ text, isFailure: true })
  useEffect(() => {
    if (message === NOTHING) return
    const timer = setTimeout(setMessage, MESSAGE_MS, NOTHING)
    return () => clearTimeout(timer)
  }, [message])
  return {
    say,
    fail,
    messageLine: (
      <>
        <p className="account-page-said" role="status">
          {!isFailure && text}
        </p>
        <ErrorLine>{isFailure && text}</ErrorLine>
      </>
    ),
    run: (work: () => Promise<void>, textOf: (failure: unknown) => string) =>
      task.run(work, failure => {
        fail(textOf(failure))
        // The card shows the failure itself, so the task that all cards share gets no text.
        return ''
      }),
  }
}

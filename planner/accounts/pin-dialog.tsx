import './pin-dialog.css'
import { Fingerprint } from 'lucide'
import { useEffect, useRef, useState } from 'react'
import { type DialogRequest, useApp } from '../core/app/context.ts'
import { Button } from '../shell/button.tsx'
import { SvgIcon } from '../shell/icons.tsx'
import { Modal } from '../shell/modal.tsx'
import { useLatest } from '../shell/use-latest.ts'
import { markFingerprintOffer, useFingerprintReader, verifyFingerprint } from './fingerprint.ts'
import { checkPin } from './pin.ts'
import { PinPad } from './pin-pad.tsx'
import { ProfileAvatar } from './profile-avatar.tsx'

/** The dots turn green before the dialog goes on. */
const RIGHT_MS = 650

type PinRequest = Extract<DialogRequest, { k: 'ppin' }>

/** Asks for a profile's PIN or fingerprint: to enter it, or to let somebody do what only the administrator may. */
export function PinDialog({ request }: { request: PinRequest }) {
  const { profs, enterProfile, saveProfiles, setWel, setDlg } = useApp()
  const profile = profs.find(({ id }) => id === request.pid) ?? { id: '', name: '', admin: false }
  const enters = request.purpose === 'enter'
  const [digits, setDigits] = useState('')
  const [message, setMessage] = useState('')
  const [wrong, setWrong] = useState(0)
  const [right, setRight] = useState(false)
  const [byFinger, setByFinger] = useState(enters && !!profile.bio)
  const hasReader = useFingerprintReader()
  /** Asked for the fingerprint although the profile has it off. */
  const wantsFinger = useRef(false)
  /** A right PIN or fingerprint is being acted on: whichever comes second is ignored. */
  const busy = useRef(false)
  const isOpen = useRef(true)

  const readAtOnce = useLatest(() => {
    if (enters && profile.bio) readFinger()
  })
  useEffect(() => {
    isOpen.current = true
    if (hasReader !== undefined) readAtOnce.current()
    return () => {
      isOpen.current = false
    }
  }, [hasReader, readAtOnce])

  async function readFinger() {
    setByFinger(true)
    const verified = await verifyFingerprint(`Entrar como ${profile.name}`, 'O usa tu PIN')
    if (!isOpen.current || busy.current) return
    if (!verified) return setByFinger(false)
    busy.current = true
    succeed()
  }

  function askForFinger() {
    if (profile.bio) return readFinger()
    wantsFinger.current = true
    setMessage('Pon tu PIN y después podrás activar la huella')
  }

  async function check(pin: string) {
    if (busy.current) return
    busy.current = true
    if (await checkPin(pin, profile)) return succeed()
    busy.current = false
    setWrong(times => times + 1)
    setMessage('PIN incorrecto')
    setDigits('')
  }

  async function succeed() {
    setMessage('')
    setRight(true)
    await new Promise(resolve => setTimeout(resolve, RIGHT_MS))
    if (request.purpose === 'adm') return goOn(request)
    if (wantsFinger.current && !profile.bio) markFingerprintOffer()
    // Whoever changed the PIN has been told about by now.
    const told = { ...profile, pinNote: undefined }
    if (profile.pinNote)
      saveProfiles(profs.map(other => (other.id === profile.id ? told : other))).catch(() => {})
    await enterProfile(profile.pinNote ? told : profile)
  }

  function goOn({ next, pid2 }: Extract<PinRequest, { purpose: 'adm' }>) {
    setWel(next === 'manage' ? { adm: true, manage: true } : { adm: true })
    if (next === 'add') setDlg({ k: 'pform', mode: 'new' })
    else if (next === 'edit' && pid2) setDlg({ k: 'pform', mode: 'edit', pid: pid2 })
    else if (next === 'del' && pid2) setDlg({ k: 'pdel', pid: pid2 })
    else setDlg(undefined)
  }

  const close = () => setDlg(undefined)
  if (byFinger)
    return (
      <Modal cls="pind" onClose={close}>
        <ProfileAvatar profile={profile} size={72} />
        <h3>{profile.name}</h3>
        <p role="status">{right ? 'Listo' : 'Desbloqueando con huella…'}</p>
        <SvgIcon d={Fingerprint} size={48} />
      </Modal>
    )
  return (
    <Modal cls="pind" onClose={close}>
      <ProfileAvatar profile={profile} size={64} />
      <h3>{enters ? profile.name : 'PIN del administrador'}</h3>
      {enters && profile.pinNote && (
        <p className="pind-note">
          <b>El administrador ha cambiado tu PIN.</b> Usa el PIN nuevo que te haya indicado.
        </p>
      )}
      <p>{enters ? 'Introduce tu PIN de 4 dígitos' : `Introduce el PIN de ${profile.name} para continuar`}</p>
      <PinPad
        digits={digits}
        onDigits={setDigits}
        onFull={check}
        wrong={wrong}
        right={right}
        message={message}
        onCancel={close}
      />
      {enters && hasReader && (
        <Button tipo="contorno" onClick={askForFinger}>
          <SvgIcon d={Fingerprint} size={22} />
          Desbloquear con huella
        </Button>
      )}
    </Modal>
  )
}

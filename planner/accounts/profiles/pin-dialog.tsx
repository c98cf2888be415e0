import './pin-dialog.css'
import { Fingerprint } from 'lucide'
import { useEffect } from 'react'
import { type DialogRequest, useApp } from '../../core/profile/context.ts'
import type { Profile } from '../../core/profile/profile.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { SvgIcon } from '../../shell/pictures/icons.tsx'
import { ProfileAvatar } from '../../shell/pictures/profile-avatar.tsx'
import { FingerprintButton, PinPad } from './pin-pad.tsx'
import { useUnlock } from './use-unlock.ts'

/** How long the dots stay green before the dialog goes on. */
const RIGHT_MS = 650

type PinRequest = Extract<DialogRequest, { k: 'ppin' }>

/** Asks for a profile's PIN or fingerprint to enter it. */
export function EnterDialog({ pid }: { pid: string }) {
  const { profs, enterProfile, saveProfiles, setDlg } = useApp()
  const pick = (profiles: readonly Profile[]) => profiles.find(({ id }) => id === pid)
  const profile = pick(profs) ?? { id: '', name: '', admin: false }
  const { name, pinNote } = profile
  const { pad, waitsForFinger, right, hasReader, askForFinger } = useUnlock(pick, {
    title: `Entrar como ${name}`,
    subtitle: 'O usa tu PIN',
    onRight: () => setTimeout(enter, RIGHT_MS),
  })

  function enter() {
    if (!pinNote) return enterProfile(profile)
    // This dialog has shown the note about the changed PIN: it isn't needed again.
    const withoutNote = { ...profile, pinNote: undefined }
    saveProfiles(profs.map(other => (other.id === pid ? withoutNote : other))).catch(() => {})
    enterProfile(withoutNote)
  }

  const close = () => setDlg(undefined)
  if (waitsForFinger)
    return (
      <Modal cls="pin-dialog" onClose={close}>
        <ProfileAvatar profile={profile} size={72} />
        <h3>{name}</h3>
        <p role="status">{right ? 'Listo' : 'Desbloqueando con huella…'}</p>
        <SvgIcon d={Fingerprint} size={48} />
      </Modal>
    )
  return (
    <Modal cls={pinNote ? 'pin-dialog with-note' : 'pin-dialog'} onClose={close}>
      <ProfileAvatar profile={profile} size={64} />
      <h3>{name}</h3>
      {pinNote && (
        <p className="pin-dialog-note">
          <b>El administrador ha cambiado tu PIN.</b>
          <br />
          Usa el PIN nuevo que te haya indicado.
        </p>
      )}
      <p>Introduce tu PIN de 4 dígitos</p>
      <PinPad {...pad} onCancel={close} />
      {hasReader && <FingerprintButton onClick={askForFinger} />}
    </Modal>
  )
}

/** Asks for the administrator's PIN, and goes on with what needed it. */
export function AdminPinDialog({ request }: { request: Extract<PinRequest, { purpose: 'adm' }> }) {
  const { profs, setWel, setDlg } = useApp()
  const { pid, next, pid2 } = request
  // If somebody else has become the administrator meanwhile, this PIN opens nothing. Fingerprints aren't accepted here.
  const pick = (profiles: readonly Profile[]) => {
    const admin = profiles.find(({ id, admin }) => admin && id === pid)
    return admin && { ...admin, bio: undefined }
  }
  const admin = pick(profs) ?? { id: '', name: '', admin: true }
  const { pad, right } = useUnlock(pick, { title: '', subtitle: '', onRight() {} })
  const latest = useLatest(goOn)
  useEffect(() => {
    if (!right) return
    const timer = setTimeout(() => latest.current(), RIGHT_MS)
    // If another profile becomes the administrator during this pause, the dialog closes: nothing may follow then.
    return () => clearTimeout(timer)
  }, [right, latest])

  function goOn() {
    setWel(next === 'manage' ? { unlocked: true, manage: true } : { unlocked: true })
    if (next === 'add') setDlg({ k: 'pform', mode: 'new' })
    else if (next === 'edit' && pid2) setDlg({ k: 'pform', mode: 'edit', pid: pid2 })
    else if (next === 'del' && pid2) setDlg({ k: 'pdel', pid: pid2 })
    else setDlg(undefined)
  }

  const close = () => setDlg(undefined)
  return (
    <Modal cls="pin-dialog" onClose={close}>
      <ProfileAvatar profile={admin} size={64} />
      <h3>PIN del administrador</h3>
      <p>Introduce el PIN de {admin.name} para continuar</p>
      <PinPad {...pad} onCancel={close} />
    </Modal>
  )
}

import { useEffect, useState } from 'react'
import { useApp } from '../../core/profile/context.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { popOutcome } from '../../shell/dialogs/toast.ts'
import { opensByFinger, takeFingerprintOffer, turnFingerprint, verifyFingerprint } from './fingerprint.ts'

/** Offers to turn on the fingerprint to a user who wanted to enter with it, but had to type the PIN. */
export function FingerprintOfferDialog() {
  const { prof, locked, dlg, wel, patchSelf } = useApp()
  /** The profile that asked for the fingerprint: the next one to enter must not get the offer. */
  const [offeredTo, setOfferedTo] = useState<string>()
  const [busy, setBusy] = useState(false)
  // Not while another profile is being entered: until that is done, `prof` is the previous one.
  const mayOffer = !!prof && !wel.busy && !opensByFinger(prof) && !locked && !dlg
  useEffect(() => {
    if (mayOffer && takeFingerprintOffer()) setOfferedTo(prof.id)
  })
  if (!prof || prof.id !== offeredTo) return null

  const close = () => setOfferedTo(undefined)
  async function turnOn() {
    setBusy(true)
    popOutcome(await tryTurningOn(), 'Desbloqueo con huella activado')
    setBusy(false)
    close()
  }
  /** Returns an empty text, or why it is still off. */
  async function tryTurningOn(): Promise<string> {
    if (!(await verifyFingerprint('Activar huella', 'Comprueba que funciona')))
      return 'No se ha activado: la huella no se ha podido comprobar.'
    return turnFingerprint(true, patchSelf).then(
      () => '',
      () => 'No se pudo guardar el ajuste',
    )
  }

  return (
    <ConfirmDialog
      onClose={close}
      titulo="¿Activar el desbloqueo con huella?"
      texto={`La próxima vez podrás entrar como ${prof.name} con tu huella. El PIN seguirá funcionando como respaldo.`}
      botones={
        <Button tipo="acento" disabled={busy} onClick={turnOn}>
          Activar
        </Button>
      }
      segunda={<Button onClick={close}>Ahora no</Button>}
    />
  )
}

import { useEffect, useState } from 'react'
import { native } from '../../../common/native.ts'

/** The phone's fingerprint unlock: the native shell on Android has it, everything else answers no. */
const reader = native?.platform === 'android' ? native.fingerprint : undefined

function fingerprintAvailable(): Promise<boolean> {
  return answered(reader?.disponible())
}

export function verifyFingerprint(titulo = 'Desbloquear VELMAR Norba', subtitulo = ''): Promise<boolean> {
  return answered(reader?.verificar({ titulo, subtitulo }))
}

async function answered(reply: Promise<{ ok: boolean }> | undefined): Promise<boolean> {
  try {
    return (await reply)?.ok === true
  } catch {
    return false
  }
}

/** Whether this device reads fingerprints; nothing until it has answered. */
export function useFingerprintReader(): boolean | undefined {
  const [available, setAvailable] = useState(reader ? undefined : false)
  useEffect(() => {
    fingerprintAvailable().then(setAvailable)
  }, [])
  return available
}

let offerPending = false

/** Somebody asked for the fingerprint without having turned it on, and has now given the PIN. */
export function markFingerprintOffer(): void {
  offerPending = true
}

export function takeFingerprintOffer(): boolean {
  const pending = offerPending
  offerPending = false
  return pending
}

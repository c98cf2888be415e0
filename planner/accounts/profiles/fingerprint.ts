import { useEffect, useState } from 'react'
import { native } from '../../../common/native.ts'
import { listOf } from '../../core/base/stored.ts'
import type { AppContext } from '../../core/profile/context.ts'
import { devicePrefsStore } from '../../core/profile/device-prefs.ts'
import type { Profile } from '../../core/profile/profile.ts'
import { authService } from '../sign-in/auth.ts'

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

/**
 * A phone says that it knows a finger, not whose that is: it opens only the profiles that have turned this on there,
 * which the device itself remembers.
 */
export function opensByFinger({ id, bio }: Pick<Profile, 'id' | 'bio'>): boolean {
  return !!bio && trustedProfiles().includes(id)
}

/** Turns it on here for whoever is in, or off on every device. */
export async function turnFingerprint(on: boolean, patchSelf: AppContext['patchSelf']): Promise<void> {
  const { id } = await patchSelf(profile => ({ ...profile, bio: on || undefined }))
  const others = trustedProfiles().filter(other => other !== id)
  devicePrefsStore.set(trustKey(), on ? [...others, id] : others)
}

/**
 * Forgets whoever has turned it off on another device: turned on again there, it says nothing of the fingers here.
 * Where nothing is remembered yet, earlier versions took any finger for a profile that had this on anywhere: it goes on
 * for whoever was in last.
 */
export function reviewFingerprints(profs: readonly Profile[], lastIn: string | undefined): void {
  const known = devicePrefsStore.get(trustKey())
  const trusted = Array.isArray(known) ? known : [lastIn]
  const still = profs.filter(({ id, bio }) => bio && trusted.includes(id))
  devicePrefsStore.set(
    trustKey(),
    still.map(({ id }) => id),
  )
}

function trustedProfiles(): readonly unknown[] {
  return listOf(devicePrefsStore.get(trustKey()))
}

function trustKey(): string {
  return `trusted-fingers-${authService.dk()}`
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

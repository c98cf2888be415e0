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
  return isOk(reader?.disponible())
}

export function verifyFingerprint(titulo = 'Desbloquear VELMAR Norba', subtitulo = ''): Promise<boolean> {
  return isOk(reader?.verificar({ titulo, subtitulo }))
}

async function isOk(reply: Promise<{ ok: boolean }> | undefined): Promise<boolean> {
  try {
    return (await reply)?.ok === true
  } catch {
    return false
  }
}

/** Whether this device reads fingerprints; `undefined` until it has answered. */
export function useFingerprintReader(): boolean | undefined {
  const [available, setAvailable] = useState(reader ? undefined : false)
  useEffect(() => {
    fingerprintAvailable().then(setAvailable)
  }, [])
  return available
}

/**
 * A phone says that it knows a finger, but not whose it is. So a finger opens only the profiles that have activated the
 * fingerprint on this very phone, which remembers them.
 */
export function opensByFinger({ id, bio }: Pick<Profile, 'id' | 'bio'>): boolean {
  return !!bio && trustedProfiles().includes(id)
}

/** For the profile in use: turns the fingerprint on for this device only, or off for all devices. */
export async function turnFingerprint(on: boolean, patchSelf: AppContext['patchSelf']): Promise<void> {
  const { id } = await patchSelf(profile => ({ ...profile, bio: on || undefined }))
  const others = trustedProfiles().filter(other => other !== id)
  devicePrefsStore.set(trustKey(), on ? [...others, id] : others)
}

/**
 * Forgets the profiles whose fingerprint was turned off on another device: if it is turned on again on that device, it must
 * not open them on this one. After an update from a version that remembered no profiles, only the last one used keeps it.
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

/** Call this when a user who wanted to enter by fingerprint, which was off, has typed the PIN. */
export function markFingerprintOffer(): void {
  offerPending = true
}

export function takeFingerprintOffer(): boolean {
  const pending = offerPending
  offerPending = false
  return pending
}

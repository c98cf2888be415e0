import { randomText } from '../../../common/text.ts'
import type { FormProblem } from '../form-problem.ts'
import { sha256 } from './sha256.ts'

/** A profile's 4-digit PIN, kept as a salted hash. */
interface PinHash {
  readonly salt: string
  readonly pin: string
}

/** Counts the wrong PINs while the lock screen shows. */
interface PinAttempts {
  /** Since the last pause. */
  readonly fails: number
  /** Nothing is checked before this instant. */
  readonly until: number
}

const PIN_LOCKOUT_MS = 30_000
const FAILS_TO_LOCK = 5

export function isPin(text: string): boolean {
  return /^[0-9]{4}$/.test(text)
}

/** Why a form's new PIN isn't accepted. */
export function newPinProblem({ pin, repeated }: { pin: string; repeated: string }): FormProblem | undefined {
  if (!isPin(pin)) return { field: 'pin', text: 'El PIN debe tener 4 dígitos.' }
  return pin === repeated ? undefined : { field: 'pin', text: 'Los PIN no coinciden.' }
}

export async function newPinHash(pin: string): Promise<PinHash> {
  const salt = randomText(8)
  return { salt, pin: await sha256(`${salt}:${pin}`) }
}

export async function checkPin(pin: string, profile: Partial<PinHash>): Promise<boolean> {
  const { pin: stored, salt = '' } = profile
  if (!stored) return false
  const salted = `${salt}:${pin}`
  return stored === (await sha256(salted)) || stored === legacyHash(salted)
}

/** Every fifth wrong PIN begins a pause. */
export function registerPinFailure(attempts: PinAttempts, now = Date.now()): PinAttempts {
  const fails = attempts.fails + 1
  return fails < FAILS_TO_LOCK ? { ...attempts, fails } : { fails: 0, until: now + PIN_LOCKOUT_MS }
}

/** The hash that earlier versions of the app stored. Such a PIN still opens its profile until it is changed. */
function legacyHash(text: string): string {
  let hash = 5381
  for (let i = 0; i < text.length; i++) hash = (Math.imul(hash, 33) + text.charCodeAt(i)) | 0
  return `f${hash}`
}

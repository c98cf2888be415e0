/** How good a new password is: which requirements it meets, and how strong it is. */
interface PasswordStrength {
  readonly len: boolean
  readonly letter: boolean
  readonly num: boolean
  /** It has all three. */
  readonly ok: boolean
  /** 0 to 4 segments of the meter. */
  readonly seg: number
  readonly lab: string
}

const LABELS = ['', 'Muy débil', 'Débil', 'Aceptable', 'Segura']

export function passwordStrength(password: string): PasswordStrength {
  const len = password.length >= 8
  const letter = /[a-záéíóúüñ]/i.test(password)
  const num = /[0-9]/.test(password)
  const met = Number(len) + Number(letter) + Number(num)
  const ok = met === 3
  const mixed = /[a-z]/.test(password) && /[A-Z]/.test(password) && /[^a-z0-9]/i.test(password)
  const bonus = ok && (password.length >= 12 || mixed) ? 1 : 0
  const seg = password ? Math.max(1, met + bonus) : 0
  return { len, letter, num, ok, seg, lab: LABELS[seg]! }
}

export const KEEPER_COACH = 'Entrenador de porteros'
export const OTHER_ROLE = 'Otro'

export const STAFF_ROLES = [
  KEEPER_COACH,
  'Primer entrenador',
  'Segundo entrenador',
  'Preparador físico',
  'Delegado',
  'Fisioterapeuta',
  'Coordinador',
  OTHER_ROLE,
] as const

/** The first letters of the first and the last word. */
export function initialsOf(name: string): string {
  const words = name.trim().split(/\s+/)
  const letters = [words[0], words.length > 1 && words.at(-1)].map(word => word && [...word][0])
  return letters.filter(Boolean).join('').toUpperCase() || '?'
}

/** Whether the role was typed, not chosen from `STAFF_ROLES`. */
export function isCustomRole({ r }: { readonly r: string }): boolean {
  return r !== '' && !STAFF_ROLES.some(role => role === r)
}

export function phoneLink(phone: string): string {
  return `tel:${phone.replace(/[^\d+]/g, '')}`
}

/** The address is encoded: otherwise it could add recipients and a text to the e-mail ("?bcc="). */
export function mailLink(address: string): string {
  return `mailto:${encodeURIComponent(address.trim()).replace('%40', '@')}`
}

export const STAFF_ROLES = [
  'Entrenador de porteros',
  'Primer entrenador',
  'Segundo entrenador',
  'Preparador físico',
  'Delegado',
  'Fisioterapeuta',
  'Coordinador',
  'Otro',
] as const

/** The first letters of the first and the last word. */
export function initialsOf(name: string): string {
  const words = name.trim().split(/\s+/)
  const letters = [words[0], words.length > 1 && words.at(-1)].map(word => word && [...word][0])
  return letters.filter(Boolean).join('').toUpperCase() || '?'
}

/** A role that people wrote themselves; `ro` marks one that they are about to write. */
export function isCustomRole({ r, ro }: { readonly r: string; readonly ro?: boolean }): boolean {
  return !!ro || (r !== '' && !STAFF_ROLES.some(role => role === r))
}

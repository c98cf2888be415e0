import { foldText, startOfText } from '../../../common/text.ts'

/** The name, followed by " (2)", " (3)", … if another item already has it. The item with the id `except` doesn't count. */
export function uniqueName(
  name: string,
  items: readonly { readonly id: string; readonly name: string }[],
  except = '',
): string {
  const taken = new Set(items.filter(item => item.id !== except).map(item => foldText(item.name)))
  return numberedName(name, candidate => taken.has(foldText(candidate)))
}

/**
 * Gives a name that is taken the first free number, in place of its own: "Rondo (2)" becomes "Rondo (3)". A year isn't
 * replaced: "Torneo (2025)" becomes "Torneo (2025) (2)".
 */
export function numberedName(
  name: string,
  isTaken: (name: string) => boolean,
  maxLength = Number.POSITIVE_INFINITY,
): string {
  const wanted = startOfText(name.trim(), maxLength).trimEnd()
  if (!wanted || !isTaken(wanted)) return wanted
  const base = wanted.replace(/\s*\(\d{1,3}\)\s*$/, '').trim() || wanted
  for (let number = 2; ; number++) {
    const suffix = ` (${number})`
    const candidate = startOfText(base, maxLength - suffix.length).trimEnd() + suffix
    if (!isTaken(candidate)) return candidate
  }
}

/** A text as part of a document's id, which can't hold every character. */
export function idText(text: string): string {
  return text.replace(/[/.#$[\]]/g, '_')
}

/** A number with its noun: "1 día", "3 días". */
export function counted(count: number, one: string, several: string): string {
  return `${count} ${count === 1 ? one : several}`
}

/** Whether people would take both for the same name: case and accents don't count. */
export function sameName(a: string, b: string): boolean {
  return foldText(a) === foldText(b)
}

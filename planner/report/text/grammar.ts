import type { MaterialWords } from './material-words.ts'

const numberWords = ['un', 'dos', 'tres', 'cuatro', 'cinco', 'seis', 'siete', 'ocho', 'nueve', 'diez']

const feminineNouns =
  /^(?:valla|pica|escalera|bolsa|mini|portería|red|barrera|pared|pelota|luz|cuerda|banda|colchoneta|caída|salida|recogida|parada)/

export function numberWord(count: number): string {
  return numberWords[count - 1] ?? String(count)
}

/** "el cono", "la última valla": of an adjective only what both genders have. */
export function definiteNoun(noun: string, adjective = ''): string {
  const isFeminine = feminineNouns.test(noun)
  const before = adjective && ` ${adjective}${isFeminine ? 'a' : 'o'}`
  return `${isFeminine ? 'la' : 'el'}${before} ${noun}`
}

export function indefiniteNoun(noun: string): string {
  return `${feminineNouns.test(noun) ? 'una' : 'un'} ${noun}`
}

/** "una valla", "tres conos". */
export function countedNoun(count: number, { singular, plural }: MaterialWords): string {
  return count === 1 ? indefiniteNoun(singular) : `${numberWord(count)} ${plural}`
}

/** "otra", "otros dos", where one of the kind was told before. */
export function another(count: number, { singular }: MaterialWords): string {
  const other = feminineNouns.test(singular) ? 'otra' : 'otro'
  return count === 1 ? other : `${other}s ${numberWord(count)}`
}

/** "otra valla", "otros dos conos". */
export function anotherNoun(count: number, words: MaterialWords): string {
  return `${another(count, words)} ${count === 1 ? words.singular : words.plural}`
}

/** "5 m", "5,5 m". */
export function metresText(length: number): string {
  return `${String(Math.round(length * 10) / 10).replace('.', ',')} m`
}

/** "A, B y C". */
export function joinList(items: readonly string[]): string {
  return items.length > 1 ? `${items.slice(0, -1).join(', ')} y ${items.at(-1)}` : (items[0] ?? '')
}

/** Joins the parts that say something. */
export function joinFilled(parts: readonly (string | false | undefined)[], separator = ' '): string {
  return parts.filter(Boolean).join(separator)
}

/** "a el" becomes "al", "de el" becomes "del". */
export function contractArticles(text: string): string {
  return text.replace(/(?<!\p{L})([Aa]|[Dd]e) el /gu, '$1l ')
}

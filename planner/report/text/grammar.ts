import type { MaterialWords } from './material-words.ts'

const numberWords = ['un', 'dos', 'tres', 'cuatro', 'cinco', 'seis', 'siete', 'ocho', 'nueve', 'diez']

const feminineNouns =
  /^(?:valla|pica|escalera|bolsa|mini|portería|red|barrera|pared|pelota|luz|cuerda|banda|colchoneta|caída|salida|recogida|parada)/

export function numberWord(count: number): string {
  return numberWords[count - 1] ?? String(count)
}

export function definiteNoun(noun: string): string {
  return `${feminineNouns.test(noun) ? 'la' : 'el'} ${noun}`
}

export function indefiniteNoun(noun: string): string {
  return `${feminineNouns.test(noun) ? 'una' : 'un'} ${noun}`
}

/** "una valla", "tres conos". */
export function countedNoun(count: number, { singular, plural }: MaterialWords): string {
  return count === 1 ? indefiniteNoun(singular) : `${numberWord(count)} ${plural}`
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

/** "a el" becomes "al", "de el" becomes "del", and "y Iker" "e Iker". */
export function contractArticles(text: string): string {
  return text.replace(/(?<!\p{L})([Aa]|[Dd]e) el /gu, '$1l ').replace(/ y (?=[Hh]?[IÍií][^aeouAEOU])/g, ' e ')
}

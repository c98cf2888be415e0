const numberWords = ['un', 'dos', 'tres', 'cuatro', 'cinco', 'seis', 'siete', 'ocho', 'nueve', 'diez']

/** With its article, which tells the gender: "una valla". */
export type Noun = `${'un' | 'una'} ${string}`

export interface Countable {
  readonly singular: Noun
  readonly plural: string
}

export function numberWord(count: number): string {
  return numberWords[count - 1] ?? String(count)
}

export function bareNoun(noun: Noun): string {
  return noun.slice(noun.indexOf(' ') + 1)
}

export function definiteNoun(noun: Noun): string {
  return `${noun.startsWith('una ') ? 'la' : 'el'} ${bareNoun(noun)}`
}

/** "una valla", "tres conos". */
export function countedNoun(count: number, { singular, plural }: Countable): string {
  return count === 1 ? singular : `${numberWord(count)} ${plural}`
}

/** "5 m", "5,5 m". */
export function metresText(length: number): string {
  return `${String(Math.round(length * 10) / 10).replace('.', ',')} m`
}

/** "A, B y C". */
export function joinList(items: readonly string[]): string {
  return items.length > 1 ? `${items.slice(0, -1).join(', ')} y ${items.at(-1)}` : (items[0] ?? '')
}

/** Joins the parts that aren't empty. */
export function joinFilled(parts: readonly (string | false | undefined)[], separator = ' '): string {
  return parts.filter(Boolean).join(separator)
}

/** "a el" becomes "al", "de el" becomes "del", and "y Iker" "e Iker". */
export function contractArticles(text: string): string {
  return text.replace(/(?<!\p{L})([Aa]|[Dd]e) el /gu, '$1l ').replace(/ y (?=[Hh]?[IÍií][^aeouAEOU])/g, ' e ')
}

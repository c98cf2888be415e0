/** The standard font prints Windows-1252: Latin-1 and these. */
const UNPRINTABLE = /[^\n -~¡-¬®-ÿ€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]/gu

const STAND_INS: readonly (readonly [RegExp, string])[] = [
  [/[\t\p{Zs}]/u, ' '],
  [/[\p{Pd}−]/u, '-'],
  [/→/, '->'],
  [/←/, '<-'],
  [/≥/, '>='],
  [/≤/, '<='],
]

/** The text as the standard font can print it: a single other character would garble its whole line. */
export function latin1Only(text: string): string {
  return text.normalize('NFC').replace(UNPRINTABLE, standIn)
}

function standIn(character: string): string {
  const known = STAND_INS.find(([pattern]) => pattern.test(character))
  if (known) return known[1]
  const withoutAccent = character.normalize('NFD')[0]!
  return /[a-z]/i.test(withoutAccent) ? withoutAccent : (STROKED.get(character) ?? '')
}

/** Letters whose mark is no separate accent. */
const STROKED = new Map(Object.entries({ Ł: 'L', ł: 'l', Đ: 'D', đ: 'd', ı: 'i' }))

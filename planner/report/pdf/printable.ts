/** The standard font prints Windows-1252: Latin-1 and these. */
const UNPRINTABLE = /[^\n -~¡-¬®-ÿ€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]/gu

/** What people type or paste from elsewhere, and how it reads in the characters that there are. */
const STAND_INS: readonly (readonly [RegExp, string])[] = [
  [/[\t\p{Zs}]/u, ' '],
  [/[\v\u2028\u2029]/, '\n'],
  [/[\p{Pd}−⁃]/u, '-'],
  [/[′‵ʹʼʻ‛＇]/, "'"],
  [/[″‶ʺ‟＂]/, '"'],
  [/[●○◦∙⋅▪▫■□◆◇▶►▸‣➢➤⚫⚪]/, '•'],
  [/[→⇒⟶➔➜➝➞➡]/, '->'],
  [/[←⇐⟵⬅]/, '<-'],
  [/[↔⇔⟷]/, '<->'],
  [/[≥⩾]/, '>='],
  [/[≤⩽]/, '<='],
  [/[≈≃∼～]/, '~'],
  [/≠/, '=/='],
  [/[⁄∕]/, '/'],
  [/ẞ/, 'SS'],
  [/Ł/, 'L'],
  [/ł/, 'l'],
  [/Đ/, 'D'],
  [/đ/, 'd'],
  [/ı/, 'i'],
]

/** "1⅓" and "10⁶" must not become "11/3" and "106". */
const NUMBER_AFTER_NUMBER = /(?<=\d)(?![¹²³¼½¾])(?=\p{No})/gu

/** The text as the standard font can print it: a single other character would garble its whole line. */
export function latin1Only(text: string): string {
  return text.normalize('NFC').replace(NUMBER_AFTER_NUMBER, ' ').replace(UNPRINTABLE, standIn)
}

/** Without a stand-in of its own, a character is what it is made of: "ﬁ" is "fi", and "Č" a C with a mark that goes. */
function standIn(character: string): string {
  const known = STAND_INS.find(([pattern]) => pattern.test(character))
  if (known) return known[1]
  const parts = character.normalize('NFKD')
  return parts === character ? '' : parts.replace(UNPRINTABLE, standIn)
}

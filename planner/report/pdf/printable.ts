/** All characters that the PDF's standard font can't print: it has only those of Windows-1252. */
const UNPRINTABLE = /[^\n -~¡-¬®-ÿ€‚ƒ„…†‡ˆ‰Š‹ŒŽ‘’“”•–—˜™š›œžŸ]/gu

/** Characters that people type or paste but the font lacks, and what is printed in their place. */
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

/** The text with only what the standard font can print: a single character that it lacks would garble the whole line. */
export function latin1Only(text: string): string {
  return text.normalize('NFC').replace(NUMBER_AFTER_NUMBER, ' ').replace(UNPRINTABLE, standIn)
}

/** A character without a stand-in is split: "ﬁ" becomes "fi", and "Č" becomes "C", as its accent alone can't be printed. */
function standIn(character: string): string {
  const known = STAND_INS.find(([pattern]) => pattern.test(character))
  if (known) return known[1]
  const parts = character.normalize('NFKD')
  return parts === character ? '' : parts.replace(UNPRINTABLE, standIn)
}

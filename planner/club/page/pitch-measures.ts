/**
 * What a field for length and width shows: 10060 becomes "100 x 60". The separator is added with the last digit. Some phone
 * keyboards don't notice what a page adds, and would put the next digit before the last one.
 */
export function formatPitchMeasures(typed: string, previous = ''): string {
  // Whether a space or a sign follows the first number, as in "100 60" or "100x".
  const isSeparated = /^\d{2,3}\s*[^\d\s]|^\d{2,3}\s+\d|\d\s*[x×*]/i.test(typed)
  const [length, width] = isSeparated ? separatedMeasures(typed) : joinedMeasures(typed)
  if (width.length === 2) return `${length} x ${width}`
  // When the width has been deleted, the separator goes, too.
  return !width && typed.length < previous.length ? length : typed.replace(/[^\d x×*]/gi, '')
}

function separatedMeasures(typed: string): [length: string, width: string] {
  const [first = '', second] = typed.match(/\d+/g) ?? []
  return [first.slice(0, 3), second?.slice(0, 2) ?? first.slice(3, 5)]
}

/** Pitches are 20 to 199 metres long: the length has three digits if it begins with 1, else two. */
function joinedMeasures(typed: string): [length: string, width: string] {
  const digits = typed.replace(/\D/g, '')
  const end = digits.startsWith('1') ? 3 : 2
  return [digits.slice(0, end), digits.slice(end, end + 2)]
}

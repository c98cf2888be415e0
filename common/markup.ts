/**
 * Markup written as text (vector pictures, exported documents) goes through one tagged template:
 * every value is escaped unless it is itself markup.
 *
 *     svg`<text x="${x}" fill="${colour}">${name}</text>`
 */
export class Markup {
  constructor(readonly text: string) {}

  toString() {
    return this.text
  }
}

type Value = Markup | string | number | false | null | undefined
export type MarkupValue = Value | readonly Value[]

export function svg(parts: TemplateStringsArray, ...values: MarkupValue[]): Markup {
  let text = parts[0] ?? ''
  values.forEach((value, i) => {
    text += markupText(value) + parts[i + 1]
  })
  return new Markup(text)
}

/** A number as markup writes it: at most `decimals` places, never "NaN", "1e-7" or "-0". */
export function fixed(value: number, decimals = 2): string {
  // Built from whole numbers, which become text faster than fractions: a board in motion writes thousands per frame.
  const unit = 10 ** decimals
  const units = Math.round(Math.abs(value) * unit)
  if (!Number.isSafeInteger(units)) return '0'
  const whole = Math.floor(units / unit)
  const sign = value < 0 && units > 0 ? '-' : ''
  let rest = units - whole * unit
  if (!rest) return sign + whole
  let places = decimals
  while (rest % 10 === 0) {
    rest /= 10
    places--
  }
  return `${sign}${whole}.${String(rest).padStart(places, '0')}`
}

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

// XML allows no control characters but tab, line feed and carriage return; `encodeURIComponent` fails at lone surrogates.
const FORBIDDEN =
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are the characters to drop
  /[\u0000-\u0008\u000b\u000c\u000e-\u001f\ufffe\uffff]|[\ud800-\udbff](?![\udc00-\udfff])|(?<![\ud800-\udbff])[\udc00-\udfff]/g

// Most values are colours or paths, in which nothing has to be replaced: this quick test finds that out.
// biome-ignore lint/suspicious/noControlCharactersInRegex: as above
const SUSPECT = /[&<>"'\u0000-\u001f\ud800-\udfff\ufffe\uffff]/

function escapeMarkup(text: string): string {
  if (!SUSPECT.test(text)) return text
  return text.replace(FORBIDDEN, '').replace(/[&<>"']/g, found => ENTITIES[found]!)
}

function markupText(value: MarkupValue): string {
  if (value instanceof Markup) return value.text
  if (typeof value === 'number') return fixed(value, 3)
  if (typeof value === 'string') return escapeMarkup(value)
  return value ? value.map(markupText).join('') : ''
}

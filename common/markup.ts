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
    text += written(value) + parts[i + 1]
  })
  return new Markup(text)
}

/** A number as markup writes it: at most `decimals` places, never "NaN", "1e-7" or "-0". */
export function fixed(value: number, decimals = 2): string {
  if (!Number.isFinite(value)) return '0'
  const text = value.toFixed(decimals)
  const short = text.includes('.') ? text.replace(/\.?0+$/, '') : text
  return short === '-0' ? '0' : short
}

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
}

// XML knows only tab, line feed and carriage return below the blank; lone surrogates break a data address.
const FORBIDDEN =
  // biome-ignore lint/suspicious/noControlCharactersInRegex: these are the characters to drop
  /[\u0000-\u0008\u000b\u000c\u000e-\u001f\ufffe\uffff]|[\ud800-\udbff](?![\udc00-\udfff])|(?<![\ud800-\udbff])[\udc00-\udfff]/g

export function escapeMarkup(text: string): string {
  return text.replace(FORBIDDEN, '').replace(/[&<>"']/g, found => ENTITIES[found]!)
}

function written(value: MarkupValue): string {
  if (value instanceof Markup) return value.text
  if (typeof value === 'number') return fixed(value, 3)
  if (typeof value === 'string') return escapeMarkup(value)
  return value ? value.map(written).join('') : ''
}

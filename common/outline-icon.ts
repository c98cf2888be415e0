import type { IconNode } from 'lucide'
import { type Markup, svg } from './markup.ts'

/** An outline icon around any drawing in a box of 24 by 24, in the current text colour. */
export function outlineIcon(drawing: Markup, stroke = 2, className = ''): Markup {
  return svg`<svg${className && svg` class="${className}"`} viewBox="0 0 24 24" fill="none" stroke="currentColor" stroke-width="${stroke}" stroke-linecap="round" stroke-linejoin="round" aria-hidden="true">${drawing}</svg>`
}

/** The drawing of an icon of the `lucide` set. */
export function iconDrawing(parts: IconNode): Markup {
  return svg`${parts.map(([tag, attributes]) => {
    const written = Object.entries(attributes).map(([name, value]) => svg` ${name}="${value}"`)
    return svg`<${tag}${written}/>`
  })}`
}

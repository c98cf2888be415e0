import { brandMark } from '../../../common/brand.ts'
import { type Markup, svg } from '../../../common/markup.ts'

/** The app's logo on a tile, 48 units wide and high. The parameters are the colours of its parts. */
export function brandTile(tile: string, angle: string, disc: string): Markup {
  return svg`<rect width="48" height="48" rx="11" fill="${tile}"/><g transform="translate(7.7 7.7) scale(0.68)">${brandMark(angle, disc)}</g>`
}

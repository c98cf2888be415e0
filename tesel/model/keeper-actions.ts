import { type Markup, svg } from '../../common/markup.ts'
import { KEEPER_ACTIONS, KEEPER_COLOR } from './catalog.ts'
import { circlePathD } from './path-data.ts'
import { lookUp } from './records.ts'
import { type Shape, shapesToSvg } from './shapes.ts'

/** Side of the box in which the catalogue draws the glyphs. */
const BOX = 48

/** An action's glyph, `size` wide and centred on (x, y); nothing for an unknown action. */
export function keeperActionShapes(key: string, x: number, y: number, size: number, colour: string): Shape[] {
  const action = lookUp(KEEPER_ACTIONS, key)
  if (!action) return []
  const s = size / BOX
  const tf = { x: x - (BOX / 2) * s, y: y - (BOX / 2) * s, s }
  const shapes: Shape[] = [{ d: action.st, stroke: colour, w: 4, tf }]
  if (action.b) shapes.push({ d: circlePathD(...action.b), fill: colour, tf })
  return shapes
}

/** The glyph in white on a disc of the goalkeepers' colour. */
export function keeperActionBadgeShapes(key: string, x: number, y: number, r: number): Shape[] {
  return [
    { d: circlePathD(x, y, r), fill: KEEPER_COLOR },
    ...keeperActionShapes(key, x, y, 1.45 * r, '#FFFFFF'),
  ]
}

/** The glyph as an icon for the page; empty for an unknown action. */
export function keeperActionIconSvg(key: string, size: number, colour = 'currentColor'): Markup {
  const glyph = keeperActionShapes(key, BOX / 2, BOX / 2, BOX, colour)
  if (!glyph.length) return svg``
  return svg`<svg viewBox="0 0 ${BOX} ${BOX}" width="${size}" height="${size}" aria-hidden="true">${shapesToSvg(glyph)}</svg>`
}

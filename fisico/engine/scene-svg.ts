import { type Markup, svg } from '../../common/markup.ts'
import { extrasSvg } from './annotations-svg.ts'
import { entryOf, rOf, V } from './catalogue.ts'
import { type Colours, FIXED, PAGE, SELC, SNAPC } from './colours.ts'
import { fig } from './figure-svg.ts'
import { itemPos, twoGeom, twoOn } from './holds.ts'
import type { Look } from './look.ts'
import { DEGREE, type Point } from './points.ts'
import { d, line, oneDecimal, stroke } from './shapes.ts'
import type { FigureArrow, FigureItem, FigureSheet } from './sheet.ts'
import { FLOOR, type Joint, type Pose, type View } from './skeleton.ts'

/** The bones by which a finger can grab the whole mannequin. */
const BONES: readonly (readonly [Joint, Joint])[] = [
  ['cuello', 'cadera'],
  ['cuello', 'codoD'],
  ['codoD', 'manoD'],
  ['cuello', 'codoI'],
  ['codoI', 'manoI'],
  ['cadera', 'rodillaD'],
  ['rodillaD', 'pieD'],
  ['cadera', 'rodillaI'],
  ['rodillaI', 'pieI'],
]

/**
 * A sheet's whole picture in one pose: equipment behind, the mannequin, equipment in front, arrows, annotations. (In other
 * files, a scene is large equipment such as a bench.) The caller must also draw the arrows' head: a `marker` with the id
 * `markerId`, which is unique on the page.
 */
export function scene(...args: Parameters<typeof sceneParts>): Markup {
  return svg`${sceneParts(...args)}`
}

/** The same in pieces, so that the stage repaints only those that changed. */
export function sceneParts(
  sheet: FigureSheet,
  pose: Pose,
  colours: Colours,
  look: Look | null,
  markerId: string,
): Markup[] {
  const items = (back: boolean) =>
    sheet.items
      .filter(item => isBack(item, sheet) === back)
      .map(item => itemSvg(item, pose, colours, look, sheet.vista))
  const figure = fig(pose, sheet.vista, sheet.dir, colours, !!look)
  return [
    ...items(true),
    look ? svg`<g data-f="1">${bonesSvg(pose)}${figure}</g>` : figure,
    ...items(false),
    svg`${sheet.arrows.map(arrow => arrowSvg(arrow, colours.A, markerId, look))}`,
    extrasSvg(sheet, pose, colours, look),
  ]
}

/** The picture of a library thumbnail, with its floor line. */
export function sceneFixed(sheet: FigureSheet, pose: Pose, markerId: string): Markup {
  const [colour, width] = sheet.suelo === 'campo' ? (['#5f9e45', 5] as const) : (['#e2ded7', 3] as const)
  return svg`<defs>${marker(markerId, FIXED.A)}</defs>${line([-800, FLOOR], [1200, FLOOR], colour, width)}
${scene(sheet, pose, FIXED, null, markerId)}`
}

/** Whether an item is painted behind the mannequin: by default scenes (a bench, a goal) and what the far hand holds. */
export function isBack(item: FigureItem, sheet: FigureSheet): boolean {
  if (item.z) return item.z === 'back'
  return !!entryOf(item.t).back || (sheet.vista === 'lado' && item.att === 'manoI')
}

export function itemSvg(
  item: FigureItem,
  pose: Pose,
  colours: Colours,
  look: Look | null,
  view: View,
): Markup {
  const entry = entryOf(item.t)
  const picture = V(item.t, view)
  const chosen = look?.sel?.t === 'i' && look.sel.id === item.id
  const [size, flip] = [item.s ?? 1, item.fx ?? 1]
  const [x, y] = itemPos(item, pose)
  const held = twoOn(item, pose) ? twoGeom(item, pose) : undefined
  const turn = held?.r ?? (item.r ?? 0) + (entry.follow && item.att ? lean(pose) : 0)

  const paint = look?.hot === item.id ? SNAPC : chosen && item.esc ? SELC : colours
  const drawing = picture.d(paint, item)
  const touch =
    look &&
    !item.esc &&
    svg`<g class="hitc">${drawing}</g>${rOf(item, view) < 14 && svg`<circle r="14" fill="transparent"/>`}`
  return svg`<g transform="translate(${oneDecimal(x)} ${oneDecimal(y)}) rotate(${turn}) scale(${size * flip * (held?.sx ?? 1)} ${size})"${look && svg` data-i="${item.id}"`}>
${chosen && !item.esc && svg`<g class="selh">${drawing}</g>`}${drawing}${touch}</g>${bandSvg(item, pose, [x, y], view)}`
}

/** How far the trunk leans from the vertical, in degrees. */
function lean({ cadera, cuello }: Pose): number {
  return Math.atan2(cuello[0] - cadera[0], cadera[1] - cuello[1]) / DEGREE
}

/** The elastic band of some scenes, which leads from a wall or a partner to the mannequin. */
function bandSvg(item: FigureItem, pose: Pose, [x, y]: Point, view: View): Markup | undefined {
  const band = V(item.t, view).band?.(item)
  const end = band && pose[band.to]
  if (!end) return
  const size = item.s ?? 1
  const from: Point = [x + band.from[0] * size * (item.fx ?? 1), y + band.from[1] * size]
  const path = d`M${from[0]} ${from[1]}Q${(from[0] + end[0]) / 2} ${(from[1] + end[1]) / 2 + 12} ${end[0]} ${end[1]}`
  return stroke(path, '#2f9e44', 4, svg` pointer-events="none"`)
}

function arrowSvg(arrow: FigureArrow, colour: string, markerId: string, look: Look | null): Markup {
  const path = arrowD(arrow)
  const chosen = look?.sel?.t === 'a' && look.sel.id === arrow.id
  return svg`${stroke(path, colour, 4, svg`${arrow.dash && svg` stroke-dasharray="9 8"`} marker-end="url(#${markerId})"`)}
${look && stroke(path, 'transparent', 16, svg` data-a="${arrow.id}"`)}${chosen && arrowHandles(arrow)}`
}

function arrowHandles(arrow: FigureArrow): Markup {
  const edge = svg`stroke="${PAGE.A}" stroke-width="2"`
  const [mx, my] = arrowMid(arrow)
  return svg`<circle cx="${arrow.x1}" cy="${arrow.y1}" r="13" fill="var(--accs)" ${edge} data-e="${arrow.id}:1"/>
<circle cx="${arrow.x2}" cy="${arrow.y2}" r="13" fill="var(--accs)" ${edge} data-e="${arrow.id}:2"/>
<circle cx="${oneDecimal(mx)}" cy="${oneDecimal(my)}" r="10" fill="var(--card)" ${edge} stroke-dasharray="3 3" data-e="${arrow.id}:c"/>`
}

function arrowD({ x1, y1, x2, y2, xc, yc }: FigureArrow): string {
  return xc === undefined || yc === undefined
    ? d`M${x1} ${y1}L${x2} ${y2}`
    : d`M${x1} ${y1}Q${xc} ${yc} ${x2} ${y2}`
}

/** Halfway along an arrow. */
export function arrowMid({ x1, y1, x2, y2, xc, yc }: FigureArrow): Point {
  if (xc === undefined || yc === undefined) return [(x1 + x2) / 2, (y1 + y2) / 2]
  return [0.25 * x1 + 0.5 * xc + 0.25 * x2, 0.25 * y1 + 0.5 * yc + 0.25 * y2]
}

/** The arrows' head. */
export function marker(id: string, colour: string): Markup {
  return svg`<marker id="${id}" viewBox="0 0 10 10" refX="7" refY="5" markerWidth="4" markerHeight="4" orient="auto-start-reverse"><path d="M0 0L10 5L0 10Z" fill="${colour}"/></marker>`
}

/** Invisible lines along the trunk and the limbs, wide enough to be grabbed with a finger. */
function bonesSvg(pose: Pose): (Markup | undefined)[] {
  return BONES.map(([a, b]) => {
    const [from, to] = [pose[a], pose[b]]
    return from && to && line(from, to, 'transparent', 18)
  })
}

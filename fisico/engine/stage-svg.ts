import { type Markup, svg } from '../../common/markup.ts'
import { aTap } from './angles.ts'
import { holdersOf } from './catalogue.ts'
import { GHOST, GREEN, PAGE } from './colours.ts'
import { fig } from './figure-svg.ts'
import { nearestHolder, nearTwo } from './grips.ts'
import { twoOn } from './holds.ts'
import { middle, type Point } from './points.ts'
import { handlesSvg } from './scene-handles.ts'
import { itemSvg, marker, sceneParts } from './scene-svg.ts'
import { d, disc, line, oneDecimal, stroke } from './shapes.ts'
import type { FigureItem } from './sheet.ts'
import { FLOOR, isHand, type Joint, type Pose, sideOf } from './skeleton.ts'
import type { EditorState } from './state.ts'

/** Everything on the stage but the tracing photo, in layers from back to front. */
export function stageParts(editor: EditorState, pose: Pose, grey: Pose | null): Markup[] {
  const { ex, anim, sel, drag, tEditing } = editor
  const still = anim === null
  const look = still ? { sel, hot: drag?.hot ? drag.id : null, editing: tEditing, grey } : null
  return [
    svg`<defs>${marker('ar', PAGE.A)}${PATTERNS}</defs>${gridSvg(editor)}${groundSvg(editor)}`,
    svg`${grey && ghostSvg(editor, grey)}`,
    ...sceneParts(ex, pose, PAGE, look, 'ar'),
    svg`${still && marksSvg(editor, pose)}`,
  ]
}

/** The joints that get a dot, by which they can be dragged, in painting order. */
export const HANDLES: readonly Joint[] = [
  'codoI',
  'manoI',
  'rodillaI',
  'pieI',
  'cabeza',
  'cuello',
  'codoD',
  'manoD',
  'rodillaD',
  'pieD',
  'cadera',
]

const PATTERNS = svg`<pattern id="st-grid" width="20" height="20" patternUnits="userSpaceOnUse"><path d="M0 0h0M20 0h0M0 20h0M20 20h0" stroke="${PAGE.far}" stroke-width="2.8" stroke-linecap="round"/></pattern>
<pattern id="st-grass" width="60" height="20" patternUnits="userSpaceOnUse"><rect width="30" height="20" fill="var(--grass2)"/></pattern>
<pattern id="st-hatch" width="9" height="9" patternUnits="userSpaceOnUse" patternTransform="rotate(45)"><path d="M0 0V9" stroke="var(--groundline)" stroke-width="1.2" opacity=".35"/></pattern>`

function gridSvg({ grid, view }: EditorState): Markup | false {
  return (
    grid &&
    svg`<rect x="${oneDecimal(view.x)}" y="${oneDecimal(view.y)}" width="${oneDecimal(view.w)}" height="${oneDecimal(view.h)}" fill="url(#st-grid)" pointer-events="none"/>`
  )
}

function groundSvg({ ex, view }: EditorState): Markup {
  const field = ex.suelo === 'campo'
  const fill = (colour: string) =>
    svg`<rect x="-2000" y="${FLOOR}" width="4400" height="2000" fill="${colour}" pointer-events="none"/>`
  const [edge, width] = field ? (['var(--grassline)', 4] as const) : (['var(--groundline)', 3] as const)
  const name = field ? 'Césped' : ex.suelo === 'gym' ? 'Suelo del gimnasio' : 'Suelo'
  return svg`${fill(field ? 'var(--grass)' : 'var(--ground)')}${fill(`url(#st-${field ? 'grass' : 'hatch'})`)}
${line([-2000, FLOOR], [2400, FLOOR], edge, width, svg` pointer-events="none"`)}
<text x="${oneDecimal(view.x + 10)}" y="290" font-size="13" font-weight="600" pointer-events="none" ${field ? svg`fill="#ffffff" opacity=".9"` : svg`fill="var(--groundline)"`}>${name}</text>`
}

/** The pose that isn't being edited, in grey, with the items that it holds. */
function ghostSvg({ ex }: EditorState, pose: Pose): Markup {
  const held = ex.items.filter(item => item.att).map(item => itemSvg(item, pose, GHOST, null, ex.vista))
  return svg`<g pointer-events="none">${held}${fig(pose, ex.vista, ex.dir, GHOST)}</g>`
}

/** What is drawn only for editing: points to grab, the pen's stroke, the joints on which an item hangs or can hang. */
function marksSvg(editor: EditorState, pose: Pose): Markup {
  const { sel, drag, tool, ex } = editor
  const chosen = sel?.t === 'i' ? ex.items.find(item => item.id === sel.id) : undefined
  return svg`${(sel?.t === 'fig' || tool === 'ras' || tool === 'arc') && HANDLES.map(joint => jointSvg(editor, pose, joint))}
${drag?.k === 'pen' && penSvg(editor)}${chosen?.esc && handlesSvg(chosen, ex.vista, drag?.hk)}
${drag?.k === 'i' && drag.moved && hangSvg(editor, pose)}${drag?.grip && pulseDot(drag.grip.pt, 16)}
${chosen && !chosen.esc && !drag?.moved && heldSvg(editor, chosen, pose)}`
}

function jointSvg(editor: EditorState, pose: Pose, joint: Joint): Markup | undefined {
  const at = pose[joint]
  if (!at) return
  return svg`${dotSvg(editor, pose, joint, at)}<circle cx="${oneDecimal(at[0])}" cy="${oneDecimal(at[1])}" r="12" fill="transparent" data-j="${joint}"/>`
}

/** A joint's dot: large and coloured while the joint is pressed, follows another, snaps, or is marked by the tool. */
function dotSvg({ ex, drag, pressJ, tool }: EditorState, pose: Pose, joint: Joint, at: Point): Markup {
  const large = (fill: string) => disc(at, 9, fill, ['var(--card)', 2])
  if (pressJ === joint) return large(holds(ex.items, pose, joint) ? GREEN : '#F5A300')
  if (drag?.ik === joint || (tool === 'ras' && ex.trails.includes(joint))) return large(PAGE.A)
  if (tool === 'arc' && ex.arcs.some(arc => aTap(arc) === joint)) return large(GREEN)
  if (drag?.snapAt === joint) return large('var(--snap)')
  if (joint === 'cadera') return disc(at, 8, PAGE.A)
  const isFar = ex.vista === 'lado' && sideOf(joint) === 'I'
  return disc(at, 5, 'var(--card)', [isFar ? PAGE.far : PAGE.A, 2])
}

/** Whether the joint is a hand that holds something. */
function holds(items: readonly FigureItem[], pose: Pose, joint: Joint): boolean {
  return isHand(joint) && items.some(item => item.att === joint || twoOn(item, pose))
}

function penSvg({ drag, penDash }: EditorState): Markup | false {
  const points = drag?.pts ?? []
  const path = `M${points.map(([x, y]) => d`${x} ${y}`).join('L')}`
  return points.length > 1 && stroke(path, PAGE.G, 3.5, penDash && svg` stroke-dasharray="8 7"`)
}

/** Marks the joints on which the dragged item may hang. */
function hangSvg({ ex, drag, magnet }: EditorState, pose: Pose): Markup | Markup[] | undefined {
  const item = ex.items.find(it => it.id === drag?.id)
  if (!magnet || !item || item.att) return
  if (nearTwo(pose, item, magnet)) return [pulseDot(pose.manoD!, 14), pulseDot(pose.manoI!, 14)]
  const nearest = nearestHolder(pose, item)?.joint
  return holdersOf(item.t).flatMap(joint => {
    const at = pose[joint]
    if (!at) return []
    return joint === nearest
      ? [pulseDot(at, 14)]
      : [
          svg`<circle cx="${oneDecimal(at[0])}" cy="${oneDecimal(at[1])}" r="11" fill="none" stroke="${GREEN}" stroke-width="2.5" stroke-dasharray="4 3" pointer-events="none"/>`,
        ]
  })
}

/** Marks the joints that hold the selected item, with the icon of a chain beside them. */
function heldSvg({ pressJ }: EditorState, item: FigureItem, pose: Pose): Markup | undefined {
  const { manoD, manoI } = pose
  const both = twoOn(item, pose) && manoD && manoI
  const at = both ? middle(manoD, manoI) : item.att && pose[item.att]
  if (!at) return
  const holding: Joint[] = both ? ['manoD', 'manoI'] : [item.att!]
  const dots = holding.map(joint =>
    pressJ === joint
      ? disc(pose[joint]!, 9.5, GREEN, ['#ffffff', 3])
      : disc(pose[joint]!, 6.5, GREEN, ['#ffffff', 2]),
  )
  const badge: Point = [at[0] + 15, (both ? Math.min(manoD[1], manoI[1]) : at[1]) - 24]
  return svg`<g pointer-events="none">${dots}${disc(badge, 10, GREEN, ['#ffffff', 1.5])}<path transform="translate(${oneDecimal(badge[0])} ${oneDecimal(badge[1])}) rotate(-45) scale(.5)" d="M-2 -4.5H-6A4.5 4.5 0 0 0 -6 4.5H-2M2 -4.5H6A4.5 4.5 0 0 1 6 4.5H2M-4 0H4" fill="none" stroke="#ffffff" stroke-width="3" stroke-linecap="round"/></g>`
}

/** A ring that pulses on through repaints: its beat follows the clock, not the moment it was painted. */
function pulseDot([x, y]: Point, radius: number): Markup {
  return svg`<circle class="pulse" style="animation-delay:-${Math.round(performance.now() % 900)}ms" cx="${oneDecimal(x)}" cy="${oneDecimal(y)}" r="${radius}" fill="${GREEN}" fill-opacity=".32" stroke="${GREEN}" stroke-width="3"/>`
}

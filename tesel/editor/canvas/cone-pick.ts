import { type Markup, svg } from '../../../common/markup.ts'
import { itemScale } from '../../model/catalog.ts'
import { boardContext, findItem, viewUnit } from '../../model/context.ts'
import { goalPosts, isGoalMaterial, viewGoalPosts } from '../../model/goal-posts.ts'
import { polylinePathD } from '../../model/path-data.ts'
import { pointDistance } from '../../model/points.ts'
import { makeId } from '../../model/records.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import { addConeShotLine } from '../../model/shot-cones.ts'
import { TOKEN_RADIUS } from '../../model/tokens.ts'
import type { ConeItem, ConeRef, Point } from '../../model/types.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import { pushUndo } from '../../model/undo.ts'
import { lastPointer } from './gesture.ts'
import { INK } from './selection-marks.ts'
import { paintLayer } from './stage-layers.ts'
import { isConeTool } from './tool-state.ts'

/**
 * A shot cone is the triangle between a shooter and two other points, such as the goalposts. Three taps pick its corners:
 * the two points, then the person or the ball that the shot comes from.
 */

export interface ConeTarget {
  ref: ConeRef
  at: Point
}

/** Which targets can be picked: all but those in `skip`, and the view's own goalposts only with `posts`. */
interface ConeChoice {
  skip: ReadonlySet<string>
  posts: boolean
}

const SHOT = '#FF5A4E'

/** Called for each tap with the shot cone's tool. The third tap adds the cone with its shot line. */
export function pickConeTarget(p: Point): void {
  const { conePick } = session
  const target = nearestConeTarget(p, 30)
  if (!target) {
    showToast(
      conePick.length < 2
        ? 'Toca un objeto, una ficha o un palo de la portería'
        : 'Toca el balón o la ficha desde donde sale el tiro',
    )
    return
  }
  const [a, b, s] = [...conePick, target.ref]
  if (a && b && s) {
    addCone(a, b, s)
    return
  }
  session.conePick = [...conePick, target.ref]
  renderConePicks()
  renderConeTargets()
  bumpRev()
}

/** Marks what a tap can pick: everything on touch screens, and only what is near the pointer if it is a mouse. */
export function renderConeTargets(choice = nextChoice(), p = lastPointer.at): void {
  const px = 1 / boardContext.ppu()
  const hot = p && nearestConeTarget(p, 26, choice)
  const shown = coneTargets(choice).filter(
    ({ at }) => boardContext.touchUI || (p && pointDistance(at, p) <= 70 * px),
  )
  paintLayer(
    'gAnch',
    svg`<g pointer-events="none">${shown.map(target =>
      targetSvg(target, !!hot && coneRefKey(hot.ref) === coneRefKey(target.ref), px),
    )}</g>`,
  )
}

export function nearestConeTarget(p: Point, pixels: number, choice = nextChoice()): ConeTarget | null {
  let [nearest, best] = [null as ConeTarget | null, targetReach(pixels)]
  for (const target of coneTargets(choice)) {
    const distance = pointDistance(target.at, p)
    if (distance < best) [nearest, best] = [target, distance]
  }
  return nearest
}

/** How far from a target a tap may be, in metres: `pixels` on the screen, but at least about a token's radius. */
export function targetReach(pixels: number): number {
  return Math.max(1.2, pixels / boardContext.ppu())
}

/** A key that identifies a target. */
export function coneRefKey({ post, id, k }: ConeRef): string {
  if (post !== undefined) return `post${post}`
  return k === undefined ? String(id) : `${id}.${k}`
}

function nextChoice(): ConeChoice {
  return { skip: new Set(session.conePick.map(coneRefKey)), posts: session.conePick.length < 2 }
}

function coneTargets({ skip, posts }: ConeChoice): ConeTarget[] {
  const items = (boardContext.board?.items ?? []).flatMap((item): ConeTarget[] => {
    if (isGoalMaterial(item))
      return goalPosts(item).map((at, k) => ({ ref: { id: item.id, k: k as 0 | 1 }, at }))
    return item.t === 'mat' || item.t === 'tok'
      ? [{ ref: { id: item.id }, at: { x: item.x, y: item.y } }]
      : []
  })
  const own = (posts && viewGoalPosts(boardContext.board?.view)) || []
  return [...items, ...own.map((at, post) => ({ ref: { post: post as 0 | 1 }, at }))].filter(
    ({ ref }) => !skip.has(coneRefKey(ref)),
  )
}

function addCone(a: ConeRef, b: ConeRef, s: ConeRef): void {
  pushUndo()
  const cone: ConeItem = { id: makeId(), t: 'cone', color: SHOT, a, b, s }
  boardContext.board!.items.push(cone)
  addConeShotLine(cone)
  session.conePick = []
  paintLayer('gTemp')
  selectItem(cone.id)
  renderBoard()
}

/** Called after each change of the board. Forgets picks that no longer exist, or all of them if the tool was put away. */
export function updateConePicks(): void {
  if (!session.conePick.length) return
  session.conePick = isConeTool() ? pickedTargets().map(({ ref }) => ref) : []
  renderConePicks()
}

function pickedTargets(): ConeTarget[] {
  const targets = coneTargets({ skip: new Set(), posts: true })
  return session.conePick.flatMap(
    pick => targets.find(({ ref }) => coneRefKey(ref) === coneRefKey(pick)) ?? [],
  )
}

/** Draws a ring around each point picked so far, and a line between the first two. */
export function renderConePicks(): void {
  const px = 1 / boardContext.ppu()
  const picks = pickedTargets().map(({ at }) => at)
  const paint = (width: number) =>
    svg`fill="none" stroke="${SHOT}" stroke-width="${width * px}" stroke-linecap="round" pointer-events="none"`
  paintLayer(
    'gTemp',
    svg`${picks.length === 2 && svg`<path d="${polylinePathD(picks)}" ${paint(4)}/>`}${picks.map(
      ({ x, y }) => svg`<circle cx="${x}" cy="${y}" r="${9 * px}" ${paint(3)}/>`,
    )}`,
  )
}

function targetSvg({ ref, at: { x, y } }: ConeTarget, hot: boolean, px: number): Markup {
  if (ref.post !== undefined)
    return svg`<circle cx="${x}" cy="${y}" r="${(hot ? 7 : 5) * px}" fill="${hot ? SHOT : '#FFFFFF'}" stroke="${INK}" stroke-width="${1.6 * px}"/>`
  const item = findItem(ref.id)
  const r =
    item?.t === 'tok'
      ? TOKEN_RADIUS * viewUnit() * itemScale(item) * 1.3
      : viewUnit() * ((item?.t === 'mat' && item.s) || 1)
  const stroke = hot
    ? svg`stroke="${SHOT}" stroke-width="${3 * px}"`
    : svg`stroke="#FFFFFF" stroke-width="${2 * px}" stroke-dasharray="${4 * px} ${3 * px}"`
  return svg`<circle cx="${x}" cy="${y}" r="${r}" fill="none" ${stroke}/>`
}

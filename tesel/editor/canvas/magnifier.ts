import { svg } from '../../../common/markup.ts'
import { anchorPoints, isAnchorable } from '../../model/anchors.ts'
import { boardContext } from '../../model/context.ts'
import { endPoints } from '../../model/lines.ts'
import { pointDistance } from '../../model/points.ts'
import type { Point } from '../../model/types.ts'
import type { StageLayer } from './stage-layers.ts'

/** A small window that shows what the finger hides, at twice the size: a line's end and what it can be tied to. */

/** The magnifier appears when an anchor is as near to the finger as this, in screen pixels. */
const NEAR = 60
const [WIDTH, HEIGHT] = [132, 92]
const LAYERS: readonly (StageLayer | 'gSk')[] = ['gField', 'gGrid', 'gItems', 'gSk', 'gAnch', 'gTemp']

/** Whether there is anything near `p` that a line's end can be tied to. The line `lineId` itself doesn't count. */
export function needsMagnifier(p: Point, lineId?: string): boolean {
  const reach = NEAR / boardContext.ppu()
  const isNear = (at: Point) => pointDistance(at, p) <= reach
  return (boardContext.board?.items ?? []).some(item => {
    if (item.t === 'line') return item.kind !== 'dim' && item.id !== lineId && endPoints(item).some(isNear)
    return isAnchorable(item) && anchorPoints(item).some(isNear)
  })
}

/** Shows the surroundings of `at` in an upper corner of the stage, away from the finger. */
export function showMagnifier(at: Point, finger: Point): void {
  const stage = document.getElementById('stage')
  if (!stage) return
  const lens = document.getElementById('lupa') ?? newLens(stage)
  const { left, top } = stage.getBoundingClientRect()
  lens.classList.toggle('right', finger.x - left < 200 && finger.y - top < 160)

  const ppu = boardContext.ppu()
  const [width, height] = [WIDTH / 2 / ppu, HEIGHT / 2 / ppu]
  const view = lens.querySelector('svg')!
  view.setAttribute('viewBox', `${at.x - width / 2} ${at.y - height / 2} ${width} ${height}`)
  view.lastElementChild!.setAttribute('transform', `translate(${at.x} ${at.y}) scale(${0.5 / ppu})`)
}

export function hideMagnifier(): void {
  document.getElementById('lupa')?.remove()
}

/** The lens refers to the stage's own groups, and so shows each of their changes. */
function newLens(stage: HTMLElement): HTMLElement {
  const lens = document.createElement('div')
  lens.id = 'lupa'
  lens.ariaHidden = 'true'
  lens.innerHTML = String(
    svg`<svg preserveAspectRatio="xMidYMid slice">${LAYERS.map(id => svg`<use href="#${id}"/>`)}<g fill="none"><path d="M-9 0H9M0-9V9" stroke="#F2C230" stroke-width="1.8" stroke-linecap="round"/><circle r="1.62" stroke="#0B1A11" stroke-width="1.26"/></g></svg>`,
  )
  stage.append(lens)
  return lens
}

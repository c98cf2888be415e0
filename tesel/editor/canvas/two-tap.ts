import { clamp } from '../../../common/clamp.ts'
import { svg } from '../../../common/markup.ts'
import { boardContext } from '../../model/context.ts'
import { polylinePathD } from '../../model/path-data.ts'
import { session } from '../../model/session.ts'
import { clearSnapFeedback } from '../../model/snap-feedback.ts'
import type { Point } from '../../model/types.ts'
import type { DrawnEnd } from '../items/create.ts'
import { paintLayer } from './stage-layers.ts'
import { toScreenPoint } from './viewport.ts'

/** A line can also be drawn by tapping its two ends. Between the taps, its first end waits on the field. */
let waiting: { tool: string; start: DrawnEnd; button: HTMLElement } | null = null

const WAITING = '#F2C230'

export function startTwoTapLine(start: DrawnEnd): void {
  cancelTwoTapLine()
  waiting = { tool: session.tool, start, button: cancelButton() }
  placeTwoTapCancelButton()
  previewTwoTapLine(start.at)
}

/** The first end of a line whose second end is still to be tapped. */
export function waitingEnd(): DrawnEnd | null {
  return waiting?.start ?? null
}

/** Drops the first end, and returns whether there was one. */
export function cancelTwoTapLine(): boolean {
  if (!waiting) return false
  waiting.button.remove()
  waiting = null
  paintLayer('gTemp')
  clearSnapFeedback('l')
  return true
}

/** After a change of the board or the window: moves the cancel button along, or drops the line if its tool was put away. */
export function updateTwoTapLine(): void {
  if (!waiting) return
  if (waiting.tool === session.tool) placeTwoTapCancelButton()
  else cancelTwoTapLine()
}

/** Shows the line as it would be if it ended at `end`, where the mouse hovers. */
export function previewTwoTapLine(end: Point): void {
  if (!waiting) return
  const px = 1 / boardContext.ppu()
  const { x, y } = waiting.start.at
  paintLayer(
    'gTemp',
    svg`<g fill="none" stroke="${WAITING}" stroke-linecap="round" pointer-events="none"><path d="${polylinePathD([{ x, y }, end])}" stroke-width="${2.5 * px}" stroke-dasharray="${7 * px} ${5 * px}"/><circle cx="${x}" cy="${y}" r="${7 * px}" fill="${WAITING}" fill-opacity=".35" stroke-width="${2 * px}"/></g>`,
  )
}

function cancelButton(): HTMLElement {
  const button = document.createElement('button')
  button.type = 'button'
  button.className = 'flecha-cancelar'
  button.textContent = 'Cancelar'
  button.addEventListener('pointerdown', event => event.stopPropagation())
  button.addEventListener('click', cancelTwoTapLine)
  document.getElementById('stage')?.append(button)
  return button
}

/** Puts the button beside the waiting end, inside the stage. */
function placeTwoTapCancelButton(): void {
  const at = waiting && toScreenPoint(waiting.start.at)
  const stage = waiting?.button.parentElement
  if (!at || !stage) return
  const { button } = waiting!
  const { left, top, width, height } = stage.getBoundingClientRect()
  const [w, h] = [button.offsetWidth || 70, button.offsetHeight || 26]
  button.style.left = `${clamp(at.x - left + 16, 4, width - w - 4)}px`
  button.style.top = `${clamp(at.y - top - 14 - h, 4, height - h - 4)}px`
}

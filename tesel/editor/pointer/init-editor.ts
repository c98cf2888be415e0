import { isPageZoomed } from '../../../common/page-zoom.ts'
import { wheelZoom } from '../../../common/wheel-zoom.ts'
import { boardContext } from '../../model/context.ts'
import { placeTokenLabels } from '../../model/labels.ts'
import { renderBoard } from '../../model/render-board.ts'
import { renderHooks } from '../../model/render-hooks.ts'
import { session } from '../../model/session.ts'
import { setTrayCollapsed } from '../canvas/tool-state.ts'
import { cancelTwoTapLine } from '../canvas/two-tap.ts'
import { pixelsPerMetre, toFieldPoint } from '../canvas/viewport.ts'
import { zoomAt } from '../canvas/zoom.ts'
import { renderEditor, renderEditorLive } from '../commands/render-pass.ts'
import { renderSketchLayer } from '../sketch/sketch-layer.ts'
import { endPaletteDrag, movePaletteDrag } from '../tools/palette-drag.ts'
import { listenToSpace } from './space-key.ts'
import { endLostTouches, onPointerDown, onPointerLeave, onPointerMove, onPointerUp } from './stage-pointer.ts'

/** Connects the stage with its painters and with all pointers. Returns a function that removes the listeners. */
export function initEditor(stage: HTMLElement): () => void {
  Object.assign(renderHooks, {
    render: renderEditor,
    renderLive: renderEditorLive,
    renderSk: renderSketchLayer,
  })
  boardContext.ppu = pixelsPerMetre
  boardContext.touchUI = matchMedia('(hover: none)').matches

  const listening = new AbortController()
  const { signal } = listening
  const canvas = stage.querySelector<SVGSVGElement>('#svg')!
  canvas.addEventListener('pointerdown', followTouch, { signal })
  canvas.addEventListener('pointerdown', onPointerDown, { signal })
  canvas.addEventListener('pointermove', onPointerMove, { signal })
  canvas.addEventListener('pointerleave', onPointerLeave, { signal })
  for (const end of ['pointerup', 'pointercancel', 'lostpointercapture'] as const)
    canvas.addEventListener(end, onPointerUp, { signal })
  canvas.addEventListener('touchstart', onTouchStart, { signal, passive: false })
  canvas.addEventListener('touchend', preventClick, { signal })
  canvas.addEventListener('wheel', onWheel, { signal, passive: false })
  // Browsers take a touch close to a button for one on the button, unless what was touched listens for clicks, too.
  canvas.addEventListener('click', () => {}, { signal })
  // The right mouse button moves the field and puts tools back, so it must not open the browser's menu.
  canvas.addEventListener('contextmenu', event => event.preventDefault(), { signal })
  stage.addEventListener('pointermove', event => unfoldTray(event, stage), { signal })

  window.addEventListener('pointerdown', noticeTouch, { signal, capture: true })
  window.addEventListener('pointerdown', endLostTouches, { signal, capture: true })
  window.addEventListener('pointermove', movePaletteDrag, { signal, passive: true })
  for (const end of ['pointerup', 'pointercancel'] as const)
    window.addEventListener(end, endPaletteDrag, { signal })
  window.addEventListener('pointerup', () => setTimeout(placeLabels), { signal })
  listenToSpace(signal)
  return () => listening.abort()
}

/**
 * Prevents the click after a touch: by then a button of the popover that the touch has opened may lie under the finger.
 * Without the click, a text field doesn't lose its focus by itself, so the focus is removed here.
 */
function onTouchStart(event: Event): void {
  // Touches that scroll can't be cancelled and cause no click; those on a zoomed page are needed to zoom it back.
  if (event.cancelable && !isPageZoomed()) event.preventDefault()
  if (document.activeElement instanceof HTMLInputElement) document.activeElement.blur()
}

function preventClick(event: Event): void {
  if (event.cancelable) event.preventDefault()
}

/**
 * `touchstart` comes after `pointerdown`, to the same element. If that has been repainted by then, it is no longer in
 * the canvas, whose own listener would miss the touch.
 */
function followTouch({ target, pointerType }: PointerEvent): void {
  if (pointerType === 'mouse') return
  target?.addEventListener('touchstart', onTouchStart, { passive: false, once: true })
  target?.addEventListener('touchend', preventClick, { once: true })
}

function onWheel(event: WheelEvent): void {
  const factor = wheelZoom(event)
  if (!factor) return
  cancelTwoTapLine()
  const { clientX: x, clientY: y } = event
  zoomAt(session.zoom.k * factor, toFieldPoint(event), { x, y })
}

function noticeTouch({ pointerType }: PointerEvent): void {
  boardContext.touchUI = pointerType !== 'mouse'
}

/** In full screen a mouse at the stage's lower edge brings the tools back, and one that goes away folds them. */
function unfoldTray({ pointerType, buttons, clientY }: PointerEvent, stage: HTMLElement): void {
  if (!session.fs || pointerType !== 'mouse' || buttons) return
  const height = stage.getBoundingClientRect().bottom - clientY
  if (session.fsmin && height < 56) setTrayCollapsed(false, 'hover')
  else if (!session.fsmin && session.fsOpenBy === 'hover' && height > 200) setTrayCollapsed(true)
}

/** After a drop, role labels may cover something else: they are placed again. */
function placeLabels(): void {
  if (!session.drag && boardContext.board && placeTokenLabels()) renderBoard()
}

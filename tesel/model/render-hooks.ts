import { bumpRev } from './ui-store.ts'

/** What the model asks of the editor; nothing happens until the editor's stage stands and fills these in. */
interface RenderHooks {
  /** Paints the whole board. */
  render(): void
  /** Paints items and anchor marks during a gesture; `target` is the anchor to highlight. */
  renderLive(target?: unknown): void
  /** Back to factor 1, centred on the view. */
  resetZoom(): void
  /** Shows the window that the session's `zoom` names. */
  applyVB(): void
  clearTemp(): void
  renderSk(): void
  /** Where the selection lies on screen. */
  selRect(): DOMRect | null
}

export const renderHooks: RenderHooks = {
  render() {},
  renderLive() {},
  resetZoom() {},
  applyVB() {},
  clearTemp() {},
  renderSk() {},
  selRect: () => null,
}

let frame: number | undefined
let target: unknown

/** One live render in the next animation frame, with the last target asked for. */
export function scheduleLiveRender(hot?: unknown): void {
  target = hot
  frame ??= requestAnimationFrame(renderLive)
}

/** Runs a waiting live render now. */
export function flushLiveRender(): void {
  if (frame === undefined) return
  cancelLiveRender()
  renderLive()
}

/** Forgets a waiting live render: a full one is about to run. */
export function cancelLiveRender(): void {
  if (frame !== undefined) cancelAnimationFrame(frame)
  frame = undefined
}

function renderLive(): void {
  frame = undefined
  renderHooks.renderLive(target)
  bumpRev()
}

import { bumpRev } from './ui-store.ts'

/** The editor puts its painting functions here once its stage is there: the model can't import them. */
export const renderHooks = {
  /** Paints the whole board. */
  render() {},
  /** Paints items and anchor marks during a gesture; `target` is the anchor to highlight. */
  renderLive(_target?: unknown) {},
  /** Paints the free-hand layer. */
  renderSk() {},
}

let frame: number | undefined
let target: unknown

/** Schedules one live render for the next animation frame. It highlights the anchor `hot` of the last call. */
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

import { watchFinger } from './magnifier.ts'
import { listenToPointers } from './pointer/pointer.ts'
import { setStage } from './stage.ts'

/** Turns an empty `<svg>`, which fills `box`, into the stage on which the sheet is painted and edited. */
export function mountStage(svg: SVGSVGElement, box: HTMLElement): void {
  setStage(svg, box)
  listenToPointers()
  watchFinger()
}

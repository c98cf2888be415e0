import './stage-box.css'
import { svg } from '../../common/markup.ts'
import { VIEWN } from '../engine/skeleton.ts'
import { editor } from '../engine/state.ts'
import { element, part } from './dom.ts'

/** The box that holds the stage and all that floats over it. */
export const stageBox = element(svg`<div class="stage-box"><svg></svg><p class="view-tag"></p></div>`)

const tag = part(stageBox, '.view-tag')

/** Writes the view's name on the stage, and "Ejemplo" if the sheet is the example of the first visit. */
export function showView(): void {
  const { sample, vista } = editor.ex
  const name = (sample ? 'Ejemplo · ' : '') + VIEWN[vista]
  if (tag.textContent !== name) tag.textContent = name
}

import './inline-text.css'
import { clamp } from '../../common/clamp.ts'
import { svg } from '../../common/markup.ts'
import type { Point } from '../engine/points.ts'
import { render, stage } from '../engine/stage.ts'
import { editor } from '../engine/state.ts'
import { element, onPressBeside, part, pressBeganOn } from './dom.ts'
import { icon } from './icons.ts'
import { stageBox } from './stage-box.ts'

/** The open field: there is only one. */
let open: { box: Element; end(isAccepted: boolean): void; place(): void } | null = null

/** Puts the field over its text again after the stage has moved, as when a keyboard opens. */
export function placeText(): void {
  open?.place()
}

/** Ends the writing and puts the text on the sheet; false if no field was open. */
export function acceptText(): boolean {
  const isWriting = !!open
  open?.end(true)
  return isWriting
}

/**
 * Opens a field for writing at a point of the stage. `hidden` is the id of the text that is being changed: it isn't shown
 * meanwhile. Leaving the field accepts what was typed, Escape discards it.
 */
export function askText(
  initial: string,
  accept: (text: string) => void,
  at: Point,
  hidden: string | null,
): void {
  acceptText()
  const box = element(svg`<div class="inline-text">
<input maxlength="32" value="${initial}" placeholder="Escribe aquí" aria-label="Texto" autocomplete="off" enterkeyhint="done">
<button type="button" title="Hecho">${icon('check')}</button></div>`)
  const field = part<HTMLInputElement>(box, 'input')

  // The open field, with what can be done with it.
  const text = {
    box,
    place() {
      field.style.width = `${Math.max(8, field.value.length || 11) + 1}ch`
      const { width, height, left, top } = stageBox.getBoundingClientRect()
      const { x, y } = new DOMPoint(...at).matrixTransform(stage!.svg.getScreenCTM()!)
      const [w, h] = [box.offsetWidth, box.offsetHeight]
      // The middle of the field lies on the text: about 44 pixels of the box are the button beside the field.
      box.style.left = `${clamp(x - left - (w - 44) / 2, 4, width - w - 4)}px`
      box.style.top = `${clamp(y - top - 22, 4, height - h - 4)}px`
    },
    end(isAccepted: boolean) {
      // Removing the field also takes the focus from it, which would end the writing a second time.
      if (open !== text) return
      open = null
      editor.tEditing = null
      box.remove()
      if (isAccepted) accept(field.value.trim())
      else render()
    },
  }

  field.addEventListener('input', text.place)
  field.addEventListener('keydown', event => {
    event.stopPropagation()
    if (event.key === 'Enter') text.end(true)
    if (event.key === 'Escape') text.end(false)
  })
  field.addEventListener('blur', () => setTimeout(() => text.end(true)))
  box.addEventListener('pointerdown', event => {
    event.stopPropagation()
    if (!(event.target as Element).closest('button')) return
    event.preventDefault()
    text.end(true)
  })

  stageBox.append(box)
  open = text
  editor.tEditing = hidden
  render()
  text.place()
  setTimeout(() => {
    field.focus()
    field.setSelectionRange(initial.length, initial.length)
  }, 30)
}

// With a finger, the field loses its focus too late: after the click on what is pressed.
onPressBeside('.inline-text', acceptText)
// After the touch that opened the field, the browser sends `mousedown`: it would move the focus or select a word.
document.addEventListener(
  'mousedown',
  event => {
    if (open && !pressBeganOn(open.box)) event.preventDefault()
  },
  true,
)

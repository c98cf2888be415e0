import './toast.css'
import { svg } from '../../common/markup.ts'
import { element } from './dom.ts'

const box = element(svg`<p class="toast" role="status" hidden></p>`)
let timer: ReturnType<typeof setTimeout> | undefined

/** Shows a message for a moment, in place of the one before; an empty one hides it. */
export function toast(message: string): void {
  clearTimeout(timer)
  if (message) box.textContent = message
  box.hidden = !message
  if (message) timer = setTimeout(() => toast(''), message.length > 45 ? 2600 : 1500)
}

/** Messages stand over what the user looks at: the stage, or the library in front of it. */
export function showToastsIn(place: HTMLElement): void {
  place.append(box)
}

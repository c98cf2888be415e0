import './toast.css'
import { svg } from '../../common/markup.ts'
import { element, part } from './dom.ts'

// Screen readers announce a change in a region, but not a new region: so the region stays, and only its text changes.
const region = element(svg`<div role="status"><p class="toast" hidden></p></div>`)
const box = part(region, 'p')
let timer: ReturnType<typeof setTimeout> | undefined

/** Shows a message for a moment, in place of the one before; an empty one hides it. */
export function toast(message: string): void {
  clearTimeout(timer)
  if (message) box.textContent = message
  box.hidden = !message
  if (message) timer = setTimeout(() => toast(''), message.length > 45 ? 2600 : 1500)
}

/** Shows messages in `place` from now on: the stage, the library or the bottom sheet, whichever the user is looking at. */
export function showToastsIn(place: HTMLElement): void {
  place.append(region)
}

/** The longest that a double click takes. Whoever goes on clicking the same control after that means it. */
const DOUBLE_CLICK_MS = 500

/** Taps farther apart are no double tap, though some phones report one even for two different keys of the PIN pad. */
const SAME_PLACE_PX = 40

/**
 * Ignores the second half of a double click or tap if it hits another control than the first half. That control has only
 * just appeared under the pointer: a card below a menu that has closed, the "Sí" of a question that nobody has read, the
 * backdrop of what has just opened. Installed once, for the whole page.
 */
export function installStrayTapGuard(): void {
  // At first the root, which no control equals. So if a double click began in another frame, its second half is ignored.
  let pressed: Element | undefined = document.documentElement
  let last: MouseEvent | undefined
  let under = { control: undefined as Element | undefined, since: 0 }

  const hear = (event: MouseEvent) => {
    // A click made by a key or by code.
    if (!event.detail) return
    const met = controlAt(event.target as Element)
    if (met !== under.control) under = { control: met, since: event.timeStamp }
    const isMeant =
      event.detail === 1 || isElsewhere(event, last) || event.timeStamp - under.since > DOUBLE_CLICK_MS
    last = event
    if (isMeant) pressed = met
    else if (pressed && !isSame(met, pressed) && !met.matches(TAKES_SECOND_TAP)) {
      event.preventDefault()
      event.stopImmediatePropagation()
    }
  }
  for (const type of ['mousedown', 'click', 'dblclick'] as const) window.addEventListener(type, hear, true)

  // A press after typing is deliberate, even if the browser counts it as the second half of a double click.
  const forget = () => {
    pressed = undefined
  }
  window.addEventListener('beforeinput', forget, true)
}

/**
 * Whether the last press was too far away to be the first half of this double click. If the last press was too long ago for
 * that, the first half fell into a frame. Nobody knows where, so the answer is no.
 */
function isElsewhere(event: MouseEvent, last: MouseEvent | undefined): boolean {
  if (!last || event.timeStamp - last.timeStamp > 2 * DOUBLE_CLICK_MS) return false
  return Math.hypot(event.clientX - last.clientX, event.clientY - last.clientY) > SAME_PLACE_PX
}

/** Cards are pressed as a whole: the text or icon under the pointer may be painted anew between two clicks. */
const CONTROLS = 'button, a, input, select, textarea, summary, [tabindex="0"], .kc'

/** A double tap on "Ordenar" restores the manual order. Its second half may hit the backdrop of the menu that has opened. */
const TAKES_SECOND_TAP = '.srtbg'

/** A page that writes its markup anew may have replaced the button since the first half. */
function isSame(control: Element, pressed: Element): boolean {
  const isAlike = (attribute: string) => control.getAttribute(attribute) === pressed.getAttribute(attribute)
  return control === pressed || (control.hasAttribute('data-do') && isAlike('data-do') && isAlike('data-key'))
}

function controlAt(target: Element): Element {
  return target.closest('label')?.control ?? target.closest(CONTROLS) ?? target
}

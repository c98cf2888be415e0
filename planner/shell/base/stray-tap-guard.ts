/**
 * Drops the second half of a double click or tap unless it meets what the first half pressed. Otherwise it would press
 * what has come up in its place: a card below a menu that has closed, the "Sí" of a question that nobody has read, the
 * backdrop of what has just opened. Installed once, for the whole page.
 */
export function installStrayTapGuard(): void {
  let pressed: Element | undefined
  const hear = (event: MouseEvent) => {
    const met = controlAt(event.target as Element)
    if (event.detail === 1) pressed = met
    else if (event.detail > 1 && pressed && met !== pressed && !met.matches(TAKES_SECOND_TAP)) {
      event.preventDefault()
      event.stopImmediatePropagation()
    }
  }
  for (const type of ['mousedown', 'click', 'dblclick'] as const) window.addEventListener(type, hear, true)
}

/** Cards are pressed as a whole: the text or icon under the pointer may be painted anew between two clicks. */
const CONTROLS = 'button, a, input, select, textarea, summary, [tabindex="0"], .kc'

/** Two taps on "Ordenar" mean something of their own, also when its menu has opened in between. */
const TAKES_SECOND_TAP = '.srtbg'

function controlAt(target: Element): Element {
  return target.closest('label')?.control ?? target.closest(CONTROLS) ?? target
}

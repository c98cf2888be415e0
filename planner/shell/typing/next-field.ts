import { isShortcut } from '../base/arrow-keys.ts'
import { isCoarse } from '../base/screen.ts'
import { isTypingField, type TextField } from './text-fields.ts'

/**
 * Tab from one text field to the next sets the caret behind its text, unless another control lies in between. On touch
 * screens the keyboard's own key ("next") leads to the next text field, whatever lies in between.
 */
export function moveWithTabAndEnter(): void {
  window.addEventListener('keydown', event => {
    if (event.key !== 'Tab' || event.defaultPrevented || isShortcut(event)) return
    const next = isTypingField(event.target) && nextFormField(event.target, event.shiftKey ? -1 : 1)
    if (!next || hasControlBetween(event.target as Element, next)) return
    event.preventDefault()
    focusAtEnd(next)
  })

  document.addEventListener('focusin', event => {
    if (isCoarse() && event.target instanceof HTMLInputElement) markEnterKey(event.target)
  })

  window.addEventListener(
    'keydown',
    event => {
      if (event.key !== 'Enter' || !isTypingField(event.target)) return
      const next = event.target.dataset.sig && isCoarse() && nextFormField(event.target, 1)
      if (!next) return
      event.preventDefault()
      event.stopImmediatePropagation()
      focusAtEnd(next)
    },
    true,
  )
}

/**
 * Makes the touch keyboard call its Enter key "next" if another field follows. `data-sig` marks the hints that were set
 * here: any other `enterkeyhint` belongs to the screen, and stays.
 */
function markEnterKey(input: HTMLInputElement) {
  if (!isTypingField(input)) return
  if (input.dataset.sig) {
    delete input.dataset.sig
    input.removeAttribute('enterkeyhint')
  }
  if (input.hasAttribute('enterkeyhint') || input.type === 'search' || !nextFormField(input, 1)) return
  input.enterKeyHint = 'next'
  input.dataset.sig = '1'
}

function nextFormField(field: TextField, step: 1 | -1): TextField | undefined {
  const scope = field.closest('[role=dialog], .ovl, .cfgp, .fsw, form, main') ?? document.body
  // In a dialog with sliders Tab goes through everything, as the browser does it.
  if (scope.matches('[role=dialog], .ovl') && scope.querySelector('[role=slider]')) return
  const fields = [...scope.querySelectorAll<TextField>('input, textarea')].filter(
    other => other === field || canBeTypedInto(other),
  )
  return fields[fields.indexOf(field) + step]
}

const CONTROLS = 'button, select, a[href], input, [role=button], [role=slider]'

/** Whether Tab would skip a control that people without a mouse could not reach in another way. */
function hasControlBetween(field: Element, next: Element): boolean {
  const isAhead = field.compareDocumentPosition(next) & Node.DOCUMENT_POSITION_FOLLOWING
  const between = document.createRange()
  between.setStartAfter(isAhead ? field : next)
  between.setEndBefore(isAhead ? next : field)
  return [...document.querySelectorAll<HTMLElement>(CONTROLS)].some(
    control =>
      between.intersectsNode(control) &&
      control.tabIndex >= 0 &&
      !control.matches(':disabled') &&
      control.getClientRects().length > 0,
  )
}

function canBeTypedInto(field: TextField): boolean {
  return (
    isTypingField(field) &&
    !field.readOnly &&
    !field.matches(':disabled') &&
    field.tabIndex >= 0 &&
    field.getClientRects().length > 0 &&
    getComputedStyle(field).visibility !== 'hidden'
  )
}

function focusAtEnd(field: TextField) {
  field.focus()
  try {
    field.setSelectionRange(field.value.length, field.value.length)
  } catch {
    // A number or date field has no caret to place.
  }
}

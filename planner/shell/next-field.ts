import { isCoarse } from './screen.ts'
import { isTypingField, type TextField } from './text-fields.ts'

/** Tab leads from text field to text field; on touch screens so does the keyboard's own key ("next"). */
export function moveWithTabAndEnter(): void {
  window.addEventListener('keydown', event => {
    if (event.key !== 'Tab' || event.defaultPrevented || event.ctrlKey || event.altKey || event.metaKey)
      return
    const next = isTypingField(event.target) && nextFormField(event.target, event.shiftKey ? -1 : 1)
    if (!next) return
    event.preventDefault()
    focusAtEnd(next)
  })

  document.addEventListener('focusin', event => {
    if (isCoarse() && event.target instanceof HTMLInputElement) markEnterKey(event.target)
  })

  window.addEventListener(
    'keydown',
    event => {
      if (event.key !== 'Enter' || event.isComposing || !isTypingField(event.target)) return
      const next = event.target.dataset.sig && isCoarse() && nextFormField(event.target, 1)
      if (!next) return
      event.preventDefault()
      event.stopImmediatePropagation()
      focusAtEnd(next)
    },
    true,
  )
}

/** A hint that a screen set itself stays; ours is worked out again at every focus. */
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
    other => other === field || canTake(other),
  )
  return fields[fields.indexOf(field) + step]
}

function canTake(field: TextField): boolean {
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

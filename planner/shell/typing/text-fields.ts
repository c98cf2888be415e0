export type TextField = HTMLInputElement | HTMLTextAreaElement

const NOT_TYPED = [
  'checkbox',
  'radio',
  'file',
  'range',
  'color',
  'button',
  'submit',
  'reset',
  'image',
  'hidden',
]

/** A field filled by typing, dates and times included. */
export function isTypingField(element: unknown): element is TextField {
  if (element instanceof HTMLTextAreaElement) return true
  return element instanceof HTMLInputElement && !NOT_TYPED.includes(element.type)
}

/** A field with a caret, which can be typed into now. */
export function isCaretField(element: unknown): element is TextField {
  return (
    isTypingField(element) &&
    element.type !== 'date' &&
    element.type !== 'time' &&
    !element.readOnly &&
    !element.disabled
  )
}

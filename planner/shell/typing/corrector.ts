import { type Correction, correctAtCaret, type KnownName } from './corrector-rules.ts'
import type { TextField } from './text-fields.ts'

let enabled = true
let knownNames: () => readonly KnownName[] = () => []

/** Turns the corrector on or off and tells it which names to know; they are asked for at each correction. */
export function setAutocorrect(on: boolean, names: () => readonly KnownName[]): void {
  enabled = on
  knownNames = names
}

/** The target, if it is a writable text field that its screen has marked for the corrector with `data-corr`. */
function correctableField(target: unknown): TextField | undefined {
  const isText =
    target instanceof HTMLTextAreaElement || (target instanceof HTMLInputElement && target.type === 'text')
  if (!isText || !target.hasAttribute('data-corr') || target.readOnly || target.disabled) return
  return target
}

/** The last correction, while it can still be taken back. */
let last: { field: TextField; before: string; caret: number; after: Correction } | undefined
/** Corrections that the user took back in a field are not made there again. */
const refused = new WeakMap<TextField, Set<string>>()
const typedInto = new WeakSet<TextField>()
/** The corrector is writing a field. */
let applying = false

const TYPING = /^insert(?:Text|CompositionText|LineBreak|Paragraph|ReplacementText)$/

/** Corrects every field with `data-corr` while it is written. Called once, when the planner starts. */
export function installCorrector(): void {
  window.addEventListener('input', event => {
    const field = correctableField(event.target)
    if (field && !applying) correctOnInput(field, event as InputEvent)
  })

  // Backspace right after a correction takes it back instead of deleting.
  window.addEventListener(
    'beforeinput',
    event => {
      const field = correctableField(event.target)
      if (!field || event.inputType !== 'deleteContentBackward' || !event.cancelable) return
      if (last?.field !== field || field.value !== last.after.texto || caretOf(field) !== last.after.cursor)
        return
      event.preventDefault()
      undoCorrection()
    },
    true,
  )

  window.addEventListener(
    'focusout',
    event => {
      const field = correctableField(event.target)
      if (!field) return
      last = undefined
      if (enabled && typedInto.has(field) && field.value) applyCorrection(field, true)
      typedInto.delete(field)
    },
    true,
  )
}

function correctOnInput(field: TextField, { inputType = '', isComposing }: InputEvent) {
  if (inputType.startsWith('delete')) {
    // Some keyboards delete without a `beforeinput` that can be cancelled.
    if (
      inputType === 'deleteContentBackward' &&
      last?.field === field &&
      field.value === withoutCaretLetter(last.after)
    )
      undoCorrection()
    else last = undefined
    return
  }
  last = undefined
  typedInto.add(field)
  if (!enabled || !TYPING.test(inputType)) return
  const { value, selectionEnd } = field
  // After this event, but before the next key: in fast typing a timer would miss words.
  const correct = () =>
    queueMicrotask(() => {
      const isUnchanged = field.value === value && field.selectionEnd === selectionEnd
      if (field.isConnected && isUnchanged) applyCorrection(field, false)
    })
  // While a phone is composing words, as when they are dictated, the text must not change: the phone would repeat them.
  if (isComposing) window.addEventListener('compositionend', correct, { once: true })
  else correct()
}

function applyCorrection(field: TextField, atEnd: boolean) {
  const caret = atEnd ? field.value.length : caretOf(field)
  if (caret === undefined) return
  const found = correctAtCaret(field.value, caret, knownNames(), atEnd)
  if (!found || refused.get(field)?.has(found.clave)) return
  if (field.maxLength > 0 && found.texto.length > field.maxLength) return
  if (!atEnd) last = { field, before: field.value, caret, after: found }
  setFieldValue(field, found.texto, found.cursor)
}

function undoCorrection() {
  const { field, before, caret, after } = last!
  last = undefined
  refused.set(field, new Set(refused.get(field)).add(after.clave))
  setFieldValue(field, before, caret)
}

/** Writes the field as if it had been typed, so that its screen takes the text over. */
function setFieldValue(field: TextField, text: string, caret: number) {
  const type = field instanceof HTMLTextAreaElement ? HTMLTextAreaElement : HTMLInputElement
  applying = true
  try {
    // React overrides `value` on the element to notice changes: the prototype's setter writes past that.
    Object.getOwnPropertyDescriptor(type.prototype, 'value')!.set!.call(field, text)
    field.dispatchEvent(new Event('input', { bubbles: true }))
  } finally {
    applying = false
  }
  if (document.activeElement !== field) return
  const place = () => field.setSelectionRange(caret, caret)
  place()
  requestAnimationFrame(() => document.activeElement === field && field.value === text && place())
}

function caretOf(field: TextField): number | undefined {
  return field.selectionStart === field.selectionEnd ? (field.selectionStart ?? undefined) : undefined
}

function withoutCaretLetter({ texto, cursor }: Correction): string {
  return texto.slice(0, cursor - 1) + texto.slice(cursor)
}

import type { Markup } from '../../common/markup.ts'

/** The element that a piece of markup describes. */
export function element<E extends Element = HTMLElement>(markup: Markup): E {
  const template = document.createElement('template')
  template.innerHTML = markup.text.trim()
  // In the template's own document elements don't work: a click on a file field would open no dialog.
  return document.adoptNode(template.content.firstElementChild as E)
}

/** A part of an element, by its selector. */
export function part<E extends Element = HTMLElement>(root: ParentNode, selector: string): E {
  return root.querySelector<E>(selector)!
}

/** A press on an element with `data-do` runs the command of that name. */
export function listenForCommands(
  root: HTMLElement,
  run: Readonly<Record<string, (pressed: HTMLElement) => void>>,
): void {
  root.addEventListener('click', ({ target }) => {
    const pressed = (target as Element).closest<HTMLElement>('[data-do]')
    if (pressed && root.contains(pressed)) run[pressed.dataset.do!]?.(pressed)
  })
}

/** Calls `run` at each press outside the elements that match `selector`, before the press has any other effect. */
export function onPressBeside(selector: string, run: () => void): void {
  document.addEventListener(
    'pointerdown',
    ({ target }) => {
      if (!(target as Element).closest(selector)) run()
    },
    true,
  )
}

/** Opens a dialog in front of everything, other dialogs included. */
export function showDialog(dialog: HTMLDialogElement): void {
  dialog.close()
  document.body.append(dialog)
  dialog.showModal()
}

/** Closes the dialog in front: the last one in the page, as `showDialog` appends them. Returns whether there was one. */
export function closeTopDialog(): boolean {
  const top = [...document.querySelectorAll<HTMLDialogElement>('dialog[open]')].at(-1)
  top?.close()
  return !!top
}

/** What the last press began on, and when it ended. */
let pressedOn: readonly EventTarget[] = []
let liftedAt = -Infinity
/** When a finger lifts, its click follows within this many milliseconds. */
const CLICK = 400

document.addEventListener(
  'pointerdown',
  event => {
    pressedOn = event.composedPath()
  },
  true,
)
onRelease(event => {
  liftedAt = event.timeStamp
})

/** Whether the last press began on `element`. It did not if the element opened under the finger during the press. */
export function pressBeganOn(element: Element): boolean {
  return pressedOn.includes(element)
}

/** For an element that opens under a finger: lifting that finger must not press its buttons. */
export function ignoreOpeningPress(root: HTMLElement): void {
  root.addEventListener(
    'click',
    event => {
      if (event.detail && event.timeStamp - liftedAt < CLICK && !pressBeganOn(root)) event.stopPropagation()
    },
    true,
  )
}

/** Calls `run` whenever a press ends, even if the pointer has left the element that was pressed. */
export function onRelease(run: (event: PointerEvent) => void): void {
  window.addEventListener('pointerup', run)
  window.addEventListener('pointercancel', run)
}

const written = new WeakMap<Element, string>()

/**
 * Fills an element, unless it already has this content: the page is updated at every move of a finger, and a button
 * that is replaced between press and release gets no click. Returns whether anything changed.
 */
export function write(element: Element, content: Markup): boolean {
  if (written.get(element) === content.text) return false
  keepFocus(element, () => {
    element.innerHTML = content.text
  })
  written.set(element, content.text)
  return true
}

/** Fills an element anew and keeps the keyboard focus on the same button: else Tab would begin at the page's top. */
export function keepFocus(place: Element, fill: () => void): void {
  const focused = place.querySelector<HTMLElement>(':focus-visible')
  fill()
  if (!focused || focused === document.activeElement) return
  const { do: run, key } = focused.dataset
  const heirs = [...place.querySelectorAll<HTMLElement>('[data-do]')].filter(it => it.dataset.do === run)
  const heir = focused.isConnected ? focused : (heirs.find(it => it.dataset.key === key) ?? heirs[0])
  heir?.focus({ preventScroll: true })
}

/** Sets a state that both style sheets and screen readers use: `aria-pressed`, `aria-checked`… */
export function mark(element: Element, attribute: `aria-${string}`, value: boolean): void {
  if (element.getAttribute(attribute) !== String(value)) element.setAttribute(attribute, String(value))
}

import { randomNumbers } from '../../common/random-numbers.ts'
import type { Page } from '../harness.ts'
import { untilHistoryRests } from '../history.ts'

/** Somebody who uses the planner at random: the same seed makes the same choices among the same controls. */

export interface Control {
  readonly name: string
  readonly isField: boolean
  /** Its place in the list that `findControls` left in the page. */
  readonly index: number
}

/** Controls that would end the walk: they sign out, leave the page, or change profiles and PINs that the test needs. */
const OUT_OF_BOUNDS =
  /Cerrar sesión|Volver a abrir|Cambiar.* PIN|Enviar|^Editar$|^(Editar|Eliminar) (Marta|Luis|Ana)/
const TEXTS = [
  'Rondo',
  'Juvenil',
  '12',
  '0',
  '18:30',
  ' ',
  '<b>"ñ"</b> 🧤',
  '__proto__',
  'a/b',
  'Salidas '.repeat(12),
]

export class Walker {
  /** Every step so far, to follow a walk that failed. */
  readonly trail: string[] = []
  readonly #page: Page
  readonly #uses = new Map<string, number>()
  /** From 0 up to 1. */
  readonly random: () => number

  constructor(page: Page, seed: number) {
    this.#page = page
    this.random = randomNumbers(seed)
    // With a listener, the browser doesn't open the system's file dialog.
    page.on('filechooser', () => {})
    page.on('dialog', question => void question.accept())
  }

  pick<T>(choices: readonly T[]): T {
    return choices[Math.floor(this.random() * choices.length)]!
  }

  /** How many different controls it has used. */
  get range(): number {
    return this.#uses.size
  }

  /** What a finger can reach now. */
  async controls(): Promise<Control[]> {
    return (await this.#page.evaluate(findControls)).filter(({ name }) => !OUT_OF_BOUNDS.test(name))
  }

  /** Taps one of them, preferably one that it has used less often. */
  async tapAny(controls: readonly Control[]): Promise<void> {
    if (!controls.length) return
    const uses = ({ name }: Control) => this.#uses.get(name) ?? 0
    const [one, other] = [this.pick(controls), this.pick(controls)]
    await this.tap(uses(one) <= uses(other) ? one : other)
  }

  /** Taps where the control is, whatever has come to lie there meanwhile, and types if it is a field. */
  async tap({ name, isField, index }: Control): Promise<void> {
    const page = this.#page
    const at = await page.evaluate(reachControl, index)
    if (!at) return
    this.trail.push(`tap ${name}`)
    this.#uses.set(name, (this.#uses.get(name) ?? 0) + 1)
    await (at.hasTouch ? page.touchscreen.tap(at.x, at.y) : page.mouse.click(at.x, at.y))
    if (!isField) return
    const text = this.pick(TEXTS)
    this.trail.push(`type ${text}`)
    await page.keyboard.insertText(text)
    if (this.random() < 0.3) await page.keyboard.press('Enter')
  }

  /** Gives the screen a moment to answer: a second tap at once would be a double tap. */
  async awaitChange(before: readonly Control[]): Promise<void> {
    const names = (controls: readonly Control[]) => controls.map(({ name }) => name).join()
    for (let looks = 0; looks < 8 && names(await this.controls()) === names(before); looks++)
      await this.#page.waitForTimeout(70)
  }

  async type(keys: string): Promise<void> {
    this.trail.push(`keys ${keys}`)
    await this.#page.keyboard.type(keys)
  }

  /** Goes back: by the phone's own button if there is one, else in the browser, unless that would leave the planner. */
  async back(): Promise<void> {
    this.trail.push('back')
    await untilHistoryRests(this.#page)
    await this.#page.evaluate(() => {
      if ('shell' in window) shell.pressBack()
      else if (navigation.canGoBack) history.back()
    })
  }
}

declare global {
  var walkedControls: Element[]
}

/** Runs in the page. Also finds controls that are out of sight if their layer is on top: a tap scrolls to them. */
async function findControls(): Promise<Control[]> {
  await new Promise(painted => requestAnimationFrame(() => setTimeout(painted)))
  const FIELDS = 'textarea, [contenteditable=true], input:not([type=checkbox], [type=radio], [type=range])'
  const CONTROLS = `button, summary, article, input, [data-dd], [role=option], [role=button], ${FIELDS}`
  // If another app's frame covers the planner, the walker uses that app's controls.
  const middle = document.elementFromPoint(innerWidth / 2, innerHeight / 2)
  const shown = (middle instanceof HTMLIFrameElement && middle.contentDocument) || document
  const all = [...shown.querySelectorAll(CONTROLS)].filter(
    control =>
      control.checkVisibility({ visibilityProperty: true }) &&
      !control.closest('[inert], :disabled, [type=password], [type=file]'),
  )
  const layerOf = (control: Element) => control.closest('[role=dialog], [role=menu], .editor, main, body')
  const onTop = all.filter(control => {
    const { x, y, width, height } = control.getBoundingClientRect()
    return control.contains(shown.elementFromPoint(x + width / 2, y + height / 2))
  })
  const layers = new Set(onTop.map(layerOf))
  layers.delete(shown.body)
  globalThis.walkedControls = all.filter(control => onTop.includes(control) || layers.has(layerOf(control)))
  return walkedControls.map((control, index) => {
    const { ariaLabel, textContent, title, placeholder } = control as HTMLInputElement
    const name = (ariaLabel || textContent || title || placeholder || control.className).trim().slice(0, 60)
    return { name, isField: control.matches(FIELDS), index }
  })
}

/** Runs in the page: scrolls to a control if necessary, and returns where it is. */
function reachControl(index: number) {
  const control = walkedControls[index]
  if (!control?.isConnected) return undefined
  const middle = () => {
    const { x, y, width, height } = control.getBoundingClientRect()
    return [x + width / 2, y + height / 2] as const
  }
  const isReached = () => control.contains(control.ownerDocument.elementFromPoint(...middle()))
  if (!isReached()) control.scrollIntoView({ block: 'center', inline: 'center', behavior: 'instant' })
  if (!isReached()) return undefined
  const frame = control.ownerDocument.defaultView?.frameElement?.getBoundingClientRect() ?? { x: 0, y: 0 }
  const [x, y] = middle()
  return { x: frame.x + x, y: frame.y + y, hasTouch: navigator.maxTouchPoints > 0 }
}

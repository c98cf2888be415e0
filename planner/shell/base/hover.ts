import './hover.css'

interface HoverOptions {
  /** Selectors of buttons that always light up. */
  siempre?: string
  /** Colour swatches: dark ones are not brightened. */
  muestras?: string
  /** Buttons that get no tint under the mouse. */
  sinEfecto?: string
}

const TEXT_FIELDS = `input:not([type=checkbox], [type=radio], [type=range], [type=file], [type=color], [type=hidden],
  [type=button], [type=submit], [type=image]), textarea, [contenteditable]`

/**
 * Gives every button and text field its look under the mouse, so that no screen has to. The look is chosen from the colours
 * of the button or field when the mouse first comes over it. Touch screens get none.
 */
export function setupHoverEffects(options: HoverOptions = {}): void {
  if (!window.matchMedia('(hover: hover) and (pointer: fine)').matches) return
  document.addEventListener(
    'mouseover',
    event => {
      const target = event.target as Element
      const field = target.closest<HTMLElement>(TEXT_FIELDS)
      const button = target.closest<HTMLElement>('button')
      if (field) giveLook(field, () => fieldLook(field))
      if (button) giveLook(button, () => buttonLook(button, options))
    },
    true,
  )
}

interface Look {
  /** The control itself or what frames it. */
  readonly on: Element
  readonly classes: readonly string[]
}

const looks = new WeakMap<Element, Look>()

function giveLook(control: HTMLElement, choose: () => Look) {
  const look = looks.get(control) ?? choose()
  looks.set(control, look)
  // A control that was rendered again, such as one switched on, may have lost the classes added here.
  const missing = look.classes.filter(name => !look.on.classList.contains(name))
  if (missing.length) look.on.classList.add(...missing)
}

function fieldLook(field: HTMLElement): Look {
  if (isVisible(field)) return { on: field, classes: ['hvi'] }
  let wrapper = field.parentElement
  for (let steps = 0; wrapper && steps < 3; steps++, wrapper = wrapper.parentElement)
    if (isVisible(wrapper)) return { on: wrapper, classes: ['hvw'] }
  return { on: field, classes: [] }
}

function buttonLook(button: HTMLElement, { siempre, muestras, sinEfecto }: HoverOptions): Look {
  const classes = hoverClasses(button, siempre, muestras)
  return { on: button, classes: classes.length && matches(button, sinEfecto) ? [...classes, 'hvn'] : classes }
}

function hoverClasses(button: HTMLElement, always?: string, swatches?: string): string[] {
  if (matches(button, always)) return ['hv']
  if (isDark(getComputedStyle(button).backgroundColor) && !matches(button, swatches)) return ['hv', 'hvd']
  // Large buttons, such as whole cards, don't light up.
  const { width, height } = button.getBoundingClientRect()
  return height <= 130 && width <= 760 && isVisible(button) ? ['hv'] : []
}

function matches(element: Element, selector: string | undefined): boolean {
  return !!selector && element.matches(selector)
}

/** Whether it has a border or a background that can be seen. */
function isVisible(element: Element): boolean {
  const style = getComputedStyle(element)
  const hasEdge = Number.parseFloat(style.borderTopWidth) > 0 && style.borderTopStyle !== 'none'
  return (hasEdge && colourAlpha(style.borderTopColor) > 0.05) || colourAlpha(style.backgroundColor) > 0.05
}

export function colourAlpha(colour: string): number {
  if (!colour || colour === 'transparent') return 0
  return colourChannels(colour)?.[3] ?? 1
}

/** Red, green and blue up to 255, and the opacity where the colour names one. */
function colourChannels(colour: string): number[] | undefined {
  // Browsers write mixed colours as "color(srgb 0.9 0.4 0.1 / 0.5)", others as "rgba(230, 102, 26, 0.5)".
  const numbers = /^(?:rgba?|color)\((?:srgb)?(.*)\)$/
    .exec(colour)?.[1]
    ?.match(/[\d.e-]+/g)
    ?.map(Number)
  if (!numbers || numbers.length < 3) return
  const scale = colour.startsWith('color') ? 255 : 1
  return numbers.map((number, at) => (at < 3 ? number * scale : number))
}

export function isDark(colour: string): boolean {
  const [red, green, blue, alpha = 1] = colourChannels(colour) ?? [255, 255, 255]
  return alpha > 0.6 && (0.2126 * red! + 0.7152 * green! + 0.0722 * blue!) / 255 < 0.5
}

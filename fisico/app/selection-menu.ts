import './selection-menu.css'
import { clamp } from '../../common/clamp.ts'
import { type Markup, svg } from '../../common/markup.ts'
import { minus, type Point } from '../engine/points.ts'
import { stage, vibrate } from '../engine/stage.ts'
import { editor, hooks } from '../engine/state.ts'
import { store } from '../engine/store.ts'
import { element, ignoreOpeningPress, onRelease, write } from './dom.ts'
import { icon } from './icons.ts'
import { type MenuCommand, type SelectionMenu, selectionMenu } from './selection-commands.ts'
import { stageBox } from './stage-box.ts'
import { photoBar } from './tracing-photo.ts'

/** The small card beside what is selected, with what can be done with it. It folds to a pill. */
export const menuCard = element(
  svg`<div class="selection-menu" role="toolbar" aria-label="Lo seleccionado" hidden></div>`,
)

/** Touch screens have little room beside a finger: there the card begins folded. */
let folded = store.get('velmar-fisico-popmini', !!globalThis.matchMedia?.('(hover: none)').matches)

let menu: SelectionMenu | null = null
/** Where the user put the card, for as long as the same thing stays selected. */
let pin: { of: string; x: number; y: number } | null = null

export function showMenu(): void {
  const { anim, pinching, drag } = editor
  const isBusy = anim !== null || pinching || !!drag?.moved
  menu = isBusy ? null : selectionMenu()
  menuCard.hidden = !menu
  if (!menu) return
  menuCard.classList.toggle('pill', folded)
  write(menuCard, folded ? pillHtml(menu) : cardHtml(menu))
  place()
}

function pillHtml({ pill: [name, picture] }: SelectionMenu): Markup {
  return svg`<button type="button" data-do="fold" aria-label="Abrir los ajustes de ${name}" title="Toca para abrir">${icon(picture)}${name}</button>`
}

function cardHtml({ title, held, question, rows }: SelectionMenu): Markup {
  let index = 0
  const button = ({ icon, label, on, danger, large }: MenuCommand) =>
    svg`<button type="button" class="${[large ? 'large' : 'icon-button', danger && 'danger'].filter(Boolean).join(' ')}" data-do="${index++}"${!large && svg` title="${label}"`}${on !== undefined && svg` aria-pressed="${String(on)}"`}>${icon}${large && svg`<span>${label}</span>`}</button>`
  return svg`<button type="button" class="grip" data-do="fold" aria-label="Minimizar" title="Toca para minimizar"></button>
<h3>${title}</h3>${held && svg`<p class="held">${icon('chain')}${held}</p>`}${question && svg`<p>${question}</p>`}
${rows.map(groups => svg`<div class="menu-row">${groups.filter(group => group.length).map(group => svg`<div>${group.map(button)}</div>`)}</div>`)}`
}

ignoreOpeningPress(menuCard)
menuCard.addEventListener('click', ({ target, timeStamp }) => {
  const pressed = (target as Element).closest<HTMLElement>('[data-do]')
  if (!pressed || timeStamp - movedAt < 200) return
  if (pressed.dataset.do === 'fold') {
    folded = !folded
    store.set('velmar-fisico-popmini', folded)
    hooks.afterRender()
  } else menu?.rows.flat(2)[Number(pressed.dataset.do)]?.run()
})

const MARGIN = 8

/**
 * Places the card below what is selected or, without room there, above it; for an angle, in a corner away from it. A
 * folded card lies in the upper left corner.
 */
function place(): void {
  const { width: W, height, left, top } = stageBox.getBoundingClientRect()
  // The card must not cover the tracing photo's bar at the bottom.
  const H = height - photoBar.offsetHeight
  const [w, h] = [menuCard.offsetWidth, menuCard.offsetHeight]
  const key = selectionKey()
  if (pin?.of !== key) pin = null
  if (pin && !folded) {
    moveTo(clamp(pin.x, 4, W - w - 4), clamp(pin.y, 4, H - h - 4))
    return
  }
  const thing = folded ? undefined : selectedElement()?.getBoundingClientRect()
  if (!thing) {
    moveTo(MARGIN, MARGIN)
    return
  }
  const bottom = Math.max(MARGIN, H - h - MARGIN)
  if (editor.sel!.t === 'g') {
    moveTo(MARGIN, thing.top - top + thing.height / 2 > H / 2 ? MARGIN : bottom)
    return
  }
  let y = thing.bottom - top + 10
  if (y + h > H - MARGIN) y = thing.top - top - h - 10
  if (y < MARGIN) y = bottom
  const x = thing.left - left + thing.width / 2 - w / 2
  // The card has a margin as wide as the tool bar.
  const tools = Number.parseFloat(getComputedStyle(menuCard).marginRight)
  moveTo(clamp(x, MARGIN, W - w - tools), y)
}

function moveTo(x: number, y: number): void {
  menuCard.style.left = `${x}px`
  menuCard.style.top = `${y}px`
}

/** The `data-` attribute by which the stage marks each kind of thing that can be selected. */
const MARKS = { fig: 'f', i: 'i', a: 'a', t: 't', g: 'arc' } as const

function selectedElement(): Element | null {
  const { t, id } = editor.sel!
  return stage!.svg.querySelector(`[data-${MARKS[t]}${id ? `="${id}"` : ''}]`)
}

function selectionKey(): string {
  return `${editor.sel?.t}:${editor.sel?.id ?? ''}`
}

/** A long press lifts the card, which then follows the finger. */
let lift: Lift | null = null
let movedAt = -Infinity

interface Lift {
  pointer: number
  /** Where the finger pressed, and where the card lay. */
  from: Point
  card: Point
  timer: ReturnType<typeof setTimeout>
  state: 'waiting' | 'lifted' | 'moved'
}

menuCard.addEventListener('pointerdown', event => {
  if (event.button || !event.isPrimary || folded) return
  putDown()
  const { pointerId: pointer, clientX, clientY } = event
  const timer = setTimeout(() => {
    lift!.state = 'lifted'
    vibrate(25)
    menuCard.classList.add('lifted')
  }, 380)
  lift = {
    pointer,
    from: [clientX, clientY],
    card: [menuCard.offsetLeft, menuCard.offsetTop],
    timer,
    state: 'waiting',
  }
})
menuCard.addEventListener('pointermove', event => {
  if (event.pointerId !== lift?.pointer) return
  const [dx, dy] = minus([event.clientX, event.clientY], lift.from)
  if (lift.state === 'waiting') {
    if (Math.hypot(dx, dy) > 9) putDown()
    return
  }
  event.preventDefault()
  // Not captured before the card moves: a captured press would never become a click on the button under it.
  menuCard.setPointerCapture(lift.pointer)
  lift.state = 'moved'
  pin = { of: selectionKey(), x: lift.card[0] + dx, y: lift.card[1] + dy }
  place()
})
onRelease(event => {
  if (event.pointerId !== lift?.pointer) return
  // The release of a card that was moved is no press on its buttons.
  if (lift.state === 'moved') movedAt = event.timeStamp
  putDown()
})
menuCard.addEventListener('contextmenu', event => event.preventDefault())

function putDown(): void {
  clearTimeout(lift?.timer)
  lift = null
  menuCard.classList.remove('lifted')
}

import './toolbar.css'
import { svg } from '../../common/markup.ts'
import { doMirror } from '../engine/commands.ts'
import { render } from '../engine/stage.ts'
import { editor, hooks, type Tool } from '../engine/state.ts'
import { store } from '../engine/store.ts'
import { iconButton } from './controls.ts'
import {
  element,
  ignoreOpeningPress,
  listenForCommands,
  mark,
  onPressBeside,
  onRelease,
  part,
} from './dom.ts'
import { icon } from './icons.ts'
import { screens } from './screens.ts'
import { stageBox } from './stage-box.ts'
import { toast } from './toast.ts'
import { setTool, TOOLS } from './tools.ts'
import { closeViews, toggleViews, viewPopover } from './view-popover.ts'

/** The tools at the stage's right edge. When they are folded away, a tab brings them back. */
export const toolbar = element(svg`<div>
<div class="toolbar" role="toolbar" aria-label="Herramientas de dibujo" aria-orientation="vertical">${TOOLS.map(
  ({ key, icon, name, tip }) => iconButton('tool', icon, name, { tip, more: svg` data-key="${key}"` }),
)}${iconButton('mirror', 'flip-vertical', 'Espejo', { tip: 'Espejo: da la vuelta al dibujo de izquierda a derecha' })}<hr>
${iconButton('views', 'eye', 'Ajustes de vista', { tip: 'Vista, cuadrícula, imán y otra postura' })}</div>
<div class="pen-options" role="group" aria-label="Tipo de flecha"><button type="button" data-do="solid" title="Continua">${icon('arrow-solid')}</button>
<button type="button" data-do="dashed" title="Discontinua">${icon('arrow-dash')}</button></div>
<button type="button" class="toolbar-tab" data-do="unfold" title="Mostrar las herramientas"></button></div>`)

const [bar, penOptions, tab] = ['.toolbar', '.pen-options', '.toolbar-tab'].map(it => part(toolbar, it)) as [
  HTMLElement,
  HTMLElement,
  HTMLElement,
]

const FOLDED = 'velmar-fisico-vbarmini'
let folded = store.get(FOLDED, false)
editor.penDash = store.get('velmar-fisico-pendash', false)

ignoreOpeningPress(toolbar)
listenForCommands(toolbar, {
  tool({ dataset }) {
    closeViews()
    setTool(dataset.key as Tool)
  },
  mirror() {
    editor.tool = null
    doMirror()
  },
  views: toggleViews,
  solid: () => choosePen(false),
  dashed: () => choosePen(true),
  unfold,
})

export function showToolbar(): void {
  for (const button of bar.querySelectorAll<HTMLElement>('[data-do=tool]'))
    mark(button, 'aria-pressed', button.dataset.key === editor.tool)
  mark(part(bar, '[data-do=views]'), 'aria-expanded', !viewPopover.hidden)
  mark(penOptions.firstElementChild!, 'aria-pressed', !editor.penDash)
  mark(penOptions.lastElementChild!, 'aria-pressed', editor.penDash)
  bar.hidden = folded
  tab.hidden = !folded
  penOptions.hidden = folded || editor.tool !== 'pen'
  stageBox.classList.toggle('tool-in-hand', !!editor.tool)
}

/** The share of the stage's width that the bar hides; none if it is too short to reach the figure. */
export function coveredByTools(): number {
  const [stage, tools] = [stageBox.getBoundingClientRect(), bar.getBoundingClientRect()]
  return folded || tools.height <= stage.height / 2 ? 0 : (stage.right - tools.left) / stage.width
}

function choosePen(isDashed: boolean): void {
  editor.penDash = isDashed
  store.set('velmar-fisico-pendash', isDashed)
  hooks.afterRender()
}

function fold(): void {
  folded = true
  closeViews()
  editor.tool = null
  render()
}

function unfold(): void {
  folded = false
  store.set(FOLDED, false)
  render()
}

onSwipe(bar, 1, () => {
  store.set(FOLDED, true)
  fold()
  if (store.get('velmar-fisico-vtabhint', false)) return
  toast('Para sacarla, toca la pestaña del borde')
  store.set('velmar-fisico-vtabhint', true)
})
onSwipe(tab, -1, unfold)

/** Calls `run` when a finger swipes over the element, to the right (1) or left (-1). Ignores the click that may follow. */
function onSwipe(element: HTMLElement, direction: 1 | -1, run: () => void): void {
  let from: { id: number; x: number; y: number } | null = null
  let swipedAt = -Infinity
  element.addEventListener('pointerdown', ({ pointerId: id, clientX: x, clientY: y, button }) => {
    from = button ? null : { id, x, y }
  })
  element.addEventListener('pointermove', event => {
    if (event.pointerId !== from?.id) return
    const [dx, dy] = [event.clientX - from.x, event.clientY - from.y]
    // After 12 pixels to the side, a press no longer counts as a tap; after 32, it is a swipe.
    if (Math.abs(dx) <= 12 || Math.abs(dx) <= Math.abs(dy)) return
    element.setPointerCapture(from.id)
    swipedAt = event.timeStamp
    if (dx * direction <= 32) return
    from = null
    run()
  })
  onRelease(() => {
    from = null
  })
  element.addEventListener(
    'click',
    event => {
      if (event.timeStamp - swipedAt < 350) event.stopPropagation()
    },
    true,
  )
}

// Without an active tool, a press elsewhere in the editor folds the bar, though only until the next visit.
onPressBeside('.toolbar, .toolbar-tab, .view-popover, .inline-text, dialog', () => {
  if (folded || editor.tool || screens.home) return
  folded = true
  closeViews()
  hooks.afterRender()
})

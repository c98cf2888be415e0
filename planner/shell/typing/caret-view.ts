import { isCoarse, pageZoom } from '../base/screen.ts'
import { isCaretField, type TextField } from './text-fields.ts'

/** Keeps the caret in view after whatever may have hidden it behind the keyboard. */
export function keepCaretInViewOnChanges(): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  let frame = 0
  const checkSoon = () => {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(keepCaretInView)
  }
  // The delays give the keyboard time to open or close, and the browser time to scroll by itself.
  const checkAfter = (delay: number) => {
    clearTimeout(timer)
    timer = setTimeout(checkSoon, delay)
  }

  document.addEventListener('focusin', event => isCaretField(event.target) && checkAfter(320))
  document.addEventListener('focusout', () => checkAfter(250))
  document.addEventListener('input', event => isCaretField(event.target) && checkSoon())
  document.addEventListener('selectionchange', () => {
    const field = document.activeElement
    if (isCaretField(field) && !hasSelection(field)) checkAfter(350)
  })
  window.visualViewport?.addEventListener('resize', () => checkAfter(120))

  let keyboard = keyboardHeight() > 0
  new MutationObserver(() => {
    if (keyboard === document.documentElement.classList.contains('kbd')) return
    keyboard = !keyboard
    checkAfter(320)
  }).observe(document.documentElement, { attributeFilter: ['class'] })
}

/** How far the caret's line begins below the area's top border, in pixels of the page (see `pageZoom`). */
export function measureCaretTop(area: HTMLTextAreaElement): number {
  // Browsers don't tell where the caret is: a hidden copy of the text has a marker in its place.
  const mirror = document.createElement('div')
  const style = getComputedStyle(area)
  for (const property of MIRRORED) mirror.style.setProperty(property, style.getPropertyValue(property))
  mirror.style.cssText += `;position:absolute;left:-9999px;top:0;box-sizing:border-box;visibility:hidden;
    white-space:pre-wrap;overflow-wrap:break-word;width:${area.clientWidth}px`
  const marker = document.createElement('span')
  marker.textContent = '\u200b'
  mirror.append(area.value.slice(0, area.selectionEnd ?? undefined), marker)
  document.body.append(mirror)
  const top = marker.offsetTop
  mirror.remove()
  return top
}

const MIRRORED = [
  'font-family',
  'font-size',
  'font-weight',
  'font-style',
  'letter-spacing',
  'word-spacing',
  'line-height',
  'text-transform',
  'padding-top',
  'padding-left',
  'padding-right',
]

/** Scrolls the line being written to the middle of what the keyboard leaves of the screen. */
function keepCaretInView() {
  const field = document.activeElement
  // The full-screen view (`fsw`) keeps the caret in view itself.
  const keeps = isCaretField(field) && isCoarse() && keyboardHeight() > 0 && !field.closest('.fsw')
  document.documentElement.classList.toggle('kteclado', keeps)
  if (!keeps) return

  const line = lineHeight(field) * pageZoom()
  const parents = ancestors(field)
  const inPage = parents.every(parent => getComputedStyle(parent).position !== 'fixed')
  const { top, bottom } = visibleBand(field, inPage)
  // Text must not move under the finger that selects it. But a dialog may have selected it, and the keyboard hidden it.
  const box = field.getBoundingClientRect()
  if (hasSelection(field) && box.top < bottom && box.bottom > top) return
  let distance = caretMiddle(field) - (top + bottom) / 2
  if (Math.abs(distance) < 0.7 * line) return
  for (const parent of parents.filter(scrolls)) {
    const before = parent.scrollTop
    parent.scrollTop += distance / pageZoom()
    distance -= (parent.scrollTop - before) * pageZoom()
    if (Math.abs(distance) < 2) return
  }
  if (inPage) window.scrollBy(0, distance)
}

/** Where on the screen the middle of the caret's line is; a long text area is first scrolled to it. */
function caretMiddle(field: TextField): number {
  const box = field.getBoundingClientRect()
  if (!(field instanceof HTMLTextAreaElement)) return (box.top + box.bottom) / 2
  const middle = measureCaretTop(field) + lineHeight(field) / 2
  if (field.scrollHeight > field.clientHeight + 4) field.scrollTop = middle - field.clientHeight / 2
  return box.top + (field.clientTop + middle - field.scrollTop) * pageZoom()
}

function visibleBand(field: TextField, inPage: boolean) {
  const view = window.visualViewport ?? { pageTop: window.scrollY, height: window.innerHeight }
  // Not `offsetTop`: where the browser has pushed the page up, Safari measures boxes from the part that is in sight.
  let top = view.pageTop + document.documentElement.getBoundingClientRect().top
  // At the page's end, its `innerHeight` then lacks a part of the window.
  const windowHeight = Math.max(window.innerHeight, document.documentElement.clientHeight)
  let bottom = top + Math.min(view.height, windowHeight - keyboardHeight() * pageZoom())
  // The page's header, the editors' own bar and the club's tabs stick to the top, and cover what is under them.
  for (const bar of inPage ? document.querySelectorAll('.kt, .keb, .club-tab-bar') : []) {
    const box = bar.getBoundingClientRect()
    if (box.top <= top + 2 && box.bottom > top) top = box.bottom
  }
  // A dialog's buttons stick to its bottom in the same way.
  const buttons = field.closest('.dlg')?.querySelector('.dfoot')?.getBoundingClientRect()
  if (buttons) bottom = Math.min(bottom, buttons.top)
  return { top, bottom }
}

/** The keyboard's height in pixels of the page. */
export function keyboardHeight(): number {
  const root = document.documentElement
  return root.classList.contains('kbd') ? Number.parseFloat(root.style.getPropertyValue('--kb')) || 0 : 0
}

function lineHeight(field: TextField): number {
  const style = getComputedStyle(field)
  return Number.parseFloat(style.lineHeight) || 1.4 * (Number.parseFloat(style.fontSize) || 16)
}

function hasSelection(field: TextField): boolean {
  return field.selectionStart !== field.selectionEnd
}

function ancestors(element: Element): Element[] {
  const found: Element[] = []
  for (let next = element.parentElement; next && next !== document.body; next = next.parentElement)
    found.push(next)
  return found
}

function scrolls(element: Element): boolean {
  const overflow = getComputedStyle(element).overflowY
  return (overflow === 'auto' || overflow === 'scroll') && element.scrollHeight > element.clientHeight + 4
}

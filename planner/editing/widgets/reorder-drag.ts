import { type Lifted, liftByHolding } from '../../../common/held-press.ts'
import { pageZoom } from '../../shell/base/screen.ts'

/** Within so many pixels of the window's top or bottom, the page scrolls by itself. */
const EDGE = 70
const SCROLL = { by: 12, everyMs: 30 }

type OnMove = (from: number, to: number) => void

/** Lets the rows of a list be dragged after a long press, until the returned function is called. */
export function reorderByLongPress(list: HTMLElement, onMove: OnMove): () => void {
  const listening = new AbortController()
  // A carousel or a sheet around the list would follow the finger too.
  const keepTouch = (event: Event) => list.matches('.mmov') && event.stopPropagation()
  list.addEventListener('touchmove', keepTouch, { signal: listening.signal, passive: true })
  const endLifting = liftByHolding(list, {
    ms: 350,
    slack: 8,
    find: press => pressedRow(list, press),
    lift: (row, at) => liftRow(list, row, at.y, onMove),
  })
  return () => {
    endLifting()
    listening.abort()
  }
}

function pressedRow(list: HTMLElement, event: PointerEvent): HTMLElement | undefined {
  const target = event.target as Element
  if (list.children.length < 2 || target.closest('button, input, textarea, select, a')) return
  return rowsOf(list).find(row => row.contains(target))
}

function liftRow(list: HTMLElement, row: HTMLElement, startY: number, onMove: OnMove): Lifted {
  const rows = rowsOf(list)
  const boxes = rows.map(each => each.getBoundingClientRect())
  const centres = boxes.map(box => box.top + box.height / 2)
  const listTop = list.getBoundingClientRect().top
  const zoom = pageZoom()
  const from = rows.indexOf(row)
  let pointerY = startY
  let to = from

  const mark = (on: boolean) => {
    list.classList.toggle('mmov', on)
    row.classList.toggle('mdrag', on)
    document.body.classList.toggle('kdrag', on)
  }
  const scroller = setInterval(() => {
    const direction = pointerY < EDGE ? -1 : pointerY > window.innerHeight - EDGE ? 1 : 0
    if (!direction) return
    scrollerOf(list).scrollBy(0, direction * SCROLL.by)
    moveTo(pointerY)
  }, SCROLL.everyMs)

  function moveTo(y: number) {
    pointerY = y
    const offset = y - startY - (list.getBoundingClientRect().top - listTop)
    to = centres.filter((centre, at) => at !== from && centre < centres[from]! + offset).length
    for (const [at, each] of rows.entries()) {
      const shift = at === from ? offset : shiftDirection(at, from, to) * boxes[from]!.height
      each.style.translate = `0 ${shift / zoom}px`
    }
  }

  mark(true)
  window.getSelection()?.removeAllRanges()
  navigator.vibrate?.(15)
  return {
    move: ({ y }) => moveTo(y),
    end(how) {
      clearInterval(scroller)
      mark(false)
      for (const each of rows) each.style.translate = ''
      if (how === 'dropped' && to !== from) onMove(from, to)
    },
  }
}

/** Which way a row moves: up (-1) or down (1) if the dragged row has passed it, else 0. */
function shiftDirection(at: number, from: number, to: number): number {
  if (at > from && at <= to) return -1
  return at < from && at >= to ? 1 : 0
}

/** What scrolls while dragging: the dialog or sheet around the list, if there is one, else the page. */
function scrollerOf(list: HTMLElement): Element | Window {
  for (let box = list.parentElement; box && box !== document.body; box = box.parentElement)
    if (box.scrollHeight > box.clientHeight && getComputedStyle(box).overflowY === 'auto') return box
  return window
}

function rowsOf(list: HTMLElement): HTMLElement[] {
  return [...list.children] as HTMLElement[]
}

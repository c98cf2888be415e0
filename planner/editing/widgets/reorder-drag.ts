import { pageZoom } from '../../shell/base/screen.ts'

const PRESS_MS = 350
const SLACK = 8
/** Near the window's top or bottom the page scrolls by itself. */
const EDGE = 70
const SCROLL = { by: 12, everyMs: 30 }

type OnMove = (from: number, to: number) => void

/** Lets the rows of a list be dragged after a long press, until the returned function is called. */
export function reorderByLongPress(list: HTMLElement, onMove: OnMove): () => void {
  let gesture: AbortController | undefined
  const listening = new AbortController()
  const { signal } = listening

  const press = (event: PointerEvent) => {
    const row = pressedRow(list, event)
    if (!row || (gesture && !gesture.signal.aborted)) return
    gesture = followPress(list, row, event, onMove)
  }
  // There before the finger is: the browser decides at the first touch whether scrolling waits for a listener.
  const holdPageStill = (event: TouchEvent) => {
    if (!list.classList.contains('mmov')) return
    if (event.cancelable) event.preventDefault()
    event.stopPropagation()
  }
  list.addEventListener('pointerdown', press, { signal })
  list.addEventListener('touchmove', holdPageStill, { signal, passive: false })

  return () => {
    listening.abort()
    gesture?.abort()
  }
}

function pressedRow(list: HTMLElement, event: PointerEvent): HTMLElement | undefined {
  const target = event.target as Element
  if (event.button !== 0 || list.children.length < 2) return
  if (target.closest('button, input, textarea, select, a')) return
  return rowsOf(list).find(row => row.contains(target))
}

function followPress(list: HTMLElement, row: HTMLElement, start: PointerEvent, onMove: OnMove) {
  const gesture = new AbortController()
  const { signal } = gesture
  let drag: Drag | undefined

  const timer = setTimeout(() => {
    drag = liftRow(list, row, start.clientY)
  }, PRESS_MS)
  signal.addEventListener('abort', () => {
    clearTimeout(timer)
    drag?.end()
  })

  const move = (event: PointerEvent) => {
    if (event.pointerId !== start.pointerId) return
    if (drag) {
      event.preventDefault()
      drag.moveTo(event.clientY)
    } else if (Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) > SLACK)
      gesture.abort()
  }
  const release = () => {
    gesture.abort()
    if (drag && drag.to !== drag.from) onMove(drag.from, drag.to)
  }
  window.addEventListener('pointermove', move, { signal })
  window.addEventListener('pointerup', release, { signal })
  window.addEventListener('pointercancel', () => gesture.abort(), { signal })
  list.addEventListener('contextmenu', event => event.preventDefault(), { signal })
  return gesture
}

interface Drag {
  readonly from: number
  to: number
  moveTo(y: number): void
  end(): void
}

function liftRow(list: HTMLElement, row: HTMLElement, startY: number): Drag {
  const rows = rowsOf(list)
  const boxes = rows.map(each => each.getBoundingClientRect())
  const centres = boxes.map(box => box.top + box.height / 2)
  const listTop = list.getBoundingClientRect().top
  const zoom = pageZoom()
  const from = rows.indexOf(row)
  let pointerY = startY

  const mark = (on: boolean) => {
    list.classList.toggle('mmov', on)
    row.classList.toggle('mdrag', on)
    document.body.classList.toggle('kdrag', on)
  }
  const scroller = setInterval(() => {
    const direction = pointerY < EDGE ? -1 : pointerY > window.innerHeight - EDGE ? 1 : 0
    if (!direction) return
    scrollerOf(list).scrollBy(0, direction * SCROLL.by)
    drag.moveTo(pointerY)
  }, SCROLL.everyMs)

  const drag: Drag = {
    from,
    to: from,
    moveTo(y) {
      pointerY = y
      const offset = y - startY - (list.getBoundingClientRect().top - listTop)
      drag.to = centres.filter((centre, at) => at !== from && centre < centres[from]! + offset).length
      for (const [at, each] of rows.entries()) {
        const shift = at === from ? offset : givesWay(at, from, drag.to) * boxes[from]!.height
        each.style.translate = `0 ${shift / zoom}px`
      }
    },
    end() {
      clearInterval(scroller)
      mark(false)
      for (const each of rows) each.style.translate = ''
    },
  }
  mark(true)
  window.getSelection()?.removeAllRanges()
  navigator.vibrate?.(15)
  return drag
}

/** The rows that the dragged one has passed move towards the place it left. */
function givesWay(at: number, from: number, to: number): number {
  if (at > from && at <= to) return -1
  return at < from && at >= to ? 1 : 0
}

/** In a dialog or a sheet it is that which scrolls, not the page below. */
function scrollerOf(list: HTMLElement): Element | Window {
  for (let box = list.parentElement; box && box !== document.body; box = box.parentElement)
    if (box.scrollHeight > box.clientHeight && getComputedStyle(box).overflowY === 'auto') return box
  return window
}

function rowsOf(list: HTMLElement): HTMLElement[] {
  return [...list.children] as HTMLElement[]
}

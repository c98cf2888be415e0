import { useEffect } from 'react'
import type { View } from '../../core/profile/context.ts'
import { isPhone } from '../base/screen.ts'

/**
 * Bars that make room: scrolling down hides the top bar of phones (`kth`) and the floating buttons (`fabh`), scrolling
 * up brings them back, and far down the page a button leads to its top (`kup`). These are classes of the page's body, so
 * that no component has to render for them.
 */
export function useBarAutoHide(view: View): void {
  // This class tells the styles and `measure` that the calendar is shown, which keeps its top bar.
  useEffect(() => {
    document.body.classList.toggle('vcal', view === 'cal')
    return () => document.body.classList.remove('vcal')
  }, [view])

  useEffect(() => {
    const bars = new Bars(measure, document.body.classList)
    const stop = watchDirection(bars)
    return () => {
      stop()
      showBars()
    }
  }, [])
}

/** Shows all bars again, as when another view or folder opens. */
export function showBars(): void {
  document.body.classList.remove(...BAR_CLASSES)
}

const BAR_CLASSES = ['fabh', 'kth', 'kup'] as const
type BarClass = (typeof BAR_CLASSES)[number]

interface Page {
  /** How far it is scrolled, and how far it can be. */
  readonly y: number
  readonly max: number
  /** The window's height. */
  readonly height: number
  readonly isPhone: boolean
  readonly isCalendar: boolean
  /** The month's grid rests right under the calendar's header (`startGridSnapping`): the floating buttons stay. */
  readonly isParked: boolean
  /** A menu or dialog is open: scrolling in it must not move the bars, from which it may hang. */
  readonly isCovered: boolean
}

function measure(): Page {
  const { classList } = document.body
  return {
    y: window.scrollY,
    max: document.documentElement.scrollHeight - window.innerHeight,
    height: window.innerHeight,
    isPhone: isPhone(),
    isCalendar: classList.contains('vcal'),
    isParked: classList.contains('calpt'),
    isCovered: document.documentElement.classList.contains('menu-abierto'),
  }
}

/** A page that hardly scrolls keeps its bars. */
const SHORT_PAGE = 260
/** How long scrolling up doesn't count after a change of the window's height: the phone's keyboard moves the page, too. */
const RESIZE_MS = 700

/** Decides which bars show, from steps down and up the page. */
export class Bars {
  /** The lowest place reached since the bars were hidden: the way up is measured from there. */
  private turn = 0
  private height: number
  private resizedAt = Number.NEGATIVE_INFINITY

  constructor(
    private readonly page: () => Page,
    private readonly classes: Pick<DOMTokenList, 'contains' | 'toggle'>,
    private readonly now: () => number = Date.now,
  ) {
    this.height = page().height
  }

  scrolled(): void {
    const { y, max } = this.readPage()
    if (y > this.turn || !(this.classes.contains('kth') || this.classes.contains('fabh'))) this.turn = y
    if (y <= 4 || max < SHORT_PAGE) this.set({ fabh: false, kth: false, kup: false })
  }

  /** Called when scrolling has ended: at the end of a long page all bars show. */
  settled(): void {
    const { y, max, isCalendar, isParked } = this.readPage()
    if (!isCalendar && max >= 700 && y >= max - 60) this.set({ fabh: false, kth: false, kup: true })
    else if (isParked) this.set({ fabh: false })
  }

  down() {
    const { y, max, isPhone, isCalendar, isParked, isCovered } = this.readPage()
    if (isCovered) return
    if (max < SHORT_PAGE) return this.set({ fabh: false, kth: false })
    if (y < max - 4) this.set({ kup: false })
    if (y > 4 && y < max - 4 && !isParked) this.set({ fabh: true })
    if (isPhone && y > (isCalendar ? 60 : 200)) this.set({ kth: true })
  }

  up() {
    const { y, max, height, isPhone, isCalendar, isCovered } = this.readPage()
    if (isCovered) return
    if (max < SHORT_PAGE) return this.set({ fabh: false, kth: false })
    if (isCalendar && isPhone && y > 4) return this.set({ fabh: false })
    if (this.now() - this.resizedAt < RESIZE_MS) return
    if (this.turn - y < 10 && y > 4) return
    this.set({ fabh: false, kth: false, ...(this.turn > height && y > 100 && { kup: true }) })
  }

  private readPage(): Page {
    const page = this.page()
    if (page.height !== this.height) {
      this.height = page.height
      this.resizedAt = this.now()
    }
    return page
  }

  private set(changes: { [name in BarClass]?: boolean }): void {
    for (const name of BAR_CLASSES) if (name in changes) this.classes.toggle(name, changes[name])
  }
}

/** Reports steps down and up: of a finger, of a wheel, and where there is a mouse, of any other scrolling. */
function watchDirection(bars: Bars): () => void {
  const listeners = new AbortController()
  const listen = <K extends keyof WindowEventMap>(type: K, heard: (event: WindowEventMap[K]) => void) =>
    window.addEventListener(type, heard, { passive: true, signal: listeners.signal })
  const step = (down: boolean) => (down ? bars.down() : bars.up())

  const finger = new Travel(12, step)
  let fingerAt = 0
  listen('touchstart', ({ touches }) => {
    fingerAt = touches[0]!.clientY
    finger.begin()
  })
  listen('touchmove', ({ touches }) => {
    const at = touches[0]!.clientY
    finger.add(fingerAt - at)
    fingerAt = at
  })

  const wheel = new Travel(10, step)
  listen('wheel', ({ deltaY }) => {
    if (Math.abs(deltaY) > 1) wheel.add(deltaY)
  })

  const hasMouse = window.matchMedia('(pointer: fine)').matches
  let from = window.scrollY
  let settling: ReturnType<typeof setTimeout> | undefined
  listen('scroll', () => {
    bars.scrolled()
    clearTimeout(settling)
    settling = setTimeout(() => bars.settled(), 150)
    if (!hasMouse || Math.abs(window.scrollY - from) <= 10) return
    step(window.scrollY > from)
    from = window.scrollY
  })
  return () => {
    listeners.abort()
    clearTimeout(settling)
  }
}

/** Reports movement in steps of equal length; a change of direction begins a new step. */
class Travel {
  private sum = 0

  constructor(
    private readonly stepLength: number,
    private readonly step: (forward: boolean) => void,
  ) {}

  begin(): void {
    this.sum = 0
  }

  add(distance: number): void {
    this.sum = distance * this.sum < 0 ? distance : this.sum + distance
    if (Math.abs(this.sum) <= this.stepLength) return
    this.step(this.sum > 0)
    this.sum = 0
  }
}

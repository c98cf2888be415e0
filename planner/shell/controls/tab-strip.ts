import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { glide, pageZoom, prefersReducedMotion } from '../base/screen.ts'
import { useLatest } from '../base/use-latest.ts'

const PHONE_OR_TOUCH_QUERY = '(max-width:719px), (pointer:coarse)'
const SWIPE_EXEMPT_SELECTOR =
  '.ovl,.cfgp,.cfgbg,.srtbg,.ubg,.kmapw,.drov,.drpw,.kddx,.ktoast,.kn,.kt,input[type=range],[role=slider],.kflot-ok,.kflot-no'

interface TabStripProps {
  /** Holds the tabs (`Tabs`). */
  barra: RefObject<HTMLElement | null>
  actual: string
  /** The tabs in the order of their buttons. */
  ids: readonly string[]
  /** Holds the content of the current tab. */
  pista: RefObject<HTMLElement | null>
  /** Whether a swipe over the page changes the tab. */
  activo: boolean
  cambiar: (id: string) => void
}

/** When the tab changes, the line under the tabs and the new content slide into place. A swipe also changes the tab. */
export function useTabStrip({ barra, actual, ids, pista, activo, cambiar }: TabStripProps): void {
  const shown = useRef<string>(undefined)
  const list = ids.join('|')

  useLayoutEffect(() => {
    const strip = barra.current?.querySelector<HTMLElement>('.kpest')
    const order = list.split('|')
    if (!strip) return
    const before = shown.current
    const changed = before !== undefined && before !== actual
    shown.current = actual

    const place = (slides: boolean) => placeLine(strip, order.indexOf(actual), slides)
    place(changed)
    if (changed && pista.current) {
      scrollToTabTop(barra.current!, pista.current)
      if (!prefersReducedMotion())
        slideIn(pista.current, order.indexOf(actual) > order.indexOf(before) ? 28 : -28)
    }

    // Fonts and late content may still move the tabs.
    const late = setTimeout(() => place(false), 350)
    // The strip may narrow without the window: once its bar sticks to the top, the club's crest appears beside it.
    let width = strip.clientWidth
    const resize = new ResizeObserver(() => {
      if (strip.clientWidth !== width) place(false)
      width = strip.clientWidth
    })
    const scroll = () => markEdges(strip)
    resize.observe(strip)
    strip.addEventListener('scroll', scroll)
    return () => {
      clearTimeout(late)
      resize.disconnect()
      strip.removeEventListener('scroll', scroll)
    }
  }, [barra, pista, actual, list])

  const latest = useLatest({ barra, actual, ids, pista, cambiar })
  useEffect(() => (activo ? swipeTabs(latest) : undefined), [activo, latest])
}

/** Scrolls the content's top out from under the sticky bar, so that a new tab is read from its beginning. */
function scrollToTabTop(bar: HTMLElement, content: HTMLElement) {
  const gap = Number.parseFloat(getComputedStyle(bar).marginBottom) * pageZoom()
  const hidden = content.getBoundingClientRect().top - bar.getBoundingClientRect().bottom
  if (hidden < 0) window.scrollBy({ top: hidden - gap, behavior: 'instant' })
}

function placeLine(strip: HTMLElement, at: number, slides: boolean) {
  const tabs = [...strip.querySelectorAll<HTMLElement>(':scope > button')]
  const tab = tabs[at]
  const line = strip.querySelector<HTMLElement>('.kpest-l')
  for (const other of tabs) other.classList.toggle('bajo', other === tab)
  if (!tab || !line) return
  line.style.transition = slides ? 'left .24s ease-out, width .24s ease-out' : 'none'
  line.style.left = `${tab.offsetLeft}px`
  line.style.width = `${tab.offsetWidth}px`
  strip.scrollTo({ left: Math.max(0, tab.offsetLeft - 48), behavior: slides ? glide() : 'instant' })
  markEdges(strip)
}

/** Tells the styles on which sides more tabs lie hidden. */
function markEdges(strip: HTMLElement) {
  const hidden = strip.scrollWidth - strip.clientWidth
  strip.classList.toggle('mas-izq', strip.scrollLeft > 2)
  strip.classList.toggle('mas-der', hidden - strip.scrollLeft > 2)
}

function slideIn(content: HTMLElement, from: number) {
  content.animate(
    [
      { opacity: 0, transform: `translateX(${from}px)` },
      { opacity: 1, transform: 'none' },
    ],
    {
      duration: 240,
      easing: 'ease-out',
    },
  )
}

/** The step from the current tab to the one that a swipe leads to. `distance` and `width` are in pixels of the page. */
export function tabSteps(distance: number, width: number, milliseconds: number): -1 | 0 | 1 {
  const far = Math.abs(distance) > 0.2 * width
  const fast = Math.abs(distance) / Math.max(1, milliseconds) > 0.4
  if (!far && !fast) return 0
  return distance < 0 ? 1 : -1
}

function swipeTabs(strip: {
  readonly current: Pick<TabStripProps, 'barra' | 'actual' | 'ids' | 'pista' | 'cambiar'>
}): () => void {
  let swipe: { x: number; y: number; since: number; distance: number; sideways: boolean } | undefined
  const listeners = new AbortController()
  const { signal } = listeners

  const start = (event: TouchEvent) => {
    const { clientX: x, clientY: y } = event.touches[0]!
    const starts = event.touches.length === 1 && mayStartSwipe(event.target as Element)
    swipe = starts ? { x, y, since: event.timeStamp, distance: 0, sideways: false } : undefined
  }
  const move = (event: TouchEvent) => {
    if (!swipe) return
    const { clientX, clientY } = event.touches[0]!
    const [across, down] = [clientX - swipe.x, Math.abs(clientY - swipe.y)]
    if (!swipe.sideways) {
      swipe.sideways = Math.abs(across) > 12 && Math.abs(across) > 1.5 * down
      if (!swipe.sideways && down > 12) swipe = undefined
      if (!swipe?.sideways) return
    }
    if (event.cancelable) event.preventDefault()
    swipe.distance = across / pageZoom()
  }
  const end = (event: TouchEvent) => {
    const { distance = 0, since = 0 } = swipe ?? {}
    swipe = undefined
    const { actual, ids, pista } = strip.current
    const steps = tabSteps(distance, pista.current?.offsetWidth ?? 0, event.timeStamp - since)
    const next = steps ? ids[ids.indexOf(actual) + steps] : undefined
    if (next !== undefined) change(next)
  }

  function change(next: string) {
    const { barra, cambiar } = strip.current
    // Ends an edit in progress as a click outside it would. The edit cancels the click if it asks about unsaved changes.
    const press = new MouseEvent('click', { bubbles: true, cancelable: true })
    if (barra.current && !barra.current.dispatchEvent(press)) return
    ;(document.activeElement as HTMLElement | null)?.blur()
    cambiar(next)
  }

  document.addEventListener('touchstart', start, { passive: true, signal })
  document.addEventListener('touchmove', move, { passive: false, signal })
  document.addEventListener('touchend', end, { signal })
  document.addEventListener(
    'touchcancel',
    () => {
      swipe = undefined
    },
    { signal },
  )
  return () => listeners.abort()
}

function mayStartSwipe(target: Element): boolean {
  if (!window.matchMedia(PHONE_OR_TOUCH_QUERY).matches) return false
  if (target.closest(SWIPE_EXEMPT_SELECTOR) || document.querySelector('.ovl')) return false
  for (
    let element: Element | null = target;
    element && element !== document.body;
    element = element.parentElement
  ) {
    const { overflowX } = getComputedStyle(element)
    if (/auto|scroll/.test(overflowX) && element.scrollWidth > element.clientWidth + 4) return false
  }
  return true
}

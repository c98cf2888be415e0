import { glide, isPhone, pageZoom } from '../../shell/base/screen.ts'
import { isCovered } from './covered.ts'
import { snapsToGrid } from './rules.ts'

/** When the month's page has been scrolled near its grid, it scrolls on until the grid is right under the mini header. */

/** The body's class while the grid is right under the header. The frame then leaves the floating buttons in sight. */
const SNAPPED = 'calpt'
const REST_MS = 160

/** Starts the snapping. Returns the function that ends it. */
export function startGridSnapping(): () => void {
  const listeners = new AbortController()
  const options = { passive: true, signal: listeners.signal }
  let lastY = window.scrollY
  let wentUp = false
  let isTouched = false
  let resting: ReturnType<typeof setTimeout> | undefined

  function scrolled() {
    if (Math.abs(window.scrollY - lastY) > 1) wentUp = window.scrollY < lastY
    lastY = window.scrollY
    markSnapped()
    clearTimeout(resting)
    resting = setTimeout(snap, REST_MS)
  }

  function snap() {
    const target = gridScrollTarget()
    // `data-held` marks a day that is being held down to open its menu.
    if (isTouched || isCovered() || target === undefined || document.querySelector('[data-held]')) return
    const page = { y: window.scrollY, max: maxScroll(), height: window.innerHeight, isPhone: isPhone() }
    if (snapsToGrid({ ...page, target, wentUp })) window.scrollTo({ top: target, behavior: glide() })
  }

  function touched({ touches }: TouchEvent) {
    isTouched = touches.length > 0
    scrolled()
  }

  markSnapped()
  window.addEventListener('scroll', scrolled, options)
  for (const type of ['touchstart', 'touchend', 'touchcancel'] as const)
    window.addEventListener(type, touched, options)
  return () => {
    listeners.abort()
    clearTimeout(resting)
    document.body.classList.remove(SNAPPED)
  }
}

/** Keeps the page at the grid when another month changes the heights. Returns the function that cancels this. */
export function staySnapped(): (() => void) | undefined {
  if (!document.body.classList.contains(SNAPPED)) return
  const settle = () => {
    const top = gridScrollTarget()
    if (top === undefined) markSnapped()
    else window.scrollTo({ top })
  }
  settle()
  // The new month may not have its final height at once.
  const frame = requestAnimationFrame(settle)
  const timer = setTimeout(settle, 150)
  return () => {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  }
}

export function isSnapped(): boolean {
  const target = gridScrollTarget()
  return target !== undefined && Math.abs(window.scrollY - target) < 16
}

export function maxScroll(): number {
  return Math.max(0, document.documentElement.scrollHeight - window.innerHeight)
}

function markSnapped() {
  document.body.classList.toggle(SNAPPED, isSnapped())
}

/** The scroll position with the month's grid right under the mini header; none in other views or under an open summary. */
function gridScrollTarget(): number | undefined {
  const grid = document.querySelector('.month-grid')
  const header = document.querySelector<HTMLElement>('.mini-header')
  if (!grid || !header || document.querySelector('.summary-sheet.on')) return
  const headerBottom = (header.offsetTop + header.offsetHeight) * pageZoom()
  const target = Math.max(0, grid.getBoundingClientRect().top + window.scrollY - headerBottom - 4)
  // On a phone the grid fills the window. On a wider screen, the page may end before the grid gets up to the header.
  return isPhone() ? target : Math.min(target, maxScroll())
}

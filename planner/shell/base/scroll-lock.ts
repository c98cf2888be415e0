import { useEffect } from 'react'
import { isPageZoomed } from '../../../common/page-zoom.ts'
import './scroll-lock.css'
import { isCoarse } from './screen.ts'

/** Keeps the page still while any panel is open; the app's root calls it once. */
export function useMenuScrollLock(): void {
  useEffect(() => {
    const root = document.documentElement
    let frame = 0
    const check = () => {
      frame = 0
      const panels = [...document.querySelectorAll(openMenuSelector)]
      root.classList.toggle(
        'menu-abierto',
        panels.some(panel => panel.getClientRects().length > 0),
      )
    }
    const observer = new MutationObserver(() => {
      frame ||= requestAnimationFrame(check)
    })
    observer.observe(document.body, {
      childList: true,
      subtree: true,
      attributeFilter: ['class', 'hidden'],
    })
    const letGo = isCoarse() ? holdPageStill(root) : undefined
    return () => {
      observer.disconnect()
      cancelAnimationFrame(frame)
      root.classList.remove('menu-abierto')
      letGo?.()
    }
  }, [])
}

/** Everything that is marked as a popup for screen readers. */
const ariaPopupSelector = '[role=menu], [role=listbox], [role=dialog], [aria-modal=true]'

/** While one of these is to be seen, the page below holds still. */
const openMenuSelector = `.kmenu, .cfgp, .srtp, .amenu, .knpop, .kpm, .tml, .eqpop, .drp, .cfgbg, .srtbg,
  .ubg, .knbg, .kddx, .ovl, .lgov, .cpov, .drx, ${ariaPopupSelector}`

/** Panels that scroll by themselves. */
const popupSelector = `.kmenu, .cfgp, .srtp, .amenu, .knpop, .kpm, .tml, .eqpop, .drp, .dlg, .lgd, .cpm,
  ${ariaPopupSelector}`

/** While a panel is open, a finger can scroll what is inside it, but not the page below. */
function holdPageStill(root: HTMLElement): () => void {
  let from = 0
  const start = (event: TouchEvent) => {
    from = event.touches[0]!.clientY
  }
  const move = (event: TouchEvent) => {
    if (event.touches.length > 1 || !event.cancelable || !root.classList.contains('menu-abierto')) return
    if (isPageZoomed()) return
    if (!canScroll(event.target as Element, event.touches[0]!.clientY - from)) event.preventDefault()
  }
  document.addEventListener('touchstart', start, { passive: true })
  document.addEventListener('touchmove', move, { passive: false })
  return () => {
    document.removeEventListener('touchstart', start)
    document.removeEventListener('touchmove', move)
  }
}

function canScroll(target: Element, pixelsDown: number): boolean {
  const panel = target.closest(popupSelector)
  if (!panel) return false
  for (let element: Element | null = target; element; element = element.parentElement) {
    const { overflowY } = getComputedStyle(element)
    const room = element.scrollHeight - element.clientHeight
    if (/auto|scroll/.test(overflowY) && room > 1) {
      if (pixelsDown > 0) return element.scrollTop > 0
      return element.scrollTop < room - 1
    }
    if (element === panel) return false
  }
  return false
}

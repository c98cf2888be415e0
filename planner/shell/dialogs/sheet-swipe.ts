import { isPhone } from '../base/screen.ts'

const SHEETS = '.amenu, .cfgp, .srtp, .kpm'
const BACKDROPS = '.ubg, .cfgbg, .srtbg, .kpbg'
const GRAB_ZONE = 44

interface Drag {
  sheet: HTMLElement
  from: number
  since: number
  distance: number
}

/** On phones every `Popover` closes when its top is pulled down. Installed once, for the whole page. */
export function installSheetSwipe(): void {
  let touch: Drag | undefined
  let mouse: Drag | undefined

  document.addEventListener('touchstart', event => {
    // A second finger ends the pull of the first.
    if (touch) slideTo(touch.sheet, '')
    touch = event.touches.length === 1 ? begin(event, event.touches[0]!.clientY) : undefined
  })
  document.addEventListener(
    'touchmove',
    event => {
      if (touch && pull(touch, event.touches[0]!.clientY) > 0) event.preventDefault()
    },
    { passive: false },
  )
  for (const end of ['touchend', 'touchcancel'] as const)
    document.addEventListener(end, event => {
      if (touch) release(touch, event.timeStamp)
      touch = undefined
    })

  document.addEventListener('mousedown', event => {
    mouse = event.button === 0 ? begin(event, event.clientY) : undefined
  })
  document.addEventListener('mousemove', event => mouse && pull(mouse, event.clientY))
  document.addEventListener('mouseup', event => {
    if (mouse) release(mouse, event.timeStamp)
    mouse = undefined
  })
}

function begin(event: Event, from: number): Drag | undefined {
  const target = event.target as Element
  const sheet = isPhone() && target.closest<HTMLElement>(SHEETS)
  if (!sheet || target.closest('input, textarea, select')) return
  if (from - sheet.getBoundingClientRect().top > GRAB_ZONE) return
  sheet.style.transition = sheet.style.animation = 'none'
  return { sheet, from, since: event.timeStamp, distance: 0 }
}

function pull(drag: Drag, at: number): number {
  drag.distance = Math.max(0, at - drag.from)
  drag.sheet.style.transform = drag.distance ? `translateY(${drag.distance}px)` : ''
  return drag.distance
}

function release({ sheet, distance, since }: Drag, now: number) {
  const fast = distance / (now - since + 1) > 0.5
  if (distance <= 80 && !(fast && distance > 30)) return slideTo(sheet, '')
  slideTo(sheet, 'translateY(100%)')
  setTimeout(() => close(sheet), 120)
}

/** Escape closes the newest open layer. If the sheet is still there, a click on its backdrop closes it. */
function close(sheet: HTMLElement) {
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true, cancelable: true }))
  setTimeout(() => {
    if (!sheet.isConnected) return
    sheet.parentElement?.querySelector<HTMLElement>(BACKDROPS)?.click()
    setTimeout(() => sheet.isConnected && slideTo(sheet, ''), 80)
  }, 60)
}

function slideTo(sheet: HTMLElement, transform: string) {
  sheet.style.transition = 'transform .15s'
  sheet.style.transform = transform
}

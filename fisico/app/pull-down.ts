import { onRelease } from './dom.ts'

/** How a sheet at the window's bottom is pulled away with a finger. */
interface PullDown {
  /** The sheet, which follows the finger downwards. */
  sheet: HTMLElement
  /** Whether a press on the element `pressed` may begin to pull the sheet. */
  from(pressed: Element): boolean
  /** How many pixels the finger moves before the sheet follows. */
  slack?: number
  /** Whether a release closes the sheet: `distance` in pixels, `speed` in pixels per millisecond. */
  closes(pull: { distance: number; speed: number; duration: number; from: Element }): boolean
  close(): void
}

/** Makes a sheet follow the finger, and close or spring back on release. */
export function pullDown({ sheet, from, slack = 0, closes, close }: PullDown): void {
  let press: { id: number; y: number; at: number; from: Element } | null = null
  let distance = 0

  sheet.addEventListener('pointerdown', event => {
    const pressed = event.target as Element
    if (event.button || !event.isPrimary || !from(pressed)) return
    press = { id: event.pointerId, y: event.clientY, at: event.timeStamp, from: pressed }
    distance = 0
  })
  sheet.addEventListener('pointermove', event => {
    if (event.pointerId !== press?.id) return
    distance = Math.max(0, event.clientY - press.y)
    if (distance <= slack && !sheet.style.translate) return
    // The press is captured only now. Captured earlier, it would never become a click on what lies under it.
    sheet.setPointerCapture(press.id)
    sheet.style.transition = 'none'
    sheet.style.translate = `0 ${distance}px`
  })
  onRelease(event => {
    if (event.pointerId !== press?.id) return
    const duration = Math.max(1, event.timeStamp - press.at)
    const done = closes({ distance, speed: distance / duration, duration, from: press.from })
    press = null
    sheet.style.transition = ''
    sheet.style.translate = ''
    if (done) close()
  })
}

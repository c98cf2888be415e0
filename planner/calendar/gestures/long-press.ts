import { swallowEndingClick } from '../../../common/ending-click.ts'
import { isCoarse } from '../../shell/base/screen.ts'
import { getPageState, openDialog } from '../actions/page-state.ts'
import { currentCalendar } from '../model/calendar.ts'
import { isCovered } from './covered.ts'

const HOLD_MS = 500
const SLACK_PX = 8

/** A long press on these opens no menu. On a day's heading and a month's chips it does, as they fill most of the day. */
const NO_HOLD =
  'input, textarea, select, a, .boundary-chip, button:not(.week-day-head, .month-day-number, .month-chip)'

/** A long press on a day (`data-dd`) opens its menu. Returns the function that ends this. */
export function dayLongPress(): () => void {
  const listeners = new AbortController()
  const { signal } = listeners
  let hold: Hold | undefined

  function press({ target, button, clientX: x, clientY: y }: PointerEvent) {
    cancel()
    const day = dayAround(target)
    if (!day || button !== 0 || (target as Element).closest(NO_HOLD)) return
    if (isCovered() || getPageState().move) return
    day.toggleAttribute('data-held', true)
    hold = { day, top: topOf(day), x, y, timer: setTimeout(() => openMenu(day.dataset.dd!), HOLD_MS) }
  }

  function move({ clientX, clientY }: PointerEvent) {
    if (hold && Math.max(Math.abs(clientX - hold.x), Math.abs(clientY - hold.y)) > SLACK_PX) cancel()
  }

  /** Scrolling cancels the press, unless the page moves only a little, as it does while it comes to rest. */
  function scroll() {
    if (hold && Math.abs(topOf(hold.day) - hold.top) > SLACK_PX) cancel()
  }

  function openMenu(iso: string) {
    cancel()
    if (isCovered()) return
    navigator.vibrate?.(25)
    swallowEndingClick()
    openDialog({ k: 'dayMenu', day: { iso, team: currentCalendar().selected?.n ?? '' } })
  }

  function cancel() {
    clearTimeout(hold?.timer)
    hold?.day.removeAttribute('data-held')
    hold = undefined
  }

  function keepBrowserMenuAway(event: Event) {
    if (dayAround(event.target) && (hold || isCoarse())) event.preventDefault()
  }

  document.addEventListener('pointerdown', press, { signal })
  document.addEventListener('pointermove', move, { signal })
  document.addEventListener('contextmenu', keepBrowserMenuAway, { signal })
  document.addEventListener('scroll', scroll, { signal, capture: true })
  for (const type of ['pointerup', 'pointercancel'])
    document.addEventListener(type, cancel, { signal, capture: true })
  return () => {
    cancel()
    listeners.abort()
  }
}

interface Hold {
  day: HTMLElement
  /** How far the day's upper edge was below the window's when the press began. */
  top: number
  x: number
  y: number
  timer: ReturnType<typeof setTimeout>
}

const topOf = (day: HTMLElement) => day.getBoundingClientRect().top

function dayAround(target: EventTarget | null): HTMLElement | null {
  return (target as Element).closest<HTMLElement>('[data-dd]')
}

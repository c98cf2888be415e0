import { isPageZoomed } from '../../../common/page-zoom.ts'
import { setCalendarTeam, stepCalendar } from '../../core/agenda/calendar-store.ts'
import { isShortcut } from '../../shell/base/arrow-keys.ts'
import { ARROW_STEPS } from '../actions/season-timeline.tsx'
import { currentCalendar } from '../model/calendar.ts'
import { cycledFilter } from '../model/teams-in-view.ts'
import { isCovered } from './covered.ts'
import { swipeSteps } from './rules.ts'

/** These have their own use for arrow keys, and for a finger that moves sideways. */
const FIELDS = 'input, textarea, select, [contenteditable], [role=slider], [role=listbox], [role=menu]'
const NO_SWIPE = `${FIELDS}, .placed-session, .season-line`

/** Swipes and arrow keys change the period, but swipes on the title change the team. Returns the function that ends this. */
export function calendarSwipe(): () => void {
  const listeners = new AbortController()
  const { signal } = listeners
  let swipe: { x: number; y: number; time: number; step: (steps: number) => void } | undefined

  function start({ touches, target, timeStamp }: TouchEvent) {
    swipe = undefined
    const touched = target as Element
    if (touches.length !== 1 || isPageZoomed() || isCovered() || !touched.closest('main')) return
    if (touched.closest(NO_SWIPE) || scrollsSideways(touched)) return
    const step = touched.closest('.calendar-title') ? cycleTeam : stepCalendar
    swipe = { x: touches[0]!.clientX, y: touches[0]!.clientY, time: timeStamp, step }
  }

  function end({ changedTouches, timeStamp }: TouchEvent) {
    const finger = changedTouches[0]
    if (!swipe || !finger) return
    const steps = swipeSteps(finger.clientX - swipe.x, finger.clientY - swipe.y, timeStamp - swipe.time)
    if (steps && !isCovered()) swipe.step(steps)
    swipe = undefined
  }

  document.addEventListener('touchstart', start, { signal, passive: true })
  document.addEventListener('touchend', end, { signal, passive: true })
  document.addEventListener('keydown', stepByArrow, { signal })
  return () => listeners.abort()
}

export function cycleTeam(steps: number): void {
  setCalendarTeam(cycledFilter(currentCalendar(), steps), true)
}

function stepByArrow(event: KeyboardEvent) {
  const steps = ARROW_STEPS[event.key]
  if (!steps || isShortcut(event) || event.shiftKey || event.defaultPrevented) return
  if (isCovered() || (event.target as Element).closest(FIELDS)) return
  event.preventDefault()
  stepCalendar(steps)
}

function scrollsSideways(element: Element | null): boolean {
  if (!element || element === document.body) return false
  const isWider = element.scrollWidth > element.clientWidth + 4
  return (
    (isWider && /auto|scroll/.test(getComputedStyle(element).overflowX)) ||
    scrollsSideways(element.parentElement)
  )
}

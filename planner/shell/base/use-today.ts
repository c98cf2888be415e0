import { useSyncExternalStore } from 'react'
import { todayIso } from '../../core/time/dates.ts'

/** Today's date on this device. After midnight, the component is rendered again with the new one. */
export function useToday(): string {
  return useSyncExternalStore(followClock, todayIso)
}

function followClock(look: () => void) {
  const timer = setInterval(look, 30_000)
  // Timers may stop while the page is hidden, so the date is checked when it is shown again.
  document.addEventListener('visibilitychange', look)
  return () => {
    clearInterval(timer)
    document.removeEventListener('visibilitychange', look)
  }
}

import { useSyncExternalStore } from 'react'
import { todayIso } from '../../core/time/dates.ts'

/** The device's date, followed past midnight. */
export function useToday(): string {
  return useSyncExternalStore(followClock, todayIso)
}

function followClock(look: () => void) {
  const timer = setInterval(look, 30_000)
  // Timers rest while the page is out of sight.
  document.addEventListener('visibilitychange', look)
  return () => {
    clearInterval(timer)
    document.removeEventListener('visibilitychange', look)
  }
}

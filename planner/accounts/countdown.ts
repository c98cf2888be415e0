import { useEffect, useState } from 'react'

/** Renders the caller again every second while it shows a countdown. */
export function useRenderEverySecond(running: boolean): void {
  const [, tick] = useState(0)
  useEffect(() => {
    if (!running) return
    const timer = setInterval(() => tick(ticks => ticks + 1), 1000)
    return () => clearInterval(timer)
  }, [running])
}

/** 60000 is 1:00. A part of a second counts as a whole one. */
export function formatMmSs(milliseconds: number): string {
  const seconds = Math.max(1, Math.ceil(milliseconds / 1000))
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`
}

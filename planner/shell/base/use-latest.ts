import { useRef } from 'react'

/** Always the value of the newest rendering, for listeners that outlive it. */
export function useLatest<T>(value: T): { readonly current: T } {
  const latest = useRef(value)
  latest.current = value
  return latest
}

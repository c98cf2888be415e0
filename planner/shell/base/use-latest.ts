import { useRef } from 'react'

/** Always holds the value of the latest rendering, for listeners that were added in an earlier one. */
export function useLatest<T>(value: T): { readonly current: T } {
  const latest = useRef(value)
  latest.current = value
  return latest
}

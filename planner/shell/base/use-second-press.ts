import { useEffect, useState } from 'react'

/**
 * For buttons that delete something only when pressed twice. The first `press` arms the button `key`, the second one runs
 * `action`. One button is armed at a time, for a few seconds.
 */
export function useSecondPress(milliseconds = 4000) {
  const [armed, setArmed] = useState<string>()
  useEffect(() => {
    if (armed === undefined) return
    const timer = setTimeout(() => setArmed(undefined), milliseconds)
    return () => clearTimeout(timer)
  }, [armed, milliseconds])

  function press(key: string, action: () => void): void {
    setArmed(armed === key ? undefined : key)
    if (armed === key) action()
  }
  return { armed, press }
}

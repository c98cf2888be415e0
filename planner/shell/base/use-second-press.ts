import { useEffect, useState } from 'react'

/**
 * For buttons that destroy something only when they are pressed twice. `press` arms the button of that key, one at a time,
 * or runs `action` if it is armed already; the arming ends by itself.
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

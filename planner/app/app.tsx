import { useEffect, useState } from 'react'
import { LoadingSplash } from '../shell/frame/splash.tsx'
import { useSplashDone } from '../shell/views/loading-gate.ts'
import { AppProvider } from './app-provider.tsx'
import { AppRoot } from './app-root.tsx'

/** How long the splash shows at least: a shorter one would only flash up. */
const SPLASH_MS = 1850
const FADE_MS = 1000

export function App() {
  return (
    <>
      <AppProvider>
        <AppRoot />
      </AppProvider>
      <Splash />
    </>
  )
}

/** Covers the start until there is something to see. It never comes back. */
function Splash() {
  const isReady = useSplashDone()
  const wasSeen = usePassed(SPLASH_MS)
  const [out, setOut] = useState(false)
  const gone = usePassed(FADE_MS, out)
  if (!out && wasSeen && isReady) setOut(true)
  return <LoadingSplash out={out} gone={gone} />
}

/** Whether so many `milliseconds` have passed since `running` became true. */
function usePassed(milliseconds: number, running = true): boolean {
  const [passed, setPassed] = useState(false)
  useEffect(() => {
    if (!running) return
    const timer = setTimeout(() => setPassed(true), milliseconds)
    return () => clearTimeout(timer)
  }, [milliseconds, running])
  return passed
}

import { useCallback, useEffect, useRef } from 'react'
import { native } from '../../../common/native.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { useRootClass } from '../../shell/base/use-root-class.ts'
import { attempt } from '../frames/native-shell.ts'

/** Browsers allow this only in answer to a tap. Where it is refused, the view still covers the window. */
export function enterFullscreen(): void {
  if (native || document.fullscreenElement) return
  attempt(() => document.documentElement.requestFullscreen({ navigationUI: 'hide' }))
}

/** The browser takes its time to leave full screen along with whatever else had the screen. */
const SETTLING_MS = 1500

/**
 * The page is in full screen while the caller is mounted; `onExit` hears when the coach leaves it by the browser's own
 * way. Browsers also end it when the phone is locked, and with a back that was meant for what lay above. The answer
 * notes that something else has had the screen.
 */
export function useFullScreen(onExit: () => void): () => void {
  const latest = useLatest(onExit)
  const elsewhereAt = useRef(Number.NEGATIVE_INFINITY)
  const noteElsewhere = useCallback(() => {
    elsewhereAt.current = Date.now()
  }, [])
  useRootClass('fs-open')
  useEffect(() => {
    const notice = () => {
      const isBusy = document.fullscreenElement || document.hidden || document.querySelector('.ovl')
      if (!isBusy && Date.now() - elsewhereAt.current > SETTLING_MS) latest.current()
    }
    const listening = new AbortController()
    const { signal } = listening
    document.addEventListener('fullscreenchange', notice, { signal })
    document.addEventListener('visibilitychange', noteElsewhere, { signal })
    window.addEventListener('popstate', noteElsewhere, { signal })
    attempt(() => native?.bars.ocultarBarras())
    return () => {
      listening.abort()
      attempt(() =>
        native ? native.bars.mostrarBarras() : document.fullscreenElement && document.exitFullscreen(),
      )
    }
  }, [latest, noteElsewhere])
  return noteElsewhere
}

import { useCallback, useEffect, useRef } from 'react'
import { native } from '../../../common/native.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { useRootClass } from '../../shell/base/use-root-class.ts'
import { isTypingField } from '../../shell/typing/text-fields.ts'
import { attempt } from '../frames/native-shell.ts'

/** Browsers allow this only in answer to a tap. Where it is refused, the view still covers the window. */
export function enterFullscreen(): void {
  if (native || document.fullscreenElement) return
  attempt(() => document.documentElement.requestFullscreen({ navigationUI: 'hide' }))
}

/** How long the browser may take to end full screen after something else had the screen. */
const SETTLING_MS = 1500

/**
 * Ends full screen when the caller unmounts. `onExit` is called when the coach ends it by the browser's own means, but not
 * when it ended because the phone was locked, because its keyboard opened, or because "back" closed something above the view.
 * Call the returned function whenever something else has had the screen.
 */
export function useFullScreen(onExit: () => void): () => void {
  const latest = useLatest(onExit)
  const interruptedAt = useRef(Number.NEGATIVE_INFINITY)
  const markInterruption = useCallback(() => {
    interruptedAt.current = Date.now()
  }, [])
  useRootClass('fs-open')
  useEffect(() => {
    const notice = () => {
      const isBusy = document.fullscreenElement || document.hidden || document.querySelector('.ovl')
      if (!isBusy && Date.now() - interruptedAt.current > SETTLING_MS) latest.current()
    }
    const listening = new AbortController()
    const { signal } = listening
    document.addEventListener('fullscreenchange', notice, { signal })
    document.addEventListener('visibilitychange', markInterruption, { signal })
    window.addEventListener('popstate', markInterruption, { signal })
    // A text that kept the focus while its keyboard was closed gets no `focusin` when another tap opens the keyboard again.
    for (const type of ['focusin', 'pointerdown'])
      document.addEventListener(type, ({ target }) => isTypingField(target) && markInterruption(), {
        signal,
      })
    attempt(() => native?.bars.ocultarBarras())
    return () => {
      listening.abort()
      attempt(() =>
        native ? native.bars.mostrarBarras() : document.fullscreenElement && document.exitFullscreen(),
      )
    }
  }, [latest, markInterruption])
  return markInterruption
}

import { useEffect } from 'react'
import { native } from '../../../common/native.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { useRootClass } from '../../shell/base/use-root-class.ts'
import { attempt } from '../frames/native-shell.ts'

/** Browsers allow this only in answer to a tap. Where it is refused, the view still covers the window. */
export function enterFullscreen(): void {
  if (native || document.fullscreenElement) return
  attempt(() => document.documentElement.requestFullscreen({ navigationUI: 'hide' }))
}

/** The page is in full screen while the caller is mounted; `onExit` hears when the browser leaves it by itself. */
export function useFullScreen(onExit: () => void): void {
  const latest = useLatest(onExit)
  useRootClass('fs-open')
  useEffect(() => {
    const notice = () => !document.fullscreenElement && latest.current()
    document.addEventListener('fullscreenchange', notice)
    attempt(() => native?.bars.ocultarBarras())
    return () => {
      document.removeEventListener('fullscreenchange', notice)
      attempt(() =>
        native ? native.bars.mostrarBarras() : document.fullscreenElement && document.exitFullscreen(),
      )
    }
  }, [latest])
}

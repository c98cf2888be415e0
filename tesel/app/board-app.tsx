import { useEffect, useState } from 'react'
import { readLocal } from '../../common/local-storage.ts'
import { useBodyClasses } from '../editor/commands/body-classes.ts'
import { useSession } from '../editor/controls/use-session.ts'
import { ModalHost } from '../editor/dialogs/modal-host.tsx'
import { modalStore } from '../editor/dialogs/modal-store.ts'
import { BoardToast } from '../editor/overlays/stage-hints.tsx'
import { loadSketchPrefs } from '../editor/sketch/sketch-settings.ts'
import { Stage } from '../editor/stage.tsx'
import { setDockSide } from '../editor/tools/dock-drag.ts'
import { SketchSidePanel } from '../editor/tools/sketch-panel.tsx'
import { ToolPanel } from '../editor/tools/tool-panel.tsx'
import { boardContext } from '../model/context.ts'
import { renderBoard } from '../model/render-board.ts'
import { session } from '../model/session.ts'
import { afterBoot } from './after-boot.ts'
import { installBackHandling } from './back-handling.ts'
import { bootOnce } from './boot.ts'
import { listenToPlanner } from './embed/link.ts'
import { HeaderToolbar } from './header/header-toolbar.tsx'
import { followOtherWindows } from './library/other-windows.ts'
import { UpdateBanner } from './offline/update-banner.tsx'
import { OrientationGate } from './orientation-gate.tsx'
import { handleShortcut } from './shortcuts.ts'
import { BoardSplash } from './splash.tsx'
import './board-app.css'

/** How long the splash is shown at least, and how long it fades, in milliseconds. */
const SPLASH_MS = 900
const FADE_MS = 400

export function BoardApp() {
  useBodyClasses()
  const [booted, setBooted] = useState(false)
  const [splash, setSplash] = useState<'on' | 'out' | 'gone'>('on')
  const sketching = useSession(({ lapiz }) => lapiz.on)
  // Only sheets have an `el`. While one covers the board, keys must not reach the buttons behind it.
  const covered = modalStore(({ list }) => list.some(({ props }) => 'el' in props))

  useEffect(() => {
    const start = performance.now()
    let forgetPlanner = () => {}
    setDockSide(readLocal('velmar-tesel-dock2') ?? 'dk-r')
    loadSketchPrefs()
    // This begins before the library is read: otherwise, what another window saves meanwhile would be missed.
    followOtherWindows()
    void bootOnce().then(() => {
      setBooted(true)
      if (session.embed) forgetPlanner = listenToPlanner()
      const rest = Math.max(0, SPLASH_MS - (performance.now() - start))
      setTimeout(() => setSplash('out'), rest)
      setTimeout(() => setSplash('gone'), rest + FADE_MS)
      afterBoot()
    })
    const forgetBack = installBackHandling()
    const forgetPage = followPage()
    return () => {
      forgetPlanner()
      forgetBack()
      forgetPage()
    }
  }, [])

  return (
    <>
      {splash !== 'gone' && <BoardSplash out={splash === 'out'} />}
      {booted && (
        <div className="desk" inert={covered}>
          <h1 className="visually-hidden">Pizarra táctica</h1>
          <HeaderToolbar />
          <div className="board">
            <Stage />
            {sketching ? <SketchSidePanel /> : <ToolPanel />}
          </div>
          <OrientationGate />
        </div>
      )}
      <UpdateBanner />
      <BoardToast />
      <ModalHost />
    </>
  )
}

/** Listens for shortcuts, and repaints the board when the window changes its size. */
function followPage(): () => void {
  const listening = new AbortController()
  const { signal } = listening
  const paint = () => boardContext.board && renderBoard()
  document.addEventListener('keydown', handleShortcut, { signal })
  window.addEventListener('resize', paint, { signal })
  matchMedia('(orientation: portrait)').addEventListener('change', () => requestAnimationFrame(paint), {
    signal,
  })
  return () => listening.abort()
}

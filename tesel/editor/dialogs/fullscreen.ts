import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { closeAllModals, closeMenu } from './modal-store.ts'

/**
 * Switches the editor's full-screen mode, and asks the browser to switch its own. The editor's mode switches even if the
 * browser refuses.
 */
export function setFullscreen(on: boolean): void {
  closeMenu()
  selectItem(null)
  closeAllModals()
  Object.assign(session, {
    fs: on,
    fsmin: false,
    fsOpenBy: null,
    trayCat: on && session.lapiz.on ? 'sk' : '',
  })
  void (on ? enterBrowserFullscreen() : leaveBrowserFullscreen())
  bumpRev()
  // The stage has a new size in the next frame, and its final one when the browser's bars are gone.
  requestAnimationFrame(renderBoard)
  setTimeout(() => session.fs === on && renderBoard(), 300)
}

/**
 * Turns the screen of a phone held upright to landscape. Only a page in full screen may do that, so it asks for this first.
 * Returns a message for the coach if the browser refuses.
 */
export async function expandAndRotate(): Promise<string | null> {
  try {
    if (!document.fullscreenElement && !isInstalledFullscreen()) await withTimeLimit(requestFullscreen())
    owner = 'gate'
  } catch {}
  for (const orientation of ['landscape', 'landscape-primary'] as const)
    try {
      await withTimeLimit(lockOrientation(orientation))
      return null
    } catch {}
  const refusal =
    window.top === window
      ? 'Este navegador no deja girar la pantalla solo.'
      : 'Aquí dentro el navegador no deja girar la pantalla sola.'
  return `${refusal} Gira el móvil a mano (con la rotación automática activada).`
}

/** Whether this browser can turn the screen at all. */
export function canRotateScreen(): boolean {
  return document.fullscreenEnabled && 'lock' in (screen.orientation ?? {})
}

/**
 * What put the browser into full screen: the editor's button, or the gate that asks to turn a phone. Leaving the editor's
 * mode ends the browser's full screen only if the button began it.
 */
let owner: 'button' | 'gate' | null = null

/** How long the browser may take to answer a request, in milliseconds. */
const TIME_LIMIT_MS = 1500

/** TypeScript doesn't know these yet. */
interface Locks {
  orientation?: { lock?: (orientation: string) => Promise<void> }
  keyboard?: { lock?: (keys: string[]) => Promise<void>; unlock?: () => void }
}

async function enterBrowserFullscreen(): Promise<void> {
  try {
    if (!isInstalledFullscreen()) {
      if (document.fullscreenElement || !document.fullscreenEnabled) return
      await requestFullscreen()
      owner = 'button'
      // The editor's mode may have ended before the browser answered.
      if (!session.fs) return leaveBrowserFullscreen()
      // Lets the editor use Escape, to close dialogs and selections. Held down, it still leaves full screen.
      void (navigator as Locks).keyboard?.lock?.(['Escape']).catch(() => {})
    }
    await lockOrientation('landscape')
  } catch {}
}

async function leaveBrowserFullscreen(): Promise<void> {
  if (owner !== 'button' || !document.fullscreenElement) return
  disown()
  await document.exitFullscreen().catch(() => {})
}

function disown(): void {
  owner = null
  ;(navigator as Locks).keyboard?.unlock?.()
}

/** Whether the page runs as an installed app that always fills the screen. */
function isInstalledFullscreen(): boolean {
  return matchMedia('(display-mode: fullscreen)').matches && !document.fullscreenElement
}

function requestFullscreen(): Promise<void> {
  return document.documentElement.requestFullscreen({ navigationUI: 'hide' })
}

async function lockOrientation(orientation: string): Promise<void> {
  const { lock } = (screen as unknown as Locks).orientation ?? {}
  if (!lock) throw new Error('This browser does not turn the screen.')
  await lock.call(screen.orientation, orientation)
}

async function withTimeLimit(task: Promise<void>): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const late = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('No answer.')), TIME_LIMIT_MS)
  })
  await Promise.race([task, late]).finally(() => clearTimeout(timer))
}

// The system's own gesture can also end full screen: the editor's mode then ends, too.
globalThis.document?.addEventListener('fullscreenchange', () => {
  if (document.fullscreenElement || owner !== 'button') return
  disown()
  if (session.fs) setFullscreen(false)
})

import { useEffect } from 'react'
import { native } from '../../../common/native.ts'
import type { ShellWindow } from '../../shell/typing/keyboard-bridge.ts'
import { type Frame, postToFrame } from './embedded-app.tsx'

/** Turns the phone sideways and hides the system's bars while a board is open, as far as the device allows that. */
export function useLandscapeLock(): void {
  useEffect(() => {
    attempt(() => native?.bars.ocultarBarras())
    attempt(() => (native ? native.lockLandscape() : orientation().lock('landscape')))
    return () => {
      attempt(() => (native ? native.unlockOrientation() : orientation().unlock()))
      // If the full-screen view is open behind the board, the bars must stay hidden.
      if (!document.documentElement.classList.contains('fs-open')) attempt(() => native?.bars.mostrarBarras())
    }
  }, [])
}

/** Tells the frame how the keyboard and the notches cover the screen: the native shell reports that only to the planner. */
export function useBoardFrameRelay(frame: Frame): void {
  useEffect(() => {
    const shell = window as ShellWindow
    shell.__velmarKbTesel = px => postToFrame(frame, { type: 'kb', px })
    shell.__velmarSafeTesel = (...insets) => postInsets(frame, insets)
    return () => {
      delete shell.__velmarKbTesel
      delete shell.__velmarSafeTesel
    }
  }, [frame])
}

export function postKnownInsets(frame: Frame): void {
  const insets = (window as ShellWindow).__velmarSafeNow
  if (insets) postInsets(frame, insets)
}

/** Makes a request to the device, and ignores a refusal. */
export function attempt(request: () => unknown): void {
  new Promise(resolve => resolve(request())).catch(() => {})
}

function postInsets(frame: Frame, [l, t, r, b]: readonly number[]) {
  postToFrame(frame, { type: 'safe', l, t, r, b })
}

function orientation() {
  return screen.orientation as ScreenOrientation & { lock(to: 'landscape'): Promise<void> }
}

import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { keepTabInside } from '../../../common/tab-order.ts'
import './embedded-app.css'
import { isRecord, recordOf, type StoredRecord } from '../../core/base/stored.ts'
import { classes } from '../../shell/base/classes.ts'
import { useFocusScope } from '../../shell/base/focus-scope.ts'
import { useBackStep } from '../../shell/base/use-back-step.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { useRootClass } from '../../shell/base/use-root-class.ts'
import { Button } from '../../shell/controls/button.tsx'
import type { KeptWork } from './kept-work.tsx'

export type Frame = RefObject<HTMLIFrameElement | null>

const APPS = {
  tesel: {
    cls: 'teselfr',
    label: 'Pizarra',
    title: 'VELMAR Tesel',
    allow: 'fullscreen; web-share; clipboard-write',
    failure: 'No se pudo abrir la pizarra',
  },
  fisico: {
    cls: 'fisfr',
    label: 'Preparación física',
    title: 'VELMAR Preparación física',
    allow: 'clipboard-write',
    failure: 'No se pudo abrir el editor de láminas',
  },
}

const READY_WITHIN_MS = 10_000

interface EmbeddedAppProps {
  app: keyof typeof APPS
  frame: Frame
  /** Keeps on the device what the exercise doesn't have yet. */
  onKeep: KeptWork['keep']
  /** Gets the messages of the app in this frame, `ready` included. */
  onMessage: (message: StoredRecord) => void
  /** Closes an app that isn't ready yet, or couldn't be started. */
  onClose: () => void
  /** Why the app can't be used now: it still waits for its content, or what it saved is being stored. */
  waitsFor?: 'content' | 'storing'
  /** Lies over the app. */
  children?: ReactNode
}

/** One of the other two apps, in a frame over the whole window. "Back" is sent to the app, which says when to close it. */
export function EmbeddedApp({
  app,
  frame,
  onKeep,
  onMessage,
  onClose,
  waitsFor,
  children,
}: EmbeddedAppProps) {
  const { cls, label, title, allow, failure } = APPS[app]
  const dialog = useRef<HTMLDivElement>(null)
  const phase = useMessages(frame, `velmar-${app}`, message => {
    if (message.type === 'keep' && isRecord(message.work)) onKeep(message.work)
    onMessage(message)
  })
  const [backPresses, setBackPresses] = useState(0)
  const busy = !!waitsFor
  const isUsable = phase === 'ok' && !busy

  function passBackOn() {
    if (phase !== 'ok') return onClose()
    if (waitsFor !== 'storing') postToFrame(frame, { type: 'back' })
    setBackPresses(presses => presses + 1)
  }

  // The browser's "back" uses up this step, Escape doesn't. So each press registers a new step in place of the old one.
  useBackStep(true, passBackOn, backPresses)
  useRootClass(`${app}-open`)
  useFocusScope(dialog)
  useEffect(() => {
    if (isUsable) frame.current?.focus()
  }, [isUsable, frame])

  // The planner can't see the focus inside the frame. When Tab leaves the frame at either end, these elements send it back.
  const frameEdge = isUsable && (
    // biome-ignore lint/a11y/noNoninteractiveTabindex: it passes the focus on
    // biome-ignore lint/a11y/noStaticElementInteractions: the same
    <span tabIndex={0} onFocus={() => frame.current?.focus()} />
  )

  return createPortal(
    <div
      ref={dialog}
      className={classes('embedded-app', cls, phase === 'ok' && 'ok')}
      role="dialog"
      aria-modal="true"
      aria-label={label}
      aria-busy={busy || phase === 'load'}
      tabIndex={-1}
      onKeyDown={event => isUsable || keepTabInside(event)}
    >
      {frameEdge}
      <iframe
        ref={frame}
        className={`${cls}-if`}
        src={`${app}/index.html?embed=1`}
        title={title}
        allow={allow}
        inert={busy}
      />
      {(busy || phase === 'load') && <div className="embedded-app-wait" />}
      {phase === 'err' && (
        <div className={`embedded-app-failure ${cls}-msg`} role="alert">
          <h3>{failure}</h3>
          <Button tipo="acento" onClick={onClose}>
            Cerrar
          </Button>
        </div>
      )}
      {children}
      {frameEdge}
    </div>,
    document.body,
  )
}

export function postToFrame(frame: Frame, message: { type: string } & StoredRecord): void {
  try {
    frame.current?.contentWindow?.postMessage({ source: 'velmar-norba', ...message }, location.origin)
  } catch {
    // The frame is being removed.
  }
}

/** Listens to the app in the frame, and returns whether it is loading, ready (`ok`) or has failed to start. */
function useMessages(frame: Frame, source: string, onMessage: (message: StoredRecord) => void) {
  const [phase, setPhase] = useState<'load' | 'ok' | 'err'>('load')
  const latest = useLatest(onMessage)
  useEffect(() => {
    const timer = setTimeout(setPhase, READY_WITHIN_MS, 'err')
    const hear = (event: MessageEvent) => {
      const message = recordOf(event.data)
      const isFromFrame = !!event.source && event.source === frame.current?.contentWindow
      if (!isFromFrame || event.origin !== location.origin || message.source !== source) return
      if (message.type === 'ready') {
        clearTimeout(timer)
        setPhase('ok')
      }
      latest.current(message)
    }
    window.addEventListener('message', hear)
    return () => {
      clearTimeout(timer)
      window.removeEventListener('message', hear)
    }
  }, [frame, source, latest])
  return phase
}

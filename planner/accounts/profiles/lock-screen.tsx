import './lock-screen.css'
import { Lock } from 'lucide'
import { type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { keepTabInside } from '../../../common/tab-order.ts'
import { sleep } from '../../core/base/pace.ts'
import { useApp } from '../../core/profile/context.ts'
import type { Profile } from '../../core/profile/profile.ts'
import { profileInitials } from '../../core/profile/roles.ts'
import { clubServices } from '../../core/teams/club-services.ts'
import { useFocusScope } from '../../shell/base/focus-scope.ts'
import { useBackStep } from '../../shell/base/use-back-step.ts'
import { useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { SvgIcon } from '../../shell/pictures/icons.tsx'
import { profileColour } from '../../shell/pictures/profile-avatar.tsx'
import { useRenderEverySecond } from '../countdown.ts'
import { registerPinFailure } from './pin.ts'
import { FingerprintButton, PinPad } from './pin-pad.tsx'
import { useUnlock } from './use-unlock.ts'

/** Covers the app until its user unlocks the profile, or changes to another one. */
export function LockScreen({ profile }: { profile: Profile }) {
  const { unlock, switchProfile } = useApp()
  const screen = useRef<HTMLDivElement>(null)
  const circle = useRef<HTMLButtonElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const [attempts, setAttempts] = useState({ fails: 0, until: 0 })
  const pause = Math.ceil((attempts.until - Date.now()) / 1000)
  useRenderEverySecond(pause > 0)

  // A profile deleted on another device still opens: its user may want to copy unsaved work.
  const pick = (profiles: readonly Profile[]) => profiles.find(({ id }) => id === profile.id) ?? profile
  const { pad, hasReader, askForFinger, clear } = useUnlock(pick, {
    title: 'Desbloquear VELMAR Norba',
    subtitle: profile.name,
    isPaused: () => Date.now() < attempts.until,
    onWrong() {
      const next = registerPinFailure(attempts)
      setAttempts(next)
      // A pause begins: "PIN incorrecto" must not still stand there after it.
      if (!next.fails) clear()
    },
    // First the user sees for a moment that the PIN or finger was right.
    onRight: by => setTimeout(unlock, by === 'pin' ? 650 : 300),
  })

  const leaving = useTask()
  async function leave() {
    // Saves the person or kit that was being edited. On a silent connection that takes long: nobody should wait for it.
    await Promise.race([clubServices.leaveClub(() => {}), sleep(3000)])
    unlock()
    switchProfile()
  }

  useOthersInert(screen)
  useLayoutEffect(() => circle.current!.focus(), [])
  // Leaving full screen takes the focus away, so the circle is focused again.
  useEffect(() => keepOutOfFullScreen(() => circle.current?.focus()), [])
  useFocusScope(screen)

  // "Back" and Escape only close the panel. Each uses up a step in the browser's history; the new count adds another one.
  const [timesClosed, setClosed] = useState(0)
  function close() {
    setIsOpen(false)
    clear()
    setClosed(times => times + 1)
  }
  useBackStep(true, close, timesClosed)

  return createPortal(
    <div
      ref={screen}
      id="klk"
      role="dialog"
      aria-modal="true"
      aria-label="App bloqueada"
      tabIndex={-1}
      onKeyDown={keepTabInside}
    >
      <button
        ref={circle}
        type="button"
        className="lock-circle"
        inert={isOpen || leaving.busy}
        style={{ background: profileColour(profile) }}
        aria-label="Desbloquear: introducir PIN"
        onClick={() => setIsOpen(true)}
      >
        {profileInitials(profile.name)}
        <span>
          <SvgIcon d={Lock} size={20} />
        </span>
      </button>
      <h1>Bloqueado</h1>
      <p>{profile.name} · toca el círculo para desbloquear</p>
      <Button
        tipo="contorno"
        inert={isOpen}
        disabled={leaving.busy}
        onClick={() => leaving.run(leave, String)}
      >
        Cambiar de perfil
      </Button>
      {isOpen && (
        <PinPanel onClose={close}>
          <PinPad
            {...pad}
            message={
              pause > 0 ? (
                <>
                  Demasiados intentos. Espera <span role="timer">{pause}</span> s
                </>
              ) : (
                pad.message
              )
            }
          />
          {hasReader && <FingerprintButton onClick={askForFinger} />}
        </PinPanel>
      )}
    </div>,
    document.body,
  )
}

function PinPanel({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  const panel = useRef<HTMLElement>(null)
  useFocusScope(panel)
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard closes it with Escape
    // biome-ignore lint/a11y/noStaticElementInteractions: the same, the backdrop is only a large place to tap
    <div
      className="lock-back"
      onClick={event => {
        // The second tap of a double tap was meant for the circle.
        if (event.target === event.currentTarget && event.detail < 2) onClose()
      }}
    >
      <section ref={panel} className="lock-panel" aria-label="Introduce tu PIN" tabIndex={-1}>
        <h2>Introduce tu PIN</h2>
        {children}
      </section>
    </div>
  )
}

/** Ends full screen, now and later: the board, for example, would lie above the lock screen and could still be used. */
function keepOutOfFullScreen(left: () => void): () => void {
  const leave = () => {
    if (document.fullscreenElement) document.exitFullscreen().then(left, () => {})
  }
  leave()
  document.addEventListener('fullscreenchange', leave)
  return () => document.removeEventListener('fullscreenchange', leave)
}

/** Keeps keys and taps from everything else on the page, also from what opens there later. */
function useOthersInert(layer: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const stilled = new Set<HTMLElement>()
    function makeOthersInert() {
      for (const other of document.body.children as Iterable<HTMLElement>) {
        if (other === layer.current || other.inert) continue
        other.inert = true
        stilled.add(other)
      }
    }
    makeOthersInert()
    const newcomers = new MutationObserver(makeOthersInert)
    newcomers.observe(document.body, { childList: true })
    return () => {
      newcomers.disconnect()
      for (const other of stilled) other.inert = false
    }
  }, [layer])
}

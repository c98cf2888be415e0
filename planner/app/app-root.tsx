import './app-root.css'
import { Fragment, Suspense, useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { ProfileDialogs } from '../accounts/profile-dialogs.tsx'
import { FingerprintOfferDialog } from '../accounts/profiles/fingerprint-offer.tsx'
import { LockScreen } from '../accounts/profiles/lock-screen.tsx'
import { WelcomeScreen } from '../accounts/profiles/welcome.tsx'
import { LoginScreen } from '../accounts/sign-in/login.tsx'
import { useCalendarStore } from '../core/agenda/calendar-store.ts'
import { onCloudEvent } from '../core/cloud/signed-in.ts'
import { useApp } from '../core/profile/context.ts'
import { isViewer } from '../core/profile/roles.ts'
import { wipeRequest } from '../library/backup/wipe-request.ts'
import { onNativeBack, rearmRootBack, registerRootBack } from '../shell/base/back-stack.ts'
import { useMenuScrollLock } from '../shell/base/scroll-lock.ts'
import { useTask } from '../shell/base/use-task.ts'
import { Button } from '../shell/controls/button.tsx'
import { withdrawOffer } from '../shell/dialogs/toast.ts'
import { BrandLogo } from '../shell/pictures/brand-logo.tsx'
import {
  isLoaded,
  LOAD_GATE_MS,
  loadKey,
  resetLoaded,
  setSplashDone,
  useLoadedVersion,
} from '../shell/views/loading-gate.ts'
import { ScrollMemory } from '../shell/views/scroll-memory.tsx'
import { appStore } from './app-state.ts'
import { LoadingOverlay } from './loading-overlay.tsx'
import { isHome, stepBack } from './navigation.ts'
import { OutDialog } from './out-dialog.tsx'
import { RecoveryPrompt } from './recovery-prompt.tsx'
import { AppFrame, BackupBeforeWipeDialog, ClubSetup, SignupWizard } from './screens.ts'

/** The current screen, and the dialogs and notices that may lie over any screen. */
export function AppRoot() {
  const { phase, prof, datap, bootErr, loading, locked } = useApp()
  const isWaiting = useDataWait()
  const arriving = loading ?? (isWaiting && prof ? { p: prof, asP: datap } : undefined)
  useMenuScrollLock()
  useBodyClasses()
  useRootBack()
  // biome-ignore lint/correctness/useExhaustiveDependencies: an offer (message with a button) ends when its profile is left
  useEffect(() => withdrawOffer, [prof?.id])
  useEffect(() => setSplashDone(!!bootErr || (phase !== 'boot' && !isWaiting)), [bootErr, phase, isWaiting])

  return (
    <>
      {/* `inert`: nobody may type into screens that are about to be replaced. */}
      <div className="app-screens" inert={!!arriving}>
        {/* The greeting below ends after a while, even if the screen's code is still to come. */}
        <Suspense fallback={prof && <LoadingOverlay profile={prof} viewed={datap} />}>
          {bootErr ? <BootError /> : <PhaseScreen />}
        </Suspense>
      </div>
      <CloudBanner />
      <ProfileDialogs />
      <WipeBackup />
      <ScrollMemory />
      <FingerprintOfferDialog />
      <OutDialog />
      {locked && prof && <LockScreen profile={prof} />}
      {arriving && <LoadingOverlay profile={arriving.p} viewed={arriving.asP} />}
    </>
  )
}

function PhaseScreen() {
  const { phase, prof, onb } = useApp()
  const entries = useStore(appStore, state => state.entries)
  switch (phase) {
    case 'boot':
      return null
    case 'login':
      return <LoginScreen />
    case 'signup':
      return <SignupWizard />
    case 'welcome':
      return <WelcomeScreen />
    case 'app':
      if (!prof) return null
      if (onb) return <ClubSetup />
      return (
        <Fragment key={entries}>
          <AppFrame />
          {!isViewer(prof) && <RecoveryPrompt />}
        </Fragment>
      )
  }
}

function WipeBackup() {
  const request = useStore(wipeRequest)
  return <Suspense>{request && <BackupBeforeWipeDialog {...request} />}</Suspense>
}

/** Whether the app still waits for the shown profile's data. It does so no longer than `LOAD_GATE_MS`. */
function useDataWait(): boolean {
  const { phase, prof, datap, onb } = useApp()
  const entries = useStore(appStore, state => state.entries)
  const [overdueEntry, setOverdue] = useState(0)
  useLoadedVersion()
  const key = phase === 'app' && prof && !onb ? loadKey((datap ?? prof).id, prof.id) : ''

  useEffect(() => {
    if (!key) return resetLoaded()
    const timer = setTimeout(() => setOverdue(entries), LOAD_GATE_MS)
    // The frame loads the data: if its code can't be fetched, there is nothing to wait for.
    import('../shell/frame/app-frame.tsx').catch(() => setOverdue(entries))
    return () => clearTimeout(timer)
  }, [key, entries])
  return !!key && overdueEntry !== entries && !isLoaded(key)
}

function useBodyClasses(): void {
  const { phase } = useApp()
  useEffect(() => {
    document.body.classList.add('kdash')
    document.body.classList.toggle('ked', phase !== 'boot')
  }, [phase])
}

function useRootBack(): void {
  const { view } = useApp()
  const isPicking = useCalendarStore(state => !!state.cpick)
  useEffect(() => {
    const ends = [onNativeBack(stepBack), registerRootBack(stepBack, isHome)]
    return () => {
      for (const end of ends) end()
    }
  }, [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: these decide whether back has anything to do
  useEffect(rearmRootBack, [view, isPicking])
}

function BootError() {
  const { bootErr, retryBoot, signOut } = useApp()
  const task = useTask()
  return (
    <main className="boot-error">
      <BrandLogo height={48} />
      <p role="alert">{bootErr}</p>
      <Button tipo="contorno" disabled={task.busy} onClick={() => task.run(retryBoot, () => '')}>
        {task.busy ? 'Cargando…' : 'Reintentar'}
      </Button>
      <Button tipo="contorno" disabled={task.busy} onClick={signOut}>
        Cerrar sesión
      </Button>
    </main>
  )
}

/** Says that a change did not reach the cloud, until it is touched. */
function CloudBanner() {
  const [isShown, setIsShown] = useState(false)
  useEffect(() => onCloudEvent('velmar-cloud-error', () => setIsShown(true)), [])
  if (!isShown) return null
  return (
    <div role="alert">
      <button type="button" className="cloud-banner" onClick={() => setIsShown(false)}>
        Algún cambio no se ha podido subir a la nube. Toca para cerrar este aviso.
      </button>
    </div>
  )
}

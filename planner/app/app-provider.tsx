import { type ReactNode, useEffect, useLayoutEffect, useMemo } from 'react'
import { useStore } from 'zustand'
import { authService } from '../accounts/sign-in/auth.ts'
import { cloudStore } from '../core/cloud/signed-in.ts'
import { AppContext } from '../core/profile/context.ts'
import { devicePrefsStore } from '../core/profile/device-prefs.ts'
import { prefsProfile } from '../core/profile/profile.ts'
import { applyThemeAttribute } from '../core/profile/theme.ts'
import { clubServices } from '../core/teams/club-services.ts'
import { type AppState, appStore, dataPath, getApp, setApp } from './app-state.ts'
import { watchAutoLock } from './auto-lock.ts'
import { afterAuth, retryBoot } from './boot.ts'
import { gate, go } from './navigation.ts'
import { actionsOf, lock, setKeep, switchProfile, unlock, viewAs } from './profile-entry.ts'
import { adminOf, getLatestProfiles, saveProfiles, setPref, setTeams, setTheme } from './profile-list.ts'
import { checkAccountExists, deleteAccount, signOut } from './sign-out.ts'

/** Gives all screens below it the app's state and actions, and applies the profile's theme and automatic lock. */
export function AppProvider({ children }: { children: ReactNode }) {
  const state = useStore(appStore)
  const app = useMemo<AppContext>(
    () => ({
      ...state,
      ...operations,
      ...actionsOf(state.prof),
      prefProf: prefsProfile(state.prof, state.datap),
      // `seen` is what `list` was made from: by default the profiles that the screen got together with this function.
      async saveProfiles(list, cats, seen = state.profs) {
        const isFirst = !adminOf(seen) && !!adminOf(list)
        if (isFirst && !(await checkAccountExists().catch(failOffline))) return
        await saveProfiles(seen, list, cats)
      },
    }),
    [state],
  )

  const theme = app.prefProf?.theme
  useLayoutEffect(() => applyThemeAttribute(theme), [theme])

  const { prof, locked } = state
  const setting = locked ? undefined : prof?.prefs?.alock
  // biome-ignore lint/correctness/useExhaustiveDependencies: entering a profile restarts the countdown to the lock
  useEffect(() => watchAutoLock(setting, lock), [setting, prof?.id])

  return <AppContext value={app}>{children}</AppContext>
}

function failOffline(): never {
  throw new Error('sin conexión')
}

const operations: Omit<
  AppContext,
  keyof AppState | keyof ReturnType<typeof actionsOf> | 'prefProf' | 'saveProfiles'
> = {
  store: cloudStore,
  prefs: devicePrefsStore,
  identity: { uid: () => authService.dk() },
  dataPath,

  setPhase: phase => setApp({ phase }),
  endOnb: () => setApp({ onb: undefined }),
  setWel: part => setApp({ wel: { ...getApp().wel, ...part } }),
  setDlg: dlg => setApp({ dlg }),
  go,
  gate,
  lock,
  unlock,

  afterAuth,
  retryBoot,
  signOut,
  deleteAccount,
  switchProfile() {
    // Saves what the club's page saves automatically. It can't ask about other changes: this also runs on the lock screen.
    clubServices.clubLeaveGuard(() => {})
    switchProfile()
  },
  viewAs,
  reloadProfiles: getLatestProfiles,
  setKeep,
  setTeams,
  setTheme,
  setPref,
}

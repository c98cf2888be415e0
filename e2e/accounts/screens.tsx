import '../../public/base.css'
import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import { ProfileDialogs } from '../../planner/accounts/profile-dialogs.tsx'
import { FingerprintOfferDialog } from '../../planner/accounts/profiles/fingerprint-offer.tsx'
import { LockScreen } from '../../planner/accounts/profiles/lock-screen.tsx'
import { MyProfilePage } from '../../planner/accounts/profiles/my-profile.tsx'
import { providePreWipeBackup } from '../../planner/accounts/profiles/pre-wipe-backup.tsx'
import { UsersPage } from '../../planner/accounts/profiles/users-page.tsx'
import { WelcomeScreen } from '../../planner/accounts/profiles/welcome.tsx'
import { authService } from '../../planner/accounts/sign-in/auth.ts'
import { takeGoogleReturn } from '../../planner/accounts/sign-in/handover.ts'
import { LoginScreen } from '../../planner/accounts/sign-in/login.tsx'
import { SignupWizard } from '../../planner/accounts/sign-in/signup.tsx'
import { CloudError } from '../../planner/core/cloud/cloud-error.ts'
import { cloudStore, openCloud } from '../../planner/core/cloud/signed-in.ts'
import { treePath } from '../../planner/core/profile/account-docs.ts'
import { type AppContext as App, AppContext, type PendingSignup } from '../../planner/core/profile/context.ts'
import type { Profile } from '../../planner/core/profile/profile.ts'
import { provideNoClub } from '../../planner/core/teams/test-club-services.ts'

/**
 * This page shows the screens of the accounts without the rest of the app. The state around them is made up and lasts as
 * long as the page, but the sign-in is the real one. Tests reach the page's parts as `accounts`.
 */

provideNoClub()
providePreWipeBackup({ ask: async () => true })

type State = Pick<App, 'phase' | 'profs' | 'prof' | 'wel' | 'dlg' | 'keep' | 'locked' | 'view'>

const initialState: State = {
  phase: 'boot',
  profs: [],
  prof: undefined,
  wel: { unlocked: false, manage: false, busy: false },
  dlg: undefined,
  keep: { on: false },
  locked: false,
  view: 'dash',
}

const page = {
  state: initialState,
  /** What the sign-up wizard handed over. */
  signup: undefined as PendingSignup | undefined,
  /** Tests set this to make reading the account's data fail. */
  isOffline: false,
  set(_part: Partial<State>): void {},
  /** Goes on as after a sign-in. */
  async enter(): Promise<void> {},
  authService,
}

function MadeUpApp() {
  const [state, setState] = useState(initialState)
  page.state = state
  page.set = part => setState(state => ({ ...state, ...part }))
  const app: Partial<App> = {
    ...state,
    store: cloudStore,
    identity: { uid: () => authService.dk() },
    account: authService.current(),
    datap: state.prof,
    tcats: [],
    setPhase: phase => page.set({ phase }),
    setWel: part => setState(state => ({ ...state, wel: { ...state.wel, ...part } })),
    setDlg: dlg => page.set({ dlg }),
    setKeep: keep => page.set({ keep }),
    go: view => page.set({ view }),
    lock: () => page.set({ locked: true }),
    unlock: () => page.set({ locked: false }),
    async afterAuth(signup) {
      if (page.isOffline) throw new CloudError('velmar/offline-no-data')
      page.signup = signup
      await openCloud()
      page.set({ phase: 'welcome' })
    },
    async saveProfiles(list) {
      const savedVersionOf = (one?: Profile) => list.find(({ id }) => id === one?.id) ?? one
      setState(state => ({ ...state, profs: list, prof: savedVersionOf(state.prof) }))
    },
    reloadProfiles: async () => page.state.profs,
    async enterProfile(prof) {
      page.set({ prof, phase: 'app', dlg: undefined, view: 'dash' })
    },
    switchProfile: () => page.set({ prof: undefined, phase: 'welcome', locked: false, keep: { on: false } }),
    viewAs() {},
    async signOut() {
      authService.signOut()
      page.set({ phase: 'login' })
    },
    async deleteAccount(password) {
      await authService.deleteAccount(password)
      page.set({ ...initialState, phase: 'login' })
    },
    dataPath: profile => treePath(authService.dk(), (profile ?? state.prof)!),
    gate(next, pid2, action) {
      const admin = state.profs.find(profile => profile.admin)
      if (state.wel.unlocked) action()
      else if (admin) page.set({ dlg: { k: 'ppin', purpose: 'adm', pid: admin.id, next, pid2 } })
    },
    async patchSelf(change) {
      const prof = change(page.state.prof!)
      await app.saveProfiles!(page.state.profs.map(other => (other.id === prof.id ? prof : other)))
      return prof
    },
  }
  page.enter = () => app.afterAuth!()
  return (
    <AppContext value={app as App}>
      {state.phase === 'login' && <LoginScreen />}
      {state.phase === 'signup' && <SignupWizard />}
      {state.phase === 'welcome' && <WelcomeScreen />}
      {state.phase === 'app' && (
        <main className="kcfg">
          {state.view === 'setusers' && <UsersPage />}
          {state.view === 'setme' && <MyProfilePage />}
          {state.view === 'dash' && <input aria-label="Buscar" />}
        </main>
      )}
      <ProfileDialogs />
      <FingerprintOfferDialog />
      {state.locked && state.prof && <LockScreen profile={state.prof} />}
    </AppContext>
  )
}

declare global {
  var accounts: typeof page
}
globalThis.accounts = page

createRoot(document.getElementById('app')!).render(<MadeUpApp />)
authService.ready().then(() => page.set({ phase: takeGoogleReturn() === 'signup' ? 'signup' : 'login' }))

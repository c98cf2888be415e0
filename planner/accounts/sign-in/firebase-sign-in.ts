import {
  type Auth,
  browserPopupRedirectResolver,
  browserSessionPersistence,
  createUserWithEmailAndPassword,
  deleteUser,
  EmailAuthProvider,
  GoogleAuthProvider,
  getAdditionalUserInfo,
  getRedirectResult,
  indexedDBLocalPersistence,
  reauthenticateWithCredential,
  reauthenticateWithPopup,
  sendEmailVerification,
  sendPasswordResetEmail,
  setPersistence,
  signInWithCredential,
  signInWithEmailAndPassword,
  signInWithPopup,
  signInWithRedirect,
  type UserCredential,
  updatePassword,
} from 'firebase/auth'
import { isOnIphoneHomeScreen } from '../../../common/home-screen.ts'
import { sleep } from '../../core/base/pace.ts'
import { idToken, lastingPlaces } from '../../core/cloud/signed-in.ts'
import { inTime, SECOND } from '../../core/cloud/waiting-times.ts'
import { keepWork } from '../../core/profile/device-work.ts'
import type { SignInClient } from './sign-in-client.ts'

/** How long a page that comes back from Google waits for the result: a request that hangs must not block the start. */
const RETURN_LIMIT_MS = 15_000
/** Google's window opens within this time after the tap on its button, or iPhones block it. */
const OPENING_MS = 5 * SECOND
/** How long Google's answer may still be on its way once that window has been closed. */
const CLOSED_MS = 6 * SECOND

/** The hosted sign-in service through its own web client. */
export function firebaseSignIn(auth: Auth): SignInClient {
  const user = () => auth.currentUser!

  return {
    get user() {
      const { currentUser } = auth
      if (!currentUser) return undefined
      const has = (id: string) => currentUser.providerData.some(({ providerId }) => providerId === id)
      return {
        uid: currentUser.uid,
        email: currentUser.email ?? '',
        verified: currentUser.emailVerified,
        methods: { password: has('password'), google: has('google.com') },
      }
    },
    ready: () => auth.authStateReady(),
    async keepSignedIn(durably) {
      const [place] = lastingPlaces()
      // On a full device a database refuses the sign-in, so this first tries to store something. If there is no answer within
      // a second, it assumes that there is room.
      const isLasting =
        durably &&
        (place !== indexedDBLocalPersistence ||
          (await inTime(keepWork(['', '', 'probe'], {}), SECOND).catch(() => true)))
      await setPersistence(auth, isLasting ? place : browserSessionPersistence)
    },

    signUp: async (email, password) => void (await createUserWithEmailAndPassword(auth, email, password)),
    signIn: async (email, password) => void (await signInWithEmailAndPassword(auth, email, password)),
    signOut: () => auth.signOut(),
    sendReset: email => sendPasswordResetEmail(auth, email),

    reload: () => user().reload(),
    refreshToken: async () => void (await idToken()),
    sendVerification: () => sendEmailVerification(user()),
    confirmPassword: async password => {
      const credential = EmailAuthProvider.credential(user().email ?? '', password)
      await reauthenticateWithCredential(user(), credential)
    },
    setPassword: password => updatePassword(user(), password),
    deleteUser: () => deleteUser(user()),

    signInWithGoogle: async identity =>
      googleSignIn(
        identity
          ? await signInWithCredential(auth, GoogleAuthProvider.credential(identity))
          : await signInWithPopup(auth, googleProvider(), GoogleResolver),
      ),
    confirmGoogle: async identity => {
      if (identity) await reauthenticateWithCredential(user(), GoogleAuthProvider.credential(identity))
      else await reauthenticateWithPopup(user(), googleProvider(), GoogleResolver)
    },
    leaveForGoogle: email =>
      Promise.race([signInWithRedirect(auth, googleProvider(email), GoogleResolver), untilPageIsBack()]),
    returnFromGoogle: async () => {
      const limit = new Promise<null>(resolve => setTimeout(resolve, RETURN_LIMIT_MS, null))
      const result = await Promise.race([getRedirectResult(auth, GoogleResolver), limit])
      return result ? googleSignIn(result) : undefined
    },
  }
}

/** What the service's client keeps to itself, by its names in the pinned version. */
const Resolver = browserPopupRedirectResolver as unknown as new () => {
  _openPopup(...what: unknown[]): Promise<{ window: Pick<Window, 'closed' | 'close'> | null }>
}

/**
 * The service's client looks now and then whether Google's window was closed before there is an answer. On an iPhone's home
 * screen it can't see that, and would wait for ever. The window covers the app: there it counts as closed once the user touches
 * the app.
 */
class GoogleResolver extends Resolver {
  override async _openPopup(...what: unknown[]) {
    const popup = await super._openPopup(...what)
    if (isOnIphoneHomeScreen()) {
      const { window: opened } = popup
      const shown = { closed: false, close: () => opened?.close() }
      popup.window = shown
      void untilLeft().then(() => {
        shown.closed = true
      })
    }
    return popup
  }
}

async function untilLeft(): Promise<void> {
  await sleep(OPENING_MS)
  await new Promise(touched => window.addEventListener('touchstart', touched, { once: true }))
  await sleep(CLOSED_MS)
}

/** Settles when the user goes back from Google's page to this one, and it shows again as it was left. */
function untilPageIsBack(): Promise<void> {
  return new Promise(resolve =>
    window.addEventListener('pageshow', ({ persisted }) => {
      if (persisted) resolve()
    }),
  )
}

/** Makes Google ask for the account each time, since devices are shared. */
function googleProvider(email?: string): GoogleAuthProvider {
  const provider = new GoogleAuthProvider()
  provider.setCustomParameters({ prompt: 'select_account', ...(email && { login_hint: email }) })
  return provider
}

function googleSignIn(credential: UserCredential) {
  return { isNew: !!getAdditionalUserInfo(credential)?.isNewUser }
}

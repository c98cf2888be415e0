import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AuthService } from './auth-service.ts'
import type { GoogleSignIn, SignInClient, SignInUser } from './sign-in-client.ts'
import { holdSignUp } from './unfinished-signup.ts'

const PASSWORD = 'portero1'

interface StoredUser extends SignInUser {
  password?: string
}

/** A sign-in service in memory. `failing` holds the error codes of the operations that are to fail. */
class FakeService implements SignInClient {
  readonly users = new Map<string, StoredUser>()
  readonly mails: string[] = []
  readonly calls: string[] = []
  readonly failing = new Map<string, string>()
  /** The account that the user chooses on Google's page. */
  googleEmail = 'google@club.es'
  signedIn = ''
  /** Goes back from Google's page to the app's, which the browser has kept as it was. */
  goBack = () => {}
  private googleSignIn: GoogleSignIn | undefined

  add(email: string, more: Partial<StoredUser> = {}): void {
    const methods = { password: true, google: false }
    const user = { uid: `uid-${email}`, email, verified: true, methods, password: PASSWORD, ...more }
    this.users.set(email, user)
  }

  get user() {
    return this.users.get(this.signedIn)
  }

  async ready() {}

  async keepSignedIn(durably: boolean) {
    await this.call(`keepSignedIn ${durably}`)
  }

  async signUp(email: string, password: string) {
    await this.call('signUp')
    if (this.users.has(email)) throw coded('auth/email-already-in-use')
    this.add(email, { password, verified: false })
    this.signedIn = email
  }

  async signIn(email: string, password: string) {
    await this.call('signIn')
    if (this.users.get(email)?.password !== password) throw coded('auth/invalid-credential')
    this.signedIn = email
  }

  async signOut() {
    await this.call('signOut')
    this.signedIn = ''
  }

  async sendReset(email: string) {
    await this.call('sendReset')
    if (!this.users.has(email)) throw coded('auth/user-not-found')
    this.mails.push(email)
  }

  reload = () => this.call('reload')
  refreshToken = () => this.call('refreshToken')

  async sendVerification() {
    await this.call('sendVerification')
    this.mails.push(this.signedIn)
  }

  async confirmPassword(password: string) {
    await this.call('confirmPassword')
    if (this.user?.password !== password) throw coded('auth/wrong-password')
  }

  async setPassword(password: string) {
    await this.call('setPassword')
    this.add(this.signedIn, { ...this.user, password })
  }

  async deleteUser() {
    await this.call('deleteUser')
    this.users.delete(this.signedIn)
    this.signedIn = ''
  }

  async signInWithGoogle() {
    await this.call('signInWithGoogle')
    return this.googleAnswers()
  }

  async confirmGoogle() {
    await this.call('confirmGoogle')
    if (this.googleEmail !== this.signedIn) throw coded('auth/user-mismatch')
  }

  async leaveForGoogle() {
    await this.call('leaveForGoogle')
    this.googleSignIn = this.googleAnswers()
    await new Promise<void>(goBack => {
      this.goBack = goBack
    })
  }

  async returnFromGoogle() {
    const signIn = this.googleSignIn
    this.googleSignIn = undefined
    return signIn
  }

  private googleAnswers(): GoogleSignIn {
    const isNew = !this.users.has(this.googleEmail)
    if (isNew) this.add(this.googleEmail, { methods: { password: false, google: true } })
    this.signedIn = this.googleEmail
    return { isNew }
  }

  private async call(name: string) {
    this.calls.push(name)
    const code = this.failing.get(name)
    if (code) throw coded(code)
  }
}

function coded(code: string) {
  return Object.assign(new Error(code), { code })
}

/** As in a browser, `Object.keys` lists what is stored. */
class FakeStorage {
  [key: string]: unknown
  getItem(key: string) {
    return this[key] ?? null
  }
  setItem(key: string, text: string) {
    this[key] = text
  }
  removeItem(key: string) {
    delete this[key]
  }
}

let service: FakeService
let auth: AuthService

const start = () => {
  auth = new AuthService(service)
}
const failure = (code: string) => expect.objectContaining({ name: 'AuthError', code })
const recents = () => auth.recents().map(({ email }) => email)

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  service = new FakeService()
  vi.stubGlobal('localStorage', new FakeStorage())
  vi.stubGlobal('sessionStorage', new FakeStorage())
  vi.stubGlobal('navigator', {})
  start()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('an e-mail may have capitals and outer spaces; the last four accounts are remembered', async () => {
  for (const name of ['a', 'b', 'c', 'd', 'e']) service.add(`${name}@club.es`)
  for (const name of ['a', 'b', 'c', 'd']) await auth.signIn(`${name}@club.es`, PASSWORD, true)
  await auth.signIn('  B@Club.ES ', PASSWORD, true)
  expect(recents()).toEqual(['a@club.es', 'c@club.es', 'd@club.es', 'b@club.es'])
  await auth.signIn('e@club.es', PASSWORD, false)
  expect(recents()).toEqual(['c@club.es', 'd@club.es', 'b@club.es', 'e@club.es'])
})

test('what cannot succeed is refused before the service is asked', async () => {
  await expect(auth.signUp('ana@club', PASSWORD)).rejects.toEqual(failure('auth/invalid-email'))
  await expect(auth.signUp('ana@club.es', 'abcdefgh')).rejects.toEqual(failure('auth/weak-password'))
  await expect(auth.signUp('ana@club.es', 'áéíóúáé1')).rejects.toEqual(failure('auth/weak-password'))
  await expect(auth.signIn('ana@club.es', '', true)).rejects.toEqual(failure('auth/missing-password'))
  await expect(auth.sendVerification()).rejects.toEqual(failure('auth/no-user'))
  await expect(auth.changePassword(PASSWORD, 'portero22')).rejects.toEqual(failure('auth/user-not-found'))
  expect(service.calls).toEqual([])
})

test('after too many attempts, sign-in with that e-mail is closed for a minute', async () => {
  service.add('ana@club.es')
  service.add('luis@club.es')
  service.failing.set('signIn', 'auth/too-many-requests')
  await expect(auth.signIn('ana@club.es', 'x', true)).rejects.toEqual(failure('auth/too-many-requests'))
  service.failing.clear()

  vi.advanceTimersByTime(20_000)
  const again = auth.signIn('Ana@club.es', PASSWORD, true)
  await expect(again).rejects.toMatchObject({ code: 'auth/too-many-requests', retryMs: 40_000 })
  await auth.signIn('luis@club.es', PASSWORD, true)
  vi.advanceTimersByTime(40_000)
  await auth.signIn('ana@club.es', PASSWORD, true)
  expect(auth.lockedMs('ana@club.es')).toBe(0)
})

test('signing up again continues an unfinished sign-up, if the password is the same', async () => {
  expect(await auth.signUp('ana@club.es', PASSWORD)).toMatchObject({ email: 'ana@club.es' })
  service.signedIn = ''
  await expect(auth.signUp('ana@club.es', 'otra1234')).rejects.toEqual(failure('auth/email-already-in-use'))
  await auth.signUp('ana@club.es', PASSWORD)
  expect(service.mails).toEqual(['ana@club.es', 'ana@club.es'])
  service.failing.set('sendVerification', 'auth/too-many-requests')
  await auth.signUp('ana@club.es', PASSWORD)
  service.failing.clear()
  expect(auth.pending()?.email).toBe('ana@club.es')
  await expect(auth.verify()).rejects.toEqual(failure('auth/email-not-verified'))

  service.add('ana@club.es')
  service.failing.set('refreshToken', 'auth/network-request-failed')
  await expect(auth.verify()).rejects.toEqual(failure('auth/network-request-failed'))
  service.failing.clear()
  expect(await auth.verify()).toBe(true)
  expect(recents()).toEqual(['ana@club.es'])
  await expect(auth.signUp('ana@club.es', PASSWORD)).rejects.toEqual(failure('auth/email-already-in-use'))
  expect(auth.current()).toBeUndefined()
})

test('an unconfirmed account stays signed in, so that its mail can be sent again', async () => {
  service.add('ana@club.es', { verified: false })
  await expect(auth.signIn('ana@club.es', PASSWORD, true)).rejects.toEqual(failure('auth/email-not-verified'))
  await auth.sendVerification()
  expect(service.mails).toEqual(['ana@club.es'])
  expect(recents()).toEqual([])
})

test.each([
  ['a confirmed account stays signed in', '', true, true, true],
  ['an account that was never confirmed is deleted', '', false, false, false],
  ['offline, an unconfirmed account is only signed out', 'auth/network-request-failed', false, false, true],
  ['offline, a confirmed account stays signed in', 'auth/network-request-failed', true, true, true],
  ['an account deleted on another device is signed out', 'auth/user-token-expired', true, false, true],
])('at the start: %s', async (_, reloadFails, verified, staysIn, accountStays) => {
  service.add('ana@club.es', { verified })
  service.signedIn = 'ana@club.es'
  if (reloadFails) service.failing.set('reload', reloadFails)
  await auth.ready()
  expect([!!service.user, service.users.has('ana@club.es')]).toEqual([staysIn, accountStays])
})

test('an unfinished sign-up survives the end of the browser; the next start deletes one that was given up', async () => {
  const end = holdSignUp()
  await auth.signUp('ana@club.es', PASSWORD)
  // The browser ends before it has written its storage to the disk.
  for (const storage of ['localStorage', 'sessionStorage']) vi.stubGlobal(storage, new FakeStorage())
  await auth.ready()
  expect(auth.pending()?.email).toBe('ana@club.es')
  end()
  await auth.ready()
  expect([auth.pending(), service.users.size]).toEqual([undefined, 0])
})

test('an account that vanished is forgotten on the device', async () => {
  service.add('ana@club.es')
  await auth.signIn('ana@club.es', PASSWORD, true)
  auth.setClub('ana@club.es', { name: 'C.D. Robledal' })
  service.failing.set('reload', 'auth/user-disabled')
  await auth.ready()
  expect([recents(), auth.clubOf('ana@club.es')]).toEqual([[], undefined])
})

test('exists() answers yes or no, and fails if the service cannot be asked', async () => {
  service.add('ana@club.es')
  await auth.signIn('ana@club.es', PASSWORD, true)
  expect(await auth.exists()).toBe(true)
  service.failing.set('reload', 'auth/network-request-failed')
  await expect(auth.exists()).rejects.toEqual(failure('auth/network-request-failed'))
  service.failing.set('reload', 'auth/user-token-expired')
  expect(await auth.exists()).toBe(false)
  expect([auth.current(), recents()]).toEqual([undefined, []])
})

test('Google signs in known accounts; new ones are made at sign-up, not on the login screen', async () => {
  const unknown = auth.signInGoogle(true, 'login')
  await expect(unknown).rejects.toMatchObject({ code: 'auth/google-no-account', email: 'google@club.es' })
  expect([service.users.size, service.signedIn]).toEqual([0, ''])

  expect(await auth.signInGoogle(true, 'signup')).toMatchObject({ isNew: true })
  expect(recents()).toEqual([])
  expect(await auth.signInGoogle(true, 'login')).toMatchObject({ isNew: false })
  expect(recents()).toEqual(['google@club.es'])
})

test.each([
  ['auth/popup-closed-by-user', 'auth/cancelled'],
  ['auth/account-exists-with-different-credential', 'auth/account-exists'],
  ['auth/internal-error', 'auth/unknown'],
])('a popup that ends with %s is reported as %s', async (code, expected) => {
  service.failing.set('signInWithGoogle', code)
  await expect(auth.signInGoogle(true, 'login')).rejects.toEqual(failure(expected))
})

/** Calls `begin`, which leaves the app for Google's page, and starts the app anew as on the return from there. */
async function throughGoogle(begin: () => Promise<unknown>) {
  service.failing.set('signInWithGoogle', 'auth/popup-blocked')
  service.failing.set('confirmGoogle', 'auth/popup-blocked')
  begin()
  await vi.waitFor(() => expect(service.calls).toContain('leaveForGoogle'))
  start()
  await auth.ready()
  return auth.takeGoogleReturn()
}

test("without popups, a sign-up with Google continues with the account's first profile", async () => {
  const back = await throughGoogle(() => auth.signInGoogle(true, 'signup'))
  expect(back).toEqual({ to: 'profile', email: 'google@club.es' })
  expect(auth.current()?.email).toBe('google@club.es')
  expect(auth.takeGoogleReturn()).toBeUndefined()
})

test("whoever goes back from Google's page, or can't reach that page, may try again", async () => {
  service.failing.set('signInWithGoogle', 'auth/popup-blocked')
  const trip = auth.signInGoogle(true, 'signup')
  await vi.waitFor(() => expect(service.calls).toContain('leaveForGoogle'))
  service.goBack()
  await expect(trip).rejects.toEqual(failure('auth/cancelled'))

  service.failing.set('leaveForGoogle', 'auth/network-request-failed')
  await expect(auth.signInGoogle(true, 'signup')).rejects.toEqual(failure('auth/network-request-failed'))
  expect(Object.keys(sessionStorage)).toEqual([])
})

test('without popups the login screen still makes no accounts', async () => {
  const back = await throughGoogle(() => auth.signInGoogle(true, 'login'))
  expect(back).toEqual({ to: 'signup', email: 'google@club.es' })
  expect([service.users.size, auth.current()]).toEqual([0, undefined])
})

test('without popups, a deletion goes on after the return from Google, for the same account only', async () => {
  service.add('google@club.es', { methods: { password: false, google: true } })
  service.signedIn = 'google@club.es'
  expect(await throughGoogle(() => auth.deleteAccount())).toEqual({ to: 'delete' })
  const before = vi.fn(async () => {})
  await auth.deleteAccount(undefined, before)
  expect([before.mock.calls.length, service.users.size]).toEqual([1, 0])

  service.add('google@club.es', { methods: { password: false, google: true } })
  service.signedIn = 'google@club.es'
  service.googleEmail = 'otra@club.es'
  service.calls.length = 0
  vi.advanceTimersByTime(5 * 60_000)
  expect(await throughGoogle(() => auth.deleteAccount())).toBeUndefined()
  expect([[...service.users.keys()], service.signedIn]).toEqual([['google@club.es'], ''])
})

test("failures of the phone's own Google sign-in are recognised by their words", async () => {
  const plugin = { signInWithGoogle: vi.fn(), signOut: vi.fn(async () => {}) }
  auth = new AuthService(service, plugin)
  const attempt = () => auth.signInGoogle(true, 'signup')
  plugin.signInWithGoogle.mockRejectedValueOnce(new Error('The user canceled the sign-in flow.'))
  await expect(attempt()).rejects.toEqual(failure('auth/cancelled'))
  plugin.signInWithGoogle.mockRejectedValueOnce(coded('NETWORK_ERROR'))
  await expect(attempt()).rejects.toEqual(failure('auth/network-request-failed'))
  plugin.signInWithGoogle.mockResolvedValueOnce({ credential: null })
  await expect(attempt()).rejects.toEqual(failure('auth/unknown'))
  plugin.signInWithGoogle.mockResolvedValueOnce({ credential: { idToken: 'x' } })
  expect(await attempt()).toMatchObject({ isNew: true })
})

test('a new password needs the old one', async () => {
  service.add('ana@club.es')
  service.signedIn = 'ana@club.es'
  await expect(auth.changePassword('mala', 'portero22')).rejects.toEqual(failure('auth/wrong-password'))
  await expect(auth.changePassword(PASSWORD, 'porteros')).rejects.toEqual(failure('auth/weak-password'))
  await auth.changePassword(PASSWORD, 'portero22')
  expect(service.user?.password).toBe('portero22')
})

test('an account is deleted only after its data, and leaves nothing on the device', async () => {
  service.add('ana@club.es', { methods: { password: true, google: true } })
  await auth.signIn('ana@club.es', PASSWORD, true)
  auth.setAdminName('ana@club.es', 'A'.repeat(50))
  localStorage.setItem('velmar-norba-keep-uid-ana@club.es', '{}')
  expect(auth.clubOf('ana@club.es')?.admin).toBe('A'.repeat(40))

  await expect(auth.deleteAccount('mala')).rejects.toEqual(failure('auth/wrong-password'))
  const pending = coded('velmar/pending')
  await expect(auth.deleteAccount(PASSWORD, () => Promise.reject(pending))).rejects.toBe(pending)
  expect(service.users.size).toBe(1)

  service.googleEmail = 'ana@club.es'
  service.calls.length = 0
  expect(await auth.deleteAccount()).toBe('uid-ana@club.es')
  expect(service.calls).toEqual(['confirmGoogle', 'deleteUser'])
  expect([recents(), auth.clubOf('ana@club.es'), auth.lockedMs('ana@club.es')]).toEqual([[], undefined, 0])
  expect(localStorage.getItem('velmar-norba-keep-uid-ana@club.es')).toBeNull()
})

test('asking for a new password never reveals whether the account exists', async () => {
  expect(await auth.reset('nadie@club.es')).toBe(true)
  await expect(auth.reset('nadie')).rejects.toEqual(failure('auth/invalid-email'))
  service.failing.set('sendReset', 'auth/too-many-requests')
  await expect(auth.reset('ana@club.es')).rejects.toEqual(failure('auth/too-many-requests'))
  expect(auth.lockedMs('ana@club.es')).toBe(60_000)
})

test('a damaged list of accounts counts as empty, and an invalid crest or colour as none', () => {
  localStorage.setItem('velmar-norba-auth-rec', '{oh')
  expect(recents()).toEqual([])
  auth.setClub('ana@club.es', { name: 'Club', logo: 'https://x/e.png', color: 'red;--ink:red' })
  expect(auth.clubOf('ana@club.es')).toMatchObject({ club: 'Club', logo: '', color: '' })
  auth.setClub('ana@club.es', { color: '#c8102e' })
  expect(auth.clubOf('ana@club.es')).toBeUndefined()
  auth.setClub('__proto__', { name: 'Club' })
  expect(auth.clubOf('__proto__')?.club).toBe('Club')
})

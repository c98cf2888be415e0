import type { NativeShell } from '../../../common/native.ts'
import { sleep } from '../../core/base/pace.ts'
import { codeOf } from '../../core/cloud/cloud-error.ts'
import type { Account } from '../../core/profile/context.ts'
import { AuthError, mapAuthError, mapPluginError, RETRY_MS } from './auth-error.ts'
import { type AccountCard, type ClubCard, deviceMemory } from './device-memory.ts'
import type { GoogleSignIn, SignInClient, SignInMethods, SignInUser } from './sign-in-client.ts'
import { isSigningUp } from './unfinished-signup.ts'

/**
 * Everything about the account that owns a club's data: signing up and in, its e-mail, its password, its end.
 * Operations fail with an `AuthError`.
 */
export class AuthService {
  private googleReturn: GoogleReturn | undefined
  /** Who came back from Google's page to delete the account, and when. */
  private googleConfirmed = { uid: '', at: 0 }

  constructor(
    private readonly client: SignInClient,
    /** The phone's own Google sign-in. */
    private readonly plugin?: NativeShell['google'],
  ) {}

  /** Waits for the sign-in state at the app's start. Signs out if the account is gone or its sign-up was given up. */
  async ready(): Promise<void> {
    await this.client.ready()
    if (!this.plugin) this.googleReturn = await this.finishTrip()
    const { user } = this.client
    if (!user) return
    let reloaded = true
    try {
      await this.client.reload()
    } catch (error) {
      if (VANISHED.has(codeOf(error))) return this.forgetVanished(normalizeEmail(user.email))
      reloaded = false
    }
    if (!this.client.user) return
    if (this.client.user.verified) return reloaded ? this.client.refreshToken().catch(ignore) : undefined
    if (await isSigningUp()) return
    // Only after a successful reload: otherwise another device may have confirmed the e-mail and filled the account.
    if (reloaded) await this.client.deleteUser().catch(ignore)
    await this.client.signOut().catch(ignore)
  }

  /**
   * Whether the account still exists: another device may have deleted it, perhaps as an unfinished sign-up. After
   * `false` nobody is signed in. Fails when the service doesn't answer.
   */
  async exists(): Promise<boolean> {
    const { user } = this.client
    if (!user) return false
    try {
      await Promise.race([this.client.reload(), failAfterSilence()])
      return true
    } catch (error) {
      if (!VANISHED.has(codeOf(error))) throw mapAuthError(error)
      await this.forgetVanished(normalizeEmail(user.email))
      return false
    }
  }

  /** What the app has to do next after coming back from Google's page; returned only once. */
  takeGoogleReturn(): GoogleReturn | undefined {
    const answer = this.googleReturn
    this.googleReturn = undefined
    return answer
  }

  current(): Account | undefined {
    const { user } = this.client
    return user?.verified ? accountOf(user) : undefined
  }

  /** The account that has signed up but not confirmed its e-mail yet. */
  pending(): Account | undefined {
    const { user } = this.client
    return user && !user.verified ? accountOf(user) : undefined
  }

  /** The account's id, which is part of the path of all its data in the cloud. */
  dk(): string {
    return this.client.user?.uid ?? ''
  }

  methods(): SignInMethods {
    return this.client.user?.methods ?? { password: false, google: false }
  }

  recents(): Account[] {
    return deviceMemory.recents()
  }

  forgetRecent(email: string): void {
    deviceMemory.forgetRecent(normalizeEmail(email))
  }

  /** Milliseconds until sign-in with the e-mail opens again on this device. */
  lockedMs(email: string): number {
    return Math.max(0, deviceMemory.lockedUntil(normalizeEmail(email)) - Date.now())
  }

  clubOf(email: string): AccountCard | undefined {
    return deviceMemory.card(normalizeEmail(email))
  }

  setClub(email: string, card: ClubCard | undefined): void {
    deviceMemory.setClub(normalizeEmail(email), card)
  }

  setAdminName(email: string, name: string): void {
    deviceMemory.setAdminName(normalizeEmail(email), name)
  }

  async setRemember(on: boolean): Promise<void> {
    await this.client.keepSignedIn(on).catch(ignore)
  }

  async signUp(text: string, password: string): Promise<Account> {
    const email = validEmail(text)
    if (!isStrongPassword(password)) throw new AuthError('auth/weak-password')
    try {
      await this.client.keepSignedIn(true)
      await this.client.signUp(email, password)
      await this.client.sendVerification()
    } catch (error) {
      const resumed =
        codeOf(error) === 'auth/email-already-in-use' && (await this.resumeSignUp(email, password))
      if (!resumed) throw this.toAuthError(error, email)
    }
    return accountOf(this.client.user!)
  }

  async sendVerification(): Promise<void> {
    const { email } = this.signedIn()
    await this.client.sendVerification().catch(error => this.fail(error, email))
  }

  /** Fails with `auth/email-not-verified` until the link in the mail has been opened. Also fails if no new token comes. */
  async verify(): Promise<true> {
    const { email } = this.signedIn()
    await this.client.reload().catch(error => this.fail(error, email))
    const user = this.signedIn()
    if (!user.verified) throw new AuthError('auth/email-not-verified', { email })
    await this.client.refreshToken().catch(error => this.fail(error, email))
    deviceMemory.addRecent(accountOf(user))
    return true
  }

  async signIn(text: string, password: string, remember: boolean): Promise<Account> {
    const email = validEmail(text)
    if (!password) throw new AuthError('auth/missing-password')
    const retryMs = this.lockedMs(email)
    if (retryMs > 0) throw new AuthError('auth/too-many-requests', { retryMs, email })
    try {
      await this.client.keepSignedIn(remember)
      await this.client.signIn(email, password)
      await this.client.reload().catch(ignore)
      // With an unconfirmed e-mail the account stays signed in, so that the mail can be sent again.
      const account = this.current()
      if (!account) throw new AuthError('auth/email-not-verified', { email })
      deviceMemory.setLock(email, undefined)
      deviceMemory.addRecent(account)
      return account
    } catch (error) {
      throw this.toAuthError(error, email)
    }
  }

  /**
   * Google's sign-in makes an account if there is none. The mode "login" doesn't want that: it deletes the new account, and
   * fails with `auth/google-no-account`.
   */
  async signInGoogle(remember: boolean, mode: GoogleMode): Promise<{ user: Account; isNew: boolean }> {
    let signIn: GoogleSignIn
    try {
      await this.client.keepSignedIn(remember)
      signIn = this.plugin
        ? await this.client.signInWithGoogle(await googleIdentity(this.plugin))
        : await this.client.signInWithGoogle().catch(error => this.tripWithoutPopup(error, { for: mode }))
    } catch (error) {
      throw mapAuthError(error)
    }
    return this.admitGoogle(signIn, mode)
  }

  async changePassword(current: string, next: string): Promise<true> {
    const email = normalizeEmail(this.client.user?.email)
    if (!email) throw new AuthError('auth/user-not-found')
    if (!isStrongPassword(next)) throw new AuthError('auth/weak-password')
    await this.confirmPassword(current, email)
    await this.client.setPassword(next).catch(error => this.fail(error, email))
    return true
  }

  /** `before` empties the account's data once its owner is confirmed; when it fails the account stays. */
  async deleteAccount(password?: string, before?: () => Promise<void>): Promise<string> {
    const { uid, email, methods } = this.signedIn()
    if (!email) throw new AuthError('auth/no-user')
    if (methods.password && (password || !methods.google)) await this.confirmPassword(password ?? '', email)
    else await this.confirmGoogle(uid, email)
    await before?.()
    await this.client.deleteUser().catch(error => this.fail(error, email))
    deviceMemory.forget(email)
    deviceMemory.setLock(email, undefined)
    deviceMemory.forgetUid(uid)
    return uid
  }

  signOut(): void {
    this.client.signOut().catch(ignore)
    this.plugin?.signOut().catch(ignore)
  }

  /** Sends the mail for a new password. The answer never tells whether the account exists. */
  async reset(text: string): Promise<true> {
    const email = validEmail(text)
    await this.client.sendReset(email).catch(error => {
      const failure = this.toAuthError(error, email)
      if (TOLD_AT_RESET.has(failure.code)) throw failure
    })
    return true
  }

  /** Removes the account of a sign-up that was never finished. */
  async dropAbandoned(): Promise<boolean> {
    const { user } = this.client
    if (!user) return false
    const deleted = await this.client.deleteUser().then(
      () => true,
      () => false,
    )
    this.signOut()
    if (deleted) deviceMemory.forget(normalizeEmail(user.email))
    return deleted
  }

  /** Forgets an account that was deleted or closed elsewhere, or whose sign-in has expired. */
  private async forgetVanished(email: string): Promise<void> {
    deviceMemory.forgetRecent(email)
    deviceMemory.setClub(email, undefined)
    this.plugin?.signOut().catch(ignore)
    await this.client.signOut().catch(ignore)
  }

  private signedIn(): SignInUser {
    const { user } = this.client
    if (!user) throw new AuthError('auth/no-user')
    return { ...user, email: normalizeEmail(user.email) }
  }

  /** An unconfirmed account with this e-mail and password is the same person's unfinished sign-up, which continues. */
  private async resumeSignUp(email: string, password: string): Promise<boolean> {
    try {
      await this.client.signIn(email, password)
      if (!this.pending()) {
        await this.client.signOut()
        return false
      }
      await this.client.sendVerification().catch(error => {
        // The service sends one mail a minute: the last is on its way.
        if (codeOf(error) !== 'auth/too-many-requests') throw error
      })
      return true
    } catch {
      return false
    }
  }

  private async confirmPassword(password: string, email: string): Promise<void> {
    if (!password) throw new AuthError('auth/missing-password')
    await this.client.confirmPassword(password).catch(error => {
      const failure = this.toAuthError(error, email)
      throw failure.code === 'auth/invalid-credential' ? new AuthError('auth/wrong-password') : failure
    })
  }

  private async confirmGoogle(uid: string, email: string): Promise<void> {
    const { googleConfirmed } = this
    if (googleConfirmed.uid === uid && Date.now() - googleConfirmed.at < CONFIRMED_MS) return
    try {
      if (this.plugin) await this.client.confirmGoogle(await googleIdentity(this.plugin))
      else
        await this.client
          .confirmGoogle()
          .catch(error => this.tripWithoutPopup(error, { for: 'delete', uid }, email))
    } catch (error) {
      throw this.toAuthError(error, email)
    }
  }

  private async admitGoogle({ isNew }: GoogleSignIn, mode: GoogleMode) {
    const user = accountOf(this.client.user!)
    if (isNew && mode === 'login') {
      await this.client.deleteUser().catch(ignore)
      this.signOut()
      throw new AuthError('auth/google-no-account', { email: user.email })
    }
    if (!isNew) deviceMemory.addRecent(user)
    return { user, isNew }
  }

  /** Without a popup the whole page goes to Google's; when the app loads again, `ready` completes the sign-in. */
  private async tripWithoutPopup(error: unknown, trip: Trip, email?: string): Promise<never> {
    if (!NO_POPUP.has(codeOf(error))) throw error
    sessionStorage.setItem(TRIP_KEY, Object.values(trip).join(' '))
    await this.client.leaveForGoogle(email).finally(() => sessionStorage.removeItem(TRIP_KEY))
    throw new AuthError('auth/cancelled')
  }

  private async finishTrip(): Promise<GoogleReturn | undefined> {
    const trip = this.takeTrip()
    if (!trip) return undefined
    const signIn = await this.client.returnFromGoogle().catch(ignore)
    const { user } = this.client
    if (!signIn || !user) return undefined
    if (trip.for === 'delete') {
      if (user.uid !== trip.uid) return void (await this.leaveStranger(signIn))
      this.googleConfirmed = { uid: user.uid, at: Date.now() }
      return { to: 'delete' }
    }
    try {
      const { isNew } = await this.admitGoogle(signIn, trip.for)
      return isNew ? { to: 'profile', email: normalizeEmail(user.email) } : undefined
    } catch (error) {
      return { to: 'signup', email: (error as AuthError).email ?? '' }
    }
  }

  /** Signs out of the account that was chosen on Google's page, as it isn't the one to be deleted. */
  private async leaveStranger({ isNew }: GoogleSignIn): Promise<void> {
    if (isNew) await this.client.deleteUser().catch(ignore)
    await this.client.signOut().catch(ignore)
  }

  private takeTrip(): Trip | undefined {
    const [purpose, uid = ''] = (sessionStorage.getItem(TRIP_KEY) ?? '').split(' ')
    sessionStorage.removeItem(TRIP_KEY)
    if (purpose === 'delete') return { for: purpose, uid }
    return purpose === 'login' || purpose === 'signup' ? { for: purpose } : undefined
  }

  /**
   * Translates a failure of the service. If that was because of too many attempts, of any kind, sign-in with the e-mail is
   * closed on this device for a while.
   */
  private toAuthError(error: unknown, email: string): AuthError {
    const failure = mapAuthError(error)
    if (failure !== error && failure.code === 'auth/too-many-requests')
      deviceMemory.setLock(email, Date.now() + RETRY_MS)
    return failure
  }

  private fail(error: unknown, email: string): never {
    throw this.toAuthError(error, email)
  }
}

type GoogleMode = 'login' | 'signup'

/** Where to go on after the return from Google's page: the account's first profile, a sign-up, or the account's deletion. */
export type GoogleReturn = { to: 'profile' | 'signup'; email: string } | { to: 'delete' }

/** Why the page was left for Google's. Stored as its values with a space between, `for` first. */
type Trip = { for: GoogleMode } | { for: 'delete'; uid: string }

const TRIP_KEY = 'velmar-norba-auth-google'
/** On a silent connection the service's client would wait half a minute. */
const ANSWER_MS = 8000
/** The service asks for a fresh sign-in after 5 minutes. */
const CONFIRMED_MS = 4 * 60_000

const VANISHED = new Set([
  'auth/user-not-found',
  'auth/user-token-expired',
  'auth/user-disabled',
  'auth/invalid-user-token',
])
const NO_POPUP = new Set(['auth/popup-blocked', 'auth/operation-not-supported-in-this-environment'])
const TOLD_AT_RESET = new Set(['auth/network-request-failed', 'auth/too-many-requests'])

export function normalizeEmail(email: string | undefined): string {
  return (email ?? '').trim().toLowerCase()
}

export function isValidEmail(email: string): boolean {
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(normalizeEmail(email))
}

function isStrongPassword(password: string): boolean {
  return password.length >= 8 && /[a-z]/i.test(password) && /[0-9]/.test(password)
}

function validEmail(text: string): string {
  if (!isValidEmail(text)) throw new AuthError('auth/invalid-email')
  return normalizeEmail(text)
}

function accountOf({ uid, email }: SignInUser): Account {
  return { uid, email: normalizeEmail(email) }
}

async function googleIdentity(plugin: NativeShell['google']): Promise<string> {
  let identity: string | undefined
  try {
    identity = (await plugin.signInWithGoogle()).credential?.idToken
  } catch (error) {
    throw mapPluginError(error)
  }
  if (!identity) throw new AuthError('auth/unknown')
  return identity
}

async function failAfterSilence(): Promise<never> {
  await sleep(ANSWER_MS)
  throw new AuthError('auth/network-request-failed')
}

function ignore(): undefined {}

/**
 * The operations of the hosted sign-in service that the planner uses. Failures carry the service's own `code`;
 * `AuthService` decides what follows from them.
 */
export interface SignInClient {
  /** The account that is signed in. */
  readonly user: SignInUser | undefined
  /** Settles once it is known whether somebody is signed in. */
  ready(): Promise<void>
  /** Decides whether later sign-ins last longer than this browser session. */
  keepSignedIn(durably: boolean): Promise<void>

  signUp(email: string, password: string): Promise<void>
  signIn(email: string, password: string): Promise<void>
  signOut(): Promise<void>
  sendReset(email: string): Promise<void>

  /** The operations from here to `deleteUser` act on `user`. */
  reload(): Promise<void>
  /** Gets a token that says that the e-mail is confirmed: without it the cloud opens no data. */
  refreshToken(): Promise<void>
  sendVerification(): Promise<void>
  confirmPassword(password: string): Promise<void>
  setPassword(password: string): Promise<void>
  deleteUser(): Promise<void>

  /** Uses the `identity` token that the native shell got from Google; without one, opens a popup. */
  signInWithGoogle(identity?: string): Promise<GoogleSignIn>
  confirmGoogle(identity?: string): Promise<void>
  /** For browsers without popups: leaves the page for Google's. Resolves only if the user goes back without signing in. */
  leaveForGoogle(email?: string): Promise<void>
  /** The sign-in that `leaveForGoogle` led to, if the page has just come back from Google. */
  returnFromGoogle(): Promise<GoogleSignIn | undefined>
}

export interface SignInUser {
  readonly uid: string
  readonly email: string
  readonly verified: boolean
  readonly methods: SignInMethods
}

export interface SignInMethods {
  readonly password: boolean
  readonly google: boolean
}

export interface GoogleSignIn {
  /** Whether this sign-in created the account. */
  readonly isNew: boolean
}

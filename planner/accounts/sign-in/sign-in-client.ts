/**
 * The hosted sign-in service as the planner uses it, one plain operation each. Failures carry the service's own
 * `code`; what follows from them is decided in `AuthService`.
 */
export interface SignInClient {
  /** The account that is signed in. */
  readonly user: SignInUser | undefined
  /** Settles once it is known whether there is one. */
  ready(): Promise<void>
  /** Whether later sign-ins outlive this browser session. */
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

  /** With an identity that the phone has got from Google, else in a popup. */
  signInWithGoogle(identity?: string): Promise<GoogleSignIn>
  confirmGoogle(identity?: string): Promise<void>
  /** For browsers without popups: leaves the page for Google's. Resolves only if the user goes back without signing in. */
  leaveForGoogle(email?: string): Promise<void>
  /** The sign-in that the page has just come back with, if it has. */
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
  /** The sign-in made the account. */
  readonly isNew: boolean
}

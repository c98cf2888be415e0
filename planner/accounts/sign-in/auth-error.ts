import { codeOf } from '../../core/cloud/cloud-error.ts'

/** What went wrong with the account. The screens choose their texts by the `code`. */
export class AuthError extends Error {
  override readonly name = 'AuthError'
  /** How long to wait before another attempt makes sense. */
  readonly retryMs?: number
  /** The e-mail of the account that the failure is about. */
  readonly email?: string

  constructor(
    readonly code: AuthErrorCode,
    more: { retryMs?: number; email?: string } = {},
  ) {
    super(code)
    Object.assign(this, more)
  }
}

type AuthErrorCode =
  | 'auth/invalid-email'
  | 'auth/missing-password'
  | 'auth/weak-password'
  | 'auth/email-already-in-use'
  | 'auth/too-many-requests'
  | 'auth/network-request-failed'
  | 'auth/account-exists'
  | 'auth/cancelled'
  | 'auth/wrong-google'
  | 'auth/requires-recent-login'
  | 'auth/invalid-credential'
  | 'auth/wrong-password'
  | 'auth/email-not-verified'
  | 'auth/google-no-account'
  | 'auth/no-user'
  | 'auth/user-not-found'
  | 'auth/unknown'

/** How long sign-in stays closed after the service has had too many attempts. */
export const RETRY_MS = 60_000

/** Translates the service's failures. Wrong passwords and unknown e-mails share a code: nobody learns who has an account. */
export function mapAuthError(error: unknown): AuthError {
  if (error instanceof AuthError) return error
  const code = SERVICE_CODES.get(codeOf(error)) ?? 'auth/unknown'
  return new AuthError(code, code === 'auth/too-many-requests' ? { retryMs: RETRY_MS } : {})
}

/** Failures of the phone's own Google sign-in are recognised by the words in their messages. */
export function mapPluginError(error: unknown): AuthError {
  const words = `${(error as Error | undefined)?.message ?? ''} ${codeOf(error)}`
  if (/cancel/i.test(words)) return new AuthError('auth/cancelled')
  if (/network|offline|connect/i.test(words)) return new AuthError('auth/network-request-failed')
  return mapAuthError(error)
}

const SERVICE_CODES = new Map<string, AuthErrorCode>([
  ['auth/invalid-email', 'auth/invalid-email'],
  ['auth/missing-password', 'auth/missing-password'],
  ['auth/weak-password', 'auth/weak-password'],
  ['auth/email-already-in-use', 'auth/email-already-in-use'],
  ['auth/network-request-failed', 'auth/network-request-failed'],
  ['auth/requires-recent-login', 'auth/requires-recent-login'],
  ['auth/too-many-requests', 'auth/too-many-requests'],
  ['auth/account-exists-with-different-credential', 'auth/account-exists'],
  ['auth/popup-closed-by-user', 'auth/cancelled'],
  ['auth/cancelled-popup-request', 'auth/cancelled'],
  ['auth/user-cancelled', 'auth/cancelled'],
  ['auth/user-mismatch', 'auth/wrong-google'],
  ['auth/wrong-password', 'auth/invalid-credential'],
  ['auth/user-not-found', 'auth/invalid-credential'],
  ['auth/invalid-credential', 'auth/invalid-credential'],
  ['auth/invalid-login-credentials', 'auth/invalid-credential'],
  ['auth/user-disabled', 'auth/invalid-credential'],
])

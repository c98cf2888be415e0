import { type Account, type Accounts, hashPassword, isPassword } from './accounts.ts'
import { ServiceError } from './service-error.ts'
import type { TestControls } from './test-controls.ts'
import { readClaims, type Tokens } from './tokens.ts'

const ID_TOKEN_SECONDS = 3600
const RECENT_LOGIN_MS = 5 * 60_000
const LINK_MS = 60 * 60_000
const ATTEMPTS = 5
const LOCK_MS = 60_000

/** A mail that the hosted service would send. */
export interface Mail {
  email: string
  kind: 'VERIFY_EMAIL' | 'PASSWORD_RESET'
  link: string
}

interface Request {
  email?: string
  password?: string
  idToken?: string
  oobCode?: string
  newPassword?: string
  requestType?: string
  requestUri?: string
  postBody?: string
  autoCreate?: boolean
}

interface RefreshClaims {
  /** The account's id. */
  refresh: string
  /** When the user signed in, in milliseconds. */
  since: number
  provider: string
}

interface LinkClaims {
  link: Mail['kind']
  email: string
  at: number
}

interface GoogleIdentity {
  sub: string
  email: string
  name?: string
}

/** Stands in for the sign-in service: passwords, mailed links and Google identities. */
export class AccountService {
  private readonly wrong = new Map<string, { count: number; until: number }>()

  constructor(
    private readonly accounts: Accounts,
    private readonly tokens: Tokens,
    private readonly testControls: TestControls,
    private readonly projectId: string,
    private readonly mail: (kind: Mail['kind'], email: string, code: string) => void,
  ) {}

  async answer(method: string, body: Request): Promise<object> {
    await this.testControls.delayOrRefuse(`accounts:${method}`, 'write')
    switch (method) {
      case 'signUp':
        return this.signUp(body)
      case 'signInWithPassword':
        return this.signIn(body)
      case 'signInWithIdp':
        return this.signInWithGoogle(body)
      case 'lookup':
        return { users: [describe(this.owner(body))] }
      case 'sendOobCode':
        return this.sendLink(body)
      case 'update':
        return body.oobCode ? this.verify(body.oobCode) : this.changePassword(body)
      case 'resetPassword':
        return this.resetPassword(body)
      case 'delete':
        return this.remove(body)
      default:
        throw refusal(`OPERATION_NOT_ALLOWED : The local cloud knows no accounts:${method}.`)
    }
  }

  /** Exchanges a refresh token for a new id token. */
  refresh(form: URLSearchParams): object {
    const claims = this.tokens.read<RefreshClaims>(form.get('refresh_token') ?? '')
    if (!claims?.refresh) throw refusal('INVALID_REFRESH_TOKEN')
    const account = this.accounts.get(claims.refresh)
    if (!account) throw refusal('USER_NOT_FOUND')
    if (claims.since < account.sessionsSince) throw refusal('TOKEN_EXPIRED')
    const { idToken, refreshToken, expiresIn } = this.issueTokens(account, claims.provider, claims.since)
    return {
      id_token: idToken,
      access_token: idToken,
      refresh_token: refreshToken,
      expires_in: expiresIn,
      token_type: 'Bearer',
      user_id: account.id,
      project_id: this.projectId,
    }
  }

  private signUp({ email = '', password = '' }: Request) {
    if (!/^[^\s@]+@[^\s@]+$/.test(email.trim())) throw refusal('INVALID_EMAIL')
    if (this.accounts.withEmail(email)) throw refusal('EMAIL_EXISTS')
    return this.issueTokens(this.accounts.create(email, { password: hashed(password) }), 'password')
  }

  private signIn({ email = '', password = '' }: Request) {
    const account = this.accounts.withEmail(email)
    const key = email.trim().toLowerCase()
    const wrong = this.wrong.get(key) ?? { count: 0, until: 0 }
    if (wrong.until > Date.now()) throw refusal('TOO_MANY_ATTEMPTS_TRY_LATER')
    if (!account || !isPassword(password, account.password)) {
      const count = wrong.count + 1
      this.wrong.set(key, count < ATTEMPTS ? { count, until: 0 } : { count: 0, until: Date.now() + LOCK_MS })
      throw refusal('INVALID_LOGIN_CREDENTIALS')
    }
    this.wrong.delete(key)
    return { ...this.issueTokens(this.saveAtLogin(account), 'password'), registered: true }
  }

  private signInWithGoogle(body: Request) {
    const identity = readGoogleIdentity(body)
    let account = this.accounts.withGoogle(identity.sub)
    let isNewUser = false
    if (!account && body.autoCreate === false) throw refusal('EMAIL_NOT_FOUND')
    if (!account) {
      const known = this.accounts.withEmail(identity.email)
      isNewUser = !known
      // Google vouches for the e-mail. If it wasn't confirmed before, the password may be a stranger's: it stops working.
      account = known
        ? {
            ...known,
            google: identity,
            verified: true,
            ...(!known.verified && { password: undefined, sessionsSince: Date.now() }),
          }
        : this.accounts.create(identity.email, { google: identity, verified: true })
    }
    return {
      ...this.issueTokens(this.saveAtLogin(account), 'google.com'),
      isNewUser,
      providerId: 'google.com',
      federatedId: `https://accounts.google.com/${identity.sub}`,
      oauthIdToken: JSON.stringify(identity),
      emailVerified: true,
      rawUserInfo: JSON.stringify({ sub: identity.sub, email: identity.email, name: identity.name }),
    }
  }

  private sendLink({ requestType, idToken, email = '' }: Request) {
    if (requestType !== 'VERIFY_EMAIL' && requestType !== 'PASSWORD_RESET') {
      throw refusal(`OPERATION_NOT_ALLOWED : The local cloud sends no ${requestType} mails.`)
    }
    const kind = requestType
    const account = kind === 'VERIFY_EMAIL' ? this.owner({ idToken }) : this.accounts.withEmail(email)
    // An unknown address is answered like a known one, so that nobody learns who has an account.
    if (!account) return { email }
    const claims: LinkClaims = { link: kind, email: account.email, at: Date.now() }
    this.mail(kind, account.email, this.tokens.sign(claims))
    return { email: account.email }
  }

  /** Confirms an account's e-mail with the code of a mailed link. */
  verify(code: string) {
    const account = this.readLink(code, 'VERIFY_EMAIL')
    this.accounts.save({ ...account, verified: true })
    return { email: account.email, emailVerified: true }
  }

  /** Sets a new password with the code of a mailed link. Without `newPassword`, only returns the account's e-mail. */
  resetPassword({ oobCode = '', newPassword }: Request) {
    const account = this.readLink(oobCode, 'PASSWORD_RESET')
    if (newPassword !== undefined) {
      // The mailed link also proves that the address is the account owner's.
      this.setPassword({ ...account, verified: true }, newPassword)
      this.wrong.delete(account.email)
    }
    return { email: account.email, requestType: 'PASSWORD_RESET' }
  }

  private changePassword(body: Request) {
    const account = this.owner(body, 'recent')
    if (!body.password) throw refusal('OPERATION_NOT_ALLOWED : The local cloud changes passwords only.')
    return this.issueTokens(this.setPassword(account, body.password), 'password')
  }

  private remove(body: Request) {
    this.accounts.delete(this.owner(body, 'recent').id)
    return {}
  }

  private setPassword(account: Account, password: string) {
    return this.accounts.save({ ...account, password: hashed(password), sessionsSince: Date.now() })
  }

  /** The account whose id token a request carries. */
  private owner({ idToken = '' }: Request, needed?: 'recent'): Account {
    const claims = this.tokens.read<{ sub: string; since: number; exp: number }>(idToken)
    if (!claims?.exp) throw refusal('INVALID_ID_TOKEN')
    const account = this.accounts.get(claims.sub)
    if (!account) throw refusal('USER_NOT_FOUND')
    if (claims.since < account.sessionsSince || claims.exp * 1000 < Date.now()) throw refusal('TOKEN_EXPIRED')
    if (needed && Date.now() - claims.since > RECENT_LOGIN_MS) throw refusal('CREDENTIAL_TOO_OLD_LOGIN_AGAIN')
    return account
  }

  private saveAtLogin(account: Account) {
    return this.accounts.save({ ...account, lastLoginAt: Date.now() })
  }

  private issueTokens(account: Account, provider: string, since = Date.now()) {
    const now = Math.floor(Date.now() / 1000)
    const idToken = this.tokens.sign({
      iss: `https://securetoken.google.com/${this.projectId}`,
      aud: this.projectId,
      sub: account.id,
      user_id: account.id,
      email: account.email,
      email_verified: account.verified,
      auth_time: Math.floor(since / 1000),
      since,
      iat: now,
      exp: now + ID_TOKEN_SECONDS,
      firebase: { sign_in_provider: provider, identities: { email: [account.email] } },
    })
    const claims: RefreshClaims = { refresh: account.id, since, provider }
    const refreshToken = this.tokens.sign(claims)
    return {
      localId: account.id,
      email: account.email,
      idToken,
      refreshToken,
      expiresIn: String(ID_TOKEN_SECONDS),
    }
  }

  private readLink(code: string, kind: Mail['kind']): Account {
    const claims = this.tokens.read<LinkClaims>(code)
    const account = claims?.link === kind ? this.accounts.withEmail(claims.email) : undefined
    if (!claims || !account) throw refusal('INVALID_OOB_CODE')
    // Each link works once: until the e-mail is confirmed, or until the password is changed.
    const isUsed = kind === 'VERIFY_EMAIL' ? account.verified : claims.at < account.sessionsSince
    if (isUsed) throw refusal('INVALID_OOB_CODE')
    if (Date.now() - claims.at > LINK_MS) throw refusal('EXPIRED_OOB_CODE')
    return account
  }
}

function describe(account: Account) {
  const { google } = account
  return {
    localId: account.id,
    email: account.email,
    emailVerified: account.verified,
    displayName: google?.name,
    providerUserInfo: [
      ...(account.password ? [{ providerId: 'password', email: account.email, rawId: account.email }] : []),
      ...(google
        ? [{ providerId: 'google.com', email: google.email, rawId: google.sub, federatedId: google.sub }]
        : []),
    ],
    createdAt: String(account.createdAt),
    lastLoginAt: String(account.lastLoginAt),
  }
}

/** The identity is in `postBody`, or in `requestUri`, the address to which Google's sign-in page led back. */
function readGoogleIdentity({ postBody, requestUri = '' }: Request): GoogleIdentity {
  const fields = new URLSearchParams(postBody || requestUri.slice(requestUri.indexOf('?') + 1))
  const token = fields.get('id_token') ?? ''
  let identity: GoogleIdentity | undefined
  try {
    identity = token.startsWith('{') ? JSON.parse(token) : readClaims(token)
  } catch {}
  if (!identity?.sub || !identity.email) throw refusal('INVALID_IDP_RESPONSE : No Google identity.')
  return identity
}

function hashed(password: string): string {
  if (password.length < 6) throw refusal('WEAK_PASSWORD : Password should be at least 6 characters')
  return hashPassword(password)
}

const refusal = (message: string) => new ServiceError('INVALID_ARGUMENT', message)

import { randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import { Journal } from './journal.ts'

export interface Account {
  id: string
  email: string
  verified: boolean
  /** Salt and hash, joined by ":"; absent without a password. */
  password?: string
  google?: { sub: string; email: string; name?: string }
  createdAt: number
  lastLoginAt: number
  /** Sign-ins before this time no longer count, as the password has changed since. */
  sessionsSince: number
}

type Entry = { account: Account } | { gone: string } | { secret: string }

/** Every account, and the secret that signs their tokens. */
export class Accounts {
  readonly secret: string
  private readonly all = new Map<string, Account>()
  private readonly journal: Journal<Entry>

  constructor(file: string) {
    this.journal = new Journal(file, () => this.entries())
    let secret = randomBytes(32).toString('hex')
    for (const entry of this.journal.read()) {
      if ('secret' in entry) secret = entry.secret
      else if ('gone' in entry) this.all.delete(entry.gone)
      else this.all.set(entry.account.id, entry.account)
    }
    this.secret = secret
    this.journal.compact()
  }

  get(id: string): Account | undefined {
    return this.all.get(id)
  }

  withEmail(email: string): Account | undefined {
    return this.find(account => account.email === email.trim().toLowerCase())
  }

  withGoogle(sub: string): Account | undefined {
    return this.find(account => account.google?.sub === sub)
  }

  create(email: string, more: Partial<Account>): Account {
    const now = Date.now()
    const id = randomBytes(21).toString('base64url').replace(/[-_]/g, 'x')
    const account = { id, verified: false, createdAt: now, lastLoginAt: now, sessionsSince: 0, ...more }
    return this.save({ ...account, email: email.trim().toLowerCase() })
  }

  save(account: Account): Account {
    this.journal.append({ account })
    this.all.set(account.id, account)
    return account
  }

  delete(id: string): void {
    this.journal.append({ gone: id })
    this.all.delete(id)
  }

  private *entries(): Generator<Entry> {
    yield { secret: this.secret }
    for (const account of this.all.values()) yield { account }
  }

  private find(test: (account: Account) => boolean): Account | undefined {
    return [...this.all.values()].find(test)
  }
}

export function hashPassword(password: string, salt = randomBytes(8).toString('hex')): string {
  return `${salt}:${scryptSync(password, salt, 32, { N: 1024 }).toString('hex')}`
}

export function isPassword(password: string, hash: string | undefined): boolean {
  if (!hash) return false
  const given = hashPassword(password, hash.split(':')[0])
  return timingSafeEqual(Buffer.from(given), Buffer.from(hash))
}

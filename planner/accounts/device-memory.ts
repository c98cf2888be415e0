import { isDataImage } from '../../common/image.ts'
import { isHexColour } from '../../common/text.ts'
import type { Account } from '../core/app/context.ts'
import { listOf, numberOf, recordOf, textOf } from '../core/stored.ts'

/** What the login screen knows of an account before anybody has signed in; each text empty when unknown. */
export interface AccountCard {
  readonly email: string
  readonly club: string
  /** The club's crest as a data address. */
  readonly logo: string
  readonly color: string
  /** Name of the administrator's profile. */
  readonly admin: string
}

export interface ClubCard {
  readonly name?: string
  readonly logo?: string
  readonly color?: string
}

const PREFIX = 'velmar-norba-'
const MAX_RECENT = 4

/** What this device remembers of the accounts that were used on it. E-mails come in their normal form. */
export class DeviceMemory {
  constructor(private readonly storage: Storage) {}

  /** The one used longest ago first. */
  recents(): Account[] {
    return listOf(this.read('rec')).flatMap(entry => {
      const { email, uid } = recordOf(entry)
      return textOf(email) ? [{ email: textOf(email), uid: textOf(uid) }] : []
    })
  }

  addRecent(account: Account): void {
    const others = this.recents().filter(({ email }) => email !== account.email)
    this.write('rec', [...others, account].slice(-MAX_RECENT))
  }

  forgetRecent(email: string): void {
    this.write(
      'rec',
      this.recents().filter(account => account.email !== email),
    )
  }

  /** Until when sign-in with the e-mail is closed; 0 when it is not. */
  lockedUntil(email: string): number {
    return numberOf(this.entry('fail', email))
  }

  setLock(email: string, until: number | undefined): void {
    this.setEntry('fail', email, until)
  }

  card(email: string): AccountCard | undefined {
    const { name, logo, color } = recordOf(this.entry('club', email))
    const admin = textOf(this.entry('admname', email))
    if (!admin && !name && !logo) return undefined
    return {
      email,
      club: textOf(name),
      logo: isDataImage(logo) ? logo : '',
      color: isHexColour(color) ? color : '',
      admin,
    }
  }

  setClub(email: string, card: ClubCard | undefined): void {
    const known = card?.name || card?.logo
    this.setEntry(
      'club',
      email,
      known ? { name: card.name ?? '', logo: card.logo ?? '', color: card.color ?? '' } : undefined,
    )
  }

  setAdminName(email: string, name: string): void {
    this.setEntry('admname', email, name.slice(0, 40) || undefined)
  }

  /** As if the account had never been used here. */
  forget(email: string): void {
    this.forgetRecent(email)
    this.setClub(email, undefined)
    this.setAdminName(email, '')
  }

  /** Removes everything of the planner's that is kept under the account's id. */
  forgetUid(uid: string): void {
    const keys = Array.from({ length: this.storage.length }, (_, i) => this.storage.key(i) ?? '')
    for (const key of keys) if (key.startsWith(PREFIX) && key.includes(uid)) this.storage.removeItem(key)
  }

  private entry(table: Table, email: string): unknown {
    return new Map(Object.entries(recordOf(this.read(table)))).get(email)
  }

  private setEntry(table: Table, email: string, value: unknown): void {
    if (!email) return
    const entries = new Map(Object.entries(recordOf(this.read(table))))
    if (value === undefined) entries.delete(email)
    else entries.set(email, value)
    this.write(table, Object.fromEntries(entries))
  }

  private read(table: Table | 'rec'): unknown {
    try {
      return JSON.parse(this.storage.getItem(`${PREFIX}auth-${table}`) ?? 'null')
    } catch {
      return undefined
    }
  }

  private write(table: Table | 'rec', value: unknown): void {
    try {
      this.storage.setItem(`${PREFIX}auth-${table}`, JSON.stringify(value))
    } catch {
      // A full or closed storage: the device then remembers nothing, and sign-in goes on.
    }
  }
}

/** `fail` holds instants, `club` club cards and `admname` names, each by e-mail. */
type Table = 'fail' | 'club' | 'admname'

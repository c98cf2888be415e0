import { isDataImage } from '../../../common/image.ts'
import { removeLocalWhere } from '../../../common/local-storage.ts'
import { isHexColour } from '../../../common/text.ts'
import { listOf, numberOf, recordOf, textOf } from '../../core/base/stored.ts'
import type { Account } from '../../core/profile/context.ts'
import { devicePrefsStore } from '../../core/profile/device-prefs.ts'

/** What the login screen knows of an account before anybody has signed in; each text empty when unknown. */
export interface AccountCard {
  readonly email: string
  readonly club: string
  /** The club's crest as a data URL. */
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

const MAX_RECENT = 4

/** What this device remembers of the accounts that were used on it. Pass e-mails as `normalizeEmail` returns them. */
export const deviceMemory = {
  /** The one used longest ago first. */
  recents(): Account[] {
    return listOf(read('rec')).flatMap(entry => {
      const { email, uid } = recordOf(entry)
      return textOf(email) ? [{ email: textOf(email), uid: textOf(uid) }] : []
    })
  },

  addRecent(account: Account): void {
    deviceMemory.forgetRecent(account.email)
    write('rec', [...deviceMemory.recents(), account].slice(-MAX_RECENT))
  },

  forgetRecent(email: string): void {
    const others = deviceMemory.recents().filter(account => account.email !== email)
    write('rec', others)
  },

  /** Until when sign-in with the e-mail is closed; 0 when it is not. */
  lockedUntil(email: string): number {
    return numberOf(entriesOf('fail').get(email))
  },

  setLock(email: string, until: number | undefined): void {
    setEntry('fail', email, until)
  },

  card(email: string): AccountCard | undefined {
    const { name, logo, color } = recordOf(entriesOf('club').get(email))
    const admin = textOf(entriesOf('admname').get(email))
    if (!admin && !name && !logo) return undefined
    return {
      email,
      club: textOf(name),
      logo: isDataImage(logo) ? logo : '',
      color: isHexColour(color) ? color : '',
      admin,
    }
  },

  setClub(email: string, card: ClubCard | undefined): void {
    const { name = '', logo = '', color = '' } = card ?? {}
    setEntry('club', email, name || logo ? { name, logo, color } : undefined)
  },

  setAdminName(email: string, name: string): void {
    setEntry('admname', email, name.slice(0, 40) || undefined)
  },

  /** Removes the account from the login screen. A lock (`setLock`) stays. */
  forget(email: string): void {
    deviceMemory.forgetRecent(email)
    deviceMemory.setClub(email, undefined)
    deviceMemory.setAdminName(email, '')
  },

  /** Removes everything of the planner's that is kept under the account's id. */
  forgetUid(uid: string): void {
    removeLocalWhere(key => key.startsWith('velmar-norba-') && key.includes(uid))
  },
}

/** By e-mail: until when sign-in is closed (`fail`), the club's card, and the administrator's name. */
type Table = 'fail' | 'club' | 'admname'

function entriesOf(table: Table): Map<string, unknown> {
  return new Map(Object.entries(recordOf(read(table))))
}

function setEntry(table: Table, email: string, value: unknown): void {
  if (!email) return
  const entries = entriesOf(table)
  if (value === undefined) entries.delete(email)
  else entries.set(email, value)
  write(table, Object.fromEntries(entries))
}

function read(name: Table | 'rec'): unknown {
  return devicePrefsStore.get(`auth-${name}`)
}

function write(name: Table | 'rec', value: unknown): void {
  devicePrefsStore.set(`auth-${name}`, value)
}

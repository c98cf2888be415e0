/** One person who uses the shared account. The account's profiles document lists them all. */
export interface Profile {
  readonly id: string
  readonly name: string
  /** One of `profilePalette`; a profile without it shows the first. */
  readonly color?: string
  /** A square JPEG as a data URL. */
  readonly photo?: string
  readonly admin: boolean
  /** Which data tree the profile owns; see `profileDataKey`. */
  readonly dk?: DataKey
  readonly role?: 'admin' | 'coach' | 'viewer'
  /** A coach who may also change the club's settings. */
  readonly power?: boolean
  /** The club teams that this person coaches. */
  readonly teams?: readonly string[]
  /** The profiles whose data a guest may read. */
  readonly views?: readonly string[]
  readonly salt?: string
  readonly pin?: string
  /** When somebody else changed this profile's PIN. Removed once the profile has been entered. */
  readonly pinNote?: number
  /** Fingerprint unlock is on. */
  readonly bio?: true
  readonly theme?: Theme
  readonly prefs?: ProfilePrefs
}

export type DataKey = 'root' | 'pf'

/** An empty one follows the device's theme. */
export type Theme = 'light' | 'dark' | ''

/** The settings a profile chose; a key that is not there has its default. */
export interface ProfilePrefs {
  /** How the lists of sessions and of exercises look, and how each is sorted. */
  readonly trv?: 'list' | 'grid'
  readonly exv?: 'list' | 'grid'
  readonly str?: SortPref
  readonly sex?: SortPref
  /** Stored by earlier versions; no list looks at it. */
  readonly favf?: boolean
  /** The `ReportOptions`. */
  readonly inf?: object
  /** Which fields a session's header shows. */
  readonly cab?: Readonly<Record<string, boolean>>
  /** How the groups in the list of exercises are at first. */
  readonly exg?: 'open' | 'closed'
  /** The list that the app opens with. */
  readonly tab?: 'tr' | 'ex' | 'fv'
  /** The app locks when it is left, or after this many minutes without use. */
  readonly alock?: 'leave' | '1' | '5' | '15'
  /** The automatic corrector of typed texts. */
  readonly corr?: 'off'
  /** The minutes of a new exercise, as typed. */
  readonly dur?: string
  /** The name of the team that a new session gets. */
  readonly team?: string
}

interface SortPref {
  readonly k: string
  readonly d: 'asc' | 'desc'
}

/** The colours offered to profiles; the first is that of an account's first administrator. */
export const profilePalette = [
  '#E8601C',
  '#2A6A8A',
  '#1F6B3F',
  '#8A4FBF',
  '#C8262E',
  '#A96A12',
  '#2F7F86',
  '#B04A8F',
] as const

/** "root" owns the account's main tree, which also holds the club; it stays with its owner when roles change. */
export function profileDataKey(profile: Pick<Profile, 'dk' | 'admin'>): DataKey {
  return profile.dk || (profile.admin ? 'root' : 'pf')
}

/** The profile whose theme, sorting and views apply. While an administrator views another profile, it is that one. */
export function prefsProfile<P extends Pick<Profile, 'id' | 'admin'>>(
  current: P | undefined,
  viewed: P | undefined,
): P | undefined {
  return current?.admin && viewed && viewed.id !== current.id ? viewed : current
}

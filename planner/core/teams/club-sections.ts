import type { ListedTeam } from './team-lists.ts'
import type { Kit, StaffMember } from './team-model.ts'

/** Name, crest and colours of the club; kept only with a crest. */
export interface ClubIdentity {
  name: string
  /** The crest as a data URL. */
  logo: string
  /** Main and second colour. */
  c1: string
  c2: string
  /** Up to five colours of the crest, the strongest first. */
  pal: string[]
  /** The crest's background was removed. */
  nobg: boolean
}

/** The texts of the club's page. */
export const clubInfoKeys = [
  // Initials, year of foundation, web
  ...(['sg', 'yr', 'web'] as const),
  // Social networks
  ...(['ig', 'x', 'fb', 'yt', 'tt', 'li'] as const),
  // Stadium: name, address, town, postcode, position "lat,lon", surface, measures, goalkeeper zone
  ...(['en', 'ed', 'ec', 'ep', 'el', 'es', 'em', 'eg'] as const),
  // Address of the headquarters, and a text that no screen edits
  ...(['sd', 'st'] as const),
] as const

export type ClubInfoKey = (typeof clubInfoKeys)[number]

/** What the club's page shows; an absent field and an empty one mean the same. */
export interface ClubInfo extends Partial<Record<ClubInfoKey, string>> {
  /** The networks shown. */
  sc?: string[]
  cp?: PracticeField[]
  // For screens only: teams, common kits and common staff live in documents of their own.
  eq?: ListedTeam[]
  kits?: Kit[]
  ct?: StaffMember[]
}

export interface PracticeField {
  n: string
  /** Surface and measures. */
  s: string
  m: string
  /** It has a goalkeeper zone. */
  gk: boolean
}

/** The parts of the club that a coach with club rights may change for himself; `esc` is the identity. */
export const clubSections = [
  { id: 'esc', title: 'Escudo y colores', keys: [] },
  { id: 'dat', title: 'Datos del club', keys: ['sg', 'yr', 'web'] },
  { id: 'red', title: 'Redes', keys: ['sc', 'ig', 'x', 'fb', 'yt', 'tt', 'li'] },
  {
    id: 'est',
    title: 'Estadio y sede',
    keys: ['en', 'ed', 'ec', 'ep', 'el', 'es', 'em', 'eg', 'sd', 'st'],
  },
  { id: 'cam', title: 'Campos', keys: ['cp'] },
] as const satisfies readonly { id: string; title: string; keys: readonly (keyof ClubInfo)[] }[]

export type ClubSection = (typeof clubSections)[number]['id']
type InfoSection = Exclude<ClubSection, 'esc'>

export const infoSections = ['dat', 'red', 'est', 'cam'] as const satisfies readonly InfoSection[]

/** A coach's own values, by section. They are shown instead of the club's, even where they are the same or empty. */
export interface ClubOverrides {
  v: 1
  t: number
  sec: Partial<Record<InfoSection, ClubInfo>> & { esc?: { club: ClubIdentity | null } }
}

export function emptyClubOverrides(): ClubOverrides {
  return { v: 1, t: 0, sec: {} }
}

/** A text to compare identities by; their palettes don't count. */
export function clubIdentityKey(identity: Partial<ClubIdentity> | null | undefined): string {
  if (!identity) return 'null'
  const { name = '', logo = '', c1 = '', c2 = '', nobg } = identity
  return JSON.stringify([name, logo, c1, c2, nobg !== false])
}

export function clubSectionKeys(section: ClubSection): readonly (keyof ClubInfo)[] {
  return clubSections.find(({ id }) => id === section)?.keys ?? []
}

/** The section's fields that aren't empty. */
export function pickSectionFields(section: ClubSection, info: ClubInfo): ClubInfo {
  const set = clubSectionKeys(section).filter(key => info[key]?.length)
  return structuredClone(Object.fromEntries(set.map(key => [key, info[key]])))
}

/** The club as a profile sees it. `info` holds the fields of the sections, `own` names the profile's own sections. */
export function applyClubOverrides(
  club: ClubIdentity | null,
  info: ClubInfo,
  overrides: ClubOverrides | null,
): { club: ClubIdentity | null; info: ClubInfo; own: ClubSection[] } {
  const sections = overrides?.sec ?? {}
  const fields = infoSections.map(section => sections[section] ?? pickSectionFields(section, info))
  return {
    club: sections.esc ? sections.esc.club : club,
    info: Object.assign({}, ...fields),
    own: clubSections.map(({ id }) => id).filter(id => sections[id]),
  }
}

/** A coach's own values after an edit. Sections that were his own before stay so; `null` when he has none. */
export function buildClubOverrides(
  club: ClubIdentity | null,
  info: ClubInfo,
  current: ClubOverrides | null,
  editedClub: ClubIdentity | null,
  editedInfo: ClubInfo,
  time = Date.now(),
): ClubOverrides | null {
  const sec: ClubOverrides['sec'] = {}
  if (current?.sec.esc || clubIdentityKey(editedClub) !== clubIdentityKey(club))
    sec.esc = { club: editedClub?.logo ? editedClub : null }
  for (const section of infoSections) {
    const edited = pickSectionFields(section, editedInfo)
    const isEdited = JSON.stringify(edited) !== JSON.stringify(pickSectionFields(section, info))
    if (current?.sec[section] || isEdited) sec[section] = edited
  }
  return Object.keys(sec).length ? { v: 1, t: time, sec } : null
}

/** Removes a coach's own values of a section, or of all sections, so that he sees the club's again. */
export function dropClubOverride(
  overrides: ClubOverrides | null,
  section: ClubSection | undefined,
): ClubOverrides | null {
  if (!overrides || !section) return null
  const { [section]: _, ...sec } = overrides.sec
  return Object.keys(sec).length ? { ...overrides, t: Date.now(), sec } : null
}

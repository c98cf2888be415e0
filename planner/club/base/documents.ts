import { isDataImage } from '../../../common/image.ts'
import { isHexColour } from '../../../common/text.ts'
import {
  flagOf,
  isRecord,
  listOf,
  numberOf,
  recordOf,
  shortTextOf,
  textOf,
  textsOf,
  withoutEmpty,
} from '../../core/base/stored.ts'
import {
  type ClubIdentity,
  type ClubInfo,
  type ClubOverrides,
  clubInfoKeys,
  emptyClubOverrides,
  infoSections,
  type PracticeField,
  pickSectionFields,
} from '../../core/teams/club-sections.ts'
import type { ListedTeam } from '../../core/teams/team-lists.ts'
import {
  MOST_TEAMS,
  marksOf,
  normalizeKits,
  normalizeStaff,
  normalizeTeam,
  pitchSurfaces,
} from '../../core/teams/team-model.ts'

export const socialNetworks = [
  { key: 'ig', label: 'Instagram', placeholder: '@usuario' },
  { key: 'x', label: 'X (Twitter)', placeholder: '@usuario' },
  { key: 'fb', label: 'Facebook', placeholder: 'Nombre de la página' },
  { key: 'yt', label: 'YouTube', placeholder: 'Canal' },
  { key: 'tt', label: 'TikTok', placeholder: '@usuario' },
  { key: 'li', label: 'LinkedIn', placeholder: 'Página de empresa' },
] as const

export const MAX_PRACTICE_FIELDS = 6

export function emptyClubIdentity(): ClubIdentity {
  return { name: '', logo: '', c1: '', c2: '', pal: [], nobg: true }
}

/**
 * Reads the document `opts/club` of the account's main tree, which holds the club's data for all profiles. A missing one
 * counts as empty.
 */
export function normalizeClubDoc(data: unknown): { club: ClubIdentity | null; info: ClubInfo } {
  const stored = recordOf(data)
  return { club: normalizeClubIdentity(stored.club), info: clubInfoOwnPart(stored.info) }
}

/** A club without a crest has no identity. */
function normalizeClubIdentity(value: unknown): ClubIdentity | null {
  const { name, logo, c1, c2, pal, nobg } = recordOf(value)
  if (!isDataImage(logo)) return null
  return {
    name: textOf(name).trim(),
    logo,
    c1: isHexColour(c1) ? c1 : '',
    c2: isHexColour(c2) ? c2 : '',
    pal: listOf(pal).filter(isHexColour),
    nobg: nobg !== false,
  }
}

/** `shirt` is the shirt's colour in kits that have none stored. */
export function normalizeClubInfo(value: unknown, shirt?: string): ClubInfo {
  const stored = recordOf(value)
  const texts = clubInfoKeys.map(key => [key, textOf(stored[key]).trim()] as const)
  const lists = {
    sc: textsOf(stored.sc).filter(key => socialNetworks.some(network => network.key === key)),
    kits: normalizeKits(stored.kits, shirt),
    eq: listOf(stored.eq).slice(0, MOST_TEAMS).flatMap(normalizeShownTeam),
    ct: normalizeStaff(stored.ct),
    cp: listOf(stored.cp).slice(0, MAX_PRACTICE_FIELDS).flatMap(normalizePracticeField),
  }
  return Object.fromEntries([...texts, ...Object.entries(lists)].filter(([, field]) => field.length))
}

/** A team as the club's screens edit it, without the state of its card. */
function normalizeShownTeam(entry: unknown, position: number): ListedTeam[] {
  const stored = recordOf(entry)
  const content = normalizeTeam(stored, position)
  if (!content.n) return []
  const { id, of, g } = stored
  return [
    { id: textOf(id), ...content, ...withoutEmpty({ of: textOf(of), ...marksOf(stored), g: flagOf(g) }) },
  ]
}

function normalizePracticeField(field: unknown): PracticeField[] {
  const { n, s, m, gk } = recordOf(field)
  const name = shortTextOf(n, 40)
  const surface = pitchSurfaces.find(known => known === s) ?? ''
  return name ? [{ n: name, s: surface, m: shortTextOf(m, 20), gk: !!gk }] : []
}

/** What the club document holds; teams, kits and staff have documents of their own. */
export function clubInfoOwnPart(value: unknown): ClubInfo {
  const { eq, kits, ct, ...own } = normalizeClubInfo(value)
  return own
}

/** Two infos have the same content if their keys are equal. */
export function clubInfoKey(value: unknown): string {
  return JSON.stringify(normalizeClubInfo(value))
}

export function normalizeClubOverrides(value: unknown): ClubOverrides {
  if (!isRecord(value)) return emptyClubOverrides()
  const stored = recordOf(value.sec)
  const sec: ClubOverrides['sec'] = {}
  if (isRecord(stored.esc)) sec.esc = { club: normalizeClubIdentity(stored.esc.club) }
  for (const section of infoSections)
    if (isRecord(stored[section]))
      sec[section] = pickSectionFields(section, normalizeClubInfo(stored[section]))
  return { v: 1, t: numberOf(value.t), sec }
}

/** The networks that the club's page shows: chosen, or with a value. */
export function shownNetworks(info: Omit<ClubInfo, 'eq'>) {
  return socialNetworks.filter(({ key }) => info.sc?.includes(key) || info[key])
}

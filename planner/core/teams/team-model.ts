import { isDataImage } from '../../../common/image.ts'
import { isHexColour } from '../../../common/text.ts'
import { newTeamId } from '../base/ids.ts'
import {
  type Every,
  flagOf,
  isRecord,
  listOf,
  maybeNumberOf,
  recordOf,
  type StoredRecord,
  shortTextOf,
  textOf,
  withoutUndefined,
} from '../base/stored.ts'
import { numberedName, sameName } from '../base/text.ts'
import { isIsoDate } from '../time/dates.ts'
import {
  type Mesocycle,
  type Season,
  seasonBounds,
  seasonOf,
  type TimetableSlot,
  teamNameKey,
} from '../time/seasons.ts'

/** A team or group with its current season. */
export interface Team extends TeamContent, OwnMarks {
  id: string
  /** The club team that it follows. */
  of?: string
  /** Switched off: neither in the timetable nor in the calendar. */
  hid?: true
}

/** What people edit of a team. */
export interface TeamContent extends TeamBasics, Season {
  /** How many goalkeepers, as typed. */
  p: string
  /** Days off. */
  off?: string[]
}

/** The fields that a team also has in the club's list. A coach's list follows that, unless he changes a field himself. */
export interface TeamBasics {
  n: string
  /** One of `teamFormats`, or empty. */
  m: string
  /** Index into `teamColors`. */
  k: number
}

/** Marks a name, format or colour that the coach has changed himself: the club's no longer replaces it. */
export interface OwnMarks {
  nm?: true
  mm?: true
  km?: true
}

/** The teams of one profile: the club teams that its coach coaches, and his own groups. */
export interface OwnTeamList {
  v: 1
  t: number
  eq: Team[]
  gr: Team[]
  /** The club teams that have been added once. If the coach removes one from his list, it isn't added again. */
  ap: string[]
}

export interface ClubTeam extends TeamBasics {
  id: string
}

/** The club's teams, which the administrator keeps for everybody. */
export interface ClubTeamList {
  v: 1
  t: number
  eq: ClubTeam[]
  /** Whether all teams share one list of kits, and whether they share one of staff. */
  igual: Record<KitsOrStaff, boolean>
}

export type KitsOrStaff = 'kits' | 'ct'

export interface KitsAndStaff {
  v: 1
  t: number
  kits: Kit[]
  ct: StaffMember[]
}

/** A goalkeeper's kit. */
export interface Kit {
  n: string
  /** Shirt, its pattern and the pattern's colour, shorts, socks. */
  c1: string
  p: string
  c2: string
  sh: string
  so: string
  /** A photo as a data URL. */
  img?: string
}

export interface StaffMember {
  n: string
  /** Role, phone and e-mail. */
  r: string
  t: string
  e: string
}

export const MAX_GROUPS = 8
export const MAX_CLUB_TEAMS = 30
export const TEAM_NAME_LENGTH = 40
export const MESOCYCLE_NAME_LENGTH = 30

/** Club teams that a coach gives up become groups. So there may be more than `MAX_GROUPS`, and all must be read. */
const MOST_GROUPS_READ = 40
/** The most teams that a profile's list can hold. */
export const MOST_TEAMS = MAX_CLUB_TEAMS + MOST_GROUPS_READ
export const MAX_SLOTS = 60
export const MAX_MESOCYCLES = 8
export const MAX_DAYS_OFF = 400
const MAX_KITS_STORED = 4
export const MAX_STAFF = 10
const MAX_PHOTO_LENGTH = 70_000

export const teamFormats = ['Fútbol 11', 'Fútbol 8', 'Fútbol 7', 'Fútbol sala', 'Otra'] as const

export const teamColors = [
  '#E8601C',
  '#2F6F8F',
  '#6B8E4E',
  '#8A5BA8',
  '#C79A1F',
  '#1F8F86',
  '#C4527A',
  '#6B6F76',
] as const

/** Pastels, in the order that new mesocycles take them. */
export const mesocycleColors = [
  '#F8C9A8',
  '#BFD9F2',
  '#CBE7C4',
  '#E3CDF0',
  '#F9E3A3',
  '#BDE6E2',
  '#F6C6D8',
  '#D6D9DE',
] as const

export const kitPatterns = [
  { key: '', label: 'Liso' },
  { key: 'v', label: 'Rayas verticales' },
  { key: 'h', label: 'Rayas horizontales' },
  { key: 'b', label: 'Franja en el pecho' },
  { key: 'vc', label: 'Franja en medio' },
  { key: 'm', label: 'Mangas distintas' },
  { key: 'half', label: 'Mitades' },
  { key: 'd', label: 'Diagonal' },
  { key: 'z', label: 'Geométrico 90s' },
] as const

export const pitchSurfaces = ['Césped natural', 'Césped artificial', 'Tierra', 'Otra'] as const

export function emptyOwnTeamList(): OwnTeamList {
  return { v: 1, t: 0, eq: [], gr: [], ap: [] }
}

export function emptyClubTeamList(): ClubTeamList {
  return { v: 1, t: 0, eq: [], igual: { kits: false, ct: false } }
}

export function emptyKitsAndStaff(): KitsAndStaff {
  return { v: 1, t: 0, kits: [], ct: [] }
}

/** A complete season, whatever is stored. If nothing is, it is the current one, without slots and mesocycles. */
export function normalizeTeamSeason(raw: unknown): Every<Season> {
  const stored = recordOf(raw)
  const label = textOf(stored.t)
  const t = /^\d{4}-\d\d$/.test(label) ? label : seasonOf()
  const [first, last] = seasonBounds(t)
  const ta = isIsoDate(stored.ta) ? stored.ta : first
  const tb = isIsoDate(stored.tb) && stored.tb >= ta ? stored.tb : last

  const cycles = listOf(stored.ms).slice(0, MAX_MESOCYCLES).flatMap(normalizeMesocycle)
  const ms = cycles.map(({ cycle }) => cycle).sort((a, b) => (a.a === b.a ? 0 : a.a < b.a ? -1 : 1))
  const ids = new Set(ms.map(({ id }) => id))
  const slots = listOf(stored.s).flatMap(slot => normalizeSlot(slot, ids))
  const innerSlots = cycles.flatMap(({ cycle, slots }) =>
    slots.flatMap(slot => normalizeSlot({ ...recordOf(slot), m: [cycle.id] }, ids)),
  )
  return {
    t,
    ta,
    tb,
    s: [...slots, ...innerSlots].slice(0, MAX_SLOTS),
    ms,
  }
}

/** A new name gets a number if another mesocycle of the season has it: days and folders know mesocycles by name. */
export function freeMesocycleName(ms: readonly Mesocycle[], { id, n }: Pick<Mesocycle, 'id' | 'n'>): string {
  const isNew = ms.every(cycle => cycle.id !== id || cycle.n !== n)
  const isTaken = (name: string) => isNew && ms.some(other => other.id !== id && sameName(other.n, name))
  return numberedName(n, isTaken, MESOCYCLE_NAME_LENGTH)
}

/** Earlier versions kept slots inside the mesocycle. They are returned beside it. */
function normalizeMesocycle(
  raw: unknown,
  position: number,
): { cycle: Mesocycle; slots: readonly unknown[] }[] {
  const stored = recordOf(raw)
  const { a, b } = stored
  const n = shortTextOf(stored.n, MESOCYCLE_NAME_LENGTH)
  if (!n || !isIsoDate(a) || !isIsoDate(b) || b < a) return []
  const id = textOf(stored.id).slice(0, 14) || `m${position}`
  const c = colourOf(stored.c, mesocycleColors[position % mesocycleColors.length]!)
  const cycle = withoutUndefined<Mesocycle>({ id, n, a, b, c, gen: flagOf(stored.gen) })
  return [{ cycle, slots: listOf(stored.s) }]
}

function normalizeSlot(raw: unknown, mesocycles: ReadonlySet<string>): Every<TimetableSlot>[] {
  const stored = recordOf(raw)
  const weekdays = listOf(stored.d).map(maybeNumberOf)
  const d = [0, 1, 2, 3, 4, 5, 6].filter(day => weekdays.includes(day))
  if (!d.length) return []
  const m = [...new Set(listOf(stored.m).map(textOf))].filter(id => mesocycles.has(id))
  return [{ d, a: timeOf(stored.a), b: timeOf(stored.b), c: shortTextOf(stored.c, 40), m }]
}

/** `position` is the team's index in its list, which decides the colour of a team without one. */
export function normalizeTeamBasics(raw: unknown, position: number): Every<TeamBasics> {
  const { n, m, k } = recordOf(raw)
  const colour = Math.floor(maybeNumberOf(k) ?? -1)
  return {
    n: shortTextOf(n, TEAM_NAME_LENGTH),
    m: teamFormats.find(format => format === m) ?? '',
    k: colour in teamColors ? colour : position % teamColors.length,
  }
}

export function normalizeTeam(raw: unknown, position: number): Every<TeamContent> {
  const stored = recordOf(raw)
  const off = [...new Set(listOf(stored.off))].filter(isIsoDate).sort().slice(0, MAX_DAYS_OFF)
  return {
    ...normalizeTeamBasics(stored, position),
    p: textOf(stored.p).replace(/\D/g, '').slice(0, 2),
    ...normalizeTeamSeason(stored),
    off: off.length ? off : undefined,
  }
}

export function marksOf({ nm, mm, km }: StoredRecord): Every<OwnMarks> {
  return { nm: flagOf(nm), mm: flagOf(mm), km: flagOf(km) }
}

/** An entry of either part of a profile's list; nothing for one without a name. */
function normalizeOwnTeamEntry(
  raw: unknown,
  position: number,
  isClubTeam: boolean,
  newId = newTeamId,
): Team | undefined {
  const stored = recordOf(raw)
  const content = normalizeTeam(stored, position)
  if (!content.n) return undefined
  // An entry among the club teams that doesn't say which one it follows (`of`) becomes a group, and has no marks.
  const link = recordOf(isClubTeam && textOf(stored.of) && stored)
  return withoutUndefined<Team>({
    id: textOf(stored.id).slice(0, 30) || newId('q'),
    ...content,
    of: textOf(link.of) || undefined,
    ...marksOf(link),
    hid: flagOf(stored.hid),
  })
}

export function normalizeOwnTeamList(raw: unknown, newId = newTeamId): OwnTeamList {
  if (!isRecord(raw)) return emptyOwnTeamList()
  const entries = [
    ...listOf(raw.eq)
      .slice(0, MAX_CLUB_TEAMS)
      .map((entry, i) => normalizeOwnTeamEntry(entry, i, true, newId)),
    ...listOf(raw.gr)
      .slice(0, MOST_GROUPS_READ)
      .map((entry, i) => normalizeOwnTeamEntry(entry, i, false, newId)),
  ]
  const taken = new Set<string>()
  const teams = entries.filter((team): team is Team => {
    if (!team) return false
    const keys = [`id ${team.id}`, `name ${teamNameKey(team.n)}`]
    if (keys.some(key => taken.has(key))) return false
    for (const key of keys) taken.add(key)
    return true
  })
  return {
    v: 1,
    t: stampOf(raw.t),
    eq: teams.filter(team => team.of),
    gr: teams.filter(team => !team.of),
    ap: [...new Set(listOf(raw.ap).map(textOf))].filter(Boolean),
  }
}

export function normalizeClubTeamList(raw: unknown): ClubTeamList {
  if (!isRecord(raw)) return emptyClubTeamList()
  const teams = new Map<string, Every<ClubTeam>>()
  for (const [i, entry] of listOf(raw.eq).slice(0, MAX_CLUB_TEAMS).entries()) {
    const id = textOf(recordOf(entry).id).slice(0, 30)
    const basics = normalizeTeamBasics(entry, i)
    if (id && basics.n && !teams.has(id)) teams.set(id, { id, ...basics })
  }
  const shared = recordOf(raw.igual)
  return { v: 1, t: stampOf(raw.t), eq: [...teams.values()], igual: { kits: !!shared.kits, ct: !!shared.ct } }
}

export function normalizeKitsAndStaff(raw: unknown, shirt?: string): KitsAndStaff {
  if (!isRecord(raw)) return emptyKitsAndStaff()
  return { v: 1, t: stampOf(raw.t), kits: normalizeKits(raw.kits, shirt), ct: normalizeStaff(raw.ct) }
}

/** `shirt` is the shirt's colour in kits that have none stored. */
export function normalizeKits(raw: unknown, shirt?: string): Kit[] {
  return listOf(raw)
    .slice(0, MAX_KITS_STORED)
    .map(kit => normalizeKit(kit, shirt))
}

export function normalizeKit(raw: unknown, shirt: string = teamColors[0]): Kit {
  const stored = recordOf(raw)
  const { img } = stored
  return {
    n: shortTextOf(stored.n, 20),
    c1: colourOf(stored.c1, shirt),
    p: kitPatterns.find(pattern => pattern.key === stored.p)?.key ?? '',
    c2: colourOf(stored.c2, '#ffffff'),
    sh: colourOf(stored.sh, '#1d1d1f'),
    so: colourOf(stored.so, '#1d1d1f'),
    ...(isDataImage(img) && img.length < MAX_PHOTO_LENGTH && { img }),
  }
}

export function normalizeStaff(raw: unknown): StaffMember[] {
  return listOf(raw)
    .slice(0, MAX_STAFF)
    .map(recordOf)
    .map(({ n, r, t, e }) => ({
      n: shortTextOf(n, 40),
      r: shortTextOf(r, 30),
      t: shortTextOf(t, 20),
      e: shortTextOf(e, 60),
    }))
    .filter(member => member.n)
}

function colourOf(value: unknown, otherwise: string): string {
  return (isHexColour(value) ? value : otherwise).toLowerCase()
}

function timeOf(value: unknown): string {
  return typeof value === 'string' && /^\d\d:\d\d$/.test(value) ? value : ''
}

function stampOf(value: unknown): number {
  return typeof value === 'number' ? value : 0
}

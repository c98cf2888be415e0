import { clamp } from '../../../common/clamp.ts'
import { newTeamId } from '../base/ids.ts'
import { stableJson } from '../base/stable-json.ts'
import { type Every, flagOf, recordOf, shortTextOf, textOf } from '../base/stored.ts'
import { numberedName, sameName } from '../base/text.ts'
import { seasonPart } from '../time/seasons.ts'
import { mergeEntries, mergeFields, mergeLists } from '../trees/list-changes.ts'
import {
  type ClubTeam,
  type ClubTeamList,
  type KitsAndStaff,
  type KitsOrStaff,
  MAX_CLUB_TEAMS,
  MAX_GROUPS,
  normalizeTeam,
  normalizeTeamBasics,
  normalizeTeamSeason,
  type OwnMarks,
  type OwnTeamList,
  TEAM_NAME_LENGTH,
  type Team,
  type TeamBasics,
  type TeamContent,
  teamColors,
} from './team-model.ts'

/**
 * Operations on the lists of teams. They leave the given list as it is, and return a new one, or the sentence that says
 * why they refuse.
 */

export const TEAM_NOT_FOUND = 'No se encuentra el equipo.'
const NAME_EMPTY = 'El nombre no puede quedar vacío.'
const NAME_TAKEN = 'Ya tienes un equipo o grupo con ese nombre.'
const CLUB_NAME_TAKEN = 'Ya hay un equipo del club con ese nombre.'

/** A club team that the coach coaches, or one of his own groups, for which `g` is set. */
export type ListedTeam = Team & { g?: true }

interface Renamed {
  id: string
  from: string
  to: string
}

/** A profile's team and the club team that it follows or followed. */
interface ClubTeamLink {
  id: string
  of: string
}

/** The club teams that the coach coaches, then his own groups. */
export function mergedTeams(list: OwnTeamList): ListedTeam[] {
  return [...list.eq, ...list.gr.map(team => ({ ...team, g: true as const }))]
}

/** The same without the teams that are switched off. */
export function unhiddenTeams(list: OwnTeamList): ListedTeam[] {
  return mergedTeams(list).filter(team => !team.hid)
}

export function findOwnTeam(list: OwnTeamList, id: string): Team | undefined {
  return entriesOf(list).find(team => team.id === id)
}

/** Whether another entry than `except` has the name. */
function teamNameTaken(list: OwnTeamList, name: string, except = ''): boolean {
  return entriesOf(list).some(team => team.id !== except && areAlike(team.n, name))
}

/** Accents and capitals don't count: "Alevín" and "Alevin" would share their folders. */
const areAlike = (one: string, other: string) => sameName(one.trim(), other.trim())

export function uniqueTeamName(list: OwnTeamList, name: string, except = ''): string {
  return numberedName(name, candidate => teamNameTaken(list, candidate, except), TEAM_NAME_LENGTH)
}

/** Whether two lists have the same content, whenever they were written and whatever the order of their fields. */
export function sameTeams(a: OwnTeamList, b: OwnTeamList): boolean {
  const content = ({ eq, gr, ap }: OwnTeamList) => stableJson([eq, gr, ap])
  return content(a) === content(b)
}

/** The first of `teamColors` that no team of the list has. */
export function firstFreeTeamColour(teams: readonly { readonly k?: number }[]): number {
  return Math.max(
    0,
    teamColors.findIndex((_, index) => teams.every(team => team.k !== index)),
  )
}

export function addGroup(
  list: OwnTeamList,
  name: string,
  newId = newTeamId,
): string | { doc: OwnTeamList; id: string } {
  const n = nameOf(name)
  if (!n) return 'Escribe el nombre del grupo.'
  if (list.gr.length >= MAX_GROUPS) return `Puedes tener hasta ${MAX_GROUPS} grupos propios.`
  if (teamNameTaken(list, n)) return NAME_TAKEN
  const id = newId('q')
  const group = { id, ...normalizeTeam({ n, k: firstFreeTeamColour(entriesOf(list)) }, 0) }
  return { doc: { ...list, gr: [...list.gr, group] }, id }
}

export function editTeam(
  list: OwnTeamList,
  club: ClubTeamList,
  id: string,
  patch: Partial<TeamContent>,
): string | { doc: OwnTeamList; renamed?: Renamed } {
  const team = findOwnTeam(list, id)
  if (!team) return TEAM_NOT_FOUND
  if (patch.n !== undefined) {
    if (!nameOf(patch.n)) return NAME_EMPTY
    if (teamNameTaken(list, nameOf(patch.n), id)) return NAME_TAKEN
  }
  const edited = { ...team, ...normalizeTeam({ ...team, ...patch }, 0) }
  return {
    doc: replaceTeam(list, { ...edited, ...ownMarks(edited, team, club) }),
    ...(edited.n !== team.n && { renamed: { id, from: team.n, to: edited.n } }),
  }
}

/**
 * Marks the fields of a club team that the coach has changed in his profile. Fields that differ only because the club has
 * changed them get no mark, and still follow the club.
 */
export function ownMarks(
  edited: Pick<Team, 'of'> & TeamBasics,
  was: Partial<Team>,
  club: ClubTeamList,
): OwnMarks {
  const official = clubTeamOf(edited, club)
  if (!official) return {}
  const isOwn = (field: keyof TeamBasics, mark?: boolean) =>
    flagOf(edited[field] !== official[field] && (!!mark || edited[field] !== was[field]))
  return { nm: isOwn('n', was.nm), mm: isOwn('m', was.mm), km: isOwn('k', was.km) } satisfies Every<OwnMarks>
}

/** Turns a club team into a group of the coach's own. He can be given the club team again later. */
export function turnIntoGroup(list: OwnTeamList, id: string): OwnTeamList {
  const team = list.eq.find(entry => entry.id === id)
  if (!team) return list
  const { of, nm, mm, km, ...own } = team
  const others = {
    ...list,
    eq: list.eq.filter(entry => entry !== team),
    ap: list.ap.filter(given => given !== of),
  }
  return { ...others, gr: [...list.gr, { ...own, n: uniqueTeamName(others, own.n) }] }
}

function removeOwnTeam(list: OwnTeamList, id: string): OwnTeamList {
  const others = (teams: Team[]) => teams.filter(team => team.id !== id)
  return { ...list, eq: others(list.eq), gr: others(list.gr) }
}

/** The club teams in `coached` that have not been added to the coach's list yet. */
export function newlyCoachedIds(coached: readonly string[], list: OwnTeamList, club: ClubTeamList): string[] {
  return [...new Set(coached)].filter(
    id =>
      club.eq.some(team => team.id === id) && !list.ap.includes(id) && !list.eq.some(team => team.of === id),
  )
}

/** The teams that the coach no longer coaches, or that the club no longer has. */
export function droppedTeams(coached: readonly string[], list: OwnTeamList, club: ClubTeamList): Team[] {
  return list.eq.filter(team => !team.of || !coached.includes(team.of) || !clubTeamOf(team, club))
}

export interface ReconcileInput {
  mine: OwnTeamList
  /** The club teams that the coach coaches. */
  teams: readonly string[]
  official: ClubTeamList
  /** Only these of `teams` are added, and nothing else changes. */
  given?: readonly string[]
  /** The administrator's list: new teams begin with the seasons planned there. Absent if `mine` is that list. */
  admin?: OwnTeamList
  /** The kits and staff of a club team. */
  eqxOf?: (clubTeamId: string) => KitsAndStaff | undefined
  mk?: typeof newTeamId
}

interface Reconciled {
  doc: OwnTeamList
  changed: boolean
  added: ClubTeamLink[]
  left: ClubTeamLink[]
  renamed: Renamed[]
  /** Kits and staff of the added teams by their new ids. */
  eqx: Map<string, KitsAndStaff>
}

/** Brings a coach's list in line with the club teams that he coaches. */
export function reconcileCoachedTeams(input: ReconcileInput): Reconciled {
  const { mine, official, given, admin, eqxOf, mk = newTeamId } = input
  const teams = [...new Set(input.teams)]
  const added: ClubTeamLink[] = []
  const renamed: Renamed[] = []
  const eqx = new Map<string, KitsAndStaff>()

  const dropped = given ? [] : droppedTeams(teams, mine, official)
  let doc = dropped.reduce((list, team) => turnIntoGroup(list, team.id), mine)

  // Teams are renamed before others are added: a new team may get a name that is given up here.
  if (!given) doc = withClubBasics(doc, official)
  for (const { id, n } of doc.eq) {
    const was = findOwnTeam(mine, id)!
    if (was.n !== n) renamed.push({ id, from: was.n, to: n })
  }

  for (const of of newlyCoachedIds(given ?? teams, doc, official)) {
    const team = newlyCoachedTeam(doc, official.eq.find(entry => entry.id === of)!, admin, mk('q'))
    doc = { ...doc, eq: [...doc.eq, team] }
    added.push({ id: team.id, of })
    const kitsAndStaff = eqxOf?.(of)
    if (kitsAndStaff?.kits.length || kitsAndStaff?.ct.length) eqx.set(team.id, structuredClone(kitsAndStaff))
  }

  const isGiven = (id: string) => mine.ap.includes(id) || doc.eq.some(team => team.of === id)
  doc = { ...doc, ap: teams.filter(id => official.eq.some(team => team.id === id) && isGiven(id)) }
  return {
    doc,
    changed: !sameTeams(doc, mine),
    added,
    left: dropped.map(({ id, of = '' }) => ({ id, of })),
    renamed,
    eqx,
  }
}

/** A club team as it enters a profile's list, with the season that the administrator planned for it. */
function newlyCoachedTeam(
  list: OwnTeamList,
  club: ClubTeam,
  admin: OwnTeamList | undefined,
  id: string,
): Team {
  const planned = admin?.eq.find(team => team.of === club.id)
  const content: Every<TeamContent> = {
    n: nameToFollow(list, club),
    m: club.m,
    k: club.k,
    p: '',
    ...normalizeTeamSeason(planned),
    off: planned?.off && [...planned.off],
  }
  return { id, of: club.id, ...content }
}

/** The club's name for a team, with "(club)" added if another team of the coach has that name. */
function nameToFollow(list: OwnTeamList, { n }: ClubTeam, id?: string): string {
  return teamNameTaken(list, n, id) ? uniqueTeamName(list, `${n} (club)`, id) : n
}

/**
 * Gives the coach's club teams the club's names, formats and colours, except where he has changed them. A team doesn't get
 * a name that another one keeps, but two teams can exchange theirs.
 */
function withClubBasics(mine: OwnTeamList, club: ClubTeamList): OwnTeamList {
  const eq = mine.eq
    .map(team => withoutIdleMarks(team, mine, club))
    .map(team => ({ ...team, ...followedBasics(team, clubTeamOf(team, club) ?? team) }))
  const list = { ...mine, eq }
  const formerName = ({ id }: Team) => findOwnTeam(mine, id)!.n
  const isTaken = (team: Team) => team.n !== formerName(team) && teamNameTaken(list, team.n, team.id)
  // If a team keeps its old name, a team that was to get that name must keep its own, too.
  for (let team = eq.find(isTaken); team; team = eq.find(isTaken)) team.n = formerName(team)
  return list
}

/**
 * Removes the marks of fields that are the same as the club's again, so that they follow the club. A name like "A (club)"
 * loses its mark, too: the app gave it by itself, but earlier versions marked it as the coach's.
 */
function withoutIdleMarks(team: Team, list: OwnTeamList, club: ClubTeamList): Team {
  const official = clubTeamOf(team, club)
  if (!official) return team
  const marks: Every<OwnMarks> = {
    nm: flagOf(team.nm && team.n !== nameToFollow(list, official, team.id)),
    mm: flagOf(team.mm && team.m !== official.m),
    km: flagOf(team.km && team.k !== official.k),
  }
  return { ...team, ...marks }
}

/** The club's name, format and colour for a team, except those that the coach has changed. */
export function followedBasics(team: Team, official: TeamBasics): Every<TeamBasics> {
  return {
    n: team.nm ? team.n : official.n,
    m: team.mm ? team.m : official.m,
    k: team.km ? team.k : official.k,
  }
}

/**
 * Takes over a list edited on screen: teams of `list` are changed, or deleted if they are missing, and new entries become
 * groups. A new name that is taken gets a number: refusing it would lose the team's other changes, too.
 */
export function applyTeamEdits(
  list: OwnTeamList,
  club: ClubTeamList,
  edited: readonly unknown[],
  newId = newTeamId,
): { doc: OwnTeamList; removed: Team[]; renamed: Renamed[] } {
  const kept = new Set<string>()
  const renamed: Renamed[] = []
  let doc = list
  for (const [i, entry] of edited.entries()) {
    const { n, ...content } = normalizeTeam(entry, i)
    let team = findOwnTeam(doc, textOf(recordOf(entry).id))
    if (!team) {
      const added = addGroup(doc, uniqueTeamName(doc, n), newId)
      if (typeof added === 'string') continue
      doc = added.doc
      team = findOwnTeam(doc, added.id)!
    }
    kept.add(team.id)
    const name = n !== team.n && uniqueTeamName(doc, n, team.id)
    const result = editTeam(doc, club, team.id, { ...content, ...(name && { n: name }) })
    if (typeof result === 'string') continue
    doc = result.doc
    if (result.renamed) renamed.push(result.renamed)
  }
  const removed = entriesOf(list).filter(team => !kept.has(team.id))
  return { doc: removed.reduce((rest, team) => removeOwnTeam(rest, team.id), doc), removed, renamed }
}

/** Applies the changes from `seen` to `made` to the `stored` list, which another device may have changed meanwhile. */
export function mergedTeamLists(stored: OwnTeamList, seen: OwnTeamList, made: OwnTeamList): OwnTeamList {
  // When a coach is given a club team, each of his open devices adds it. Only the first of these entries is kept.
  const isThere = ({ id, of }: Team) =>
    !!of && !findOwnTeam(seen, id) && stored.eq.some(team => team.of === of && team.id !== id)
  const changed = entriesOf(made).filter(team => !isThere(team))
  // `eq` and `gr` are merged as one list: a club team that the coach no longer coaches moves from `eq` to `gr`.
  const teams = mergeEntries(entriesOf(stored), entriesOf(seen), changed, withTeam)
  const merged = {
    ...stored,
    eq: teams.filter(({ of }) => of),
    gr: teams.filter(({ of }) => !of),
    ap: mergeLists(stored.ap, seen.ap, made.ap),
  }
  // New names that are already taken get a number: of two entries with the same name, only the first would be read.
  const named = entriesOf(made).filter(({ id, n }) => findOwnTeam(seen, id)?.n !== n)
  return named.reduce((list, { id }) => {
    const team = findOwnTeam(list, id)
    return team ? replaceTeam(list, { ...team, n: uniqueTeamName(list, team.n, id) }) : list
  }, merged)
}

/** The fields in which a team follows the club, each with the mark that says that the coach has changed it. */
const MARKS: Record<keyof TeamBasics, keyof OwnMarks> = { n: 'nm', m: 'mm', k: 'km' }

/**
 * Merges the changes of two devices to a team. A new season replaces the old one as a whole, without changes that the other
 * device made to the old one. If both devices have begun the same season, the stored one is kept.
 */
function withTeam(stored: Team, seen: Team, made: Team): Team {
  const merged = mergeFields(stored, seen, made)
  // A value and its mark stay together. A value that the coach has set wins over one that only follows the club.
  for (const field of Object.keys(MARKS) as (keyof TeamBasics)[]) {
    const mark = MARKS[field]
    const isOwnHere = made[field] !== seen[field] && (made[mark] || seen[mark])
    const isOwnThere = stored[field] !== seen[field] && stored[mark]
    const last = isOwnHere ? made : isOwnThere ? stored : merged
    Object.assign(merged, { [field]: last[field], [mark]: last[mark] })
  }
  if (made.t !== seen.t && made.t !== stored.t) return { ...merged, ...seasonPart(made) }
  return stored.t === seen.t ? merged : { ...merged, ...seasonPart(stored) }
}

export function addClubTeamEntry(
  club: ClubTeamList,
  team: Partial<TeamBasics>,
  newId = newTeamId,
): string | { doc: ClubTeamList; id: string } {
  const basics = normalizeTeamBasics(team, firstFreeTeamColour(club.eq))
  if (!basics.n) return 'Escribe el nombre del equipo.'
  if (club.eq.length >= MAX_CLUB_TEAMS) return `La lista del club admite hasta ${MAX_CLUB_TEAMS} equipos.`
  if (clubNameTaken(club, basics.n)) return CLUB_NAME_TAKEN
  const id = newId('e')
  return { doc: { ...club, eq: [...club.eq, { id, ...basics }] }, id }
}

export function editClubTeamEntry(
  club: ClubTeamList,
  id: string,
  patch: Partial<TeamBasics>,
): string | ClubTeamList {
  const team = club.eq.find(entry => entry.id === id)
  if (!team) return TEAM_NOT_FOUND
  const k = clamp(patch.k ?? team.k, 0, teamColors.length - 1)
  const edited = { id, ...normalizeTeamBasics({ ...team, ...patch, k }, 0) }
  if (!edited.n) return NAME_EMPTY
  if (edited.n !== team.n && clubNameTaken(club, edited.n, id)) return CLUB_NAME_TAKEN
  return { ...club, eq: club.eq.map(entry => (entry === team ? edited : entry)) }
}

export function removeClubTeamEntry(club: ClubTeamList, id: string): ClubTeamList {
  return { ...club, eq: club.eq.filter(team => team.id !== id) }
}

/** A club team's kits and staff: each from the common list if all club teams share it, else from the team's `own`. */
export function effectiveKitsAndStaff(
  club: ClubTeamList,
  common: KitsAndStaff | undefined,
  own: KitsAndStaff | undefined,
): KitsAndStaff {
  return {
    v: 1,
    t: Math.max(common?.t ?? 0, own?.t ?? 0),
    kits: structuredClone((club.igual.kits ? common : own)?.kits ?? []),
    ct: structuredClone((club.igual.ct ? common : own)?.ct ?? []),
  }
}

/** `target` with the chosen parts of `source`. */
export function copyKitsParts(
  source: KitsAndStaff,
  target: KitsAndStaff,
  parts: Readonly<Record<KitsOrStaff, boolean>> = { kits: true, ct: true },
): KitsAndStaff {
  return {
    v: 1,
    t: Date.now(),
    kits: structuredClone((parts.kits ? source : target).kits),
    ct: structuredClone((parts.ct ? source : target).ct),
  }
}

export function clubTeamOf(team: { readonly of?: string }, club: ClubTeamList): ClubTeam | undefined {
  return club.eq.find(entry => entry.id === team.of)
}

function clubNameTaken(club: ClubTeamList, name: string, except = ''): boolean {
  return club.eq.some(team => team.id !== except && areAlike(team.n, name))
}

function entriesOf(list: OwnTeamList): Team[] {
  return [...list.eq, ...list.gr]
}

function replaceTeam(list: OwnTeamList, team: Team): OwnTeamList {
  const replaced = (teams: Team[]) => teams.map(entry => (entry.id === team.id ? team : entry))
  return { ...list, eq: replaced(list.eq), gr: replaced(list.gr) }
}

function nameOf(typed: string): string {
  return shortTextOf(typed, TEAM_NAME_LENGTH)
}

import { groupBy } from '../../core/base/group-by.ts'
import type { MemoryServer } from '../../core/cloud/memory-client.ts'
import { TREE } from './planner.ts'

/** For tests: what a coach has planned and written. What lies on a day is compared by its exercises' texts, not by ids. */
export interface Plan {
  /** The sessions on the calendar's days, by the ids of their places. Days may share a session. */
  readonly days: Map<string, { readonly day: string; readonly session: PlannedSession }>
  /** All sessions that aren't in the trash, by id. */
  readonly sessions: Map<string, PlannedSession>
  /** The texts of the library's exercises, by id. */
  readonly library: Map<string, string>
  /** Whether the present step may put sessions into the trash. */
  trashes?: boolean
  /** Whether the present step may give days further sessions. */
  gains?: boolean
  /** Whether the present step may change any day, as nobody can foresee which ones. */
  isAnyDay?: boolean
}

export interface PlannedSession {
  exercises: readonly { readonly xid?: string; readonly text: string }[]
}

export function dayOf(teamId: string | undefined, date: string): string {
  return `${teamId || 'nobody'} ${date}`
}

/** The plan as the server has it. */
export function storedPlan(server: MemoryServer): Plan {
  const documents = (collection: string) =>
    server
      .below(`${TREE}/${collection}`)
      .filter(path => !path.slice(TREE.length + collection.length + 2).includes('/'))
      .map(path => [path.split('/').at(-1)!, server.read(path) as Record<string, string>] as const)
  const { gr } = server.read(`${TREE}/opts/equipos`) as { gr: { id: string; n: string }[] }
  const exercisesOf = (id: string) =>
    documents(`saved/${id}/blocks`)
      .sort(([, one], [, other]) => Number(one.ord) - Number(other.ord))
      .map(([, { xid, text }]) => ({ xid, text: text ?? '' }))

  const sessions = new Map(
    documents('saved').flatMap(([id, { delAt }]) =>
      delAt ? [] : [[id, { exercises: exercisesOf(id) }] as const],
    ),
  )
  const days = documents('cal').map(([id, { tid, team, date }]) => {
    const owner = team ? (gr.find(({ n }) => n === team)?.id ?? `(${team})`) : ''
    return [id, { day: dayOf(owner, date!), session: sessions.get(tid!) ?? NO_SESSION }] as const
  })
  const library = documents('ex').map(([id]) => [id, String(server.read(`${TREE}/exb/${id}`)?.text)] as const)
  return { days: new Map(days), sessions, library: new Map(library) }
}

const GONE = 'a session that is gone'
const NO_SESSION: PlannedSession = { exercises: [{ text: GONE }] }

/** The differences from the plan, a sentence each. */
export function faultsOf(expected: Plan, now: Plan): string[] {
  const [wanted, found] = [textsByDay(expected), textsByDay(now)]
  const days = [...new Set([...wanted.keys(), ...found.keys()])].sort()
  return [
    ...(expected.isAnyDay ? [] : joinedDays(expected, now)),
    ...days
      .map(day => [day, wanted.get(day) ?? [], found.get(day) ?? []] as const)
      .filter(([, before, now]) => !isAsPlanned(expected, before, now))
      .map(([day, before, now]) => `${day}: ${joinedTexts(now)} instead of ${joinedTexts(before)}`),
    ...[...expected.sessions].flatMap(([id, session]) => {
      const is = now.sessions.get(id)
      if (!is) return expected.trashes ? [] : `session ${id} is gone: ${textOf(session)}`
      return textOf(is) === textOf(session)
        ? []
        : `session ${id}: ${textOf(is)} instead of ${textOf(session)}`
    }),
    ...[...expected.library].flatMap(([id, text]) => {
      const is = now.library.get(id)
      return is === text ? [] : `exercise ${id}: ${is} instead of ${text}`
    }),
  ]
}

function isAsPlanned({ isAnyDay, gains }: Plan, wanted: string[], found: string[]): boolean {
  if (isAnyDay) return !found.includes(GONE)
  const countIn = (texts: string[], text: string) => texts.filter(other => other === text).length
  return [...new Set([...wanted, ...found])].every(text => {
    const gained = countIn(found, text) - countIn(wanted, text)
    return !gained || (gains && text !== GONE && gained > 0)
  })
}

/** Days that had a session each and now share one: a change for one day would change the other. */
function joinedDays(expected: Plan, now: Plan): string[] {
  const first = new Map<PlannedSession, string>([[NO_SESSION, '']])
  return [...now.days].flatMap(([id, { day, session }]) => {
    const was = expected.days.get(id)
    if (!was) return []
    const other = first.get(session) ?? id
    first.set(session, other)
    const isJoined = other && expected.days.get(other)!.session !== was.session
    return isJoined ? `${day} has got the session of ${now.days.get(other)!.day}` : []
  })
}

function textsByDay({ days }: Plan): Map<string, string[]> {
  const found = groupBy(days.values(), ({ day }) => day)
  return new Map([...found].map(([day, plans]) => [day, plans.map(({ session }) => textOf(session)).sort()]))
}

const joinedTexts = (texts: readonly string[]) => texts.join(' and ') || 'nothing'

function textOf({ exercises }: PlannedSession): string {
  return exercises.map(({ text }) => text).join('+')
}

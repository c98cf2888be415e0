import { useStore } from 'zustand'
import { recordOf, textOf } from '../base/stored.ts'
import type { CloudStore, CollectionSnapshot } from '../cloud/store.ts'
import type { View } from '../profile/context.ts'
import type { Spot } from '../profile/editor-opening.ts'
import { onTeamRenames } from '../teams/team-store.ts'
import { addDays, isoDate, parseIsoDate, todayIso } from '../time/dates.ts'
import { type TreeState, treeStore } from '../trees/tree-store.ts'

interface CalendarData {
  /** Goals and notes of the teams, by `goalKey`. */
  readonly wk: ReadonlyMap<string, string>
  /** The days that the calendar highlights, because a search has found them. */
  readonly hl: CalendarHighlight | undefined
  /** The day for which a session is being chosen. */
  readonly cpick: CalendarPick | undefined
  /** The archived season that is shown for a team; `ficha` is the view with the team's card from which it was opened. */
  readonly sv: { readonly team: string; readonly t: string; readonly ficha?: View } | undefined
}

/** Day, week or month. */
export type CalendarView = 'd' | 'w' | 'm'

/** What is set on the calendar's screens. It is reset when a profile is entered. */
interface CalendarScreen {
  /** Search text. */
  readonly cq: string
  /** The date shown, YYYY-MM-DD. Empty means today. */
  readonly cd: string
  /** When the calendar is opened next, it shows the date `cd` again instead of today. */
  readonly keepCd: boolean
  readonly cv: CalendarView
  /** The team shown, or `ALL_TEAMS`. */
  readonly ct: string
  /** The view from which the teams' page was opened. */
  readonly sfrom: View | undefined
  /** The calendar's part of the navigation is open: in the rail (`navOpen`), or as a sheet (`npop`). */
  readonly navOpen: boolean
  readonly npop: boolean
}

type CalendarState = TreeState<CalendarData & CalendarScreen>

export interface CalendarPick extends Spot {
  /** A session has been chosen and is being placed. */
  readonly busy?: boolean
}

export interface CalendarHighlight {
  /** First and last date. */
  readonly a: string
  readonly b: string
  /** The session whose days are marked. */
  readonly tid?: string
  /** A month was found: it is marked as a whole, not by its days. */
  readonly m?: boolean
  /** The date and view that the search led to. The highlight ends when the calendar shows another date or view. */
  readonly cd: string
  readonly cv: CalendarView
}

export const ALL_TEAMS = '*'

const nothing: CalendarData = {
  wk: new Map(),
  hl: undefined,
  cpick: undefined,
  sv: undefined,
}

/** What the calendar's screens show. While `cpick` is set, the list of sessions lets the coach pick one for that day. */
export const calendarStore = treeStore<CalendarData, [CloudStore], CalendarScreen>(nothing, readGoals, {
  cq: '',
  cd: '',
  keepCd: false,
  cv: 'w',
  ct: ALL_TEAMS,
  sfrom: undefined,
  navOpen: false,
  npop: false,
})

export const getCalendarStore = calendarStore.getState

export function patchCalendarStore(patch: Partial<Omit<CalendarState, 'tree' | 'loaded' | 'wk'>>): void {
  calendarStore.setState(patch)
}

onTeamRenames(newNameOf => {
  const ofTeam = <T extends { readonly team: string }>(chosen: T | undefined): T | undefined =>
    chosen && { ...chosen, team: newNameOf(chosen.team) }
  const { ct, cpick, sv } = getCalendarStore()
  // While a session is being placed, the object must stay the same: `placePickedSession` compares it afterwards to find out
  // whether its choice is still open.
  const pick = cpick?.busy ? cpick : ofTeam(cpick)
  patchCalendarStore({ ct: newNameOf(ct), cpick: pick, sv: ofTeam(sv) })
})

/** Returns what `select` takes from the state. The component is rendered again when that changes. */
export function useCalendarStore<S>(select: (state: CalendarState) => S): S {
  return useStore(calendarStore, select)
}

/** Moves the calendar on by `steps` days, weeks or months, as its view shows them; back if `steps` is negative. */
export function stepCalendar(steps: number): void {
  const { cd, cv } = getCalendarStore()
  patchCalendarStore({ cd: ADD_STEPS[cv](cd || todayIso(), steps) })
}

const ADD_STEPS: Readonly<Record<CalendarView, (date: string, steps: number) => string>> = {
  d: addDays,
  w: (date, weeks) => addDays(date, 7 * weeks),
  m: firstOfMonth,
}

function firstOfMonth(date: string, monthsLater: number): string {
  const day = parseIsoDate(date)
  return isoDate(new Date(day.getFullYear(), day.getMonth() + monthsLater, 1))
}

/** Chooses the team to show. If it is another one, the archived season that was shown is closed. */
export function setCalendarTeam(team: string, toToday = false): void {
  const isOther = team !== getCalendarStore().ct
  patchCalendarStore({ ct: team, ...(isOther && { sv: undefined, ...(toToday && { cd: todayIso() }) }) })
}

async function readGoals(tree: string, store: CloudStore): Promise<Partial<CalendarData>> {
  return { wk: goalsOf(await store.doc(tree).collection('wk').get()) }
}

export function goalsOf({ docs }: CollectionSnapshot): Map<string, string> {
  return new Map(docs.map(doc => [doc.id, noteText(doc.data())]))
}

/** The text of a stored goal or note. */
export function noteText(stored: unknown): string {
  return textOf(recordOf(stored).goal)
}

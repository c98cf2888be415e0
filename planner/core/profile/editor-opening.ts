import { flagOf, maybeNumberOf, recordOf, textOf, withoutUndefined } from '../base/stored.ts'
import { isIsoDate } from '../time/dates.ts'
import type { WorkKey } from './device-work.ts'

/** Where a new session goes on the calendar: a day, perhaps a slot of it, perhaps instead of another session. */
export interface Spot {
  readonly iso: string
  readonly team: string
  /** Outside the timetable. */
  readonly x?: boolean
  /** The slot of the timetable. */
  readonly sj?: number
  /** The id of the place that it replaces. */
  readonly old?: string
}

/** What an editor is opened for. It is kept until another view opens. */
export interface EditorOpening {
  /**
   * The view that the editor leads back to. If that is the calendar, a save changes whichever session the day has by then,
   * even one that another device has put there. Otherwise it changes the opened session, or a copy that has taken its day.
   */
  readonly from: 'dash' | 'exlist' | 'favs' | 'cal'
  /** The saved session or exercise; missing for a new one. */
  readonly id?: string
  /** For a new session or exercise: the folder that was open. */
  readonly folder?: string
  /** The id of the place on the calendar whose session is opened; a new session has a `spot` instead. */
  readonly pid?: string
  /** The date that the place `pid` had when the editor was left for its settings. */
  readonly date?: string
  readonly spot?: Spot
  /** Unsaved work to go on with: where the device keeps it, and the editor's state. */
  readonly recovered?: { readonly key: WorkKey; readonly state: object }
}

export function normalizeSpot(stored: unknown): Spot | undefined {
  const { iso, team, x, sj, old } = recordOf(stored)
  if (!isIsoDate(iso)) return undefined
  return withoutUndefined<Spot>({
    iso,
    team: textOf(team),
    x: flagOf(x),
    sj: maybeNumberOf(sj),
    old: textOf(old) || undefined,
  })
}

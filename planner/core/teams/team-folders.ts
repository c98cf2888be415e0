import { taskQueue } from '../base/pace.ts'
import { provided } from '../base/provided.ts'
import type { CloudStore } from '../cloud/store.ts'
import type { ListedTeam } from './team-lists.ts'

/** Functions that bring folders and days in line with the teams. Run them one after the other, through `serialQueue`. */
export const [teamFolderHooks, provideTeamFolders] = provided<TeamFolderHooks>('the team folders')

/**
 * What was on the calendar before a change of the teams, and so still has their old names: the ids of the places, and the
 * coach's goals and notes by their keys.
 */
export interface PlansBeforeChange {
  readonly days: ReadonlySet<string>
  readonly notes?: ReadonlyMap<string, string> | undefined
}

interface TeamFolderHooks {
  /** Fetches the code of the functions below, outside the queue: on a silent connection, saves would wait behind it. */
  fetchCode(): Promise<unknown>
  /** Renames what still has a former name of a team. Returns whether it has to be called again later. */
  followFormerNames(store: CloudStore, tree: string, teams: readonly ListedTeam[]): Promise<boolean>
  /** Makes the folders that the teams are to have, and removes empty ones whose season or mesocycle is gone. */
  syncTeamFolders(store: CloudStore, tree: string, teams: readonly ListedTeam[]): Promise<void>
  /**
   * Moves sessions that earlier versions put on a team's day to the team's folders, once for each tree on a device.
   * Enters `serialQueue` by itself, once the server has answered: called from within that queue, it would never end. Does
   * nothing if the `teams` have got other names by then.
   */
  migratePlacedSessions(store: CloudStore, tree: string, teams: readonly ListedTeam[]): Promise<void>
  /**
   * Adapts folders, calendar places and the season archive to renamed, changed and removed teams, once the change is
   * `saved`. `known` are the days and notes from before the change: all others already have the new names.
   */
  applyClubTeamChanges(
    store: CloudStore,
    tree: string,
    before: readonly ListedTeam[],
    after: readonly ListedTeam[],
    saved?: Promise<unknown>,
    known?: PlansBeforeChange,
  ): Promise<void>
}

/** Runs changes of folders, days and teams one after the other. */
export const serialQueue = taskQueue()

import { serialQueue } from '../../core/teams/team-folders.ts'
import { firstFreeTeamColour, TEAM_NOT_FOUND } from '../../core/teams/team-lists.ts'
import { MAX_GROUPS, normalizeTeam } from '../../core/teams/team-model.ts'
import { type Season, seasonPart } from '../../core/time/seasons.ts'
import { pendingTeamRemovals, type TeamRemoval } from '../../library/filing/removal-choices.ts'
import {
  clubDraft,
  clubDraftInfo,
  type DraftTeam,
  setClubEditing,
  syncDraftLists,
  updateDraftInfo,
} from '../base/club-draft.ts'
import { saveClubTeams } from '../base/club-saving.ts'
import { replaceSeason } from '../base/season-change.ts'
import { validateTeam } from '../base/season-rules.ts'
import { savedTeam } from '../seasons/saved-team.ts'

/**
 * The cards of the draft's teams. A card knows its team by its index. So while a card is open, the draft's list stays as it
 * is, even if other devices add or remove teams.
 */

const draftTeams = (): readonly DraftTeam[] => clubDraftInfo().eq ?? []

/** Copies this team alone: it runs at every key and every move of a drag, and the other teams need no render. */
export function editDraftTeam(index: number, change: (team: DraftTeam) => void): void {
  const draft = clubDraft()
  const team = structuredClone(draftTeams()[index])
  if (!draft || !team) return
  change(team)
  setClubEditing({ draft: { ...draft, info: { ...draft.info, eq: draftTeams().with(index, team) } } })
}

export function openTeamCard(id: string | undefined): void {
  const index = draftTeams().findIndex(team => team.id === id)
  editDraftTeam(index, team => Object.assign(team, { ed: true }))
}

/** Adds a nameless group with its card open; false when there is no room. */
export function addOwnGroup(): boolean {
  const teams = draftTeams()
  if (teams.filter(({ g }) => g).length >= MAX_GROUPS) return false
  const group = normalizeTeam({ k: firstFreeTeamColour(teams) }, 0)
  updateDraftInfo(info => Object.assign(info, { eq: [...teams, { ...group, g: true, ed: true }] }))
  return true
}

/** Closes the card and saves the teams. If something is wrong, the card stays open with a message. Returns that message. */
export function acceptTeamCard(index: number): string {
  const err = validateTeam(draftTeams()[index]!)
  editDraftTeam(index, team => Object.assign(team, { err, ed: !!err }))
  if (!err) void saveClubTeams()
  return err
}

/** Restores the stored list of teams, without the card's changes and without a team that was never saved. */
export function discardTeamCard(): void {
  syncDraftLists(true)
}

export async function removeDraftTeam(index: number, choice: TeamRemoval): Promise<void> {
  const name = savedTeam(draftTeams()[index]!)?.n
  if (!name) return discardTeamCard()
  updateDraftInfo(info => info.eq!.splice(index, 1))
  await withRemoval(name, choice, saveClubTeams)
}

/** Runs `save` with the coach's `choice` for the folders, then forgets it: else it would apply to a later save, too. */
export async function withRemoval(
  name: string,
  choice: TeamRemoval,
  save: () => Promise<boolean>,
): Promise<void> {
  pendingTeamRemovals.set(name, choice)
  const forget = async () => void pendingTeamRemovals.delete(name)
  // The save has put the folders' upkeep in the queue. The upkeep needs the choice, and then deletes it. If it fails before
  // that, `forget` deletes the choice, as it comes next in the queue.
  if (await save()) void serialQueue(forget)
  else await forget()
}

/** Makes a season the current one of a saved team, whose card stays open. Returns an empty text, or why that failed. */
export async function changeSeason(index: number, season: Season): Promise<string> {
  const before = draftTeams()[index]!
  const saved = savedTeam(before)
  if (!saved) return TEAM_NOT_FOUND
  const show = (shown: Season) => editDraftTeam(index, team => Object.assign(team, seasonPart(shown)))
  return replaceSeason(saved, season.t, async () => {
    show(season)
    if (await saveClubTeams(() => openTeamCard(saved.id))) return ''
    show(before)
    return 'No se pudo guardar el equipo.'
  })
}

/** The tab on which a message can be dealt with. */
export function tabForError(message: string): TeamTab {
  if (/nombre del equipo/i.test(message)) return 'datos'
  if (/mesociclo/i.test(message)) return 'meso'
  if (/hora/i.test(message)) return 'hor'
  return /temporada/i.test(message) ? 'temp' : 'datos'
}

export type TeamTab = 'datos' | 'temp' | 'meso' | 'hor'

import { type TeamSlotOption, teamSlotsOnDate } from '../../../calendar/model/team-slots.ts'
import { archivedSeasonsOf } from '../../../club/base/season-archive.ts'
import { getFolderStore } from '../../../core/folders/folder-store.ts'
import { folderOfItem } from '../../../core/folders/folder-tree.ts'
import { visibleTeams } from '../../../core/teams/team-store.ts'
import { slotTimeText } from '../../../core/time/dates.ts'
import { findTeamByName } from '../../../core/time/seasons.ts'
import { chainOfFolder, hasTeamPlacement, type TeamChain } from '../../../library/filing/chains.ts'
import { noOwnSlot, type SessionHeader } from '../model/session-state.ts'

/** What decides a session's team: a place on the calendar, or a folder among the team's automatic ones. */
export interface TeamTies {
  readonly isPlaced: boolean
  readonly chain: TeamChain | undefined
}

export function teamTiesOf(cur: string, targetFolder: string): TeamTies {
  if (!cur) return { isPlaced: false, chain: chainOfFolder(targetFolder) }
  return { isPlaced: hasTeamPlacement(cur), chain: chainOfFolder(folderOfItem(getFolderStore(), 'tr', cur)) }
}

/** A typed time and field are kept only if the new day has no slot in the timetable: a slot has its own. */
export function changeTeamOrDate(team: string, date: string): Partial<SessionHeader> {
  return { team, date, ses: '', mes: '', sj: '', ...(teamSlotsOnDate(team, date).length > 0 && noOwnSlot) }
}

/** Choosing another season or mesocycle clears the date, which belongs to the former one. */
export function changePeriod(ses: string, mes = ''): Partial<SessionHeader> {
  return { ses, mes, date: '', ...noOwnSlot }
}

export function chosenSlot({ team, date, sj }: SessionHeader): TeamSlotOption | undefined {
  const slots = teamSlotsOnDate(team, date)
  return slots.find(slot => String(slot.j) === sj) ?? slots[0]
}

export function reportTimeText(header: SessionHeader): string {
  return header.ts || slotTimeText(chosenSlot(header) ?? {})
}

export function reportFieldText(header: SessionHeader): string {
  return header.fc || chosenSlot(header)?.c || ''
}

export function teamNames(): string[] {
  return distinct(visibleTeams().map(team => team.n.trim()))
}

export function currentSeasonOf(team: string): string {
  return findTeamByName(visibleTeams(), team)?.t ?? ''
}

/** The current season, then the archived ones. */
export function seasonsOf(team: string): string[] {
  return distinct([currentSeasonOf(team), ...archivedSeasonsOf(team).map(season => season.t)])
}

export function mesocyclesOf(team: string, label = currentSeasonOf(team)): string[] {
  const seasons = [findTeamByName(visibleTeams(), team), ...archivedSeasonsOf(team)]
  return distinct(seasons.find(season => season?.t === label)?.ms.map(mesocycle => mesocycle.n) ?? [])
}

export function distinct(names: readonly string[]): string[] {
  return [...new Set(names)].filter(Boolean)
}

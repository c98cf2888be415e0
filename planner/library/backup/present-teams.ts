import { listOf, recordOf, type StoredRecord, textOf } from '../../core/base/stored.ts'
import { numberedName } from '../../core/base/text.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { placesOfSession } from '../../core/sessions/session-store.ts'
import { TEAM_NAME_LENGTH } from '../../core/teams/team-model.ts'
import { allTeams } from '../../core/teams/team-store.ts'
import { findTeamByName } from '../../core/time/seasons.ts'
import { presentNames } from '../filing/former-names.ts'
import type { BackupFolder, BackupTeam, PlannerBackup } from './backup-file.ts'

/** The backup with its teams' present names: they may have been renamed since, such as for the next age group. */
export async function withPresentTeams(
  store: CloudStore,
  tree: string,
  backup: PlannerBackup,
): Promise<PlannerBackup> {
  const { trainings, folders, teams } = backup
  const daysOf = ({ meta }: PlannerBackup['trainings'][number]) => listOf(meta.cal).map(recordOf)
  const names = [
    ...trainings.flatMap(daysOf).map(day => textOf(day.team)),
    ...[...folders.tr, ...folders.ex].map(({ team = '' }) => team),
    ...teams.map(({ n }) => n),
  ]
  const presentByFormer = await presentNames(store, tree, names)
  // After a reset the teams have new ids. But days of the file that are still on the calendar tell which team is which.
  const isHere = (id: string, { date, team }: StoredRecord) =>
    placesOfSession(id).some(place => place.date === date && place.team === presentByFormer.get(textOf(team)))
  const restored = trainings.flatMap(session => daysOf(session).filter(day => isHere(session.id, day)))
  const recognised = new Set(restored.map(day => textOf(day.team)))
  const present = new Map(
    names.map(name => [
      name,
      (recognised.has(name) ? undefined : presentNameOf(name, teams, presentByFormer)) ??
        presentByFormer.get(name) ??
        name,
    ]),
  )

  const nameOf = (team: unknown) => present.get(textOf(team)) ?? textOf(team)
  const renamed = (folder: BackupFolder): BackupFolder => {
    const [top = folder.name, ...below] = folder.path ?? []
    return { ...folder, path: [nameOf(top), ...below], ...(folder.team && { team: nameOf(folder.team) }) }
  }
  return {
    ...backup,
    trainings: trainings.map(session => {
      const cal = daysOf(session).map(day => ({ ...day, team: nameOf(day.team) }))
      return { ...session, meta: { ...session.meta, team: nameOf(session.meta.team), cal } }
    }),
    folders: {
      // A top-level folder of sessions that has a team's name belongs to that team.
      tr: folders.tr.map(renamed),
      ex: folders.ex.map(folder => (folder.team ? renamed(folder) : folder)),
    },
  }
}

/**
 * The name in this profile of the team that the file calls `name`; nothing if the file doesn't list it, or if the name is
 * free. If the profile lacks the team, one of the same name takes its place. But if that is another team of the file, or if
 * a present team once had the name, the missing team's name gets a number.
 */
function presentNameOf(
  name: string,
  teams: readonly BackupTeam[],
  presentByFormer: ReadonlyMap<string, string>,
): string | undefined {
  const was = findTeamByName(teams, name)
  if (!was) return undefined
  const is = allTeams().find(team => isSame(team, was))
  if (is) return is.n
  const heir = findTeamByName(allTeams(), name)
  if (heir ? !teams.some(team => isSame(team, heir)) : !presentByFormer.has(name)) return heir?.n
  return numberedName(name, taken => !!findTeamByName([...allTeams(), ...teams], taken), TEAM_NAME_LENGTH)
}

/** Each profile has its own copies of the club's teams: those with the same `of` are the same team. */
function isSame(one: BackupTeam, other: BackupTeam): boolean {
  return one.id === other.id || (!!one.of && one.of === other.of)
}

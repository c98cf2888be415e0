import type { Folder } from '../../core/folders/folder-tree.ts'
import type { Team } from '../../core/teams/team-model.ts'
import type { RecordedMesocycle, RecordedTeam } from '../../core/teams/team-names.ts'
import { tidy } from './ensure-folders.ts'

/** What has to be renamed after a change of the teams. Only old names are looked for, so nothing is renamed twice. */

export type NamedTeam = Pick<Team, 'id' | 'n' | 't' | 'ta' | 'hid'> &
  Pick<RecordedTeam, 'isNews'> & {
    readonly ms: readonly RecordedMesocycle[]
  }

export interface TeamChange {
  readonly was: NamedTeam
  readonly is: NamedTeam
}

/** The teams that are in both lists. */
export function matchTeams(before: readonly NamedTeam[], after: readonly NamedTeam[]): TeamChange[] {
  return after.flatMap(is => {
    const was = before.find(team => team.id === is.id)
    return was ? [{ was, is }] : []
  })
}

/** New names by the old ones. */
export function teamRenames(changes: readonly TeamChange[]): Map<string, string> {
  const renamed = changes.filter(({ was, is }) => was.n && is.n && was.n !== is.n)
  return new Map(renamed.map(({ was, is }) => [was.n, is.n]))
}

type FolderNames = Pick<Folder, 'name' | 'team'>

/** The folders that have to be renamed: their ids and new names. */
export function folderRenames(
  folders: readonly Folder[],
  changes: readonly TeamChange[],
): [id: string, names: FolderNames][] {
  return folders.flatMap((folder): [string, FolderNames][] => {
    const change = changes.find(({ was }) => was.n === folder.team)
    if (!change) return []
    const parent = folders.find(({ id }) => id === folder.parent)
    const names = {
      name: tidy(newName(folder, parent, change)) || folder.name,
      team: change.is.n || folder.team,
    }
    return names.name === folder.name && names.team === folder.team ? [] : [[folder.id, names]]
  })
}

/** Empty when the folder keeps its name. */
function newName(folder: Folder, parent: Folder | undefined, { was, is }: TeamChange): string {
  // A season with another label and another start is a new one, and gets a folder of its own.
  const isRelabelled = !!is.t && !!was.ta && was.ta === is.ta
  switch (folder.auto) {
    case 'team':
      return was.n === is.n ? '' : is.n
    case 'season':
      return isRelabelled && folder.name === was.t ? is.t : ''
    case 'meso': {
      const season = isRelabelled ? was.t : is.t || was.t
      if (parent?.auto !== 'season' || parent.name !== season) return ''
      const id = was.ms.find(({ n }) => tidy(n) === folder.name)?.id
      return is.ms.find(mesocycle => id && mesocycle.id === id)?.n ?? ''
    }
    default:
      return ''
  }
}

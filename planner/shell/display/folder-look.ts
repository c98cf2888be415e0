import type { CSSProperties } from 'react'
import type { Folder } from '../../core/folders/folder-tree.ts'
import { type Team, teamColors } from '../../core/teams/team-model.ts'
import { allTeams } from '../../core/teams/team-store.ts'
import { findTeamByName } from '../../core/time/seasons.ts'
import type { IconKey } from '../pictures/icons.tsx'

type Level = NonNullable<Folder['auto']>

/** How folders that follow a team, its season or a mesocycle are marked. */
export const AUTO_FOLDER_ICONS: Readonly<Record<Level, IconKey>> = { team: 'sd', season: 'ca', meso: 'bf' }
export const AUTO_FOLDER_TITLES: Readonly<Record<Level, string>> = {
  team: 'Carpeta de equipo',
  season: 'Carpeta de temporada',
  meso: 'Carpeta de mesociclo',
}

/** Sets `--fc` to the folder's own colour, else to its team's; a folder without either keeps the accent. */
export function folderColourStyle(folder: Folder): CSSProperties | undefined {
  const colour = folder.col ?? teamFolderColour(folder)
  return colour ? ({ '--fc': colour } as CSSProperties) : undefined
}

function teamFolderColour({ auto, team }: Folder): string | undefined {
  const found = auto && findTeamByName(allTeams(), team)
  return found && teamColour(found)
}

export function teamColour({ k }: Pick<Team, 'k'>): string {
  return teamColors[k % teamColors.length]!
}

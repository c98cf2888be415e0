import { isHexColour } from '../../../common/text.ts'
import { newTeamId } from '../base/ids.ts'
import { isRecord, listOf, recordOf, type StoredRecord } from '../base/stored.ts'
import { teamNameKey } from '../time/seasons.ts'
import {
  type ClubTeamList,
  emptyClubTeamList,
  emptyOwnTeamList,
  type KitsAndStaff,
  MAX_CLUB_TEAMS,
  normalizeKits,
  normalizeStaff,
  normalizeTeam,
  type OwnTeamList,
} from './team-model.ts'

interface SplitClub {
  official: ClubTeamList
  mine: OwnTeamList
  common: KitsAndStaff
  /** What stays in the club document. */
  club: { club: StoredRecord | null; info: StoredRecord }
  /** The club teams that the administrator coaches. */
  teams: string[]
}

/** Splits the club document of an earlier version, which also held teams, kits and staff: each gets its own document. */
export function splitLegacyClub(old: unknown, newId = newTeamId, time = Date.now()): SplitClub {
  const { club, info } = recordOf(old)
  const { eq, kits, ct, ...rest } = recordOf(info)
  const { c1 } = recordOf(club)
  const official: ClubTeamList = { ...emptyClubTeamList(), t: time, igual: { kits: true, ct: true } }
  const mine: OwnTeamList = { ...emptyOwnTeamList(), t: time }
  for (const [i, raw] of listOf(eq).slice(0, MAX_CLUB_TEAMS).entries()) {
    const team = normalizeTeam(raw, i)
    const { n, m, k } = team
    if (!n || official.eq.some(entry => teamNameKey(entry.n) === teamNameKey(n))) continue
    const of = newId('e')
    official.eq.push({ id: of, n, m, k })
    mine.eq.push({ id: newId('q'), of, ...team })
    mine.ap.push(of)
  }
  return {
    official,
    mine,
    common: {
      v: 1,
      t: time,
      kits: normalizeKits(kits, isHexColour(c1) ? c1 : undefined),
      ct: normalizeStaff(ct),
    },
    club: { club: isRecord(club) ? club : null, info: rest },
    teams: [...mine.ap],
  }
}

import { archivedSeasonsOf } from '../../../club/base/season-archive.ts'
import { visibleTeams } from '../../../core/teams/team-store.ts'
import { seasonAndMesocycle } from '../../../core/time/seasons.ts'
import { Select } from '../../../shell/controls/select.tsx'
import { SeasonStepper } from '../../../shell/dates/season-stepper.tsx'
import type { SessionHeader } from '../model/session-state.ts'
import {
  changePeriod,
  currentSeasonOf,
  distinct,
  mesocyclesOf,
  seasonsOf,
  type TeamTies,
} from './header-rules.ts'

/** Season and mesocycle. If the session's day or folder determines them, they are only shown; else the coach chooses. */

export interface HeaderFieldProps extends TeamTies {
  header: SessionHeader
  change: (fields: Partial<SessionHeader>) => void
}

const NO_SEASON = 'Sin temporada'
const NO_MESOCYCLE = 'Sin mesociclo'

export function SeasonField({ header, isPlaced, chain, change }: HeaderFieldProps) {
  const auto = automaticPeriod(header).s
  const shown = header.ses || auto
  if (isPlaced) return <Fixed label="Temporada">{shown}</Fixed>
  if (chain?.ses) return <Fixed label="Temporada">{chain.ses}</Fixed>
  if (chain)
    return (
      <Select
        label="Temporada"
        value={header.ses}
        options={optionsOf(NO_SEASON, seasonsOf(header.team))}
        onChange={ses => change(changePeriod(ses))}
      />
    )
  return (
    <SeasonStepper
      value={shown}
      auto={auto}
      onChange={ses => ses !== shown && change(changePeriod(ses === auto ? '' : ses))}
    />
  )
}

export function MesocycleField({ header, isPlaced, chain, change }: HeaderFieldProps) {
  const { team, ses, mes } = header
  const auto = automaticPeriod(header).m
  if (isPlaced) return <Fixed label="Mesociclo">{mes || auto || NO_MESOCYCLE}</Fixed>
  if (chain?.mes) return <Fixed label="Mesociclo">{chain.mes}</Fixed>
  if (chain) {
    const season = ses || chain.ses || currentSeasonOf(team)
    return (
      <Select
        label="Mesociclo"
        value={mes}
        options={optionsOf(NO_MESOCYCLE, mesocyclesOf(team, season))}
        // A mesocycle belongs to a season, so choosing one also sets the season.
        onChange={mes => change(changePeriod(mes ? season : ses, mes))}
      />
    )
  }
  return (
    <Select
      label="Mesociclo"
      value={mes || auto}
      options={optionsOf(NO_MESOCYCLE, distinct([...mesocyclesOf(team), mes || auto]))}
      onChange={mes => change({ mes: mes === auto ? '' : mes })}
    />
  )
}

function automaticPeriod({ team, date }: SessionHeader) {
  return seasonAndMesocycle(visibleTeams(), team, date, '', '', archivedSeasonsOf(team))
}

function optionsOf(none: string, names: readonly string[]) {
  return [{ v: '', l: none }, ...names.map(name => ({ v: name, l: name }))]
}

function Fixed({ label, children }: { label: string; children: string }) {
  return (
    <p className="header-fixed" title={label}>
      <span>{children}</span>
    </p>
  )
}

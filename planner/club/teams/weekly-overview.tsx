import { type CSSProperties, Fragment, memo } from 'react'
import { shallow } from 'zustand/shallow'
import './weekly-overview.css'
import { DAY_NAMES_SHORT, formatDayMonth, slotTimeText } from '../../core/time/dates.ts'
import { mesocycleAt } from '../../core/time/seasons.ts'
import { classes } from '../../shell/base/classes.ts'
import { ColourDot } from '../../shell/controls/colour-dot.tsx'
import { EmptyBox } from '../../shell/controls/placeholders.tsx'
import { teamColour } from '../../shell/display/folder-look.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import type { DraftTeam } from '../base/club-draft.ts'
import { seasonToday } from '../base/season-rules.ts'
import { type WeekBlock, weekBlocks } from './week-blocks.ts'

/** The current timetables of some teams side by side. Edits in another team's card don't render it again. */
export const WeeklyOverview = memo(Overview, (before, now) => shallow(before.teams, now.teams))

function Overview({ teams }: { teams: readonly DraftTeam[] }) {
  if (!teams.length)
    return <EmptyBox k="ca">Cuando añadas equipos o grupos con horario, verás aquí la semana.</EmptyBox>
  const planned = teams.filter(({ ms }) => ms.length)
  return (
    <div className="team-stack overview">
      <ul className="overview-legend">
        {teams.map(team => (
          <li key={keyOf(team)}>
            <ColourDot colour={teamColour(team)} />
            <b>{team.n}</b>{' '}
            <small>
              {[team.m, team.t, mesocycleAt(team, seasonToday(team))?.n].filter(Boolean).join(' · ')}
            </small>
          </li>
        ))}
      </ul>
      <div className="overview-week">
        {weekBlocks(teams).map((blocks, day) => (
          <div key={DAY_NAMES_SHORT[day]} className="overview-day">
            <h4>{DAY_NAMES_SHORT[day]}</h4>
            <ul aria-label={DAY_NAMES_SHORT[day]}>
              {blocks.map(block => (
                <Block key={`${keyOf(block.team)} ${block.slot._j}`} {...block} />
              ))}
            </ul>
          </div>
        ))}
      </div>
      {planned.length > 0 && (
        <div className="overview-mesocycles">
          {planned.map(team => (
            <MesocycleLine key={keyOf(team)} team={team} />
          ))}
        </div>
      )}
    </div>
  )
}

function Block({ team, slot, clash }: WeekBlock<DraftTeam>) {
  return (
    <li
      className={classes('overview-block', clash && 'clash')}
      style={colourOf(team)}
      title={clash && `Coincide con ${clash} en el mismo campo`}
    >
      <b>{slotTimeText(slot) || 'Sin hora'}</b> {team.n} {slot.c && <small>{slot.c}</small>}
      {clash && (
        <em>
          <Icon k="al" z={15} /> Coincide con {clash}
        </em>
      )}
    </li>
  )
}

function MesocycleLine({ team }: { team: DraftTeam }) {
  const span = (first: string, last: string) => (
    <small>{`${formatDayMonth(first)}–${formatDayMonth(last)}`}</small>
  )
  return (
    <p style={colourOf(team)}>
      <b>{team.n}</b> · {team.t} {span(team.ta, team.tb)}:{' '}
      {team.ms.map(({ id, n, a, b }, i) => (
        <Fragment key={id}>
          {i > 0 && ' · '}
          {n} {span(a, b)}
        </Fragment>
      ))}
    </p>
  )
}

const keyOf = ({ id, n }: DraftTeam) => id ?? n
const colourOf = (team: DraftTeam) => ({ '--team': teamColour(team) }) as CSSProperties

import type { ComponentProps, ReactNode } from 'react'
import './team-list.css'
import { useSessionStore } from '../../core/sessions/session-store.ts'
import type { ClubTeam, TeamBasics } from '../../core/teams/team-model.ts'
import { adminSeasonOf, useTeamStore } from '../../core/teams/team-store.ts'
import { mesocycleAt } from '../../core/time/seasons.ts'
import { classes } from '../../shell/base/classes.ts'
import { Badge } from '../../shell/controls/badge.tsx'
import { EmptyBox } from '../../shell/controls/placeholders.tsx'
import { Switch } from '../../shell/controls/switch.tsx'
import { teamColour } from '../../shell/display/folder-look.ts'
import { unreadText } from '../../shell/display/unread.ts'
import type { DraftTeam } from '../base/club-draft.ts'
import { editsClubList } from '../base/club-store.ts'
import { seasonToday } from '../base/season-rules.ts'

interface TeamListProps {
  teams: readonly DraftTeam[]
  /** The club's teams that the coach doesn't coach. */
  others: readonly ClubTeam[]
  /** One of `others` is being added to the coach's teams. */
  adding: boolean
  onOpen: (team: DraftTeam) => void
  onSwitch: (team: DraftTeam) => void
  onCoach: (clubTeamId: string) => void
}

export function TeamList({ teams, others, adding, onOpen, onSwitch, onCoach }: TeamListProps) {
  const isRead = useTeamStore(state => state.loaded)
  // The team store doesn't say whether missing teams are still arriving; the session store does.
  const isUnread = useSessionStore(state => state.isUnread)
  if (!teams.length && !others.length)
    return (
      <EmptyBox k="sd">
        {isRead ? 'Aún no has añadido ningún equipo.' : unreadText(isUnread || 'arriving')}
      </EmptyBox>
    )
  return (
    <ul className="team-rows team-list">
      {teams.map(team => (
        <li key={team.id ?? team.n} className={classes(team.hid && 'off')}>
          <button
            type="button"
            className="team-row"
            data-team={team.id}
            aria-label={`Editar ${team.n}`}
            onClick={() => onOpen(team)}
          >
            <TeamText team={team} isClubTeam={!!team.of} goalkeepers={team.p} season={team.t}>
              {team.hid
                ? 'Apagado: no sale en el horario ni en el calendario'
                : (mesocycleAt(team, seasonToday(team))?.n ?? 'Sin mesociclo activo')}
            </TeamText>
          </button>
          <TeamSwitch
            team={team.n}
            on={!team.hid}
            title={
              team.hid
                ? 'Apagado: pulsa para que salga en el horario y el calendario'
                : 'Encendido: pulsa para quitarlo del horario y el calendario'
            }
            onClick={() => onSwitch(team)}
          />
        </li>
      ))}
      {others.map(team => (
        <li key={team.id} className="off">
          <div className="team-row">
            <TeamText team={team} isClubTeam season={adminSeasonOf(team.id)}>
              No lo llevas
            </TeamText>
          </div>
          <TeamSwitch
            team={team.n}
            on={false}
            title="Apagado: pulsa para llevarlo"
            disabled={adding}
            onClick={() => onCoach(team.id)}
          />
        </li>
      ))}
    </ul>
  )
}

/** After a team's card has closed, its row gets the focus, unless something else was pressed to close it. */
export function focusTeamRow(id: string | undefined): void {
  if (id && document.activeElement === document.body)
    document.querySelector<HTMLElement>(`.team-row[data-team="${CSS.escape(id)}"]`)?.focus()
}

interface TeamTextProps {
  team: TeamBasics
  isClubTeam: boolean
  goalkeepers?: string
  season: string | undefined
  /** The current mesocycle, or why there is none. */
  children: ReactNode
}

function TeamText({ team, isClubTeam, goalkeepers, season, children }: TeamTextProps) {
  const details = [team.m, goalkeepers && `${goalkeepers} ${goalkeepers === '1' ? 'portero' : 'porteros'}`]
  return (
    <>
      <i className="team-row-mark" style={{ color: teamColour(team) }} />
      <span className="team-row-text">
        <b>{team.n}</b>
        {isClubTeam && !editsClubList() && <Badge>Admin</Badge>}
        <small>{details.filter(Boolean).join(' · ')}</small>
      </span>
      <span className="team-row-season">
        <span>{season && `Temporada ${season}`}</span> <em>{children}</em>
      </span>
    </>
  )
}

function TeamSwitch({ team, ...button }: { team: string } & ComponentProps<typeof Switch>) {
  return (
    <Switch tipo="eqsw" aria-label={`Llevar el equipo ${team}`} {...button}>
      {button.on ? 'Sí' : 'No'}
    </Switch>
  )
}

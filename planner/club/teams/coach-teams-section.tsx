import { useEffect, useLayoutEffect, useState } from 'react'
import './coach-teams-section.css'
import { useApp } from '../../core/profile/context.ts'
import { TEAM_NOT_FOUND } from '../../core/teams/team-lists.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { allTeams, uncoachedClubTeams, useTeamStore } from '../../core/teams/team-store.ts'
import { messageOf, useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { SectionCard } from '../../shell/controls/section.tsx'
import { popWarning } from '../../shell/dialogs/toast.ts'
import { type DraftTeam, useDraftInfo } from '../base/club-draft.ts'
import { editsClubList } from '../base/club-store.ts'
import { type TeamCardRequest, takeTeamCardRequest } from '../base/team-card-request.ts'
import { savedTeam } from '../seasons/saved-team.ts'
import { hideEmptyTeam, showTeam, startCoaching, teamHasContent } from './coaching.ts'
import { NewTeamForm } from './new-team-form.tsx'
import { addOwnGroup, openTeamCard } from './team-cards.ts'
import { TeamEditorCard } from './team-editor-card.tsx'
import { focusTeamRow, TeamList } from './team-list.tsx'
import { TurnOffTeamDialog } from './turn-off-team-dialog.tsx'
import { WeeklyOverview } from './weekly-overview.tsx'

/** The teams of the club's open draft, and their timetable of the week. Every accepted change is saved at once. */
export function CoachTeamsSection() {
  const { eq: teams = [], cp = [] } = useDraftInfo()
  const hasClubTeams = useTeamStore(state => state.club.eq.length > 0)
  const index = teams.findIndex(({ ed }) => ed)
  const open = teams[index]
  const request = useRequestedCard(!!open)
  const hasRows = !open && (teams.length > 0 || hasClubTeams)
  const openId = open?.id
  useEffect(() => () => focusTeamRow(openId), [openId])

  return (
    <div className="teams-section">
      <SectionCard t="Equipos" badge={hasRows && <small aria-hidden="true">Lo llevo</small>}>
        {open ? (
          <TeamEditorCard
            key={open.id}
            team={open}
            index={index}
            fields={cp.map(({ n }) => n.trim()).filter(Boolean)}
            request={request}
          />
        ) : (
          <Teams teams={teams} />
        )}
      </SectionCard>
      <SectionCard t="Horario de la semana">
        <WeeklyOverview teams={teams.filter(({ hid, ed }) => !hid && !ed)} />
      </SectionCard>
    </div>
  )
}

/** Opens the card that the calendar asked for, and returns that request until the card closes. */
function useRequestedCard(isCardOpen: boolean): TeamCardRequest | undefined {
  const [request, setRequest] = useState<TeamCardRequest>()
  if (request && !isCardOpen) setRequest(undefined)
  useLayoutEffect(() => {
    const taken = takeTeamCardRequest()
    const team = allTeams().find(({ n }) => n === taken?.name)
    if (!team) return
    openTeamCard(team.id)
    setRequest(taken)
  }, [])
  return request
}

function Teams({ teams }: { teams: readonly DraftTeam[] }) {
  const app = useApp()
  useTeamStore(state => state.club)
  const [creating, setCreating] = useState(false)
  const [turningOff, setTurningOff] = useState<Team>()
  const { busy, run } = useTask()

  function toggle(listed: DraftTeam) {
    const team = savedTeam(listed)
    if (!team) popWarning(TEAM_NOT_FOUND)
    else if (team.hid) void showTeam(team)
    else if (teamHasContent(team)) setTurningOff(team)
    else void hideEmptyTeam(team)
  }

  function add() {
    if (editsClubList()) setCreating(true)
    else if (!addOwnGroup()) popWarning('No caben más equipos')
  }

  return (
    <div className="team-stack">
      <TeamList
        teams={teams}
        others={uncoachedClubTeams()}
        adding={busy}
        onOpen={({ id }) => openTeamCard(id)}
        onSwitch={toggle}
        onCoach={id => run(() => startCoaching(app, id), messageOf)}
      />
      {creating ? (
        <NewTeamForm
          onClose={id => {
            setCreating(false)
            // Not through `run`, which does one thing at a time and may be busy with another team.
            if (id) void startCoaching(app, id)
          }}
        />
      ) : (
        <Button tipo="contorno" onClick={add}>
          + Añadir equipo
        </Button>
      )}
      {turningOff && <TurnOffTeamDialog team={turningOff} onClose={() => setTurningOff(undefined)} />}
    </div>
  )
}

import { useEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import './team-kits-staff-editor.css'
import type { KitsOrStaff } from '../../core/teams/team-model.ts'
import { clubTeams, sharedKitsFlags, useTeamStore } from '../../core/teams/team-store.ts'
import { moveByArrows } from '../../shell/base/arrow-keys.ts'
import { classes } from '../../shell/base/classes.ts'
import { useOutsideClose } from '../../shell/base/outside-press.ts'
import { glide } from '../../shell/base/screen.ts'
import { Button } from '../../shell/controls/button.tsx'
import { EmptyBox } from '../../shell/controls/placeholders.tsx'
import { popWarning } from '../../shell/dialogs/toast.ts'
import { teamColour } from '../../shell/display/folder-look.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { CopyBar, SharingSwitch } from './copying.tsx'
import { PART_WORDS } from './part-words.ts'
import { findRequestedTeam, teamJumpRequest } from './team-jump.ts'
import { editsClubTeams, type KitsTeam, kitsTeams, setPartShared } from './team-kits.ts'
import { KitsPanel, StaffPanel } from './team-panel.tsx'

interface EditorProps {
  what: KitsOrStaff
  /** Within the club's set-up. */
  alta?: boolean
}

/** The kits or the staff of one team at a time, with a tab for each team. */
export function TeamKitsStaffEditor({ what, alta = false }: EditorProps) {
  const teams = useTeamStore(useShallow(kitsTeams))
  const ofClub = useTeamStore(clubTeams)
  const [selectedId, setSelectedId] = useState('')
  /** The ids of the teams to copy to; absent unless the coach is picking them. */
  const [picks, setPicks] = useState<readonly string[]>()
  const head = useRef<HTMLDivElement>(null)
  const team = teams.find(({ id }) => id === selectedId) ?? teams[0]
  const endPicking = () => setPicks(undefined)
  useOutsideClose(head, !!picks, endPicking)
  useSeparateStaff(what)

  const { request } = useStore(teamJumpRequest)
  useEffect(() => {
    const wanted = request?.what === what && findRequestedTeam(teams, request.team)
    if (!wanted) return
    teamJumpRequest.setState({ request: undefined })
    setSelectedId(wanted.id)
    setPicks(undefined)
    window.scrollTo({ top: 0, behavior: glide() })
  }, [request, teams, what])

  if (!team) return <EmptyBox k="sd">{noTeamsHint(what, alta)}</EmptyBox>

  function press(id: string) {
    if (!picks) setSelectedId(id)
    else if (id !== team?.id)
      setPicks(picks.includes(id) ? picks.filter(other => other !== id) : [...picks, id])
  }
  const { noun, withArticle } = PART_WORDS[what]
  const Panel = what === 'kits' ? KitsPanel : StaffPanel
  return (
    <div className="team-lists">
      <div ref={head} className="team-lists-head">
        <TeamTabs label={`Equipos · ${noun}`} teams={teams} selected={team} picks={picks} onPress={press} />
        {teams.length > 1 && (
          <Button
            title={`Copiar ${withArticle} de «${team.n}» a otros equipos`}
            aria-pressed={!!picks}
            onClick={() => setPicks(picks ? undefined : [])}
          >
            <Icon k="cp" z={19} />
            Copiar a otros equipos
          </Button>
        )}
        {picks && (
          <CopyBar
            part={what}
            source={team}
            targets={teams.filter(({ id }) => picks.includes(id))}
            onEnd={endPicking}
          />
        )}
      </div>
      <Panel key={team.id} team={team} />
      {what === 'kits' &&
        ofClub.length > 1 &&
        editsClubTeams() &&
        ofClub.some(({ id }) => id === team.id) && <SharingSwitch source={team} />}
    </div>
  )
}

interface TeamTabsProps {
  label: string
  teams: readonly KitsTeam[]
  selected: KitsTeam
  picks: readonly string[] | undefined
  onPress: (id: string) => void
}

function TeamTabs({ label, teams, selected, picks, onPress }: TeamTabsProps) {
  return (
    <div
      className={classes('team-lists-tabs', picks && 'picking')}
      role="tablist"
      aria-label={label}
      aria-multiselectable={!!picks}
      onKeyDown={event => moveByArrows(event, '[role=tab]')}
    >
      {teams.map(team => {
        const isPicked = !!picks?.includes(team.id)
        const isOn = team === selected || isPicked
        return (
          <button
            key={team.id}
            type="button"
            role="tab"
            className={classes('chip', isOn && 'on', picks && team === selected && 'source')}
            aria-selected={isOn}
            onClick={() => onPress(team.id)}
          >
            {isPicked ? <Icon k="ck" z={16} /> : <i style={{ background: teamColour(team) }} />}
            <span>{team.n}</span>
          </button>
        )
      })}
    </div>
  )
}

/** In earlier versions of the app, a club's teams could share one staff. Now each has its own, so each gets a copy. */
function useSeparateStaff(part: KitsOrStaff): void {
  const isShared = useTeamStore(() => part === 'ct' && editsClubTeams() && sharedKitsFlags().ct)
  useEffect(() => {
    if (isShared) void setPartShared('ct', false).then(failure => failure && popWarning(failure))
  }, [isShared])
}

function noTeamsHint(part: KitsOrStaff, inSetup: boolean): string {
  const { noun, withArticle } = PART_WORDS[part]
  if (inSetup)
    return `Todavía no hay equipos. Vuelve a «Organización» para añadirlos y poner aquí su ${noun}, o sáltate este paso.`
  return editsClubTeams()
    ? `Añade primero los equipos del club en «Organización». Después podrás poner aquí ${withArticle} de cada uno.`
    : `Aún no tienes equipos. Añádelos en «Organización», y aquí podrás poner ${withArticle} de cada uno.`
}

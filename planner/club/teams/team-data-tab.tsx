import { Shirt, Users } from 'lucide'
import './team-data-tab.css'
import { useApp } from '../../core/profile/context.ts'
import { ownMarks } from '../../core/teams/team-lists.ts'
import type { KitsOrStaff } from '../../core/teams/team-model.ts'
import { getTeamStore, officialTeamOf } from '../../core/teams/team-store.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Icon, type IconNode, SvgIcon } from '../../shell/pictures/icons.tsx'
import { editsClubList } from '../base/club-store.ts'
import { LinkButton } from '../controls/buttons.tsx'
import { openTeamKitsTab } from '../kits/team-jump.ts'
import { CardGroup, Note } from '../seasons/card-parts.tsx'
import { missingStep, savedTeam, shownTeam } from '../seasons/saved-team.ts'
import { clearMessage, type TeamEditing } from '../seasons/team-editing.ts'
import { TeamFields } from './team-fields.tsx'

const MAX_GOALKEEPERS = 99

interface TeamDataTabProps extends TeamEditing {
  /** Closes the card and calls `then`. If there are unsaved changes, it asks first, and the user may stay. */
  leave: (then: () => void) => void
}

export function TeamDataTab({ team, edit, leave }: TeamDataTabProps) {
  const { go } = useApp()
  const isSaved = !!shownTeam(team)

  const link = (part: KitsOrStaff, icon: IconNode, title: string, text: string) => (
    <li>
      <button
        type="button"
        disabled={!isSaved}
        onClick={() => leave(() => openTeamKitsTab(part, shownTeam(team) ?? team, () => go('setclub')))}
      >
        <SvgIcon d={icon} size={23} />
        <span className="team-row-text">
          <b>{title}</b> <small>{text}</small>
        </span>
        <Icon k="cr" z={20} />
      </button>
    </li>
  )

  return (
    <>
      <TeamFields
        team={team}
        nameLabel="Nombre"
        colourHint="Calendario y carpetas"
        onChange={patch =>
          edit(edited => {
            Object.assign(edited, patch)
            if (patch.n) clearMessage(edited, /nombre/)
          })
        }
      >
        <CardGroup title="Porteros" hint="Cuántos tiene">
          <Goalkeepers
            count={Number(team.p)}
            onChange={count => edit(edited => Object.assign(edited, { p: count ? String(count) : '' }))}
          />
        </CardGroup>
      </TeamFields>
      <ClubLink team={team} edit={edit} />
      <CardGroup title="Más de este equipo">
        <ul className="team-rows team-links">
          {link('kits', Shirt, 'Equipación', 'Las camisetas de este equipo')}
          {link('ct', Users, 'Cuerpo técnico', 'Las personas de este equipo')}
        </ul>
        {!isSaved && <Note>{missingStep(team)} para poder ponerlas.</Note>}
      </CardGroup>
    </>
  )
}

function Goalkeepers({ count, onChange }: { count: number; onChange: (count: number) => void }) {
  return (
    <div className="team-goalkeepers">
      <Button aria-label="Menos porteros" disabled={!count} onClick={() => onChange(count - 1)}>
        <Icon k="mn" z={20} />
      </Button>
      <output>{count || '–'}</output>
      <Button
        aria-label="Más porteros"
        disabled={count >= MAX_GOALKEEPERS}
        onClick={() => onChange(count + 1)}
      >
        <Icon k="pl" z={20} />
      </Button>
    </div>
  )
}

/** Says whom a change of a club team's name, format or colour reaches. */
function ClubLink({ team, edit }: TeamEditing) {
  const official = officialTeamOf(team)
  if (!official) return null
  if (editsClubList())
    return (
      <Note>
        Equipo del club: si cambias su nombre, modalidad o color, cambia también para los entrenadores que lo
        lleven y no lo hayan cambiado.
      </Note>
    )

  const { id, ...basics } = official
  const { nm, mm, km } = ownMarks({ ...team, n: team.n.trim() }, savedTeam(team) ?? {}, getTeamStore().club)
  const changed = [nm && 'el nombre', mm && 'la modalidad', km && 'el color'].filter(Boolean).join(', ')
  if (!changed)
    return (
      <Note>Equipo de la lista del club: si cambias su nombre, modalidad o color, solo cambia para ti.</Note>
    )
  return (
    <Note>
      Del club: <b>{basics.n}</b>
      {basics.m && ` · ${basics.m}`}. Has cambiado {changed}.{' '}
      <LinkButton onClick={() => edit(edited => Object.assign(edited, basics))}>
        Volver a lo del club
      </LinkButton>
    </Note>
  )
}

import type { ReactNode } from 'react'
import { TEAM_NAME_LENGTH, type TeamBasics, teamFormats } from '../../core/teams/team-model.ts'
import { TextField } from '../../shell/controls/field.tsx'
import { TeamSwatches } from '../base/colour-swatches.tsx'
import { ChipField } from '../controls/form.tsx'
import { CardGroup } from '../seasons/card-parts.tsx'

interface TeamFieldsProps {
  team: TeamBasics
  nameLabel: string
  /** Stands below the name. */
  error?: string
  colourHint?: string
  onChange: (patch: Partial<TeamBasics>) => void
  /** Enter was pressed in the name. */
  onEnter?: () => void
  /** Stands before the colour. */
  children?: ReactNode
}

/** The name, format and colour of a team. If the name is empty, its field has the focus at first. */
export function TeamFields(props: TeamFieldsProps) {
  const { team, nameLabel, error, colourHint, onChange, onEnter, children } = props
  return (
    <>
      <TextField
        label={nameLabel}
        error={error}
        className="team-name-field"
        placeholder="Ej. Juvenil A"
        maxLength={TEAM_NAME_LENGTH}
        autoFocus={!team.n}
        value={team.n}
        onChange={event => onChange({ n: event.target.value })}
        onKeyDown={event => event.key === 'Enter' && onEnter?.()}
      />
      <ChipField label="Modalidad" options={teamFormats} value={team.m} onChange={m => onChange({ m })} />
      {children}
      <CardGroup title="Color" hint={colourHint}>
        <TeamSwatches value={team.k} onChange={k => onChange({ k })} />
      </CardGroup>
    </>
  )
}

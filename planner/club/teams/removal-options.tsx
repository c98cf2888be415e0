import type { ReactNode } from 'react'
import './removal-options.css'
import { counted } from '../../core/base/text.ts'
import { DAYS_IN_TRASH } from '../../core/lists/trash.ts'
import type { TeamRemoval } from '../../library/filing/removal-choices.ts'
import type { TeamUsage } from '../../library/filing/team-usage.ts'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { Icon, type IconKey } from '../../shell/pictures/icons.tsx'
import { Note } from '../seasons/card-parts.tsx'

/** Shows what a team has in the folders and the calendar, and asks what to do with it when the team is deleted. */

interface UsageChipsProps {
  usage: TeamUsage
  /** How many seasons are archived. */
  seasons?: number
  /** Shows counts of 0, too. */
  all?: boolean
}

export function UsageChips({ usage: { folders, items, days }, seasons = 0, all }: UsageChipsProps) {
  const chip = (count: number, one: string, several: string, icon?: IconKey) =>
    (count > 0 || (all && icon)) && (
      <span className="usage-chip">
        {icon && <Icon k={icon} z={18} />}
        {counted(count, one, several)}
      </span>
    )
  return (
    <div className="team-chips">
      {chip(folders.length, 'carpeta', 'carpetas', 'fo')}
      {chip(items.length, 'entrenamiento', 'entrenamientos', 'pf')}
      {chip(days, 'día', 'días', 'ca')}
      {chip(seasons, 'temporada anterior', 'temporadas anteriores')}
    </div>
  )
}

const EXPLANATIONS: Record<TeamRemoval, ReactNode> = {
  days: (
    <>
      Se borran sus <b>días</b> y sus <b>carpetas</b>. Los entrenamientos <b>quedan sueltos</b>: no se pierde
      nada.
    </>
  ),
  keep: (
    <>
      Se borran sus <b>días</b>. Sus carpetas y subcarpetas se quedan con todo lo que tienen, como{' '}
      <b>carpetas normales</b> (sin escudo ni iconos).
    </>
  ),
  all: (
    <>
      Se borran sus días y sus carpetas, y sus entrenamientos <b>van a la papelera</b> durante {DAYS_IN_TRASH}{' '}
      días (se pueden recuperar).
    </>
  ),
}

interface RemovalOptionsProps {
  usage: TeamUsage
  choice: TeamRemoval
  onChange: (choice: TeamRemoval) => void
  /** Shown after the explanation of the choice. */
  children?: ReactNode
}

export function RemovalOptions({ usage, choice, onChange, children }: RemovalOptionsProps) {
  const option = (value: TeamRemoval, label: string, icon: IconKey, applies: boolean) => (
    <RadioButton
      on={choice === value}
      disabled={!applies}
      data-choice={value}
      onClick={() => onChange(value)}
    >
      <Icon k={icon} z={21} />
      {label}
    </RadioButton>
  )
  return (
    <>
      <RadioGroup clase="segmented removal-options" etiqueta="Qué hacer con lo del equipo">
        {option('days', 'Borrar carpetas', 'fo', true)}
        {option('keep', 'Conservar carpetas', 'fp', usage.folders.length > 0)}
        {option('all', 'Borrar todo', 'tr', usage.items.length > 0)}
      </RadioGroup>
      <Note>
        {EXPLANATIONS[choice]} {children}
      </Note>
    </>
  )
}

import './app-settings.css'
import type { ReactNode } from 'react'
import { classes } from '../base/classes.ts'
import { CollapsibleSection } from '../controls/section.tsx'
import { type IconNode, SvgIcon } from '../pictures/icons.tsx'

interface SettingsCardProps {
  t: string
  note?: string
  icon?: IconNode
  cls?: string
  children: ReactNode
}

/** A card with one subject of the settings. A press on its title folds it. */
export function SettingsCard({ t, note, icon, cls, children }: SettingsCardProps) {
  return (
    <CollapsibleSection
      cls={classes('kcard settings-card', cls)}
      t={t}
      label={t}
      ic={icon && <SvgIcon d={icon} size={20} />}
    >
      {note && <p className="settings-card-note">{note}</p>}
      {children}
    </CollapsibleSection>
  )
}

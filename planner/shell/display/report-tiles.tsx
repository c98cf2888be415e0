import type { ReactNode } from 'react'
import './report-tiles.css'
import { classes } from '../base/classes.ts'
import { RadioButton } from '../controls/radio.tsx'
import { type IconNode, SvgIcon } from '../pictures/icons.tsx'

interface TileProps {
  on: boolean
  label: string
  onClick: () => void
}

/** A button that chooses one of several looks, with a preview above its name. */
export function ReportTile({ on, label, onClick, children }: TileProps & { children: ReactNode }) {
  return (
    <RadioButton clase="rpt" on={on} onClick={onClick}>
      {children}
      <span>{label}</span>
    </RadioButton>
  )
}

/** Switches a part of the report, or of the session's header, on or off. */
export function ReportIconSwitch({ on, label, ico, onClick }: TileProps & { ico: IconNode }) {
  return (
    <button
      type="button"
      role="switch"
      aria-checked={on}
      className={classes('rpi', on && 'on')}
      onClick={onClick}
    >
      <SvgIcon d={ico} size={34} />
      <span>{label}</span>
      {on && (
        <i className="report-switch-tick" aria-hidden="true">
          ✓
        </i>
      )}
    </button>
  )
}

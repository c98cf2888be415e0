import type { ReactNode } from 'react'
import './block-heading.css'
import { Switch } from '../../shell/controls/switch.tsx'

/** The heading of a section inside a Block; `aside` stands at its right. */
export function BlockHeading({ children, aside }: { children: ReactNode; aside?: ReactNode }) {
  return (
    <div className="block-heading">
      <h4>{children}</h4>
      {aside}
    </div>
  )
}

interface LabelledSwitchProps {
  /** The word beside the switch. */
  text: string
  /** The accessible name. */
  label: string
  title?: string
  on: boolean
  onClick: () => void
}

export function LabelledSwitch({ text, label, title, on, onClick }: LabelledSwitchProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the switch is a button
    <label className="labelled-switch" title={title}>
      {text}
      <Switch on={on} aria-label={label} title={title} onClick={onClick} />
    </label>
  )
}

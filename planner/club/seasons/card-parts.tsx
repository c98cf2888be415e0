import type { ReactNode } from 'react'
import './card-parts.css'
import { classes } from '../../shell/base/classes.ts'
import { Icon } from '../../shell/pictures/icons.tsx'

/** Small pieces that all tabs of a team's card share. */

export function Note({ children }: { children: ReactNode }) {
  return <p className="team-note">{children}</p>
}

/** A warning that doesn't keep the user from saving. Without a text, nothing is shown. */
export function Warning({ children }: { children: ReactNode }) {
  if (!children) return null
  return (
    <p className="team-warning" role="status">
      <Icon k="al" z={18} />
      <span>{children}</span>
    </p>
  )
}

interface CardGroupProps {
  title: ReactNode
  /** Stands small after the title. */
  hint?: string
  className?: string
  children: ReactNode
}

/** Controls under a caption. */
export function CardGroup({ title, hint, className, children }: CardGroupProps) {
  return (
    <div className={classes('team-group', className)}>
      <p>
        {title} {hint && <small className="team-group-hint">{hint}</small>}
      </p>
      {children}
    </div>
  )
}

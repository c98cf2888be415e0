import { type ReactNode, useState } from 'react'
import './section.css'
import { classes } from '../base/classes.ts'
import { Icon } from '../pictures/icons.tsx'

interface SectionCardProps {
  t?: ReactNode
  cls?: string
  id?: string
  /** Stands after the title. */
  badge?: ReactNode
  children?: ReactNode
}

export function SectionCard({ t, cls, id, badge, children }: SectionCardProps) {
  return (
    <section id={id} className={classes('kcard', 'kblk', cls)}>
      {(t || badge) && (
        <h3>
          {t}
          {badge}
        </h3>
      )}
      {children}
    </section>
  )
}

interface CollapsibleSectionProps {
  cls?: string
  t: ReactNode
  /** Makes the section a region of that name for screen readers. */
  label?: string
  ic?: ReactNode
  children?: ReactNode
}

/** A section that folds and unfolds when its title is pressed. */
export function CollapsibleSection({ cls, t, label, ic, children }: CollapsibleSectionProps) {
  const [folded, setFolded] = useState(false)
  return (
    <section className={classes(cls, folded && 'scl')} aria-label={label}>
      <h3>
        <button type="button" className="sct" aria-expanded={!folded} onClick={() => setFolded(!folded)}>
          {ic && (
            <span className="sci" aria-hidden="true">
              {ic}
            </span>
          )}
          {t}
          <Icon k="cd" z={20} />
        </button>
      </h3>
      {children}
    </section>
  )
}

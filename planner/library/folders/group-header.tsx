import type { ReactNode } from 'react'
import './group-header.css'
import { Icon } from '../../shell/pictures/icons.tsx'

interface GroupHeaderProps {
  count: number
  isOpen: boolean
  onToggle: () => void
  children: ReactNode
}

/** The heading that folds a group of cards. */
export function GroupHeader({ count, isOpen, onToggle, children }: GroupHeaderProps) {
  return (
    <h3>
      <button type="button" className="group-header" aria-expanded={isOpen} onClick={onToggle}>
        {children} <small>{count}</small>
        <Icon k="cd" z={20} />
      </button>
    </h3>
  )
}

/** The square in a part's colour, which an element around it sets. */
export function PartSwatch() {
  return <i className="part-swatch" />
}

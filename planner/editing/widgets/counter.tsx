import type { ReactNode } from 'react'
import './counter.css'
import { Icon } from '../../shell/pictures/icons.tsx'
import { IconButton } from './icon-button.tsx'

interface CounterProps {
  /** What is counted, for the names of the buttons. */
  name?: string
  onStep: (step: 1 | -1) => void
  /** The number that shows. */
  children: ReactNode
}

export function Counter({ name, onStep, children }: CounterProps) {
  const named = (verb: string) => (name ? `${verb} ${name}` : verb)
  return (
    <div className="counter">
      <IconButton label={named('Menos')} onClick={() => onStep(-1)}>
        <Icon k="mn" z={19} />
      </IconButton>
      <span className="counter-value" aria-live="polite">
        {children}
      </span>
      <IconButton label={named('Más')} onClick={() => onStep(1)}>
        <Icon k="pl" z={19} />
      </IconButton>
    </div>
  )
}

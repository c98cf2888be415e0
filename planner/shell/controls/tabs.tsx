import type { ReactNode } from 'react'
import './tabs.css'
import { moveByArrows } from '../base/arrow-keys.ts'
import { classes } from '../base/classes.ts'

interface TabsProps<K extends string> {
  pestanas: readonly (readonly [key: K, label: ReactNode])[]
  actual: K
  onCambia: (key: K) => void
  /** The accessible name. */
  etiqueta: string
}

export function Tabs<K extends string>({ pestanas, actual, onCambia, etiqueta }: TabsProps<K>) {
  return (
    <div
      className="kpest"
      role="tablist"
      aria-label={etiqueta}
      onKeyDown={event => moveByArrows(event, '[role=tab]')}
    >
      {pestanas.map(([key, label]) => (
        <button
          key={key}
          type="button"
          role="tab"
          aria-selected={key === actual}
          tabIndex={key === actual ? 0 : -1}
          className={classes(key === actual && 'on')}
          onClick={() => onCambia(key)}
        >
          {label}
        </button>
      ))}
      <span className="kpest-l" aria-hidden="true" />
    </div>
  )
}

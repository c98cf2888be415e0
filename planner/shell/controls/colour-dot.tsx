import type { CSSProperties } from 'react'
import './colour-dot.css'

/** Sets `--tint`, the colour of a chip or a card; without one it is the accent. */
export function colourStyle(colour: string | undefined): CSSProperties {
  return { '--tint': colour || 'var(--accent)' } as CSSProperties
}

/** The mark beside the name of a team, a mesocycle or a category. */
export function ColourDot({ colour }: { colour: string }) {
  return <i className="colour-dot" style={{ background: colour }} />
}

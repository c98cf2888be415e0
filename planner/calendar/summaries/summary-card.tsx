import { type ReactNode, useState } from 'react'
import '../../shell/controls/section.css'
import './summary-card.css'
import { classes } from '../../shell/base/classes.ts'
import { useMedia } from '../../shell/base/use-media.ts'
import { Icon } from '../../shell/pictures/icons.tsx'

interface SummaryCardProps {
  title: string
  /** Small, at the right of the title. */
  note?: ReactNode
  /** The card's key and label in a grid whose cards can be rearranged. Cards of such a grid can be folded only on phones. */
  gridEntry?: readonly [key: string, label: string]
  wide?: boolean
  /** Folded until the coach unfolds it. */
  closed?: boolean
  children: ReactNode
}

export function SummaryCard({ title, note, gridEntry, wide, closed = false, children }: SummaryCardProps) {
  const [choice, setChoice] = useState<boolean>()
  const folds = useMedia('(max-width: 720px)') || !gridEntry
  const isFolded = folds && (choice ?? closed)
  const heading = (
    <>
      {title} {note && <small>{note}</small>}
    </>
  )
  return (
    <section
      className={classes('kcard', 'summary-card', wide && 'mcw', isFolded && 'folded')}
      data-sc={gridEntry?.[0]}
      data-sl={gridEntry?.[1]}
    >
      <h3>
        {folds ? (
          <button
            type="button"
            className="sct"
            aria-expanded={!isFolded}
            onClick={() => setChoice(!isFolded)}
          >
            <span>{heading}</span>
            <Icon k="cd" z={20} />
          </button>
        ) : (
          <span>{heading}</span>
        )}
      </h3>
      <div hidden={isFolded}>{children}</div>
    </section>
  )
}

/** Says that a period has no sessions, in place of its figures. */
export function NoSessionsCard({ children }: { children: string }) {
  return <p className="kcard summary-plain">{children}</p>
}

export function ProgressBar({ percent, colour, label }: { percent: number; colour?: string; label: string }) {
  return (
    <span className="summary-bar" role="progressbar" aria-label={label} aria-valuenow={percent}>
      <i style={{ width: `${percent}%`, background: colour }} />
    </span>
  )
}

export function CountChips({ counts }: { counts: readonly (readonly [name: string, count: number])[] }) {
  return (
    <ul className="summary-chips">
      {counts.map(([name, count]) => (
        <li key={name}>
          {name} <b>{count}</b>
        </li>
      ))}
    </ul>
  )
}

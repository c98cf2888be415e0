import type { ReactNode } from 'react'
import { svg } from '../../../common/markup.ts'
import { outlineIcon } from '../../../common/outline-icon.ts'
import { UI_ICONS } from '../controls/icons.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { useSession } from '../controls/use-session.ts'
import { togglePanel } from './folding.ts'

/** Where the panel gets an exercise's boards from. The library, or the link with the planner, fills in `read`. */
export const phasesSource = { read: (): Phases | null => null }

export interface Phases {
  /** The panel's heading, and the open board's short name. */
  title: string
  current: string
  boards: readonly PhaseBoard[]
  add: PhaseAction
  remove: PhaseAction
}

export interface PhaseBoard extends PhaseAction {
  /** What its button says; `label` is the whole name. */
  text: string
  on?: boolean
}

interface PhaseAction {
  label: string
  /** Tooltip, where it says more than the label. */
  title?: string
  disabled?: boolean
  run: () => void
}

/** Two overlapping sheets. */
const phasesIconSvg = outlineIcon(
  svg`<path d="M6.5 16H5a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2h9a2 2 0 0 1 2 2v1.5"/><rect x="7.5" y="7.5" width="13.5" height="13.5" rx="2"/>`,
  1.8,
)

export function PhasesPanel() {
  // Renders again when a name or a flag differs; the functions, which JSON leaves out, only change along with these.
  useSession(() => JSON.stringify(phasesSource.read()))
  const mini = useSession(({ pasMini }) => pasMini)
  const phases = phasesSource.read()
  if (!phases) return null

  const head = (
    <>
      <InlineSvg html={phasesIconSvg} />
      <b className="current">{phases.current}</b>
    </>
  )

  if (mini)
    return (
      <button
        type="button"
        id="pasos"
        className="panel mini icons"
        title="Fases del ejercicio"
        aria-expanded="false"
        onClick={() => togglePanel('pasos')}
      >
        {head}
      </button>
    )

  return (
    <div id="pasos" className="panel">
      <button type="button" className="panel-head" aria-expanded="true" onClick={() => togglePanel('pasos')}>
        {head}
        <b>{phases.title}</b>
        <InlineSvg html={UI_ICONS.chevL} />
      </button>
      <div className="phases">
        {phases.boards.map(board => (
          <PhaseButton key={board.text} action={board} current={board.on}>
            {board.text}
          </PhaseButton>
        ))}
        <span className="actions">
          <PhaseButton action={phases.add}>
            <InlineSvg html={UI_ICONS.plus} />
          </PhaseButton>
          <PhaseButton action={phases.remove} className="del">
            <InlineSvg html={UI_ICONS.trash} />
          </PhaseButton>
        </span>
      </div>
    </div>
  )
}

function PhaseButton({
  action: { label, title, disabled, run },
  current,
  className,
  children,
}: {
  action: PhaseAction
  current?: boolean
  className?: string
  children: ReactNode
}) {
  return (
    <button
      type="button"
      className={current ? 'on' : className}
      title={title ?? label}
      aria-label={title && label}
      aria-current={current ? 'step' : undefined}
      disabled={disabled}
      onClick={run}
    >
      {children}
    </button>
  )
}

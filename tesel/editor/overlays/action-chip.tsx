import type { ReactNode } from 'react'
import { type CommandKey, runMenuAction } from '../commands.ts'
import { smallIconSvg } from '../icons.ts'
import { InlineSvg } from '../inline-svg.tsx'

/** A button that does something with what is selected. */
export function ActionChip({
  act,
  title,
  className = '',
  children,
}: {
  act: CommandKey
  title: string
  className?: string
  children: ReactNode
}) {
  return (
    <button
      type="button"
      className={`chip ${className}`}
      data-act={act}
      title={title}
      aria-label={title}
      onClick={() => runMenuAction(act)}
    >
      {children}
    </button>
  )
}

export function UiIcon({ k }: { k: string }) {
  return <InlineSvg html={smallIconSvg(k)} />
}

import type { ReactNode } from 'react'
import { Chip } from '../chip.tsx'
import { COMMANDS, type CommandKey, runMenuAction } from '../commands.ts'
import { smallIconSvg } from '../icons.ts'
import { InlineSvg } from '../inline-svg.tsx'

/** A button that does something with what is selected. */
export function ActionChip({
  act,
  className,
  children,
}: {
  act: CommandKey
  className?: string
  children: ReactNode
}) {
  return (
    <Chip data-act={act} title={COMMANDS[act].label} className={className} onClick={() => runMenuAction(act)}>
      {children}
    </Chip>
  )
}

export function UiIcon({ k }: { k: string }) {
  return <InlineSvg html={smallIconSvg(k)} />
}

import type { ReactNode } from 'react'
import { COMMANDS, type Command, type CommandKey, runMenuAction } from '../commands/commands.ts'
import { Chip } from '../controls/chip.tsx'
import { type IconKey, smallIconSvg } from '../controls/icons.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'

/** A button that does something with what is selected; a text beside its picture makes it wider. */
export function ActionChip({ act, children }: { act: CommandKey; children?: ReactNode }) {
  const { label, icon }: Command = COMMANDS[act]
  return (
    <Chip
      data-act={act}
      title={label}
      className={icon && children ? 'text' : ''}
      onClick={() => runMenuAction(act)}
    >
      {icon && <UiIcon k={icon} />}
      {children}
    </Chip>
  )
}

export function UiIcon({ k }: { k: IconKey }) {
  return <InlineSvg html={smallIconSvg(k)} />
}

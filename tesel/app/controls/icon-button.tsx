import type { ComponentProps } from 'react'
import type { Markup } from '../../../common/markup.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'
import './icon-button.css'

interface IconButtonProps extends ComponentProps<'button'> {
  icon: Markup
  title: string
  /** What a screen reader says, if not the title. */
  label?: string
  /** For buttons that are on or off. */
  on?: boolean
}

export function IconButton({ icon, label, on, title, ...props }: IconButtonProps) {
  return (
    <button
      type="button"
      className="icon-button"
      title={title}
      aria-label={label}
      aria-pressed={on}
      {...props}
    >
      <InlineSvg html={icon} />
    </button>
  )
}

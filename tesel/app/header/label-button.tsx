import type { ComponentProps, ReactNode } from 'react'
import type { Markup } from '../../../common/markup.ts'
import { InlineSvg } from '../../editor/controls/inline-svg.tsx'

interface LabelButtonProps extends ComponentProps<'button'> {
  icon: Markup
  variant?: 'primary' | 'danger' | 'ghost'
  /** Shows a yellow dot at the corner, for unsaved changes. */
  dot?: boolean
  children: ReactNode
}

/** An icon with its word; on narrow screens the icon alone. */
export function LabelButton({ icon, variant, dot, children, ...props }: LabelButtonProps) {
  return (
    <button type="button" className={`btn label-button ${variant ?? ''}`} {...props}>
      <InlineSvg html={icon} />
      <span>{children}</span>
      {dot && <i className="dot" />}
    </button>
  )
}

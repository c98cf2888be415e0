import type { ComponentProps } from 'react'
import './buttons.css'
import { Icon, type IconKey } from '../../shell/pictures/icons.tsx'

/** A quiet action that reads as a link. */
export function LinkButton(props: Omit<ComponentProps<'button'>, 'className'>) {
  return <button type="button" {...props} className="club-link" />
}

interface IconButtonProps extends Omit<ComponentProps<'button'>, 'className'> {
  k: IconKey
  label: string
}

export function IconButton({ k, label, ...rest }: IconButtonProps) {
  return (
    <button type="button" aria-label={label} title={label} {...rest} className="club-icon-button">
      <Icon k={k} z={20} />
    </button>
  )
}

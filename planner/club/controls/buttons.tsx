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

/** Takes no notice of a double tap's second tap: under a bin that has done its work lies the bin of the next row. */
export function IconButton({ k, label, onClick, ...rest }: IconButtonProps) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      {...rest}
      className="club-icon-button"
      onClick={event => event.detail < 2 && onClick?.(event)}
    >
      <Icon k={k} z={20} />
    </button>
  )
}

import type { ComponentProps } from 'react'
import './buttons.css'
import { goOnFrom } from '../../shell/base/lost-focus.ts'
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

interface RemoveButtonProps {
  label: string
  title?: string
  onRemove: () => void
}

/** Takes away the row that it stands in. The keyboard goes on from there: the next press would else remove another one. */
export function RemoveButton({ label, title = label, onRemove }: RemoveButtonProps) {
  return (
    <IconButton
      k="tr"
      label={label}
      title={title}
      onClick={({ currentTarget }) => {
        goOnFrom(currentTarget.parentElement)
        onRemove()
      }}
    />
  )
}

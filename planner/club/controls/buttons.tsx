import type { ComponentProps } from 'react'
import './buttons.css'
import { moveFocusTo } from '../../shell/base/lost-focus.ts'
import { Icon, type IconKey } from '../../shell/pictures/icons.tsx'

/** A button for a minor action, which looks like a link. */
export function LinkButton(props: Omit<ComponentProps<'button'>, 'className'>) {
  return <button type="button" {...props} className="club-link" />
}

interface IconButtonProps extends Omit<ComponentProps<'button'>, 'className'> {
  k: IconKey
  label: string
}

/** Ignores the second tap of a double tap: once a row is deleted, the bin of the next row lies under the finger. */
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

/** Removes the row that it is in. Moves the focus away first: otherwise the next key press could remove another row. */
export function RemoveButton({ label, title = label, onRemove }: RemoveButtonProps) {
  return (
    <IconButton
      k="tr"
      label={label}
      title={title}
      onClick={({ currentTarget }) => {
        moveFocusTo(currentTarget.parentElement)
        onRemove()
      }}
    />
  )
}

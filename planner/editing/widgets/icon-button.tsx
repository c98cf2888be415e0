import type { ComponentProps, KeyboardEvent, MouseEvent } from 'react'
import './icon-button.css'
import { classes } from '../../shell/base/classes.ts'

/** A button that is only an icon; `label` names it and, without a `title`, is its hint. */
export function IconButton({ label, className, ...rest }: ComponentProps<'button'> & { label: string }) {
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      {...rest}
      className={classes('icon-button', className)}
    />
  )
}

interface PressableProps extends ComponentProps<'span'> {
  label: string
  onPress: (event: MouseEvent | KeyboardEvent) => void
  disabled?: boolean
}

/** A button that only shows something. It also works for guests, whose editor is a disabled fieldset. */
export function Pressable({ label, onPress, disabled, className, ...rest }: PressableProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: the fieldset would disable a real button
    <span
      role="button"
      tabIndex={disabled ? undefined : 0}
      aria-label={label}
      aria-disabled={disabled}
      {...rest}
      className={classes('pressable', className)}
      onClick={event => !disabled && onPress(event)}
      onKeyDown={event => {
        if (event.key !== 'Enter' && event.key !== ' ') return
        event.preventDefault()
        if (!disabled) onPress(event)
      }}
    />
  )
}

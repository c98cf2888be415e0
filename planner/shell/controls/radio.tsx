import type { ComponentProps } from 'react'
import './radio.css'
import { moveByArrows } from '../base/arrow-keys.ts'
import { classes } from '../base/classes.ts'

/** The class `segmented` makes a group one track with segments; `chip` makes any button a chip that can be on. */
interface RadioGroupProps extends Omit<ComponentProps<'div'>, 'className'> {
  clase?: string
  etiqueta: string
}

export function RadioGroup({ clase, etiqueta, ...rest }: RadioGroupProps) {
  return (
    <div
      onKeyDown={event => moveByArrows(event, '[role=radio]')?.click()}
      {...rest}
      role="radiogroup"
      className={clase}
      aria-label={etiqueta}
    />
  )
}

interface RadioButtonProps extends ComponentProps<'button'> {
  on: boolean
  clase?: string
}

export function RadioButton({ on, clase, className, ...rest }: RadioButtonProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: choices are whole cards and rows, which an input cannot be
    <button
      {...rest}
      type="button"
      role="radio"
      aria-checked={on}
      className={classes(clase, on && 'on', className)}
    />
  )
}

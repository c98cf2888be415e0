import type { ComponentProps } from 'react'
import './button.css'
import { classes } from '../base/classes.ts'

interface ButtonProps extends ComponentProps<'button'> {
  /** `acento` is the main action, one in a view; `menu` an entry of a menu. */
  tipo?: 'secundario' | 'acento' | 'contorno' | 'menu'
  /** Destroys something. */
  peligro?: boolean
}

export function Button({ tipo = 'secundario', peligro, className, ...rest }: ButtonProps) {
  return <button {...rest} className={classes('button', `button-${tipo}`, peligro && 'peligro', className)} />
}

import type { ComponentProps, ReactNode } from 'react'
import './switch.css'
import { classes } from '../base/classes.ts'

interface SwitchProps extends ComponentProps<'button'> {
  /** `eqsw` is compact: a label that lights up, without a knob. */
  tipo?: 'sw' | 'kswt' | 'eqsw'
  on: boolean
}

export function Switch({ tipo = 'sw', on, className, children, ...rest }: SwitchProps) {
  return (
    <button
      {...rest}
      type="button"
      role="switch"
      aria-checked={on}
      className={classes(tipo, on && 'on', className)}
    >
      {tipo === 'eqsw' ? children : <span className="switch-knob" />}
    </button>
  )
}

interface SwitchRowProps extends Omit<ComponentProps<'button'>, 'className'> {
  clase?: string
  on: boolean
  titulo: ReactNode
  sub?: ReactNode
}

/** A whole row that switches. */
export function SwitchRow({ clase = 'pfpow', on, titulo, sub, ...rest }: SwitchRowProps) {
  return (
    <button
      {...rest}
      type="button"
      role="switch"
      aria-checked={on}
      className={classes('switch-row', clase, on && 'on')}
    >
      <span>
        <b>{titulo}</b>
        {sub !== undefined && <small>{sub}</small>}
      </span>
      <span className={classes('kswt', on && 'on')}>
        <span className="switch-knob" />
      </span>
    </button>
  )
}

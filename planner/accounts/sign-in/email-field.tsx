import type { ComponentProps } from 'react'
import { TextField } from '../../shell/controls/field.tsx'

/** The e-mail of an account: what password managers know it by. */
export function EmailField(input: ComponentProps<'input'>) {
  return (
    <TextField
      label="Correo electrónico"
      type="email"
      autoComplete="username"
      autoCapitalize="none"
      spellCheck={false}
      {...input}
    />
  )
}

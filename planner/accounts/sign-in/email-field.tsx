import type { ComponentProps } from 'react'
import { TextField } from '../../shell/controls/field.tsx'

/** The field for an account's e-mail, which password managers take for the user name. */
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

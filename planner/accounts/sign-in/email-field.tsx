import type { ComponentProps } from 'react'
import { Field } from '../../shell/controls/field.tsx'

/** The e-mail of an account: what password managers know it by. */
export function EmailField(input: ComponentProps<'input'>) {
  return (
    <Field label="Correo electrónico">
      {links => (
        <input
          {...links}
          className="kfld"
          type="email"
          autoComplete="username"
          autoCapitalize="none"
          spellCheck={false}
          {...input}
        />
      )}
    </Field>
  )
}

import './password-field.css'
import { Eye, EyeOff } from 'lucide'
import type { ComponentProps, ReactNode } from 'react'
import { Field } from '../../shell/controls/field.tsx'
import { SvgIcon } from '../../shell/pictures/icons.tsx'

interface PasswordFieldProps extends ComponentProps<'input'> {
  label: ReactNode
  error?: ReactNode
  shown?: boolean
  /** Puts a button into the field that shows or hides what is typed. */
  onToggleShown?: () => void
}

export function PasswordField({ label, error, shown = false, onToggleShown, ...input }: PasswordFieldProps) {
  const name = `${shown ? 'Ocultar' : 'Mostrar'} contraseña`
  return (
    <Field label={label} error={error}>
      {links => (
        <span className="password-field">
          <input {...links} className="field-input" type={shown ? 'text' : 'password'} {...input} />
          {onToggleShown && (
            <button type="button" title={name} onClick={onToggleShown}>
              <SvgIcon d={shown ? EyeOff : Eye} size={20} />
            </button>
          )}
        </span>
      )}
    </Field>
  )
}

import type { ComponentProps } from 'react'
import './backup.css'
import { Field } from '../../shell/controls/field.tsx'

export function FileNameField(input: ComponentProps<'input'>) {
  return (
    <Field label="Nombre del archivo">
      {links => (
        <div className="backup-file-name">
          <input
            {...links}
            className="field-input"
            maxLength={80}
            autoComplete="off"
            spellCheck={false}
            {...input}
          />
          .json
        </div>
      )}
    </Field>
  )
}

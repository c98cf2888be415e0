import { type ComponentProps, type ReactNode, useId } from 'react'
import './field.css'
import { classes } from '../base/classes.ts'
import { Icon } from '../pictures/icons.tsx'

/** Attributes that link a control to the label, the note and the error of its field. */
interface FieldLinks {
  id: string
  'aria-describedby': string | undefined
  'aria-invalid': true | undefined
}

interface FieldProps {
  label: ReactNode
  /** Shown below the control in small type, unless there is an error. */
  note?: ReactNode
  /** What is wrong with the content; marks the control. */
  error?: ReactNode
  className?: string
  children: (links: FieldLinks) => ReactNode
}

/**
 * A control with its label above and, when there is one, the error below:
 *
 *     <Field label="Nombre" error={error}>{links => <textarea {...links} className="field-input" … />}</Field>
 *
 * `field-input` is the look of any text field.
 */
export function Field({ label, note, error, className, children }: FieldProps) {
  const id = useId()
  const messageId = error || note ? `${id}-said` : undefined
  return (
    <div className={classes('field-box', className)}>
      <label htmlFor={id}>{label}</label>
      {children({ id, 'aria-describedby': messageId, 'aria-invalid': error ? true : undefined })}
      {error ? <ErrorLine id={messageId}>{error}</ErrorLine> : note && <small id={messageId}>{note}</small>}
    </div>
  )
}

type TextFieldProps = Omit<FieldProps, 'children'> & Omit<ComponentProps<'input'>, 'className'>

/** A `Field` around an `<input>`, which gets all other props. */
export function TextField({ label, note, error, className, ...input }: TextFieldProps) {
  return (
    <Field label={label} note={note} error={error} className={className}>
      {links => <input {...links} className="field-input" {...input} />}
    </Field>
  )
}

/** An error message, which screen readers read out at once. Without a text, it shows nothing. */
export function ErrorLine({ id, children }: { id?: string | undefined; children?: ReactNode }) {
  if (!children) return null
  return (
    <p id={id} className="field-error" role="alert">
      <Icon k="al" z={18} />
      <span>{children}</span>
    </p>
  )
}

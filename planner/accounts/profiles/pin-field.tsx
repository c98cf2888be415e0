import { TextField } from '../../shell/controls/field.tsx'

interface PinFieldProps {
  label: string
  value: string
  onChange: (pin: string) => void
  /** The accessible name, where the label is too long for one. */
  name?: string
}

/** Four digits, hidden as they are typed. Whatever else is typed or pasted is left out. */
export function PinField({ label, value, onChange, name }: PinFieldProps) {
  return (
    <TextField
      label={label}
      name="pin"
      type="password"
      inputMode="numeric"
      // With "new-password", phones would suggest a password, and offer to save it for the account.
      autoComplete="one-time-code"
      placeholder="••••"
      aria-label={name}
      value={value}
      onChange={event => onChange(event.target.value.replace(/[^0-9]/g, '').slice(0, 4))}
    />
  )
}

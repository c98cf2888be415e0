import { TextField } from '../../shell/controls/field.tsx'

interface PinFieldProps {
  label: string
  value: string
  onChange: (pin: string) => void
  /** Said instead of the label where that one is long. */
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
      // As a new password, phones would think one up, and offer to keep it for the account.
      autoComplete="one-time-code"
      placeholder="••••"
      aria-label={name}
      value={value}
      onChange={event => onChange(event.target.value.replace(/[^0-9]/g, '').slice(0, 4))}
    />
  )
}

import type { ReactNode } from 'react'
import './form.css'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'

/** Short fields side by side. */
export function FieldRow({ children }: { children: ReactNode }) {
  return <div className="club-form-row">{children}</div>
}

interface ChipFieldProps {
  label: string
  options: readonly string[]
  value: string
  /** Gets an empty text when the chosen chip is pressed again. */
  onChange: (value: string) => void
}

export function ChipField({ label, options, value, onChange }: ChipFieldProps) {
  return (
    <div className="club-chips">
      <span aria-hidden="true">{label}</span>
      <RadioGroup etiqueta={label}>
        {options.map(option => (
          <RadioButton
            key={option}
            clase="chip"
            on={option === value}
            title={option === value ? 'Tocar otra vez para dejarlo sin indicar' : undefined}
            onClick={() => onChange(option === value ? '' : option)}
          >
            {option}
          </RadioButton>
        ))}
      </RadioGroup>
    </div>
  )
}

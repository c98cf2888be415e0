import './check-box.css'
import type { ReactNode } from 'react'
import { Icon } from '../pictures/icons.tsx'

interface CheckBoxProps {
  checked: boolean
  onChange: (checked: boolean) => void
  disabled?: boolean
  children: ReactNode
}

export function CheckBox({ checked, onChange, disabled, children }: CheckBoxProps) {
  return (
    <label className="check-box">
      <input
        type="checkbox"
        checked={checked}
        disabled={disabled}
        onChange={event => onChange(event.target.checked)}
      />
      <span className="check-box-mark">{checked && <Icon k="ck" z={18} />}</span>
      <span>{children}</span>
    </label>
  )
}

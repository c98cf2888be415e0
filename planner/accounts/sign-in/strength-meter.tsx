import './strength-meter.css'
import { passwordStrength } from './password-strength.ts'

/** Stands below the field of a new password. */
export function StrengthMeter({ password }: { password: string }) {
  const { seg, lab, len, letter, num } = passwordStrength(password)
  return (
    <div className="strength-meter" data-level={seg}>
      <div className="strength-meter-bar" aria-hidden="true">
        {[1, 2, 3, 4].map(part => (
          <span key={part} className={part <= seg ? 'on' : undefined} />
        ))}
      </div>
      <p>
        <Check met={len}>8 caracteres</Check>
        <Check met={letter}>Una letra</Check>
        <Check met={num}>Un número</Check>
        <b role="status">{lab}</b>
      </p>
    </div>
  )
}

function Check({ met, children }: { met: boolean; children: string }) {
  return (
    <span className={met ? 'on' : undefined}>
      {met ? '✓' : '•'} {children}
    </span>
  )
}

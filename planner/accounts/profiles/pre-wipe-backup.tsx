import type { Profile } from '../../core/profile/profile.ts'
import { CheckBox } from '../../shell/controls/check-box.tsx'

/**
 * Filled by the library's backups when the planner starts; until then no backup is offered anywhere.
 * `ask` answers false when whoever asked turned back.
 */
export const preWipeBackup: {
  ask?: (profiles: readonly Profile[], verb: 'eliminar' | 'reiniciar') => Promise<boolean>
} = {}

/** The answer is false when nothing may be deleted. */
export async function backedUp(
  wanted: boolean,
  profiles: readonly Profile[],
  verb: 'eliminar' | 'reiniciar',
): Promise<boolean> {
  return !wanted || !preWipeBackup.ask || preWipeBackup.ask(profiles, verb)
}

interface BackupFirstToggleProps {
  on: boolean
  onChange: (on: boolean) => void
  disabled?: boolean
}

export function BackupFirstToggle({ on, onChange, disabled }: BackupFirstToggleProps) {
  if (!preWipeBackup.ask) return null
  return (
    <CheckBox checked={on} disabled={disabled} onChange={onChange}>
      Hacer una copia de seguridad antes
    </CheckBox>
  )
}

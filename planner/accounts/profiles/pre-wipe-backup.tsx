import { provided } from '../../core/base/provided.ts'
import type { Profile } from '../../core/profile/profile.ts'
import { CheckBox } from '../../shell/controls/check-box.tsx'

/** The library's dialog for a backup before data are deleted. `ask` returns false if the user cancels. */
const [preWipeBackup, providePreWipeBackup] = provided<{
  ask(profiles: readonly Profile[], verb: 'eliminar' | 'reiniciar'): Promise<boolean>
}>('the backup before a wipe')

export { providePreWipeBackup }

/** Makes the backup if `wanted`. Returns whether the data may now be deleted. */
export async function backUpFirst(
  wanted: boolean,
  profiles: readonly Profile[],
  verb: 'eliminar' | 'reiniciar',
): Promise<boolean> {
  return !wanted || preWipeBackup.ask(profiles, verb)
}

interface BackupFirstToggleProps {
  on: boolean
  onChange: (on: boolean) => void
  disabled?: boolean
}

export function BackupFirstToggle({ on, onChange, disabled }: BackupFirstToggleProps) {
  return (
    <CheckBox checked={on} disabled={disabled} onChange={onChange}>
      Hacer una copia de seguridad antes
    </CheckBox>
  )
}

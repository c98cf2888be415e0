import { openSheet } from '../sheets/open-sheet.tsx'
import { SettingsSheet } from './settings-sheet.tsx'

export function openSettings(): void {
  void openSheet('settings', close => <SettingsSheet close={() => close()} />)
}

import { openSheet } from '../sheets/open-sheet.tsx'
import { type SettingsPage, SettingsSheet } from './settings-sheet.tsx'

export function openSettings(page?: SettingsPage): void {
  void openSheet('settings', close => <SettingsSheet first={page} close={() => close()} />)
}

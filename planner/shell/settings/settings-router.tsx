import { useEffect } from 'react'
import { useApp, type View } from '../../core/profile/context.ts'
import { frameScreens } from '../views/screens.ts'
import { AppSettingsPage } from './app-settings.tsx'
import { EditorSettingsPage } from './editor-settings.tsx'
import { HelpPage } from './help-page.tsx'
import { mayOpen, SettingsHome } from './settings-home.tsx'

/** The settings page of a view; a profile that may not open it is led to the settings' home. */
export function SettingsRouter({ view }: { view: View }) {
  const { prof, go } = useApp()
  const isOpen = mayOpen(view, prof)
  useEffect(() => {
    if (!isOpen) go('settings')
  }, [isOpen, go])
  if (!isOpen) return null

  switch (view) {
    case 'settings':
      return <SettingsHome />
    case 'setapp':
      return <AppSettingsPage />
    case 'setaj':
      return <EditorSettingsPage />
    case 'sethelp':
      return <HelpPage />
    case 'setme':
    case 'setusers':
    case 'setclub':
    case 'setteams':
    case 'setbackup':
    case 'settrash': {
      const Page = frameScreens.views[view]
      return <Page />
    }
  }
}

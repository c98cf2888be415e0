import { useApp } from '../../core/profile/context.ts'
import { PageHeader } from '../controls/page-header.tsx'

/** The heading of a settings page, with a button that leads back to the settings' first page. */
export function SettingsHeader({ t }: { t: string }) {
  const { go } = useApp()
  return <PageHeader volver="Configuración" onVolver={() => go('settings')} titulo={t} />
}

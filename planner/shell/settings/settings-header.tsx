import { useApp } from '../../core/profile/context.ts'
import { PageHeader } from '../controls/page-header.tsx'

/** The heading of a settings page, with the way back to their home. */
export function SettingsHeader({ t }: { t: string }) {
  const { go } = useApp()
  return <PageHeader volver="Configuración" onVolver={() => go('settings')} titulo={t} />
}

import { useApp } from '../../core/profile/context.ts'
import { leaveEditorSettings } from '../../core/profile/editor-return.ts'
import { PageHeader } from '../controls/page-header.tsx'
import { HeaderAndReportSettings } from './header-and-report.tsx'

/** The page that the session editor's settings button opens: the settings of its header and of the reports. */
export function EditorSettingsPage() {
  const app = useApp()
  return (
    <>
      <PageHeader
        volver="Volver al entrenamiento"
        onVolver={() => leaveEditorSettings(app)}
        titulo="Ajustes del editor y del informe"
      />
      <div className="settings-page">
        <HeaderAndReportSettings />
      </div>
    </>
  )
}

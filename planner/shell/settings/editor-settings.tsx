import { useApp } from '../../core/profile/context.ts'
import { leaveEditorSettings } from '../../core/profile/editor-return.ts'
import { PageHeader } from '../controls/page-header.tsx'
import { HeaderAndReportSettings } from './header-and-report.tsx'

/** What the session editor's own settings button opens: its header and the reports. */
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

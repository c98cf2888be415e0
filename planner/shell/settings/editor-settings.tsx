import { useApp } from '../../core/app/context.ts'
import { leaveEditorSettings } from '../../core/app/editor-return.ts'
import { ScreenToCome } from '../frame/screen-to-come.tsx'
import { frameScreens } from '../frame/screens.ts'
import { PageHeader } from '../page-header.tsx'
import { HeaderAndReportSettings } from './header-and-report.tsx'

/** What the session editor's own settings button opens: its header and the reports. */
export function EditorSettingsPage() {
  const { go } = useApp()
  return (
    <>
      <PageHeader
        volver="Volver al entrenamiento"
        onVolver={() => leaveEditorSettings(go)}
        titulo="Ajustes del editor y del informe"
      />
      <div className="ksetp">
        {frameScreens.reportSettings ? <HeaderAndReportSettings /> : <ScreenToCome />}
      </div>
    </>
  )
}

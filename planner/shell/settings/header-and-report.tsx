import { useApp } from '../../core/app/context.ts'
import { frameScreens } from '../frame/screens.ts'

/** Chooses what the session editor's header and the reports show, for the profile whose preferences apply. */
export function HeaderAndReportSettings() {
  const { prefProf, setPref } = useApp()
  const { headerSettings: HeaderSettings, reportSettings: ReportSettings } = frameScreens
  const { cab, inf } = prefProf?.prefs ?? {}
  return (
    <>
      {HeaderSettings && <HeaderSettings value={cab} setPref={setPref} />}
      {ReportSettings && <ReportSettings value={inf} setPref={setPref} />}
    </>
  )
}

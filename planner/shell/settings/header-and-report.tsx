import { Suspense } from 'react'
import { useApp } from '../../core/profile/context.ts'
import { LoadingRows } from '../controls/placeholders.tsx'
import { frameScreens } from '../views/screens.ts'

/** Chooses what the session editor's header and the reports show, for the profile whose preferences apply. */
export function HeaderAndReportSettings() {
  const { prefProf, setPref } = useApp()
  const { headerSettings: HeaderSettings, reportSettings: ReportSettings } = frameScreens
  const { cab, inf } = prefProf?.prefs ?? {}
  return (
    <Suspense fallback={<LoadingRows />}>
      <HeaderSettings value={cab} setPref={setPref} />
      <ReportSettings value={inf} setPref={setPref} />
    </Suspense>
  )
}

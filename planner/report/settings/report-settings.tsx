import './with-sample.css'
import './report-settings.css'
import { useState } from 'react'
import {
  normalizeReportOptions,
  type ReportOptions,
  setReportOptions,
} from '../../core/profile/report-options.ts'
import { REPORT_SETTING_ICONS } from '../../shell/display/report-look.ts'
import { SvgIcon } from '../../shell/pictures/icons.tsx'
import { SettingsCard } from '../../shell/settings/settings-card.tsx'
import type { PrefCardProps } from '../../shell/views/screens.ts'
import { REPORT_SECTIONS } from './report-sections.tsx'
import { SamplePreview } from './sample-preview.tsx'

/** How the profile's reports look. Every choice is saved at once and shows in a sample. */
export function ReportSettings({ value, setPref }: PrefCardProps<'inf'>) {
  const [section, setSection] = useState(REPORT_SECTIONS[0]!)
  const options = normalizeReportOptions(value)

  function apply(next: ReportOptions) {
    setReportOptions(next)
    setPref('inf', next)
  }

  return (
    <SettingsCard
      t="Informes (PDF)"
      note="Cómo sale el informe que generas. Vale para todos los informes de este perfil."
      cls="with-sample"
    >
      <div className="report-settings">
        <nav aria-label="Apartados del informe">
          {REPORT_SECTIONS.map(other => (
            <button
              key={other.name}
              type="button"
              aria-current={other === section}
              onClick={() => setSection(other)}
            >
              <SvgIcon d={other.icon} size={22} />
              {other.name}
            </button>
          ))}
          <button type="button" onClick={() => apply(normalizeReportOptions(undefined))}>
            <SvgIcon d={REPORT_SETTING_ICONS.rst} size={22} />
            Restaurar
          </button>
        </nav>
        <div className="report-settings-options">
          <section.Options options={options} change={change => apply({ ...options, ...change })} />
        </div>
        <SamplePreview options={options} section={section.name} part={section.part} />
      </div>
    </SettingsCard>
  )
}

import './with-sample.css'
import './header-settings.css'
import { CalendarDays, Clock } from 'lucide'
import { type ReactNode, useState } from 'react'
import { isDataImage } from '../../../common/image.ts'
import { useShownClub } from '../../core/teams/club-services.ts'
import { classes } from '../../shell/base/classes.ts'
import { ReportIconSwitch } from '../../shell/display/report-tiles.tsx'
import { HEADER_FIELDS, normaliseHeaderPrefs } from '../../shell/display/session-header-fields.ts'
import { BrandLogo } from '../../shell/pictures/brand-logo.tsx'
import { Icon, SvgIcon } from '../../shell/pictures/icons.tsx'
import { SettingsCard } from '../../shell/settings/settings-card.tsx'
import type { PrefCardProps } from '../../shell/views/screens.ts'
import { SampleCaption } from './sample-preview.tsx'

type Shown = ReturnType<typeof normaliseHeaderPrefs>

/** Which fields the session editor shows in its header. */
export function HeaderSettings({ value, setPref }: PrefCardProps<'cab'>) {
  const [focused, setFocused] = useState<keyof Shown>()
  const shown = normaliseHeaderPrefs(value)

  function toggle(key: keyof Shown) {
    setFocused(key)
    setPref('cab', { ...shown, [key]: !shown[key] })
  }

  return (
    <SettingsCard
      t="Cabecera del entrenamiento"
      note="Qué se ve arriba del editor de entrenamientos."
      cls="with-sample"
    >
      <div className="header-settings">
        <div>
          <div className="settings-tiles">
            {HEADER_FIELDS.map(({ key, label, icon }) => (
              <ReportIconSwitch
                key={key}
                on={shown[key]}
                label={label}
                ico={icon}
                onClick={() => toggle(key)}
              />
            ))}
          </div>
          <p className="settings-card-note">
            Lo que quitas no se borra: el entrenamiento conserva su valor, solo se deja de ver. Si quitas
            Fecha, un entrenamiento nuevo no se coloca en el calendario hasta que vuelvas a ponerla.
          </p>
        </div>
        <SampleHeader shown={shown} focused={focused} />
      </div>
    </SettingsCard>
  )
}

function SampleHeader({ shown, focused }: { shown: Shown; focused?: keyof Shown }) {
  const crest = useShownClub(({ identity }) => identity?.logo)
  const field = (key: keyof Shown, content: ReactNode, label?: string) =>
    shown[key] && (
      <div className={classes('sample-header-field', key, key === focused && 'focused')}>
        {label && <small>{label}</small>}
        <span>{content}</span>
      </div>
    )

  return (
    <section className="settings-sample" aria-label="Cabecera de muestra">
      <SampleCaption status="live" />
      <div className="sample-header">
        {field('crest', isDataImage(crest) ? <img src={crest} alt="" /> : <BrandLogo height={44} />)}
        <div className="sample-header-fields">
          {field('team', 'Nombre del equipo')}
          <div className="sample-header-row">
            {field(
              'date',
              <>
                Fecha <SvgIcon d={CalendarDays} size={16} />
              </>,
            )}
            {field(
              'time',
              <>
                Hora <SvgIcon d={Clock} size={16} />
              </>,
            )}
          </div>
          <div className="sample-header-row">
            {field(
              'season',
              <>
                <Icon k="cl" /> 2026-27 <Icon k="cr" />
              </>,
              'Temporada',
            )}
            {field(
              'meso',
              <>
                Sin mesociclo <Icon k="cd" />
              </>,
              'Mesociclo',
            )}
            {field(
              'camp',
              <>
                <Icon k="pn" /> Campo
              </>,
              'Campo',
            )}
          </div>
        </div>
      </div>
      <p className="sample-header-title">Sesión de trabajo</p>
    </section>
  )
}

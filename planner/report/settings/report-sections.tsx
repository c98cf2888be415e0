import type { ReactNode } from 'react'
import {
  type ReportOptions,
  reportExerciseFields,
  reportHeaderFields,
  reportSummaryFields,
} from '../../core/profile/report-options.ts'
import { RadioGroup } from '../../shell/controls/radio.tsx'
import {
  COLOUR_STYLES,
  EXERCISE_OPTION_ICONS,
  HEADER_OPTION_ICONS,
  REPORT_SETTING_ICONS,
  SUMMARY_OPTION_ICONS,
} from '../../shell/display/report-look.ts'
import { ReportIconSwitch, ReportTile } from '../../shell/display/report-tiles.tsx'
import type { IconNode } from '../../shell/pictures/icons.tsx'
import { StyleThumb } from './style-thumb.tsx'

interface SectionProps {
  options: ReportOptions
  change: (options: Partial<ReportOptions>) => void
}

interface Section {
  readonly name: string
  readonly icon: IconNode
  /** The part of the report that the sample outlines while this section is open. */
  readonly part?: 'hd' | 'ex' | 'sm'
  readonly Options: (props: SectionProps) => ReactNode
}

export const REPORT_SECTIONS: readonly Section[] = [
  { name: 'Aspecto', icon: REPORT_SETTING_ICONS.pal, Options: Look },
  { name: 'Hoja', icon: REPORT_SETTING_ICONS.hoja, Options: Sheet },
  { name: 'Cabecera', icon: REPORT_SETTING_ICONS.cab, part: 'hd', Options: Header },
  { name: 'Ejercicio', icon: REPORT_SETTING_ICONS.ej, part: 'ex', Options: Exercise },
  { name: 'Resumen', icon: REPORT_SETTING_ICONS.sum, part: 'sm', Options: Summary },
]

function Look({ options, change }: SectionProps) {
  const letters = (size: number) => (
    <b className="report-settings-letters" style={{ fontSize: size }} aria-hidden="true">
      Aa
    </b>
  )
  return (
    <>
      <h4>Aspecto</h4>
      <Tiles
        title="Estilo de color"
        value={options.style}
        onChoose={style => change({ style })}
        choices={COLOUR_STYLES.map(({ key, label, sample }) => ({
          key,
          label,
          picture: <StyleThumb colours={sample} bar={options.bar} />,
        }))}
      />
      <p className="settings-card-note">
        Automático: con los colores del club si tu club los tiene y, si no, el clásico de VELMAR.
      </p>
      <Tiles
        title="Barras de las partes"
        value={options.bar}
        onChoose={bar => change({ bar })}
        choices={[
          { key: 'full', label: 'Barra llena', picture: <StyleThumb bar="full" /> },
          { key: 'line', label: 'Solo línea', picture: <StyleThumb bar="line" /> },
          { key: 'tag', label: 'Etiqueta', picture: <StyleThumb bar="tag" /> },
        ]}
      />
      <div className="report-settings-pair">
        <Tiles
          title="Imagen"
          label="Tamaño de la imagen"
          value={options.img}
          onChoose={img => change({ img })}
          choices={[
            { key: 's', label: 'Pequeña', picture: <StyleThumb imageWidth={16} /> },
            { key: 'm', label: 'Media', picture: <StyleThumb imageWidth={24} /> },
            { key: 'l', label: 'Grande', picture: <StyleThumb imageWidth={38} /> },
          ]}
        />
        <Tiles
          title="Letra"
          label="Tamaño de la letra"
          value={options.font}
          onChoose={font => change({ font })}
          choices={[
            { key: 'n', label: 'Normal', picture: letters(17) },
            { key: 'g', label: 'Grande', picture: letters(22) },
            { key: 'x', label: 'Muy grande', picture: letters(28) },
          ]}
        />
      </div>
    </>
  )
}

function Sheet({ options, change }: SectionProps) {
  return (
    <>
      <h4>Hoja</h4>
      <Tiles
        title="Orientación"
        value={options.orient}
        onChoose={orient => change({ orient })}
        choices={[
          { key: 'v', label: 'Vertical', picture: <StyleThumb /> },
          { key: 'h', label: 'Horizontal · 2 por hoja', picture: <StyleThumb landscape /> },
        ]}
      />
      <p className="settings-card-note">
        Vertical: van los ejercicios que quepan, cada uno entero. Horizontal: dos por hoja, lado a lado. Los
        ejercicios complejos siempre van en horizontal y a hoja completa.
      </p>
      <div className="settings-tiles">
        <ReportIconSwitch
          on={options.cxh}
          label="Si hay un ejercicio complejo, todo el informe en horizontal"
          ico={REPORT_SETTING_ICONS.hoja}
          onClick={() => change({ cxh: !options.cxh })}
        />
      </div>
    </>
  )
}

function Header({ options, change }: SectionProps) {
  return (
    <>
      <h4>Cabecera</h4>
      <h5>Qué sale arriba</h5>
      <Flags
        labels={reportHeaderFields}
        icons={HEADER_OPTION_ICONS}
        flags={options.hd}
        onChange={hd => change({ hd })}
      />
    </>
  )
}

function Exercise({ options, change }: SectionProps) {
  return (
    <>
      <h4>Ejercicio</h4>
      <h5>Qué sale en cada ejercicio</h5>
      <Flags
        labels={reportExerciseFields}
        icons={EXERCISE_OPTION_ICONS}
        flags={options.ex}
        onChange={ex => change({ ex })}
      />
      <p className="settings-card-note">
        Los ejercicios complejos muestran la disposición inicial y las fases en columnas; repeticiones y
        materiales, en la primera.
      </p>
    </>
  )
}

function Summary({ options, change }: SectionProps) {
  return (
    <>
      <h4>Resumen final</h4>
      <h5>Qué sale al final</h5>
      <Flags
        labels={reportSummaryFields}
        icons={SUMMARY_OPTION_ICONS}
        flags={options.sm}
        onChange={sm => change({ sm })}
      />
    </>
  )
}

interface TilesProps<K> {
  title: string
  label?: string
  choices: readonly { key: K; label: string; picture: ReactNode }[]
  value: K
  onChoose: (key: K) => void
}

function Tiles<K extends string>({ title, label = title, choices, value, onChoose }: TilesProps<K>) {
  return (
    <div>
      <h5>{title}</h5>
      <RadioGroup clase="settings-tiles" etiqueta={label}>
        {choices.map(({ key, label, picture }) => (
          <ReportTile key={key} on={key === value} label={label} onClick={() => onChoose(key)}>
            {picture}
          </ReportTile>
        ))}
      </RadioGroup>
    </div>
  )
}

interface FlagsProps<K extends string> {
  labels: Readonly<Record<K, string>>
  icons: Readonly<Record<K, IconNode>>
  flags: Readonly<Record<K, boolean>>
  onChange: (flags: Record<K, boolean>) => void
}

function Flags<K extends string>({ labels, icons, flags, onChange }: FlagsProps<K>) {
  return (
    <div className="settings-tiles">
      {(Object.keys(labels) as K[]).map(key => (
        <ReportIconSwitch
          key={key}
          on={flags[key]}
          label={labels[key]}
          ico={icons[key]}
          onClick={() => onChange({ ...flags, [key]: !flags[key] })}
        />
      ))}
    </div>
  )
}

import { LEGEND_POSITIONS, type LegendPosition, normalizeLegendPosition } from '../../model/legend.ts'
import '../../editor/controls/controls.css'
import './controls.css'

/** Controls for choices about pictures, shared by the export dialog and the settings. */

export function Switch({
  text,
  hint,
  on,
  onChange,
}: {
  text: string
  hint?: string
  on: boolean
  onChange: (on: boolean) => void
}) {
  return (
    <label className="switch">
      <span>
        {text}
        {hint && <small>{hint}</small>}
      </span>
      <input
        type="checkbox"
        role="switch"
        checked={on}
        aria-checked={on}
        onChange={event => onChange(event.target.checked)}
      />
    </label>
  )
}

/** A few choices side by side, of which one is selected. */
export function Segments<Value extends string | number>({
  label,
  options,
  value,
  onChange,
}: {
  label: string
  options: readonly (readonly [value: Value, text: string])[]
  value: Value
  onChange: (value: Value) => void
}) {
  return (
    <fieldset className="segments" aria-label={label}>
      {options.map(([option, text]) => (
        <button
          key={option}
          type="button"
          aria-pressed={option === value}
          onClick={() => option === value || onChange(option)}
        >
          {text}
        </button>
      ))}
    </fieldset>
  )
}

/** A small football pitch: a tap on one of its corners, or below it, puts the legend there. */
export function LegendPicker({
  position,
  disabled,
  onChange,
}: {
  position: string | undefined
  disabled?: boolean
  onChange: (position: LegendPosition) => void
}) {
  const chosen = normalizeLegendPosition(position)
  return (
    <div className="legend-picker">
      <fieldset disabled={disabled} aria-label="Leyenda">
        {Object.entries(LEGEND_POSITIONS).map(([key, name]) => (
          <button
            key={key}
            type="button"
            className={key}
            aria-label={`Leyenda: ${name}`}
            aria-pressed={key === chosen}
            onClick={() => onChange(key as LegendPosition)}
          >
            {key === 'below' && 'Debajo'}
          </button>
        ))}
      </fieldset>
      <p>
        Leyenda
        <b>{LEGEND_POSITIONS[chosen]}</b>
        Toca dónde la quieres
      </p>
    </div>
  )
}

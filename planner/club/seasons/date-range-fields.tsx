import { useState } from 'react'
import '../../shell/controls/select.css'
import './date-range-fields.css'
import { shortDateLabel } from '../../core/time/dates.ts'
import { classes } from '../../shell/base/classes.ts'
import { Field } from '../../shell/controls/field.tsx'
import { DatePicker } from '../../shell/dates/date-picker.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'

type Side = 'a' | 'b'

interface DateRangeFieldsProps {
  a: string
  b: string
  /** The caption and the accessible name of each side. */
  labels: Record<Side, readonly [caption: string, name: string]>
  min?: string
  max?: string
  /** Both are empty when the range is cleared. */
  onChange: (a: string, b: string) => void
}

/** Two buttons that show the first and the last day of a range. Either opens the date picker for the range. */
export function DateRangeFields({ labels, min, max, onChange, ...range }: DateRangeFieldsProps) {
  const [picker, setPicker] = useState<{ step: 0 | 1 | 2; single: Side | undefined }>()

  const field = (side: Side, step: 0 | 1) => {
    const [caption, name] = labels[side]
    const date = shortDateLabel(range[side]) || 'Elegir'
    return (
      <Field label={caption}>
        {({ id }) => (
          <button
            id={id}
            type="button"
            className={classes('kselb', picker?.step === step && 'on', !range[side] && 'empty')}
            aria-label={`${name}: ${date}`}
            aria-haspopup="dialog"
            onClick={() => setPicker({ step, single: range.a && range.b ? side : undefined })}
          >
            <span>{date}</span>
            <Icon k="ca" z={20} />
          </button>
        )}
      </Field>
    )
  }

  return (
    <div className="date-range-fields">
      {field('a', 0)}
      <span aria-hidden="true">→</span>
      {field('b', 1)}
      {picker && (
        <DatePicker
          range
          label="Elegir fechas"
          {...range}
          {...picker}
          min={min}
          max={max}
          onSet={onChange}
          onStep={step => setPicker({ ...picker, step })}
          onClear={() => onChange('', '')}
          onClose={() => setPicker(undefined)}
        />
      )}
    </div>
  )
}

import { useRef, useState } from 'react'
import '../controls/select.css'
import { shortDateLabel } from '../../core/time/dates.ts'
import { classes } from '../base/classes.ts'
import { useOutsideClose } from '../base/outside-press.ts'
import { ListBox } from '../controls/list-box.tsx'
import { Icon } from '../pictures/icons.tsx'
import { DateGroupList } from './date-group-list.tsx'
import { DatePicker } from './date-picker.tsx'

interface Limits {
  min?: string
  max?: string
}

interface DateFieldProps extends Limits {
  /** YYYY-MM-DD, empty for none. */
  value: string
  onChange: (date: string) => void
  /** The accessible name. */
  label?: string
  /** Shown while no date is chosen. */
  ph?: string
}

export function DateField({ value, onChange, label = 'Fecha', ph = 'Elegir', ...limits }: DateFieldProps) {
  const [open, setOpen] = useState(false)
  return (
    <>
      <button
        type="button"
        className={classes('kselb', open && 'on', !value && 'empty')}
        aria-label={`${label}: ${shortDateLabel(value) || ph}`}
        aria-haspopup="dialog"
        onClick={() => setOpen(true)}
      >
        <span>{shortDateLabel(value) || ph}</span>
        <Icon k="ca" z={20} />
      </button>
      {open && (
        <DatePicker
          label="Elegir fecha"
          a={value}
          {...limits}
          onSet={onChange}
          onClear={() => onChange('')}
          onClose={() => setOpen(false)}
        />
      )}
    </>
  )
}

interface TeamDayPickerProps extends Limits {
  value: string
  /** The days on which the team has the session. */
  days: readonly { readonly id: string; readonly date: string }[]
  onPick: (id: string) => void
  /** Called with a date that isn't one of the team's days. */
  onOther: (date: string) => void
}

export function TeamDayPicker({ value, days, onPick, onOther, ...limits }: TeamDayPickerProps) {
  const [open, setOpen] = useState<'list' | 'picker'>()
  const container = useRef<HTMLDivElement>(null)
  const close = () => setOpen(undefined)
  const label = shortDateLabel(value) || 'Elegir'
  useOutsideClose(container, open === 'list', close)
  return (
    <div ref={container} className="tmw">
      <button
        type="button"
        className={classes('kselb', open && 'on', !value && 'empty')}
        aria-label={`Fecha: ${label}`}
        aria-haspopup="listbox"
        aria-expanded={open === 'list'}
        onClick={() => setOpen(open ? undefined : 'list')}
      >
        <span>{label}</span>
        <Icon k="cd" z={20} />
      </button>
      {open === 'list' && (
        <ListBox label="Días de este equipo" onLeave={close}>
          <DateGroupList
            dias={days}
            actual={value}
            fila={day => (
              <button
                type="button"
                role="option"
                aria-selected={day.date === value}
                className={classes(day.date === value && 'on')}
                onClick={() => {
                  onPick(day.id)
                  close()
                }}
              >
                {shortDateLabel(day.date)}
              </button>
            )}
          />
          <button type="button" role="option" aria-selected={false} onClick={() => setOpen('picker')}>
            Otra fecha…
          </button>
        </ListBox>
      )}
      {open === 'picker' && (
        <DatePicker
          label="Elegir fecha"
          a={value}
          {...limits}
          onSet={date => date && onOther(date)}
          onClose={close}
        />
      )}
    </div>
  )
}

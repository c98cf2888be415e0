import { useId, useRef, useState } from 'react'
import './select.css'
import { classes } from '../base/classes.ts'
import { useOutsideClose } from '../base/outside-press.ts'
import { Icon } from '../pictures/icons.tsx'
import { ListBox } from './list-box.tsx'

interface SelectProps<V> {
  value: V
  options: readonly { readonly v: V; readonly l: string; readonly disabled?: boolean }[]
  onChange: (value: V) => void
  /** The accessible name. */
  label: string
  className?: string
  disabled?: boolean
  /** Stands small before the chosen label. */
  prefix?: string
  /** Stands on the button in place of the chosen label. */
  text?: string
}

/** A button with the chosen label, which opens the list of options. If the value is no option, it shows the first label. */
export function Select<V>({
  value,
  options,
  onChange,
  label,
  className,
  disabled,
  prefix,
  text,
}: SelectProps<V>) {
  const [open, setOpen] = useState(false)
  const container = useRef<HTMLDivElement>(null)
  const listId = useId()
  const close = () => setOpen(false)
  const shown = text ?? (options.find(option => option.v === value) ?? options[0])?.l
  useOutsideClose(container, open, close)

  return (
    <div ref={container} className={classes('tmw', 'ksel', className)}>
      <button
        type="button"
        className={classes('kselb', open && 'on')}
        disabled={disabled}
        aria-label={shown ? `${label}: ${shown}` : label}
        aria-haspopup="listbox"
        aria-expanded={open}
        aria-controls={open ? listId : undefined}
        onClick={() => setOpen(!open)}
        onKeyDown={event => {
          if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return
          event.preventDefault()
          setOpen(true)
        }}
      >
        {prefix !== undefined && <small className="kselp">{prefix}</small>}
        <span>{shown}</span>
        <Icon k="cd" z={20} />
      </button>
      {open && (
        <ListBox id={listId} label={label} onLeave={close}>
          {options.map(({ v, l, disabled: isOff }, place) => (
            <button
              // biome-ignore lint/suspicious/noArrayIndexKey: values may be of any kind, and the list is short-lived
              key={place}
              type="button"
              role="option"
              disabled={isOff}
              aria-selected={v === value}
              className={classes(v === value && 'on')}
              onClick={() => {
                onChange(v)
                close()
              }}
            >
              {l}
              {v === value && <Icon k="ck" z={20} />}
            </button>
          ))}
        </ListBox>
      )}
    </div>
  )
}

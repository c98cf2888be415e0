import { type KeyboardEvent, useEffect, useId, useRef, useState } from 'react'
import { foldText } from '../../common/text.ts'
import './select.css'
import { moveByArrows } from './arrow-keys.ts'
import { classes } from './classes.ts'
import { Icon } from './icons.tsx'
import { useOutsideClose } from './outside-press.ts'

interface SelectProps<V> {
  value: V
  options: readonly { readonly v: V; readonly l: string }[]
  onChange: (value: V) => void
  /** The accessible name. */
  label: string
  className?: string
  disabled?: boolean
  /** Stands small before the chosen label. */
  prefix?: string
}

/** A button with the chosen label that opens the list of all. A value that is no option shows the first label. */
export function Select<V>({
  value,
  options,
  onChange,
  label,
  className = '',
  disabled = false,
  prefix,
}: SelectProps<V>) {
  const [open, setOpen] = useState(false)
  const container = useRef<HTMLDivElement>(null)
  const button = useRef<HTMLButtonElement>(null)
  const list = useRef<HTMLDivElement>(null)
  const listId = useId()
  const chosen = options.find(option => option.v === value) ?? options[0]

  useOutsideClose(container, open, () => setOpen(false))
  useEffect(() => {
    const opened = open && list.current
    if (!opened) return
    const trigger = button.current
    opened.scrollIntoView({ block: 'nearest' })
    ;(opened.querySelector<HTMLElement>('.on') ?? opened).focus()
    return () => {
      if (document.activeElement === document.body) trigger?.focus({ preventScroll: true })
    }
  }, [open])

  function keys(event: KeyboardEvent<HTMLDivElement>) {
    if (event.key === 'Tab') setOpen(false)
    else if (!moveByArrows(event, '[role=option]')) moveByLetter(event)
  }

  return (
    <div ref={container} className={classes('tmw', 'ksel', className)}>
      <button
        ref={button}
        type="button"
        className={classes('kselb', open && 'on')}
        disabled={disabled}
        aria-label={chosen ? `${label}: ${chosen.l}` : label}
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
        <span>{chosen?.l}</span>
        <Icon k="cd" z={20} />
      </button>
      {open && (
        <div
          ref={list}
          id={listId}
          className="tml"
          role="listbox"
          aria-label={label}
          tabIndex={-1}
          onKeyDown={keys}
        >
          {options.map(({ v, l }, place) => (
            <button
              // biome-ignore lint/suspicious/noArrayIndexKey: values may be of any kind, and the list is short-lived
              key={place}
              type="button"
              role="option"
              aria-selected={v === value}
              className={classes(v === value && 'on')}
              onClick={() => {
                onChange(v)
                setOpen(false)
              }}
            >
              {l}
              {v === value && <Icon k="ck" z={20} />}
            </button>
          ))}
        </div>
      )}
    </div>
  )
}

/** A letter goes to the next option that begins with it. */
function moveByLetter(event: KeyboardEvent<HTMLElement>) {
  if (event.key.length > 1 || event.key === ' ' || event.ctrlKey || event.metaKey || event.altKey) return
  const options = [...event.currentTarget.querySelectorAll<HTMLElement>('[role=option]')]
  const after = options.indexOf(document.activeElement as HTMLElement) + 1
  const begins = (option: HTMLElement) => foldText(option.textContent ?? '').startsWith(foldText(event.key))
  ;[...options.slice(after), ...options.slice(0, after)].find(begins)?.focus()
}

import { useRef } from 'react'
import { UI_ICONS } from './icons.ts'
import { InlineSvg } from './inline-svg.tsx'
import './controls.css'
import './search-field.css'

/** Escape clears the field and leaves it; in a dialog, only the next Escape closes the dialog. */
export function SearchField({
  id,
  text,
  label,
  onChange,
}: {
  id?: string
  text: string
  label: string
  onChange: (text: string) => void
}) {
  const field = useRef<HTMLInputElement>(null)
  return (
    <div className="search icons">
      <InlineSvg html={UI_ICONS.search} />
      <input
        ref={field}
        id={id}
        className="field"
        aria-label={label}
        placeholder={`${label}…`}
        autoComplete="off"
        enterKeyHint="done"
        value={text}
        onChange={event => onChange(event.target.value)}
        onKeyDown={({ key, currentTarget }) => {
          if (key !== 'Escape') return
          onChange('')
          currentTarget.blur()
          currentTarget.closest<HTMLElement>('[role="dialog"]')?.focus()
        }}
      />
      {text && (
        <button
          type="button"
          aria-label="Borrar búsqueda"
          onClick={() => {
            onChange('')
            field.current!.focus()
          }}
        >
          <InlineSvg html={UI_ICONS.x} />
        </button>
      )}
    </div>
  )
}

import { useRef } from 'react'
import { UI_ICONS } from '../../editor/icons.ts'
import { InlineSvg } from '../../editor/inline-svg.tsx'
import '../../editor/tool-panel.css'

/** Looks like the search field of the tools. Escape clears it before it closes anything. */
export function SearchField({
  text,
  label,
  onChange,
}: {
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
        className="field"
        aria-label={label}
        placeholder={`${label}…`}
        autoComplete="off"
        enterKeyHint="done"
        value={text}
        onChange={event => onChange(event.target.value)}
        onKeyDown={event => {
          if (event.key !== 'Escape') return
          onChange('')
          event.currentTarget.closest<HTMLElement>('[role="dialog"]')?.focus()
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

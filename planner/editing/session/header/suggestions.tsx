import { type FocusEvent, type KeyboardEvent, useId, useRef, useState } from 'react'
import { selectText } from '../../../../common/select-text.ts'
import '../../../shell/controls/list-box.css'
import './suggestions.css'
import { classes } from '../../../shell/base/classes.ts'
import { useOutsideClose } from '../../../shell/base/outside-press.ts'

interface Suggestion {
  readonly text: string
  readonly isChosen: boolean
  choose(): void
}

/**
 * A list of suggestions below a text field. The field keeps the focus, and the arrow keys move through the list. Put `box`
 * on an element of class `tmw` around both, and `input` on the field.
 */
export function useSuggestions(label: string, suggestions: readonly Suggestion[]) {
  const box = useRef<HTMLDivElement>(null)
  const id = useId()
  const [isWanted, setIsWanted] = useState(false)
  const [active, setActive] = useState(-1)
  const isOpen = isWanted && suggestions.length > 0
  useOutsideClose(box, isOpen, () => show(false))

  function show(wanted: boolean) {
    setIsWanted(wanted)
    setActive(-1)
  }

  function choose(suggestion: Suggestion) {
    suggestion.choose()
    show(false)
  }

  /** Moves through the list or chooses from it. Returns false if the key does neither. */
  function takeKey(event: KeyboardEvent): boolean {
    const step = { ArrowDown: 1, ArrowUp: -1 }[event.key]
    const pointedAt = isOpen && event.key === 'Enter' && suggestions[active]
    if (step) {
      setIsWanted(true)
      setActive(Math.max(-1, Math.min(active + step, suggestions.length - 1)))
    } else if (pointedAt) choose(pointedAt)
    else return false
    event.preventDefault()
    return true
  }

  const input = {
    role: 'combobox',
    autoComplete: 'off',
    'aria-expanded': isOpen,
    'aria-controls': isOpen ? id : undefined,
    'aria-activedescendant': isOpen && active >= 0 ? `${id}-${active}` : undefined,
    onFocus(event: FocusEvent<HTMLInputElement>) {
      selectText(event)
      show(true)
    },
    onClick: () => show(true),
  }

  const list = isOpen && (
    <div
      id={id}
      className="tml suggestions"
      role="listbox"
      aria-label={label}
      tabIndex={-1}
      onMouseDown={keepFocus}
    >
      {suggestions.map((suggestion, index) => (
        <button
          // biome-ignore lint/suspicious/noArrayIndexKey: two slots may read alike
          key={index}
          id={`${id}-${index}`}
          type="button"
          role="option"
          tabIndex={-1}
          aria-selected={suggestion.isChosen}
          className={classes(suggestion.isChosen && 'on', index === active && 'suggestion-active')}
          onClick={() => choose(suggestion)}
        >
          {suggestion.text}
        </button>
      ))}
    </div>
  )

  return { box, input, list, isOpen, show, takeKey }
}

export function keepFocus(event: { preventDefault(): void }): void {
  event.preventDefault()
}

/** The names that contain the typed text; all of them while nothing is typed. */
export function namesHolding(names: readonly string[], typed = ''): string[] {
  return names.filter(name => name.toLowerCase().includes(typed.trim().toLowerCase()))
}

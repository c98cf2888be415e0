import { useEffect, useRef, useState } from 'react'
import { categorySeparator } from '../../core/blocks/catalogues.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { MAX_NAME_LENGTH } from './dialog-props.ts'
import { capitaliseFirst } from './own-lists.ts'

/** The text of the one field that is open; the dialog asks before it is lost. */
export interface Typed {
  typed: string
  setTyped: (text: string) => void
}

interface NewNameProps extends Typed {
  /** The label of the button that opens the field. It begins with "＋ ", which shows as an icon. */
  opener: string
  heading?: string
  placeholder: string
  onAdd: (name: string) => void
}

/** A button of the categories dialog that becomes a field for a name, until the field is left. */
export function NewName({ opener, heading, placeholder, onAdd, typed, setTyped }: NewNameProps) {
  const [isOpen, setOpen] = useState(false)
  const field = useRef<HTMLInputElement>(null)
  const leave = useLatest(() => {
    setOpen(false)
    setTyped('')
  })
  useEffect(() => (isOpen ? watchLeaving(field.current!, () => leave.current()) : undefined), [isOpen, leave])

  if (!isOpen)
    return (
      <button type="button" className="category-action" aria-label={opener} onClick={() => setOpen(true)}>
        <Icon k="pl" z={19} />
        {opener.slice(2)}
      </button>
    )

  return (
    <form
      className="new-name"
      onSubmit={event => {
        event.preventDefault()
        const name = capitaliseFirst(typed)
        if (!name || name.includes(categorySeparator)) return
        onAdd(name)
        setTyped('')
      }}
    >
      {heading && <h4>{heading}</h4>}
      <input
        ref={field}
        className="field-input"
        value={typed}
        maxLength={MAX_NAME_LENGTH}
        placeholder={placeholder}
        aria-label={placeholder}
        enterKeyHint="done"
        // biome-ignore lint/a11y/noAutofocus: the field was just asked for
        autoFocus
        onChange={event => setTyped(event.target.value)}
      />
      <Button type="submit">Añadir</Button>
    </form>
  )
}

/**
 * Calls `onLeave` when something else in the dialog gets a click or the focus. It isn't called when the focus leaves the
 * dialog, for another app or for the question whether to discard what was typed.
 */
function watchLeaving(field: HTMLInputElement, onLeave: () => void): () => void {
  const dialog = field.closest('[role=dialog]')!
  const listening = new AbortController()
  const { signal } = listening
  const leaveFor = ({ target }: Event) => field.form!.contains(target as Node) || onLeave()
  // The press must not take the focus from the field yet: the rows would move, and the click would hit another one.
  dialog.addEventListener('mousedown', event => event.target !== field && event.preventDefault(), { signal })
  for (const type of ['click', 'focusin']) dialog.addEventListener(type, leaveFor, { signal })
  return () => listening.abort()
}

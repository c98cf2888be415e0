import { useEffect, useLayoutEffect, useState } from 'react'
import '../../shell/controls/field.css'
import { useCalendarStore } from '../../core/agenda/calendar-store.ts'
import { saveWeekGoal } from '../../core/agenda/week-goals.ts'
import { useApp } from '../../core/profile/context.ts'
import { holdCaret } from '../../editing/widgets/kept-caret.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { popWarning } from '../../shell/dialogs/toast.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'

interface NoteProps {
  /** A `goalKey`. */
  id: string
  label: string
  placeholder: string
}

/** A day's note, or the objective of a week or a month. */
export function DayNoteBox(props: NoteProps) {
  const { store } = useApp()
  const { readOnly } = useShownCalendar()
  const tree = useCalendarStore(state => state.tree)
  const isLoaded = useCalendarStore(state => state.loaded)
  const stored = useNote(props.id)
  return (
    <NoteField
      // A new field for each note: otherwise what was typed for one could be saved as another.
      key={`${tree} ${props.id}`}
      {...props}
      stored={stored}
      disabled={readOnly || !isLoaded}
      onSave={(text, seen) =>
        saveWeekGoal(store, tree, props.id, text, seen).catch(() =>
          popWarning('No se pudo guardar el objetivo'),
        )
      }
    />
  )
}

export function useNote(key: string): string {
  return useCalendarStore(state => state.wk.get(key) ?? '')
}

interface NoteFieldProps extends NoteProps {
  stored: string
  disabled: boolean
  onSave: (text: string, seen: string) => void
}

function NoteField({ label, placeholder, stored, disabled, onSave }: NoteFieldProps) {
  /** What is typed, and the text that was there when the typing began: another device may write meanwhile. */
  const [draft, setDraft] = useState<{ seen: string; text: string }>()
  /** Returns whether there was anything to save. */
  const save = useLatest(() => {
    const isChanged = !!draft && draft.text.trim() !== draft.seen
    if (isChanged) onSave(draft.text.trim(), draft.seen)
    setDraft(undefined)
    return isChanged
  })

  useLayoutEffect(holdCaret())

  // Saves also when the app is hidden or another week is swiped in: neither of them blurs the field.
  useEffect(() => {
    const flush = () => void save.current()
    const holdPage = (leaving: Event) => {
      if (save.current()) leaving.preventDefault()
    }
    document.addEventListener('visibilitychange', flush)
    window.addEventListener('beforeunload', holdPage)
    return () => {
      document.removeEventListener('visibilitychange', flush)
      window.removeEventListener('beforeunload', holdPage)
      flush()
    }
  }, [save])

  return (
    <textarea
      className="field-input summary-note"
      aria-label={label}
      placeholder={placeholder}
      rows={3}
      maxLength={600}
      disabled={disabled}
      value={draft?.text ?? stored}
      onChange={event => setDraft({ seen: draft?.seen ?? stored, text: event.target.value })}
      onBlur={() => save.current()}
    />
  )
}

import type { ComponentProps } from 'react'
import { MarkedStepsEditor, MarkedTextEditor } from './marked-editors.tsx'
import type { ChangeReview } from './review-state.ts'
import { type ReviewEntry, withNote, withText } from './review-texts.ts'

interface EntryEditorProps extends Omit<ComponentProps<typeof MarkedTextEditor>, 'st' | 'setSt'> {
  entry: ReviewEntry
  change: ChangeReview
  desde?: number
}

/** Edits a text under review: as running text, or in steps if it has any. */
export function EntryEditor({ entry, change, desde, titulo, extra, una, ayuda }: EntryEditorProps) {
  const { key, st, steps, note } = entry
  const text = {
    titulo,
    extra,
    st,
    setSt: (edited: typeof st) => change(state => withText(state, key, edited)),
  }
  if (!steps) return <MarkedTextEditor {...text} una={una} ayuda={ayuda} />
  return (
    <MarkedStepsEditor
      {...text}
      nota={note}
      setNota={edited => change(state => withNote(state, key, edited))}
      desde={desde}
    />
  )
}

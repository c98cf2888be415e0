import { type ReactNode, useMemo, useState } from 'react'
import '../../shell/controls/field.css'
import { BlockHeading } from '../../editing/widgets/block-heading.tsx'
import { NoteRow, StepRow, StepsBar } from '../../editing/widgets/steps-editor.tsx'
import { classes } from '../../shell/base/classes.ts'
import { editMarkedText, lineStart, removeLine } from '../diff/edit-marked-text.ts'
import { markRuns, runLines } from '../diff/mark-runs.ts'
import { PLACEHOLDER } from '../diff/marked-text.ts'
import { isLetterOrDigit } from '../diff/words.ts'
import { MarkedField, type MarkedTextProps } from './marked-field.tsx'

/** The two editors of a text under review: running text, and numbered steps. */

interface EditorProps extends MarkedTextProps {
  /** The heading, if it has one, and what stands at its right. */
  titulo?: string
  extra?: ReactNode
}

interface MarkedTextEditorProps extends EditorProps {
  /** Whether the text has only one line. */
  una?: boolean
  ayuda?: string
}

export function MarkedTextEditor({ titulo, extra, una = false, ayuda = '', ...text }: MarkedTextEditorProps) {
  const { runs, type, onBlur } = useTyping(text)
  return (
    <section>
      {titulo && <BlockHeading aside={extra}>{titulo}</BlockHeading>}
      <MarkedField
        {...text}
        runs={runs}
        className={classes('field-input', una && 'marked-line')}
        input={{
          label: titulo || ayuda,
          placeholder: ayuda,
          isLine: una,
          onType: (...typed) => type(...typed)?.length,
          onBlur,
        }}
      />
    </section>
  )
}

interface MarkedStepsEditorProps extends EditorProps {
  /** The final note, where there is one. */
  nota: string | undefined
  setNota: (note: string | undefined) => void
  /** How many steps come before the first one here. */
  desde?: number
}

export function MarkedStepsEditor({
  titulo,
  extra,
  nota,
  setNota,
  desde = 0,
  ...text
}: MarkedStepsEditorProps) {
  const { st, setSt } = text
  const { runs, type, onBlur } = useTyping(text, lineAt)
  const lines = st.txt.split('\n')
  // Typing in a proposed step removes the old step above it. The keys then begin one higher, so that the field in which the
  // coach types stays the same element and keeps the focus.
  const [firstKey, setFirstKey] = useState(0)

  function typeStep(line: number, step: string, caret: number, isComposing: boolean): number | undefined {
    const text = lines.with(line, step).join('\n')
    const upToCaret = type(text, lineStart(st.txt, line) + caret, isComposing)?.split('\n')
    if (!upToCaret) return
    setFirstKey(firstKey + line - (upToCaret.length - 1))
    return upToCaret.at(-1)!.length
  }

  let number = desde
  const rows = runLines(runs).map((runs, line) => {
    const key = firstKey + line
    if (lines[line] === PLACEHOLDER)
      return (
        <div key={key} className="steps-row">
          <MarkedField {...text} runs={runs} className="marked-gone" />
        </div>
      )
    const label = `Paso ${++number}`
    const onType = (step: string, caret: number, isComposing: boolean) =>
      typeStep(line, step, caret, isComposing)
    return (
      <StepRow key={key} number={number} onRemove={() => setSt(removeLine(st, line))}>
        <MarkedField
          {...text}
          runs={runs}
          input={{ label, placeholder: label, isLine: true, onType, onBlur }}
        />
      </StepRow>
    )
  })

  return (
    <section>
      {titulo && <BlockHeading aside={extra}>{titulo}</BlockHeading>}
      <div className="steps">
        {rows}
        {nota !== undefined && <NoteRow note={nota} onChange={setNota} onRemove={() => setNota(undefined)} />}
      </div>
      <StepsBar
        hasNote={nota !== undefined}
        onAddStep={() => setSt({ ...st, txt: `${st.txt}\n` })}
        onAddNote={() => setNota('')}
      />
    </section>
  )
}

/** The step in which the caret lies, in a text with one step per line. */
function lineAt(text: string, caret: number): string {
  return text.split('\n')[text.slice(0, caret).split('\n').length - 1]!
}

/** Marks the changes in a text, and takes over what is typed. `fieldAt` returns what the field with the caret shows. */
function useTyping({ st, setSt }: MarkedTextProps, fieldAt = (text: string, _caret: number) => text) {
  const [typingCaret, setTypingCaret] = useState(-1)
  return {
    // Remembered, because a keystroke in one text renders them all.
    runs: useMemo(() => markRuns(st, typingCaret), [st, typingCaret]),
    /** Returns what then stands before the caret. */
    type(value: string, caret: number, isComposing: boolean): string | undefined {
      const edited = editMarkedText(st, value, caret)
      const upToCaret = edited.st.txt.slice(0, Math.max(0, caret - edited.antesDelCursor))
      // A phone's keyboard sends the whole word again with each letter. If the field's text were changed in between, the
      // beginning of the word would appear twice.
      if (isComposing && fieldAt(edited.st.txt, upToCaret.length) !== fieldAt(value, caret)) return
      setTypingCaret(isLetterOrDigit(upToCaret.at(-1)) ? upToCaret.length : -1)
      setSt(edited.st)
      return upToCaret
    },
    onBlur: () => setTypingCaret(-1),
  }
}

import { type ReactNode, useRef } from 'react'
import { flushSync } from 'react-dom'
import './steps-editor.css'
import { moveFocusTo } from '../../shell/base/lost-focus.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { StepsIcon } from '../../shell/pictures/steps-icon.tsx'
import type { SetBlock } from './block-props.ts'
import { IconButton } from './icon-button.tsx'
import { type Description, textLines, withoutNote, withoutStep, withStep } from './steps.ts'
import { TextArea } from './text-fields.tsx'

interface StepsEditorProps {
  b: Description
  set: SetBlock
  /** How many steps come before the first one here. */
  from?: number
}

/** A description as numbered steps, with a note without number at its end. */
export function StepsEditor({ b, set, from = 0 }: StepsEditorProps) {
  return (
    <>
      <div className="steps">
        {textLines(b).map((line, index) => {
          const number = from + index + 1
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: a step has no id, only a position
            <StepRow key={index} number={number} onRemove={() => set(block => withoutStep(block, index))}>
              <TextArea
                className="stt"
                value={line}
                label={`Paso ${number}`}
                placeholder={`Paso ${number}`}
                onChange={step => set(block => withStep(block, index, step))}
              />
            </StepRow>
          )
        })}
        {b.note !== undefined && (
          <NoteRow
            note={b.note}
            onChange={note => set(block => ({ ...block, note }))}
            onRemove={() => set(withoutNote)}
          />
        )}
      </div>
      <StepsBar
        hasNote={b.note !== undefined}
        onAddStep={() => set(block => ({ ...block, text: `${block.text}\n` }))}
        onAddNote={() => set(block => ({ note: '', ...block }))}
      />
    </>
  )
}

interface StepRowProps {
  number: number
  onRemove: () => void
  /** The step's field. */
  children: ReactNode
}

export function StepRow({ number, onRemove, children }: StepRowProps) {
  return (
    <div className="steps-row">
      <span className="steps-number">{number}</span>
      {children}
      <IconButton
        label={`Quitar paso ${number}`}
        onClick={({ currentTarget, detail }) => {
          // The second click of a double click would remove the next step, which has moved under the pointer.
          if (detail > 1) return
          moveFocusTo(currentTarget.parentElement)
          onRemove()
        }}
      >
        <Icon k="x" z={19} />
      </IconButton>
    </div>
  )
}

interface NoteRowProps {
  note: string
  onChange: (note: string) => void
  onRemove: () => void
}

export function NoteRow({ note, onChange, onRemove }: NoteRowProps) {
  return (
    <div className="steps-row">
      <span className="steps-number">
        <StepsIcon z={17} />
      </span>
      <TextArea
        className="stt"
        value={note}
        dataF="note"
        label="Nota final (sin número)"
        placeholder="Explicación técnica (sin número)"
        onChange={onChange}
      />
      <IconButton label="Quitar nota final" onClick={onRemove}>
        <Icon k="x" z={19} />
      </IconButton>
    </div>
  )
}

interface StepsBarProps {
  hasNote: boolean
  onAddStep: () => void
  onAddNote: () => void
}

export function StepsBar({ hasNote, onAddStep, onAddNote }: StepsBarProps) {
  const bar = useRef<HTMLDivElement>(null)
  const addNote = 'Añadir nota final (sin número)'

  /** Focuses the new field before the tap ends: afterwards, a phone would not show its keyboard. */
  function add(change: () => void, fields: string) {
    flushSync(change)
    const rows = bar.current!.previousElementSibling!
    ;[...rows.querySelectorAll<HTMLElement>(fields)].at(-1)?.focus()
  }

  return (
    <div ref={bar} className="steps-bar">
      <Button
        type="button"
        aria-label="+ Añadir paso"
        onClick={() => add(onAddStep, 'textarea:not([data-f=note])')}
      >
        <Icon k="pl" z={19} />
        Añadir paso
      </Button>
      <Button
        type="button"
        className="steps-add-note"
        aria-label={addNote}
        title={hasNote ? 'Ya hay una nota final' : addNote}
        disabled={hasNote}
        onClick={() => add(onAddNote, '[data-f=note]')}
      >
        <StepsIcon z={21} />
      </Button>
    </div>
  )
}

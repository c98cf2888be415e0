import { useLayoutEffect, useRef } from 'react'
import '../../shell/controls/field.css'
import './text-fields.css'
import type { Block } from '../../core/blocks/block.ts'
import { useKeptCaret } from './kept-caret.ts'

interface TextAreaProps {
  value: string
  onChange: (text: string) => void
  /** The accessible name. */
  label: string
  placeholder: string
  /** Which field of the Block it writes. */
  dataF?: string
  className?: string
}

/** A text area that is as high as its text. The corrector corrects what is typed in it. */
export function TextArea({ value, onChange, label, placeholder, dataF, className }: TextAreaProps) {
  const area = useRef<HTMLTextAreaElement>(null)
  const keepCaret = useKeptCaret()
  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another height
  useLayoutEffect(() => growByHand(area.current!), [value])
  return (
    <textarea
      ref={area}
      className={className ?? 'field-input block-text'}
      rows={1}
      value={value}
      aria-label={label}
      placeholder={placeholder}
      data-f={dataF}
      data-corr="1"
      onChange={({ target }) => {
        keepCaret(target, target.selectionStart)
        onChange(target.value)
      }}
    />
  )
}

interface SetupFieldProps {
  b: Block
  onChange: (text: string) => void
  dataF?: string
}

export function SetupField({ b, onChange, dataF = 'setup' }: SetupFieldProps) {
  return (
    <TextArea
      value={b.setup}
      onChange={onChange}
      dataF={dataF}
      label="Disposición inicial"
      placeholder="Cómo se colocan los porteros y los materiales antes de empezar…"
    />
  )
}

/** Fits the height to the text, but only in browsers without `field-sizing`: measuring costs a layout at every keystroke. */
function growByHand(area: HTMLTextAreaElement): (() => void) | undefined {
  if (CSS.supports('field-sizing', 'content')) return
  const grow = () => {
    area.style.height = 'auto'
    if (area.scrollHeight) area.style.height = `${area.scrollHeight + 2 * area.clientTop}px`
  }
  grow()
  window.addEventListener('resize', grow)
  return () => window.removeEventListener('resize', grow)
}

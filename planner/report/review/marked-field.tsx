import { type ReactNode, useRef, useState } from 'react'
import './marked-field.css'
import './marks.css'
import { useKeptCaret } from '../../editing/widgets/kept-caret.ts'
import { classes } from '../../shell/base/classes.ts'
import type { Run } from '../diff/mark-runs.ts'
import { decideMark, type MarkedText, type TextMark } from '../diff/marked-text.ts'
import { MarkPopover } from './mark-popover.tsx'
import { useMarkPopover } from './use-mark-popover.ts'

export interface MarkedTextProps {
  st: MarkedText
  setSt: (st: MarkedText) => void
}

interface MarkedFieldProps extends MarkedTextProps {
  /** The part of `st` that this field shows: the whole text, or one line. */
  runs: readonly Run[]
  className?: string
  /** Without this, the text can't be edited: its marks can only be accepted or rejected. */
  input?: {
    label: string
    placeholder: string
    /** Line breaks become spaces. */
    isLine: boolean
    /** Returns where the caret belongs afterwards, or nothing if the keyboard has to finish composing the word first. */
    onType: (value: string, caret: number, isComposing: boolean) => number | undefined
    onBlur: () => void
  }
}

/** A text area over a layer with the same text, which paints the marks and gives both their height. */
export function MarkedField({ st, setSt, runs, className, input }: MarkedFieldProps) {
  const { pop, cerrar, oir } = useMarkPopover()
  const mark = pop && st.h[pop.index]
  const layer = useRef<HTMLDivElement>(null)
  const keepCaret = useKeptCaret()
  const [unfinished, setUnfinished] = useState<Run[]>()
  const shown = unfinished ?? runs

  function type(area: HTMLTextAreaElement, isComposing = false) {
    const t = input!.isLine ? area.value.replaceAll('\n', ' ') : area.value
    const caret = input!.onType(t, area.selectionStart, isComposing)
    setUnfinished(caret === undefined ? [{ t, c: undefined, markIndex: undefined }] : undefined)
    keepCaret(area, caret ?? area.selectionStart)
    cerrar()
  }

  return (
    <div className={classes('marked-field', className)} {...oir}>
      <div ref={layer} className="marked-layer" aria-hidden="true">
        {shown.map(({ t, c, markIndex }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a run is known by its place alone
          <span key={index} className={c && `mark ${c}`} data-mark={markIndex}>
            {t}
          </span>
        ))}
        {/* Gives an empty last line its height. */}
        {'\u200b'}
      </div>
      {input && (
        <textarea
          rows={1}
          value={shown.map(run => run.t).join('')}
          aria-label={input.label}
          placeholder={input.placeholder}
          data-corr="1"
          onChange={({ target, nativeEvent }) => type(target, (nativeEvent as InputEvent).isComposing)}
          onCompositionEnd={({ currentTarget }) => unfinished && type(currentTarget)}
          onBlur={input.onBlur}
          onScroll={({ currentTarget }) => layer.current!.scrollTo(currentTarget.scrollLeft, 0)}
        />
      )}
      {mark && (
        <MarkPopover
          v={mark.v}
          nota={markNote(mark)}
          estilo={pop.at}
          elegir={decision => {
            setSt(decideMark(st, pop.index, decision))
            cerrar()
          }}
        />
      )}
    </div>
  )
}

/** Says what a decided mark hides: the rejected proposal, or the old text that was replaced. */
function markNote({ od, nw, v }: TextMark): ReactNode {
  if (v === 'no') return nw ? (od ? 'Propuesta: ' : 'No añadido: ') + nw : 'Se proponía quitarlo'
  if (!od) return 'Añadido'
  return (
    <>
      {nw ? 'Antes: ' : 'Quitado: '}
      <s>{od}</s>
    </>
  )
}

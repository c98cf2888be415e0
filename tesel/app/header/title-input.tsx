import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { boardContext } from '../../model/context.ts'
import { markDirty } from '../../model/draft.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { NO_TITLE } from '../library/save-board.ts'

/** The smallest font size, in pixels. */
const MIN_FONT_PX = 14

/** The board's title. While it is edited, the field covers the buttons beside it and takes all the room there is. */
export function TitleInput({ value }: { value: string }) {
  const field = useRef<HTMLInputElement>(null)
  const [left, setLeft] = useState<number>()
  useFitText(field, `${value}|${left}`)
  return (
    <div className="title">
      <input
        ref={field}
        id="title"
        aria-label="Título de la pizarra"
        maxLength={80}
        spellCheck={false}
        autoComplete="off"
        enterKeyHint="done"
        value={value}
        className={left === undefined ? undefined : 'floating'}
        style={{ left }}
        onFocus={event => setLeft(event.currentTarget.offsetLeft)}
        onChange={event => rename(event.target.value)}
        onBlur={() => {
          setLeft(undefined)
          if (!value.trim()) rename(NO_TITLE)
        }}
      />
    </div>
  )
}

function rename(title: string): void {
  if (!boardContext.board) return
  boardContext.board.title = title
  markDirty()
  bumpRev()
}

/**
 * Writes a field's text in the size that its style sets, or smaller if the whole text wouldn't fit. The size is worked out
 * again whenever `looksOfText` or the room for the field changes.
 */
function useFitText(field: RefObject<HTMLInputElement | null>, looksOfText: string): void {
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new text or place needs a new size
  useLayoutEffect(() => fitText(field.current!), [looksOfText])
  useEffect(() => {
    const fit = () => field.current && fitText(field.current)
    const observer = new ResizeObserver(fit)
    observer.observe(field.current!.parentElement!)
    void document.fonts.ready.then(fit)
    return () => observer.disconnect()
  }, [field])
}

/** Measures how wide a text is. */
let pen: CanvasRenderingContext2D | null | undefined

function fitText(field: HTMLInputElement): void {
  pen ??= document.createElement('canvas').getContext('2d')
  if (!pen) return
  field.style.fontSize = ''
  const { fontSize, fontWeight, fontFamily, paddingLeft, paddingRight } = getComputedStyle(field)
  const size = Number.parseFloat(fontSize)
  const room = field.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight) - 2
  pen.font = `${fontWeight} ${size}px ${fontFamily}`
  const wanted = pen.measureText(field.value).width
  if (wanted > room)
    field.style.fontSize = `${Math.max(MIN_FONT_PX, Math.floor((2 * size * room) / wanted) / 2)}px`
}

import { type MouseEvent, type PointerEvent, useEffect, useRef, useState } from 'react'
import { isCoarse, pageZoom } from '../../shell/base/screen.ts'
import { useCloseElsewhere } from './mark-popover.tsx'

/** A mark's index, and where in the field its part under the pointer lies: a mark may span several lines. */
interface Hit {
  readonly index: number
  readonly at: { left: number; top: number; height: number }
}

/** Time for the mouse to get from a mark to its popover. */
const CLOSE_AFTER_MS = 450

/** Finds the mark (a proposed change) that is pointed at or tapped: `pop`. Spread `oir` on the element around the text. */
export function useMarkPopover() {
  const box = useRef<HTMLDivElement>(null)
  const [pop, setPop] = useState<Hit>()
  const closing = useRef<ReturnType<typeof setTimeout>>(undefined)

  function stay() {
    clearTimeout(closing.current)
    closing.current = undefined
  }
  function show(hit: Hit | undefined) {
    stay()
    setPop(hit)
  }
  const cerrar = () => show(undefined)
  function closeSoon({ pointerType }: PointerEvent) {
    if (pop && pointerType !== 'touch') closing.current ??= setTimeout(cerrar, CLOSE_AFTER_MS)
  }
  useEffect(() => () => clearTimeout(closing.current), [])
  useCloseElsewhere(box, !!pop, cerrar)

  const oir = {
    ref: box,
    onPointerMove(event: PointerEvent) {
      if (event.pointerType === 'touch' || event.buttons) return
      if (isInPopover(event)) return stay()
      const hit = hitMark(event, HOVER)
      if (!hit) return closeSoon(event)
      show(hit.index === pop?.index ? pop : hit)
    },
    onPointerLeave: closeSoon,
    // On a touch screen the first tap on a mark only opens its popover, as the keyboard would cover half of the screen. A
    // second tap starts typing.
    onMouseDown(event: MouseEvent) {
      if (!isCoarse() || event.target === document.activeElement) return
      const hit = hitMark(event, TAP)
      if (!hit || hit.index === pop?.index) return
      event.preventDefault()
      endWord()
    },
    onClick(event: MouseEvent) {
      if (!isInPopover(event)) show(hitMark(event, TAP))
    },
  }
  return { pop, cerrar, oir }
}

/** Takes the focus from a text area, so that a phone's keyboard hands over the word that is still being typed. */
export function endWord(): void {
  if (document.activeElement instanceof HTMLTextAreaElement) document.activeElement.blur()
}

/** By how many pixels a pointer may miss a mark: `y` above and below, `placeholder` beside the dash for removed words. */
const HOVER = { placeholder: 6, y: 1 }
const TAP = { placeholder: 12, y: 5 }

/** The text area lies over the painted marks and gets every event, so they are found by their boxes. */
function hitMark({ currentTarget, clientX, clientY }: MouseEvent, slack: typeof TAP): Hit | undefined {
  const pieces = [...currentTarget.querySelectorAll<HTMLElement>('[data-mark]')].flatMap(run =>
    [...run.getClientRects()].map(box => ({ run, box })),
  )
  const within = (dy: number) =>
    pieces.find(({ run, box }) => {
      const dx = run.matches('.m, .mg') ? slack.placeholder : 1
      const isAcross = clientX >= box.left - dx && clientX <= box.right + dx
      return isAcross && clientY >= box.top - dy && clientY <= box.bottom + dy
    })
  // The slack of one line reaches into the next, whose own marks come first.
  const hit = within(0) ?? within(slack.y)
  if (!hit) return undefined
  const field = currentTarget.getBoundingClientRect()
  const { left, top, width, height } = hit.box
  const zoom = pageZoom()
  return {
    index: Number(hit.run.dataset.mark),
    at: {
      left: (left + width / 2 - field.left) / zoom,
      top: (top - field.top) / zoom,
      height: height / zoom,
    },
  }
}

function isInPopover({ target }: MouseEvent): boolean {
  return !!(target as Element).closest('.mark-popover')
}

import { type ReactNode, useEffect, useLayoutEffect, useReducer, useRef, useState } from 'react'
import './block-columns.css'

interface BlockColumnsProps {
  /** The pictures. */
  izq: ReactNode
  txt: ReactNode
  /** The participants, an element of the class `gk`. */
  part: ReactNode
  /** The materials, an element of the class `mats`. */
  mats: ReactNode
  /** A text that changes whenever a column may have become higher or lower. */
  sig: string
}

/** The body of an exercise in up to three columns. The participants go under the materials where these leave room. */
export function BlockColumns({ izq, txt, part, mats, sig }: BlockColumnsProps) {
  const grid = useRef<HTMLDivElement>(null)
  const [resizes, countResize] = useReducer(count => count + 1, 0)
  const [decision, setDecision] = useState({ key: '', isMoved: false })
  const key = `${sig}|${resizes}`
  // A new key first puts the participants back into the text column: that is where they are measured.
  const isMoved = decision.key === key && decision.isMoved

  useLayoutEffect(() => setDecision({ key, isMoved: hasRoomUnderMaterials(grid.current!) }), [key])
  useEffect(() => watchWidth(grid.current!, countResize), [])

  return (
    <div className="cols-box">
      <div ref={grid} className="cols" onLoadCapture={countResize}>
        <div className="cols-pictures">{izq}</div>
        <div className="txt">
          {txt}
          {!isMoved && part}
        </div>
        <div className="cols-side">
          {mats}
          {isMoved && <div className="pmat">{part}</div>}
        </div>
      </div>
    </div>
  )
}

function hasRoomUnderMaterials(grid: HTMLElement): boolean {
  if (!grid.offsetWidth || getComputedStyle(grid).gridTemplateColumns.split(' ').length < 3) return false
  const materials = grid.querySelector(':scope > .cols-side > .mats')?.getBoundingClientRect()
  const participants = grid.querySelector(':scope > .txt > .gk')?.getBoundingClientRect()
  return !!materials && !!participants && materials.bottom <= participants.top
}

function watchWidth(element: HTMLElement, onChange: () => void): () => void {
  let width = element.offsetWidth
  const observer = new ResizeObserver(() => {
    if (Math.abs(element.offsetWidth - width) <= 1) return
    width = element.offsetWidth
    onChange()
  })
  observer.observe(element)
  return () => observer.disconnect()
}

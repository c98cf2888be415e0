import { type ReactNode, useEffect, useRef } from 'react'
import './reorder-list.css'
import { classes } from '../../shell/base/classes.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { reorderByLongPress } from './reorder-drag.ts'

interface ReorderListProps {
  ro: boolean
  onMove: (from: number, to: number) => void
  /** The rows, `<li>` each. */
  children: ReactNode
}

/** A list whose rows are put in order by a long press and a drag. */
export function ReorderList({ ro, onMove, children }: ReorderListProps) {
  const list = useRef<HTMLUListElement>(null)
  const latest = useLatest(onMove)
  useEffect(() => {
    if (!ro) return reorderByLongPress(list.current!, (from, to) => latest.current(from, to))
  }, [ro, latest])
  return (
    <ul ref={list} className={classes('reorder-list', !ro && 'mord')}>
      {children}
    </ul>
  )
}

import { type ReactNode, useState } from 'react'
import type { BlockProps } from '../widgets/block-props.ts'
import { slotAsBlock, slotsOf } from '../widgets/phases.ts'
import { BoardFrame } from './board-frame.tsx'
import { imageRoom } from './budgets.ts'
import { boardTitle, buildBoardPhases, saveOneBoard } from './save-boards.ts'

interface BoardFrameHandle {
  /** Opens the board app on picture `n` of the Block: 0 is its own, 1 that of its first phase. */
  draw(n: number): void
  /** To be rendered; nothing while the board app is closed. */
  readonly frame: ReactNode
}

/**
 * The board app for a Block. Call this in a component that shows all of the Block's pictures: one that shows a single phase
 * may disappear after a save, and the open app with it.
 */
export function useBoardFrame({ b, set, keptAs }: BlockProps, onClosed?: () => void): BoardFrameHandle {
  // `draw(undefined)` closes the board app.
  const [n, draw] = useState<number>()
  const frame = n !== undefined && (
    <BoardFrame
      keptAs={keptAs}
      board={slotsOf(b)[n]?.board?.board ?? null}
      title={boardTitle(b)}
      fases={buildBoardPhases(b, n, set)}
      onSave={(saved, title) => saveOneBoard(b, saved, title, imageRoom(b, n), slotAsBlock(set, b, n))}
      onClose={() => {
        draw(undefined)
        onClosed?.()
      }}
    />
  )
  return { draw, frame }
}

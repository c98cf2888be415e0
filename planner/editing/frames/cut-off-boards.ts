import type { PlannerInit } from '../../../tesel/app/embed/init.ts'
import { listOf, numberOf, recordOf, type StoredRecord, textsOf } from '../../core/base/stored.ts'
import { slotFinder } from '../widgets/phases.ts'
import type { PhaseBridge } from './board-messages.ts'

/**
 * What the board app opens with after its page was killed: the unsaved boards from `work`, where a deleted one has no
 * content, and the exercise's other boards. If another picture has taken an unsaved board's slot since, the board gets a
 * free slot; if there is none, it keeps its own, and the app warns the coach.
 */
export function withCutOff({ list, fotos, max, phases }: PhaseBridge, work: StoredRecord): PlannerInit {
  const isNormal = max < 3
  // A normal exercise always has its second board in slot 1, even if its phases have changed since.
  const slotNow = isNormal ? (n: number) => n : slotFinder(textsOf(work.phases ?? phases), phases)
  const cutOff = listOf(work.fases).map(data => {
    const { n, board, ...more } = recordOf(data)
    return { ...more, n: slotNow(numberOf(n)), board }
  })
  const stored = list.filter(({ board }) => board)
  const overtaken = cutOff.flatMap(({ n, board }) => {
    const now = stored.find(other => other.n === n)
    const isOther = now ? writtenAt(now.board) !== writtenAt(board) : fotos.includes(n)
    return board && isOther ? [n] : []
  })

  const used = [...cutOff, ...stored].map(({ n }) => n).concat(fotos)
  const free: number[] = []
  // A complex exercise may exceed `max`, so it always has a free slot.
  for (let n = 0; free.length < overtaken.length && (n < max || !isNormal); n++)
    if (!used.includes(n)) free.push(n)
  const slotFor = (n: number) => free[overtaken.indexOf(n)] ?? n
  const boards = cutOff.map(entry => ({ ...entry, n: slotFor(entry.n) }))
  const others = stored.filter(({ n }) => !boards.some(board => board.n === n))
  return {
    ...work,
    cur: slotFor(slotNow(numberOf(work.cur))),
    fases: [...boards, ...others],
    // Boards without a free slot will replace another picture. The app warns of that if their slots are in `fotos`.
    fotos: [...fotos, ...overtaken.slice(free.length)],
    unsaved: true,
  }
}

/** When a board was last saved; drawing on it doesn't change that. */
function writtenAt(board: unknown): number {
  return numberOf(recordOf(board).updated)
}

import type { StoredRecord } from '../../core/base/stored.ts'
import { type Block, type BlockPhase, newBlock } from '../../core/blocks/block.ts'

/** Small boards for tests, as the board app stores them. A token's label is also its id. */

type Spot = readonly [x: number, y: number]
type Drawn = StoredRecord & { readonly id: string; readonly x: number; readonly y: number }

let lastId = 0

export function token(kind: string, label: string, x: number, y: number, more: StoredRecord = {}): Drawn {
  return { t: 'tok', id: label || `t${++lastId}`, kind, label, x, y, ...more }
}

export function material(kind: string, x: number, y: number): Drawn {
  return { t: 'mat', id: `m${++lastId}`, kind, x, y }
}

/** Each end is tied to an item, or lies free at a spot. */
export function line(
  kind: string,
  from: Drawn | Spot,
  to: Drawn | Spot,
  more: StoredRecord = {},
): StoredRecord {
  const end = (at: Drawn | Spot, side: number) =>
    'id' in at
      ? { [`x${side}`]: at.x, [`y${side}`]: at.y, [`a${side}`]: { id: at.id, k: 'a' } }
      : { [`x${side}`]: at[0], [`y${side}`]: at[1] }
  return { t: 'line', id: `l${++lastId}`, kind, ...end(from, 1), ...end(to, 2), ...more }
}

export function attached(items: readonly unknown[], view = 'area') {
  return { v: 1, board: { view, items } } as const
}

export function exercise(items: readonly unknown[], more: Partial<Block> = {}): Block {
  return { ...newBlock('principal'), board: attached(items), ...more }
}

export function phase(id: string, items?: readonly unknown[], more: Partial<BlockPhase> = {}): BlockPhase {
  return { id, img: '', text: '', dmode: 'text', ...(items && { board: attached(items) }), ...more }
}

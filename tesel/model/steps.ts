import { isCurvedKind, LINE_KINDS } from './catalog.ts'
import { boardContext, fieldView } from './context.ts'
import { lineControlPoint } from './lines.ts'
import { round2 } from './points.ts'
import { deepClone, makeId } from './records.ts'
import { fixBadgeCorners } from './tokens.ts'
import type { LineItem, LineKind, TokenItem } from './types.ts'

/** Steps: the successive positions of one person are tokens of one group (`pg`), numbered from 1 (`ps`). */

export function stepGroupMembers(group: string): TokenItem[] {
  const members = tokens().filter(({ pg }) => pg === group)
  return members.sort((a, b) => (a.ps ?? 0) - (b.ps ?? 0))
}

/** Closes the gaps that deleted steps leave; a single position is no group any more. */
export function renumberStepGroups(): void {
  for (const group of new Set(tokens().map(({ pg }) => pg))) {
    if (!group) continue
    const members = stepGroupMembers(group)
    members.forEach((token, i) => {
      if (members.length > 1) {
        token.ps = i + 1
        return
      }
      delete token.pg
      delete token.ps
    })
  }
}

/** The lines offered for the way to a new position. */
export function moveArrowKinds({ kind }: TokenItem): LineKind[] {
  return kind === 'gk' ? ['gk', 'dive', 'exit'] : ['run', 'dribble']
}

/**
 * Adds the person's next position beside the last one, with a line of the given kind that leads there.
 * `nextNumber` gives the line's order number, or nothing when lines are not numbered.
 */
export function addTokenStep(
  token: TokenItem,
  kind: LineKind | 'none',
  nextNumber: () => number | undefined,
): TokenItem {
  const { vb, u } = fieldView(boardContext.board?.view)
  if (!token.pg) Object.assign(token, { pg: `p${makeId()}`, ps: 1 })
  const last = stepGroupMembers(token.pg!).at(-1) ?? token
  const { lock, grp, act, ...kept } = deepClone(last)
  const fitsRight = last.x + 4 * u <= vb[0] + vb[2] - 2 * u
  const next: TokenItem = {
    ...kept,
    id: makeId(),
    x: round2(last.x + (fitsRight ? 4 : -4) * u),
    ps: (last.ps ?? 1) + 1,
  }
  if (last.pn) next.pn = Math.min(99, last.pn + 1)

  const items = boardContext.board?.items
  items?.push(next)
  for (const member of stepGroupMembers(next.pg!)) fixBadgeCorners(member, 'step')
  if (kind !== 'none') items?.push(movement(kind, last, next, nextNumber))
  return next
}

/** A line tied to the rims of both positions. */
function movement(
  kind: LineKind,
  from: TokenItem,
  to: TokenItem,
  nextNumber: () => number | undefined,
): LineItem {
  const line: LineItem = {
    id: makeId(),
    t: 'line',
    kind,
    color: LINE_KINDS[kind].c,
    x1: from.x,
    y1: from.y,
    x2: to.x,
    y2: to.y,
    a1: { id: from.id, k: 'a' },
    a2: { id: to.id, k: 'a' },
  }
  if (isCurvedKind(kind)) {
    const { x, y } = lineControlPoint(line)
    Object.assign(line, { cx: round2(x), cy: round2(y) })
  }
  const n = kind === 'plain' ? undefined : nextNumber()
  return n ? { ...line, n } : line
}

function tokens(): TokenItem[] {
  return (boardContext.board?.items ?? []).filter(item => item.t === 'tok')
}

import { isCurvedKind, lineKindInfo, tokenKindInfo } from '../../model/catalog.ts'
import { endPoints, hasControlOnPath, lineControlPoint } from '../../model/lines.ts'
import { lerpPoint, round2 } from '../../model/points.ts'
import { stepGroupMembers } from '../../model/steps.ts'
import type { LineItem, LineKind, TokenItem, TokenKind } from '../../model/types.ts'
import { nextRoleLabel, nextTokenNumber } from './numbering.ts'

/** Changes the kind of a person or an arrow, with the colour, number, role or curve that belongs to the kind. */

export function changeTokenKind(token: TokenItem, kind: TokenKind): void {
  const before = token.kind
  // Another position of the same person that already has the new kind: its number and role are taken over.
  const same = token.pg ? stepGroupMembers(token.pg).find(step => step !== token && step.kind === kind) : null
  token.kind = kind
  token.color = tokenKindInfo(kind).c
  if (kind === 'co') token.num = 'E'
  else if (before === 'co' && token.num === 'E') token.num = same?.num ?? nextTokenNumber(kind)
  if (kind === 'gk' && !token.label) token.label = same?.label || nextRoleLabel('P')
  // Removes a label that only a goalkeeper gets automatically.
  if (before === 'gk' && kind !== 'gk' && /^(POR|P\d+)$/.test(token.label ?? '')) token.label = ''
}

export function changeLineKind(line: LineItem, kind: LineKind): void {
  const before = line.kind
  line.kind = kind
  if (kind !== 'gk') delete line.fin
  if (line.color === lineKindInfo(before).c) line.color = lineKindInfo(kind).c
  // In `cx` and `cy`, bounces and deflections have a point of the path, but curves a control point beside it.
  if (hasControlOnPath(before) || hasControlOnPath(kind)) straighten(line)
  else if (isCurvedKind(kind) && !isCurvedKind(before) && line.cx === undefined && !line.pts?.length)
    curve(line)
}

/** Whether the user can bend a line. Dimension lines stay straight, and a shot cone decides where its shot goes. */
export function isBendable({ kind, cn }: LineItem): boolean {
  return kind !== 'dim' && !cn
}

function straighten(line: LineItem): void {
  delete line.cx
  delete line.cy
  delete line.pts
}

/** Stores the curve that the line's kind has by default. A line of a pair bows away from the other one. */
export function curve(line: LineItem): void {
  const { x, y } = lineControlPoint(line)
  const mirrored = (line.off ?? 0) > 0
  line.cx = round2(mirrored ? line.x1 + line.x2 - x : x)
  line.cy = round2(mirrored ? line.y1 + line.y2 - y : y)
}

/** Makes a line straight. If its kind is curved, that takes a control point midway between the ends. */
export function makeStraight(line: LineItem): void {
  straighten(line)
  if (!isCurvedKind(line.kind)) return
  const [start, end] = endPoints(line)
  const middle = lerpPoint(start, end, 0.5)
  Object.assign(line, { cx: round2(middle.x), cy: round2(middle.y) })
}

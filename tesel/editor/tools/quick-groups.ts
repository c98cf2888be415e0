import { clamp } from '../../../common/clamp.ts'
import { boardContext, fieldView } from '../../model/context.ts'
import { materialInfo } from '../../model/materials.ts'
import { pointDistance, round2 } from '../../model/points.ts'
import { makeId } from '../../model/records.ts'
import { renderBoard } from '../../model/render-board.ts'
import { session } from '../../model/session.ts'
import type { BoardItem, MaterialItem, Point, TokenItem } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { pushUndo } from '../../model/undo.ts'
import { type DrawnEnd, newLine } from '../items/create.ts'
import type { GroupLine, GroupMaterial, GroupToken } from '../items/formations.ts'
import { newToken } from '../items/new-token.ts'
import { nextAutoNumber } from '../items/numbering.ts'
import { selectItems } from '../items/selection.ts'
import { quickGroup } from './tool-catalog.ts'

/** Puts a whole formation on the board, as one group: at its own place on the pitch, or around the tap. */
export function placeQuickGroup(key: string, tap: Point): void {
  const formation = quickGroup(key)
  const { board } = boardContext
  if (!formation || !board) return
  const origin = formation.abs && board.view !== 'libre' ? { x: 0, y: 0 } : tap
  const place = ({ x, y }: Point) => insideView(board.view, { x: origin.x + x, y: origin.y + y })
  const grp = `g${makeId()}`
  const add = <T extends BoardItem>(item: T): T => {
    // Each is added at once, since the next one's number depends on it.
    board.items.push({ ...item, grp })
    return item
  }

  pushUndo()
  const members = formation.items.map(member => {
    const wanted = newMember(member, place(member))
    // Most formations have a goalkeeper on the line: one who stands there already is used instead of a second one.
    const isThere = (item: BoardItem): item is Member => item.grp !== grp && isSame(item, wanted)
    return (wanted.kind === 'gk' && board.items.find(isThere)) || add(wanted)
  })
  for (const line of formation.lines ?? []) add(newGroupLine(line, members, place))
  session.tool = 'select'
  selectItems(board.items.filter(item => item.grp === grp).map(({ id }) => id))
  renderBoard()
  showToast(`${formation.n}: arrástralo para moverlo todo junto`)
}

type Member = TokenItem | MaterialItem

function isSame(item: BoardItem, member: Member): boolean {
  return item.t === member.t && item.kind === member.kind && pointDistance(item as Member, member) < 1
}

function newMember(member: GroupToken | GroupMaterial, at: Point): Member {
  if ('k' in member) {
    const { k, n, b, rot } = member
    const token = newToken(k, at, () => (rot === undefined ? {} : { rot }))
    return { ...token, ...(n !== undefined && { num: n }), ...(b && { ball: true }) }
  }
  const { m: kind, rot = 0 } = member
  return { id: makeId(), t: 'mat', kind, ...at, rot, s: 1, color: materialInfo(kind)!.c }
}

function newGroupLine({ k, from, to }: GroupLine, members: readonly Member[], place: (p: Point) => Point) {
  const tied = ({ id, x, y }: Member): DrawnEnd => ({ at: { x, y }, anchor: { id, k: 'a', x, y } })
  const end = typeof to === 'number' ? tied(members[to]!) : { at: place(to), anchor: null }
  const n = nextAutoNumber()
  return newLine(k, tied(members[from]!), end, n ? { n } : {})
}

function insideView(view: string, { x, y }: Point): Point {
  const [left, top, width, height] = fieldView(view).vb
  return {
    x: round2(clamp(x, left + 1.2, left + width - 1.2)),
    y: round2(clamp(y, top + 1.2, top + height - 1.2)),
  }
}

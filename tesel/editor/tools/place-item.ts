import type { TokenPresetKey } from '../../model/catalog.ts'
import { boardContext } from '../../model/context.ts'
import { materialInfo, STANDING_BASE_OFFSETS } from '../../model/materials.ts'
import { round2 } from '../../model/points.ts'
import { lookUp, makeId } from '../../model/records.ts'
import type { MaterialItem, MaterialKind, Point, TextItem, TokenItem, TokenKind } from '../../model/types.ts'
import { pushUndo } from '../../model/undo.ts'
import { newToken } from '../items/new-token.ts'
import { nextTokenNumber } from '../items/numbering.ts'
import { placeQuickGroup } from './quick-groups.ts'
import { toolInfo } from './tool-catalog.ts'

type Placed = TokenItem | MaterialItem | TextItem

/** Places a tool's item on the board and returns it. A formation is placed too, but returns nothing. */
export function placeItem(tool: string, at: Point): Placed | undefined {
  const { t, k } = toolInfo(tool)
  if (t === 'grp') placeQuickGroup(k, at)
  const item = newItem(t, k, { x: round2(at.x), y: round2(at.y) })
  if (!item) return
  pushUndo()
  boardContext.board?.items.push(item)
  return item
}

function newItem(t: string, k: string, at: Point): Placed | undefined {
  if (t === 'tok')
    return newToken(k as TokenKind | TokenPresetKey, at, kind =>
      // A thrower ("aux") has a ball but no number: throwers are told apart by their labels.
      kind === 'aux' ? { ball: true } : { num: nextTokenNumber(kind) },
    )
  if (t === 'mat') return newMaterial(k as MaterialKind, at)
  if (t === 'text') return { id: makeId(), t, ...at, rot: 0, s: 1, text: 'Texto', color: 'auto' }
  return
}

function newMaterial(kind: MaterialKind, at: Point): MaterialItem {
  const item: MaterialItem = {
    id: makeId(),
    t: 'mat',
    kind,
    ...at,
    rot: 0,
    s: 1,
    color: materialInfo(kind)!.c,
  }
  return lookUp(STANDING_BASE_OFFSETS, kind) ? { ...item, bz: 1 } : item
}

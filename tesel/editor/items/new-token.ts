import { TOKEN_KINDS, TOKEN_PRESETS, type TokenPresetKey } from '../../model/catalog.ts'
import { round2 } from '../../model/points.ts'
import { lookUp, makeId } from '../../model/records.ts'
import type { Point, TokenItem, TokenKind } from '../../model/types.ts'
import { nextRoleLabel } from './numbering.ts'

/** A new person of a kind, or of one of the palette's presets. A preset's values win over the caller's `own`. */
export function newToken(
  key: TokenKind | TokenPresetKey,
  at: Point,
  own: (kind: TokenKind) => Partial<TokenItem>,
): TokenItem {
  const preset = lookUp(TOKEN_PRESETS, key)
  const kind = preset?.kind ?? (key as TokenKind)
  const { c: color, label, rot } = TOKEN_KINDS[kind]
  const prefix = LABEL_PREFIXES.get(key)
  return {
    id: makeId(),
    t: 'tok',
    kind,
    x: round2(at.x),
    y: round2(at.y),
    num: '',
    label,
    color,
    rot,
    s: 1,
    ...own(kind),
    ...preset?.set,
    ...(prefix && { label: nextRoleLabel(prefix) }),
  }
}

/** What the role labels of goalkeepers and throwers begin with. */
const LABEL_PREFIXES: ReadonlyMap<string, string> = new Map([
  ['gk', 'P'],
  ['gkw', 'PE'],
  ['gkr', 'RIV'],
  ['gka', 'AUX'],
  ['aux', 'L'],
])

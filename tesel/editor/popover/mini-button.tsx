import { type Markup, svg } from '../../../common/markup.ts'
import { lineKindInfo, THEMES, tokenKindInfo } from '../../model/catalog.ts'
import { findItem } from '../../model/context.ts'
import { colorLuminance, resolveAutoColor } from '../../model/item-colours.ts'
import { legendLineIconSvg } from '../../model/legend.ts'
import { materialInfo, pictureBox } from '../../model/materials.ts'
import { session } from '../../model/session.ts'
import type { BoardItem, LineKind, TokenItem } from '../../model/types.ts'
import { InlineSvg } from '../controls/inline-svg.tsx'
import { paletteIconSvg } from '../tools/palette-icons.ts'
import { togglePopoverMini } from './popover-state.ts'

/** The folded popover: what is selected, and the way to its settings. */
export function PopoverMiniButton() {
  const { n, ic } = popoverMiniLabel()
  return (
    <button
      type="button"
      className="open icons"
      title="Abrir los ajustes de lo seleccionado"
      aria-label={`Abrir los ajustes de ${n}`}
      onClick={() => togglePopoverMini(null)}
    >
      {ic && <InlineSvg html={ic} />}
      {n}
    </button>
  )
}

function popoverMiniLabel(): { n: string; ic?: Markup } {
  if (session.multi.length) return { n: `${session.multi.length} elementos` }
  const item = findItem(session.sel ?? undefined)
  return item ? { n: itemName(item), ic: itemPicture(item) } : { n: '' }
}

/** The item's own name, or else that of its kind. */
function itemName(item: BoardItem): string {
  if (item.t === 'tok') return item.label?.trim() || kindName(item)
  return (item.t === 'zone' && item.name?.trim()) || kindName(item)
}

/** The name of an item's kind. */
export function kindName(item: BoardItem): string {
  switch (item.t) {
    case 'tok':
      return tokenKindInfo(item.kind).n
    case 'mat':
      return materialInfo(item.kind)?.n ?? 'Material'
    case 'line':
      return lineKindInfo(item.kind).n
    case 'zone':
      return 'Zona'
    case 'cone':
      return 'Cono de tiro'
    case 'meas':
      return item.kind === 'area' ? 'Área' : 'Diámetro'
    default:
      return 'Texto'
  }
}

function itemPicture(item: BoardItem): Markup | undefined {
  if (item.t === 'tok') return tokenDisc(item, 22)
  if (item.t === 'line')
    return item.kind === 'dim'
      ? paletteIconSvg('line:dim')
      : lineSample(legendLineIconSvg(item.kind as LineKind, THEMES.dark))
  const material = item.t === 'mat' && materialInfo(item.kind)
  if (!material) return
  const colour = resolveAutoColor(item.color, THEMES.dark)
  return svg`<svg width="22" height="22" viewBox="${pictureBox(item.kind).join(' ')}">${material.d(colour)}</svg>`
}

/** A line as menus show it, 34 by 14. */
export function lineSample(drawing: Markup): Markup {
  return svg`<svg width="34" height="14" viewBox="-3 -1.1 6 2.2">${drawing}</svg>`
}

/** A token's colour and number. */
export function tokenDisc({ color, num = '' }: TokenItem, size: number): Markup {
  const fill = resolveAutoColor(color, THEMES.dark)
  const ink = colorLuminance(fill) > 0.55 ? '#14261B' : '#FFFFFF'
  return svg`<svg width="${size}" height="${size}" viewBox="0 0 22 22"><circle cx="11" cy="11" r="10" fill="${fill}" stroke="rgba(0,0,0,.35)"/><text x="11" y="15" text-anchor="middle" font-size="11" font-weight="700" fill="${ink}">${[...String(num)].slice(0, 2).join('')}</text></svg>`
}

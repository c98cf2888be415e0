import { svg } from '../../common/markup.ts'
import type { ContactSheet } from '../../scripts/contact-sheet.ts'
import { THEMES } from './catalog.ts'
import { resolveColor } from './item-colours.ts'
import { MATERIALS } from './materials.ts'

/** Half the side of each drawing's square window; 1.15 for the other materials. */
const REACH: Record<string, number> = { goal: 4.3, ladder: 2, cannon: 1.3, cuerda: 1.3, wall: 1.3 }

const theme = THEMES.dark

export default {
  title: 'Material de la pizarra',
  columns: 6,
  cell: [190, 190],
  background: '#0b1a11',
  ink: '#f1f5f1',
  drawings: Object.entries(MATERIALS).map(([kind, material]) => {
    const r = REACH[kind] ?? 1.15
    return {
      name: `${material.n} (${kind})`,
      drawing: svg`<svg viewBox="${-r} ${-r} ${2 * r} ${2 * r}"><rect x="${-r}" y="${-r}" width="${2 * r}" height="${2 * r}" rx="${r * 0.08}" fill="${theme.grassA}"/>${grid(r, kind === 'goal' ? 1 : 0.5)}${material.d(resolveColor(material.c, theme))}</svg>`,
    }
  }),
} satisfies ContactSheet

function grid(reach: number, step: number) {
  const lines: string[] = []
  for (let at = -Math.floor(reach / step) * step; at <= reach; at += step)
    lines.push(`M${at} ${-reach}V${reach}M${-reach} ${at}H${reach}`)
  return svg`<path d="${lines.join('')}" stroke="#ffffff" stroke-opacity=".14" stroke-width="${reach * 0.008}"/>`
}

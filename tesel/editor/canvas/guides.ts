import { svg } from '../../../common/markup.ts'
import { path } from '../../model/path-data.ts'
import type { Snapped } from '../../model/snap.ts'
import { paintLayer } from './stage-layers.ts'
import { stageArea } from './viewport.ts'

const ALIGNED = '#F2C230'
const QUARTER = '#4FD8FF'

/** Lines through a moved point: yellow if it lines up with an item or the field's middle, blue at a quarter of the field. */
export function renderGuides({ x, y, ax, ay, qx, qy }: Snapped, px: number): void {
  const { left, top, right, bottom } = stageArea()
  const guide = (d: string, aligned: boolean, quarter: boolean) =>
    aligned || quarter
      ? svg`<path d="${d}" stroke="${aligned ? ALIGNED : QUARTER}" stroke-width="${1.6 * px}"/>`
      : svg`<path d="${d}" stroke="#FFFFFF" stroke-opacity=".45" stroke-width="${px}" stroke-dasharray="${6 * px} ${5 * px}"/>`
  paintLayer(
    'gTemp',
    svg`<g pointer-events="none">${guide(path`M${x} ${top}V${bottom}`, ax, qx)}${guide(path`M${left} ${y}H${right}`, ay, qy)}</g>`,
  )
}

import { svg } from '../../common/markup.ts'
import type { Colours } from './colours.ts'
import type { EquipmentEntry, EquipmentView, Surface } from './equipment.ts'
import { MATERIALS } from './materials.ts'
import { crate, fitball, hurdleFront, hurdleSide, mat, pad, step } from './scenes.ts'
import { disc, line, stroke } from './shapes.ts'

/** Equipment that only older sheets contain: the tool panel now offers scenes instead. */
export const OLD_EQUIPMENT: readonly (readonly [key: string, entry: EquipmentEntry])[] = [
  // The bar's name in older sheets.
  ['disco', { ...new Map(MATERIALS).get('barra')!, hide: true }],
  old(
    'banco',
    'Banco',
    seen(60, 44, [-60, -5, 60, -5], c => bench(c, 53)),
    seen(30, 44, [-18, -5, 18, -5], c => bench(c, 11)),
  ),
  old(
    'cajon',
    'Cajón',
    seen(42, 0, [-35, -50, 35, -50], c => crate(c, 35, 50)),
  ),
  old(
    'step',
    'Step',
    seen(40, 0, [-40, -14, 40, -14], c => step(c, 40, 14)),
  ),
  old(
    'fitball',
    'Fitball',
    seen(32, 0, [-14, -60, 14, -60], c => fitball(c, 30)),
  ),
  old(
    'valla',
    'Valla',
    seen(20, 0, [-3, -35, 3, -35], c => hurdleSide(c, 0, 35)),
    seen(30, 0, [-25, -35, 25, -35], c => hurdleFront(c, 35)),
  ),
  old(
    'barrafija',
    'Barra fija',
    seen(10, 5, [-6, 0, 6, 0, 1], c => disc([0, 0], 5, c.A)),
    seen(70, 3, [-70, 0, 70, 0, 1], c => line([-67, 0], [67, 0], c.A, 6)),
  ),
  old(
    'esterilla',
    'Esterilla',
    seen(90, 3, [-90, -3, 90, -3], c => svg`<g transform="translate(0 2)">${mat(c, 90)}</g>`),
    seen(40, 3, [-36, -3, 36, -3], c => svg`<g transform="translate(0 2)">${mat(c, 36)}</g>`),
  ),
]

function old(key: string, n: string, s: EquipmentView, f?: EquipmentView): readonly [string, EquipmentEntry] {
  return [key, { n, hide: true, back: true, s, ...(f && { f }) }]
}

function seen(
  r: number,
  bot: number,
  top: Surface,
  paint: (c: Colours) => ReturnType<EquipmentView['d']>,
): EquipmentView {
  return { r, bot, top: [top], d: paint }
}

/** A bench whose pad lies around the origin. */
function bench(c: Colours, half: number) {
  const leg = half * 0.7
  return svg`${stroke(`M${-leg} 4V41M${leg} 4V41M${-leg - 6} 41.5H${6 - leg}M${leg - 6} 41.5H${leg + 6}`, c.G, 5)}
${pad(c, [-half, 1.5], [half, 1.5])}`
}

import { svg } from '../../common/markup.ts'
import type { ContactSheet } from '../../scripts/contact-sheet.ts'
import { THEMES } from './catalog.ts'
import { polylinePathD } from './path-data.ts'
import { encodePoints, rectCorners } from './polyline.ts'
import { renderSketchSvg } from './sketch.ts'
import type { SketchStroke } from './types.ts'

/** Every tool of the free-hand layer in its three thicknesses, on grass and on paper. */

const wave = encodePoints(
  Array.from({ length: 40 }, (_, i) => ({ x: 0.8 + i / 4, y: 2 + Math.sin(i / 4) * (1 + i / 60) })),
)
const box = [1.5, 0.8, 9, 3.4]
const area = `${polylinePathD(rectCorners({ x: 1.5, y: 0.8 }, { x: 9, y: 3.4 }))}Z`

const strokes: [string, Partial<SketchStroke>][] = [
  ['bolígrafo', { t: 'pen', p: wave }],
  ['bolígrafo con punta', { t: 'pen', p: wave, h: 1 }],
  ['rotulador', { t: 'mk', p: wave }],
  ['línea', { t: 'ln', p: [1, 3.4, 10, 0.8] }],
  ['flecha', { t: 'ln', p: [1, 3.4, 10, 0.8], h: 1 }],
  ['rectángulo', { t: 're', p: box }],
  ['círculo', { t: 'ci', p: [5.5, 2, 5.5, 0.5] }],
  ['texto', { t: 'tx', x: 5.5, y: 2, s: '¡Ojo!' }],
  ['relleno', { t: 'fl', d: area }],
]

const sheet: ContactSheet = {
  title: 'Dibujo a mano alzada',
  cell: [200, 72],
  columns: 6,
  background: '#0b1a11',
  ink: '#f1f5f1',
  drawings: strokes.flatMap(([name, stroke]) =>
    [THEMES.dark, THEMES.light].flatMap(theme =>
      ([1, 2, 3] as const).map(w => {
        const drawn = { id: 's', c: w === 2 ? '#FF5A4E' : 'auto', w, ...stroke } as SketchStroke
        return {
          name: `${name} ${w}`,
          drawing: svg`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 11.6 4.2"><rect width="11.6" height="4.2" rx=".4" fill="${theme.grassA}"/>${renderSketchSvg({ v: 1, s: [drawn] }, theme, 1)}</svg>`,
        }
      }),
    ),
  ),
}
export default sheet

import type { ContactSheet } from '../../scripts/contact-sheet.ts'
import { SCENES } from '../engine/catalogue.ts'
import { addScene } from '../engine/scene-pose.ts'
import { blank, type FigureSheet, sample } from '../engine/sheet.ts'
import { exportSvg, type FigureExportSettings } from './export-card.ts'

const SETTINGS: FigureExportSettings = {
  fr: 'sup',
  ar: '1:1',
  bg: 'w',
  floor: true,
  grid: false,
  dots: false,
}
const squat: FigureSheet = {
  ...sample(),
  texts: [{ id: 't', s: 'Baja en 3 s', x: 300, y: 230 }],
  arcs: [{ id: 'a', g: 'rodilla', s: 'D', m: '' }],
  trails: ['manoD'],
}
const jump = structuredClone(squat)
for (const point of Object.values(jump.frames.fin!)) point[1] -= 60
const field = blank()
addScene(field, field.frames.ini, 'campo', SCENES[1]!.list[1]!, false)

const cards: [string, FigureSheet, Partial<FigureExportSettings>][] = [
  ['Superpuestas', squat, {}],
  ['3:4, crema, cuadrícula y puntos', squat, { ar: '3:4', bg: 't', grid: true, dots: true }],
  ['4:3, las dos', { ...jump, nombre: 'Sentadilla con salto y dos kettlebells' }, { ar: '4:3', fr: 'both' }],
  ['Campo, sin nombre', field, { fr: 'ini' }],
  ['Para Norba', squat, { plain: true }],
]

/** The pictures that the editor exports. */
export default {
  title: 'Imágenes exportadas',
  cell: [360, 480],
  columns: 3,
  drawings: cards.map(([name, sheet, more]) => ({
    name,
    // Each card is an image of its own: in one document, the ids that they share would clash.
    drawing: `<img style="width:100%" src="data:image/svg+xml,${encodeURIComponent(exportSvg(sheet, { ...SETTINGS, ...more }, 720).svg.text)}">`,
  })),
} satisfies ContactSheet

import type { ContactSheet } from '../../scripts/contact-sheet.ts'
import { FIXED, GHOST, PAGE } from './colours.ts'
import { contactCell } from './contact-cell.ts'
import { fig } from './figure-svg.ts'
import { posesFor, preset } from './presets.ts'
import { line } from './shapes.ts'
import { mirrorPose, VIEWN, type View } from './skeleton.ts'

const BOX = [60, -42, 280, 324] as const
const ground = line([70, 270], [330, 270], 'var(--groundline)', 2)

/** The postures of the tool panel from every view, and the colours that the figure is painted in. */
export default {
  title: 'Maniquí',
  cell: [150, 174],
  columns: 9,
  drawings: [
    ...(Object.keys(VIEWN) as View[]).flatMap(view =>
      posesFor(view).map(({ id, n }) => ({
        name: `${n} · ${VIEWN[view].toLowerCase()}`,
        drawing: contactCell(BOX, [ground, fig(preset(id, view), view, 1, PAGE)]),
      })),
    ),
    ...(
      [
        ['Oscuro', PAGE, 'dark'],
        ['Exportar', FIXED, 'light'],
        ['La otra postura', GHOST, 'light'],
      ] as const
    ).map(([name, colours, theme]) => ({
      name,
      drawing: contactCell(BOX, [ground, fig(preset('zancada', 'lado'), 'lado', 1, colours)], { theme }),
    })),
    {
      name: 'Mirando a la izquierda',
      drawing: contactCell(BOX, [
        ground,
        fig(mirrorPose(preset('sentadilla', 'lado'), false), 'lado', -1, PAGE),
      ]),
    },
  ],
} satisfies ContactSheet

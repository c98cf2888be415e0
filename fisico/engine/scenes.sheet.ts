import type { ContactSheet } from '../../scripts/contact-sheet.ts'
import { SCENES } from './catalogue.ts'
import { PAGE } from './colours.ts'
import { contactCell } from './contact-cell.ts'
import { bbox } from './framing.ts'
import { addScene } from './scene-pose.ts'
import { scene } from './scene-svg.ts'
import { box, line } from './shapes.ts'
import { blank } from './sheet.ts'

/** Every scene of the tool panel with the mannequin as it is placed, from the side and from the front. */
export default {
  title: 'Escenas',
  cell: [230, 230],
  columns: 6,
  drawings: (['lado', 'frente'] as const).flatMap(view =>
    SCENES.flatMap(({ g, list }) =>
      list.map((choice, i) => {
        const sheet = blank(view)
        const item = addScene(sheet, sheet.frames.ini, g, choice, false)
        if (choice.t === 'e_banco' && view === 'frente') item.p = { ang: 60 }
        const [x, , w, h] = bbox(sheet, sheet.frames.ini)
        const side = Math.max(w, h + 20, 330)
        const [ground, edge] =
          g === 'campo' ? ['var(--grass)', 'var(--grassline)'] : ['var(--ground)', 'var(--groundline)']
        return {
          name: `${choice.n} · ${view}`,
          drawing: contactCell(
            [x + w / 2 - side / 2, 294 - side, side, side],
            [
              box(-400, 270, 1200, 100, 0, ground!),
              line([-400, 270], [800, 270], edge!, 3),
              scene(sheet, sheet.frames.ini, PAGE, null, `arrow-${view}-${g}-${i}`),
            ],
            { theme: i % 5 === 3 ? 'dark' : 'light' },
          ),
        }
      }),
    ),
  ),
} satisfies ContactSheet

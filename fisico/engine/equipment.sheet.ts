import type { ContactSheet } from '../../scripts/contact-sheet.ts'
import { GHOST, PAGE } from './colours.ts'
import { contactCell } from './contact-cell.ts'
import type { EquipmentView } from './equipment.ts'
import { MATERIALS } from './materials.ts'
import { OLD_EQUIPMENT } from './old-equipment.ts'

/**
 * Every loose material from the side and the front, on the light and the dark stage. In place of a missing front view: the
 * side view in the grey of the pose that isn't being edited.
 */
export default {
  title: 'Equipo del maniquí · cuadrícula de 10 unidades (20 en las piezas largas)',
  cell: [150, 110],
  columns: 10,
  drawings: [...MATERIALS, ...OLD_EQUIPMENT.filter(([key]) => key !== 'disco')].flatMap(([key, entry]) => {
    const item = { id: '', t: key, x: 0, y: 0 }
    return [entry.s, entry.f ?? entry.s].flatMap((view, i) => {
      const [x, y, w, h] = boxOf(view)
      const grid = Math.max(w, h) > 100 ? 20 : 10
      const cell = (colours: typeof PAGE, theme: 'light' | 'dark', dots = grid) =>
        contactCell([x, y, w, h], view.d(colours, item), { theme, grid: dots })
      const name = `${entry.n} · ${i ? 'frente' : 'lado'}`
      return i && !entry.f
        ? [{ name: `${entry.n} · gris`, drawing: cell(GHOST, 'light', 0) }]
        : [
            { name, drawing: cell(PAGE, 'light') },
            { name, drawing: cell(PAGE, 'dark', 0) },
          ]
    })
  }),
} satisfies ContactSheet

/** What a material's tile in the tool panel shows. Older kinds have no tile: they are shown around their origin. */
function boxOf({ vb, r }: EquipmentView): [number, number, number, number] {
  if (vb) return vb.split(' ').map(Number) as [number, number, number, number]
  const half = Math.max(typeof r === 'number' ? r + 6 : 0, 66)
  return [-half, -half, 2 * half, 2 * half]
}

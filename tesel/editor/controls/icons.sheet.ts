import type { ContactSheet } from '../../../scripts/contact-sheet.ts'
import { ICON_SET, iconSvg, UI_ICONS } from './icons.ts'

export default {
  title: 'Iconos de la pizarra',
  drawings: [
    ...Object.entries(UI_ICONS).map(([name, drawing]) => ({ name: `UI ${name}`, drawing })),
    ...Object.keys(ICON_SET).map(name => ({ name, drawing: iconSvg(name) })),
  ],
  cell: [72, 72],
  columns: 16,
  background: '#0f2216',
  ink: '#f1f5f1',
} satisfies ContactSheet

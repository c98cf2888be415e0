import type { ContactSheet } from '../../scripts/contact-sheet.ts'
import { ICONS, type IconName, icon } from './icons.ts'

export default {
  title: 'Iconos del editor físico',
  drawings: Object.keys(ICONS).map(name => ({ name, drawing: icon(name as IconName) })),
  cell: [72, 72],
  columns: 12,
} satisfies ContactSheet

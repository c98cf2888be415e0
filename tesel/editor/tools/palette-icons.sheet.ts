import type { ContactSheet } from '../../../scripts/contact-sheet.ts'
import { paletteIconSvg } from './palette-icons.ts'
import { HINT_ICONS } from './placement-hints.ts'
import { searchTools, toolInfo } from './tool-catalog.ts'

export default {
  title: 'Paleta de la pizarra',
  drawings: [
    ...searchTools('').map(key => ({ name: toolInfo(key).n, drawing: paletteIconSvg(key) })),
    ...Object.entries(HINT_ICONS).map(([name, drawing]) => ({ name, drawing })),
  ],
  cell: [110, 60],
  columns: 12,
  background: '#173022',
  ink: '#f1f5f1',
} satisfies ContactSheet

import type { ContactSheet } from '../../scripts/contact-sheet.ts'
import { preAll } from './predefined.ts'

/** The cards of the predefined exercises: would a goalkeeper do the right thing from the picture alone? */
export default {
  title: 'Predeterminadas',
  cell: [220, 200],
  columns: 8,
  background: '#ffffff',
  drawings: preAll().map(({ i, P, svg }) => ({ name: `${i + 1}. ${P.n}`, drawing: svg })),
} satisfies ContactSheet

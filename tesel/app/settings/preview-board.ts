import type { Board } from '../../model/types.ts'
import { GREEN, line, material, ORANGE, RED, token, WHITE, YELLOW, zone } from '../library/sample-items.ts'

/** The board on which the coach sees what the export settings do. It has a bit of everything, and a hidden rival. */
export const previewBoard: Board = {
  id: 'vista-previa',
  title: 'Blocaje frontal tras pase',
  view: 'area',
  legend: true,
  hidden: ['rv'],
  created: 1,
  updated: 1,
  items: [
    zone('rect', 0, 3.2, 9, 4.4, 0, YELLOW),
    material('pole', -3.66, 3.6, YELLOW),
    material('pole', 3.66, 3.6, YELLOW),
    material('cone', -8, 15.2, ORANGE),
    material('cone', 8, 15.2, ORANGE),
    material('ball', -9.6, 13, WHITE),
    line('pass', [-8, 13.3], [-1.3, 16.2]),
    line('shot', [0, 15.6], [0, 4.6], '#FF6B5B'),
    line('gk', [-2.6, 1.6], [-0.3, 2.9], YELLOW),
    line('run', [8, 12.4], [4.6, 7.6]),
    line('dim', [-4.5, 8.4], [4.5, 8.4]),
    token('gk', -2.8, 1.4, 60, YELLOW, 1, 'POR'),
    token('aux', -8, 13, 20, GREEN, '', 'AUX 1'),
    token('aux', 8, 13, -160, GREEN, '', 'AUX 2'),
    token('rv', 4.2, 10.6, -120, RED, '', 'RIV'),
  ].map((item, i) => ({ ...item, id: `vp${i + 1}` })),
}

import type { Board } from '../../model/types.ts'
import { examplesFolderId } from './folders.ts'
import {
  BLACK,
  GREEN,
  GREY,
  line,
  material,
  ORANGE,
  RED,
  text,
  token,
  WHITE,
  YELLOW,
  zone,
} from './sample-items.ts'

/** The boards that a coach finds on a new device. The last one is the most recent. */
export function sampleBoards(): Board[] {
  const now = Date.now()
  return [frontalCatch(), lateralCross(), bouncingBall()].map((sample, i) => {
    const made = now - (3 - i) * 100_000
    return {
      ...sample,
      view: 'area',
      legend: true,
      example: true,
      folder: examplesFolderId,
      created: made,
      updated: made,
    }
  })
}

type Sample = Pick<Board, 'id' | 'title' | 'items'>

function frontalCatch(): Sample {
  return {
    id: 'ej-blocaje',
    title: 'Blocaje frontal tras pase del auxiliar',
    items: [
      zone('rect', 0, 3.2, 9, 4.4, 0, YELLOW),
      material('pole', -3.66, 3.6, YELLOW),
      material('pole', 3.66, 3.6, YELLOW),
      material('cone', -8, 15.2, ORANGE),
      material('cone', 8, 15.2, ORANGE),
      material('ball', -10.4, 13, WHITE),
      material('ball', 10.4, 13, WHITE),
      line('pass', [-8, 13.3], [-1.3, 16.2]),
      line('shot', [0, 15.6], [0, 4.6], '#FF6B5B'),
      line('gk', [-2.6, 1.6], [-0.3, 2.9], YELLOW),
      line('run', [8, 12.4], [4.6, 7.6]),
      token('gk', -2.8, 1.4, 60, YELLOW, 1, 'POR'),
      token('aux', -8, 13, 20, GREEN, '', 'AUX 1'),
      token('aux', 8, 13, -160, GREEN, '', 'AUX 2'),
      token('co', 0, 17, -90, BLACK, 'E', ''),
      text(5.6, 6.4, 'Rechace'),
    ],
  }
}

function lateralCross(): Sample {
  return {
    id: 'ej-centro',
    title: 'Salida a centro lateral con oposición',
    items: [
      zone('ellipse', 1.8, 5.4, 9, 5.4, -8, '#B07CFF'),
      material('cone', -20, 9, ORANGE),
      line('dribble', [-21, 20], [-19.5, 10.4]),
      { ...line('lob', [-18.6, 9], [1.6, 5.2]), cx: -8, cy: 2.2 },
      line('gk', [0.6, 1.5], [1.6, 4.2], YELLOW),
      line('run', [4.5, 14], [2.6, 7.4]),
      line('run', [-4.2, 13.5], [-1.6, 8.2]),
      token('gk', 0.4, 1.3, 120, YELLOW, 1, 'POR'),
      token('pl', -21, 20, -80, WHITE, 7, 'EXT'),
      token('rv', 4.5, 14.6, -100, RED, 9, 'DEL'),
      token('rv', -4.4, 14.2, -70, RED, 10, ''),
      token('pl', -2.2, 4.4, -90, WHITE, 4, 'DEF'),
    ],
  }
}

function bouncingBall(): Sample {
  return {
    id: 'ej-bote',
    title: 'Lanzador: balón con bote y estirada',
    items: [
      { ...material('cannon', 8.4, 16.4, '#C9D3DE'), rot: -28 },
      material('hurdle', 0, 3.6, ORANGE),
      material('mat', -2.6, 1.2, GREY),
      material('mat', 2.6, 1.2, GREY),
      material('flatcone', -1.5, 5.6, YELLOW),
      material('flatcone', 1.5, 5.6, YELLOW),
      { ...line('bounce', [7.7, 15], [3, 1]), cx: 4.9, cy: 6.2 },
      line('dive', [0.9, 1.9], [2.9, 1.4], YELLOW),
      line('gk', [0, 5.4], [0, 2.6], YELLOW),
      token('gk', 0, 1.9, 90, YELLOW, 1, 'POR'),
      token('co', 10.6, 17.6, -90, BLACK, 'E', ''),
      text(-5.6, 7.4, 'Salto + caída'),
    ],
  }
}

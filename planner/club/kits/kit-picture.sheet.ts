import { createElement } from 'react'
import { renderToStaticMarkup } from 'react-dom/server'
import { kitPatterns } from '../../core/teams/team-model.ts'
import { KitFigure } from './kit-picture.tsx'

const COLOURS = [
  { c1: '#c8102e', c2: '#ffffff', sh: '#1d1d1f', so: '#c8102e' },
  { c1: '#f2d21b', c2: '#1d1d1f', sh: '#f2d21b', so: '#ffffff' },
  { c1: '#1d1d1f', c2: '#35c27a', sh: '#1d1d1f', so: '#35c27a' },
]

/** Every pattern on a strong, a light and a dark kit. */
export default {
  title: 'Equipaciones',
  cell: [110, 230],
  columns: kitPatterns.length,
  drawings: COLOURS.flatMap(colours =>
    kitPatterns.map(({ key, label }) => ({
      name: label,
      drawing: renderToStaticMarkup(createElement(KitFigure, { k: { n: '', p: key, ...colours }, w: 110 })),
    })),
  ),
}

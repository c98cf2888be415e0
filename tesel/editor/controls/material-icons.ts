import { type Markup, svg } from '../../../common/markup.ts'
import type { MaterialKind } from '../../model/types.ts'

/** Palette pictures of the materials, in a box of 24: they stand on a ground line at y 20.5. */
export const materialDrawings = {
  cone: svg`${body('M6.6 20.5 10.6 5a1.45 1.45 0 0 1 2.8 0l4 15.5z')}<path d="M9.2 10.6h5.6M7.9 15.6h8.2M2.8 20.5h18.4"/>`,

  chinos: svg`${body('M7.4 17.2 10 8.9a2.1 2.1 0 0 1 4 0l2.6 8.3z')}<path d="M6.2 17.2h11.6M2.8 20.5h18.4"/>`,

  flatcone: svg`${body('M2.4 15.4c2.6-1.6 4-3.4 5.3-5.6.5-.9 1.3-1.3 2.3-1.3h4c1 0 1.8.4 2.3 1.3 1.3 2.2 2.7 4 5.3 5.6-.5 2.4-4.7 4.1-9.6 4.1s-9.1-1.7-9.6-4.1z')}<path d="M8.6 9c.9 1.6 5.9 1.6 6.8 0"/>`,

  pole: svg`${body('M10.3 16.3V4.2a1.7 1.7 0 0 1 3.4 0v12.1')}<path d="M10.3 7.6h3.4M10.3 11.8h3.4M6.4 20.5c0-2.6 2.2-4.2 5.6-4.2s5.6 1.6 5.6 4.2z"/>`,

  pica_h: svg`${body('M3.5 5.6h17a1.8 1.8 0 0 1 0 3.6h-17a1.8 1.8 0 0 1 0-3.6z')}<path d="M8 5.6v3.6M12 5.6v3.6M16 5.6v3.6M6 9.2 4.2 20.5h5.6L8 9.2M16 9.2l-1.8 11.3h5.6L18 9.2"/>`,

  hurdle: svg`${body('M4 4h16a1.4 1.4 0 0 1 1.4 1.4v1.8A1.4 1.4 0 0 1 20 8.6H4a1.4 1.4 0 0 1-1.4-1.4V5.4A1.4 1.4 0 0 1 4 4z')}<path d="M6 8.6v11.9M18 8.6v11.9M3.2 20.5h5.6M15.2 20.5h5.6"/>`,

  ring: svg`${body('M2.1 12a9.9 7.4 0 1 0 19.8 0 9.9 7.4 0 1 0-19.8 0zm3.6 0a6.3 4.2 0 1 1 12.6 0 6.3 4.2 0 1 1-12.6 0z')}`,

  ladder: svg`<path d="M6.5 2.2v19.6M17.5 2.2v19.6M6.5 5.6h11M6.5 9.9h11M6.5 14.1h11M6.5 18.4h11"/>`,

  minigoal: svg`${net('M8.6 6.6v10M12 6.6v10M15.4 6.6v10M5.2 10h13.6M5.2 13.4h13.6M5.2 16.6h13.6')}<path d="M5.2 20.5V8a1.4 1.4 0 0 1 1.4-1.4h10.8A1.4 1.4 0 0 1 18.8 8v12.5M3 20.5h4.4M16.6 20.5H21"/>`,

  goal: svg`${net('M6.7 3.4v17.1M10.2 3.4v17.1M13.8 3.4v17.1M17.3 3.4v17.1M3.2 7.6h17.6M3.2 11.8h17.6M3.2 16h17.6')}<path d="M3.2 20.5V4.8a1.4 1.4 0 0 1 1.4-1.4h14.8a1.4 1.4 0 0 1 1.4 1.4v15.7M1.6 20.5h20.8"/>`,

  rebounder: svg`${net('M10.4 4 7.6 16M14.1 4l-2.8 12M5.7 8h11.8M4.8 12h11.7')}<path d="M2.6 20.5 6.7 4h11.7l-2.9 12H3.8M18.4 4l3 16.5"/>`,

  pared: svg`${body('M4.2 4h15.6a1.6 1.6 0 0 1 1.6 1.6v13.3a1.6 1.6 0 0 1-1.6 1.6H4.2a1.6 1.6 0 0 1-1.6-1.6V5.6A1.6 1.6 0 0 1 4.2 4z')}<path d="M2.6 9.5h18.8M2.6 15h18.8M9 4v5.5M15.4 4v5.5M6 9.5V15M12 9.5V15M18 9.5V15M9 15v5.5M15.4 15v5.5"/>`,

  dummy: svg`<circle cx="12" cy="4.8" r="2.8"/>${body('M6.2 14.8v-.9a5.8 4.6 0 0 1 11.6 0v.9a1.2 1.2 0 0 1-1.2 1.2H7.4a1.2 1.2 0 0 1-1.2-1.2z')}<path d="M12 16v4.5M7.8 20.5h8.4"/>`,

  wall: svg`${[4.8, 12, 19.2].map(
    x =>
      svg`<g transform="translate(${x} 0)"><circle cy="5.6" r="1.9"/>${body('M-3.2 15.1v-1.4a3.2 3.2 0 0 1 6.4 0v1.4a.9.9 0 0 1-.9.9h-4.6a.9.9 0 0 1-.9-.9z')}<path d="M0 16v4.5"/></g>`,
  )}<path d="M2.2 20.5h19.6"/>`,

  mat: svg`${body('M7.4 6.4h14.4l-5 8.4H2.2z')}<path d="M2.2 14.8v2.9h14.6l5-8.4V6.4M16.8 14.8v2.9M12.2 6.4l-5.1 8.4M17 6.4l-5 8.4"/>`,

  medball: svg`${body('M2.5 12a9.5 9.5 0 1 0 19 0 9.5 9.5 0 1 0-19 0z')}<ellipse cx="12" cy="12" rx="4.2" ry="9.5"/><path d="M2.5 12h19"/>`,

  fitball: svg`${body('M2 12a10 10 0 1 0 20 0 10 10 0 1 0-20 0z')}<path d="M2.7 15.3c5.4 2.7 13.2 2.7 18.6 0M5.7 9.6a6.9 6.9 0 0 1 3.6-4"/>`,

  bosu: svg`${body('M4.3 15.9a7.7 8.2 0 0 1 15.4 0')}<path d="M3.6 15.9h16.8a1.6 1.6 0 0 1 1.6 1.6v1.4a1.6 1.6 0 0 1-1.6 1.6H3.6A1.6 1.6 0 0 1 2 18.9v-1.4a1.6 1.6 0 0 1 1.6-1.6zM8 13a4.6 4.6 0 0 1 2.4-2.4"/>`,

  steps: svg`${body('M3.5 6.6h17A1.5 1.5 0 0 1 22 8.1v1.8a1.5 1.5 0 0 1-1.5 1.5h-17A1.5 1.5 0 0 1 2 9.9V8.1a1.5 1.5 0 0 1 1.5-1.5z')}<path d="M6 11.4 4.3 20.5H9l1-9.1M18 11.4l1.7 9.1H15l-1-9.1"/>`,

  tenis: svg`${body('M3.2 12a8.8 8.8 0 1 0 17.6 0 8.8 8.8 0 1 0-17.6 0z')}<path d="M6.9 4.9c2.9 4.3 2.9 9.9 0 14.2M17.1 4.9c-2.9 4.3-2.9 9.9 0 14.2"/>`,

  reac: svg`${body(knobbly(12, 14.2, 5.6, 7))}<path d="M12 1.9v2.3M4.4 4.6 6 6.5M19.6 4.6 18 6.5"/>`,

  luces: svg`${body('M6.4 16.4a5.6 5.6 0 0 1 11.2 0')}<path d="M4.3 16.4h15.4a1 1 0 0 1 1 1v2.1a1 1 0 0 1-1 1H4.3a1 1 0 0 1-1-1v-2.1a1 1 0 0 1 1-1zM12 3.6v3.6M3.9 6.4l2.7 2.7M20.1 6.4l-2.7 2.7"/>`,

  plato: svg`${body('M3.5 10.3 19.9 6a1.7 1.7 0 0 1 .9 3.3L4.4 13.6a1.7 1.7 0 0 1-.9-3.3z')}<path d="M7.5 12.8a4.9 4.9 0 0 0 9.2-2.4M4 20.5h16M12.6 15.8v4.7"/>`,

  cuerda: svg`${body('M5.4 2.2a1.9 1.9 0 0 1 1.9 1.9v3.6a1.9 1.9 0 0 1-3.8 0V4.1a1.9 1.9 0 0 1 1.9-1.9zM18.6 2.2a1.9 1.9 0 0 1 1.9 1.9v3.6a1.9 1.9 0 0 1-3.8 0V4.1a1.9 1.9 0 0 1 1.9-1.9z')}<path d="M5.4 9.6v5.6a6.6 6.6 0 0 0 13.2 0V9.6"/>`,

  paracaidas: svg`${body('M2.1 11.4a9.9 8.9 0 0 1 19.8 0c-1.8-1.5-4.3-1.5-6.2 0-2.1-1.5-5.3-1.5-7.4 0-1.9-1.5-4.4-1.5-6.2 0z')}<path d="M2.1 11.4 12 21.6l9.9-10.2M8.3 11.4 12 21.6l3.7-10.2"/>`,

  banda: svg`${body('M2.2 8.8c3.6-3.5 6.6-2.3 9.8-.3s6.4 3 9.8-.5v7.2c-3.4 3.5-6.6 2.5-9.8.5s-6.2-3.2-9.8.3z')}`,

  miniband: svg`${body('M6.7 4.6h3.4a4.6 4.6 0 0 1 0 9.2H6.7a4.6 4.6 0 0 1 0-9.2zM13.9 10.2h3.4a4.6 4.6 0 0 1 0 9.2h-3.4a4.6 4.6 0 0 1 0-9.2z')}`,

  cannon: svg`${body('M2.6 12.6h9.2a1 1 0 0 1 1 1v4.2H2.6z')}<path d="m7.4 12.6 5-5.2 3.4 3.2-3 3.1M16.4 7.6l.9-.9"/><circle cx="19.4" cy="4.6" r="2.5"/><circle cx="5.2" cy="19.4" r="1.9"/><circle cx="10.6" cy="19.4" r="1.9"/>`,

  ball: svg`<circle cx="12" cy="12" r="9.7"/>${body('m12 8.2 3.6 2.6-1.4 4.3H9.8l-1.4-4.3z')}<path d="M12 8.2V4.6M15.6 10.8 19 9.7M14.2 15.1l2.1 2.9M9.8 15.1 7.7 18M8.4 10.8 5 9.7M8.6 2.9 12 4.6l3.4-1.7M20.4 7.2 19 9.7l2.6 2.8M18.4 19.3l-2.1-1.3-2.1 3.4M9.8 21.4 7.7 18l-2.1 1.3M2.4 12.5 5 9.7 3.6 7.2"/>`,
  // The palette doesn't offer bags of balls.
} satisfies Record<Exclude<MaterialKind, 'balls'>, Markup>

/** The main body: outlined, and lightly filled with the same colour. */
function body(d: string): Markup {
  return svg`<path d="${d}" fill="currentColor" fill-opacity=".18" fill-rule="evenodd"/>`
}

function net(d: string): Markup {
  return svg`<path d="${d}" stroke-width="1.1"/>`
}

/** A ball with `knobs` bulges. */
function knobbly(x: number, y: number, r: number, knobs: number): string {
  const points = Array.from({ length: knobs }, (_, i) => {
    const angle = (2 * Math.PI * i) / knobs - Math.PI / 2
    return `${(x + r * Math.cos(angle)).toFixed(2)} ${(y + r * Math.sin(angle)).toFixed(2)}`
  })
  const bulge = (r * Math.sin(Math.PI / knobs) * 1.12).toFixed(2)
  return `M${points[0]}${[...points.slice(1), points[0]].map(point => `A${bulge} ${bulge} 0 0 1 ${point}`).join('')}z`
}

import { type Markup, svg } from '../../common/markup.ts'
import { lookUp } from './records.ts'
import type { MaterialKind } from './types.ts'

export interface Material {
  n: string
  /** Its group in the palette; null if the palette doesn't offer it. */
  g: MaterialGroup | null
  /** Default colour. */
  c: string
  /** Has its real size in every view: one picture unit is a metre. */
  hasRealSize?: true
  /** The picture at unit size, around the point (0, 0). */
  d: (colour: string) => Markup
}

type MaterialGroup =
  | 'Delimitar y marcar'
  | 'Coordinación y agilidad'
  | 'Equilibrio y fuerza'
  | 'Balones y pelotas'
  | 'Porterías y rebote'
  | 'Reacción y control'

export type Box = readonly [x: number, y: number, width: number, height: number]

/** The material of a kind, if this version knows it. */
export function materialInfo(kind: string): Material | undefined {
  return lookUp(MATERIALS, kind)
}

const SLATE = '#2B3A4F'
const SEAM = '#1E2A22'
const black = (share: number) => `rgba(0,0,0,${share})`
const white = (share: number) => `rgba(255,255,255,${share})`

/** In the order of the palette. */
export const MATERIALS: Readonly<Record<MaterialKind, Material>> = {
  chinos: {
    n: 'Chinos',
    g: 'Delimitar y marcar',
    c: '#FF8A3D',
    d: c => svg`${disc(0.3, c, 0.05)}${disc(0.11, white(0.6))}`,
  },
  cone: {
    n: 'Cono',
    g: 'Delimitar y marcar',
    c: '#FF8A3D',
    d: c => svg`${shape('M0-.55.5.42H-.5Z', c, 0.06)}${line('M-.27-.03H.27', white(0.75), 0.09)}`,
  },
  flatcone: {
    n: 'Platillo',
    g: 'Delimitar y marcar',
    c: '#F2C230',
    d: c => svg`${disc(0.42, c, 0.06)}${disc(0.14, black(0.28))}`,
  },
  pole: {
    n: 'Pica vertical',
    g: 'Delimitar y marcar',
    c: '#F2C230',
    d: c =>
      svg`<ellipse cy=".92" rx=".38" ry=".13" fill="${black(0.35)}"/>${rect(-0.1, -0.95, 0.2, 1.85, 0.1, c)}${line('M-.1-.35H.1M-.1.25H.1', black(0.35), 0.14)}`,
  },
  pica_h: {
    n: 'Pica horizontal',
    g: 'Delimitar y marcar',
    c: '#F2C230',
    d: c =>
      svg`${shape('M-1.05.22-.85-.18-.65.22ZM.65.22.85-.18 1.05.22Z', '#FF8A3D', 0.05)}${rect(-1, -0.17, 2, 0.18, 0.09, c, 0.05)}${line('M-.5-.17V.01M0-.17V.01M.5-.17V.01', black(0.3), 0.12)}`,
  },
  ring: {
    n: 'Aro',
    g: 'Delimitar y marcar',
    c: '#B07CFF',
    d: c => svg`<circle r=".5" fill="none" stroke="${c}" stroke-width=".13"/>`,
  },
  hurdle: {
    n: 'Valla',
    g: 'Delimitar y marcar',
    c: '#FF8A3D',
    d: c =>
      svg`${rect(-0.78, -0.34, 0.16, 0.68, 0.05, c)}${rect(0.62, -0.34, 0.16, 0.68, 0.05, c)}${rect(-0.72, -0.11, 1.44, 0.22, 0.08, c)}${line('M-.72 0H.72', white(0.6), 0.05)}`,
  },
  ladder: {
    n: 'Escalera de coordinación',
    g: 'Coordinación y agilidad',
    c: '#F2C230',
    d: c =>
      svg`${line('M-.42-1.8H.42V1.8H-.42Z', c, 0.09)}${line('M-.42-1.35H.42M-.42-.9H.42M-.42-.45H.42M-.42 0H.42M-.42.45H.42M-.42.9H.42M-.42 1.35H.42', c, 0.07)}`,
  },
  cuerda: {
    n: 'Cuerda / comba',
    g: 'Coordinación y agilidad',
    c: '#FF8A3D',
    d: c =>
      svg`${rope('M-.95 0C-.6-.42-.3.42 0 0S.6-.42.95 0', c, 0.09)}${rect(-1.2, -0.07, 0.3, 0.14, 0.05, SLATE)}${rect(0.9, -0.07, 0.3, 0.14, 0.05, SLATE)}`,
  },
  paracaidas: {
    n: 'Paracaídas de resistencia',
    g: 'Coordinación y agilidad',
    c: '#D8443A',
    d: c =>
      svg`${line('M0 .95V.2', '#C9D3DE', 0.05)}<g transform="translate(0 -.2)">${disc(0.55, c, 0.05)}${line(
        around(8, 0.55)
          .map(([x, y]) => `M0 0L${x} ${y}`)
          .join(''),
        white(0.4),
        0.04,
      )}${disc(0.1, white(0.6))}</g>`,
  },
  steps: {
    n: 'Step',
    g: 'Equilibrio y fuerza',
    c: '#9AA5B1',
    d: c =>
      svg`${rect(-0.75, -0.4, 1.5, 0.8, 0.14, SLATE, 0.05)}${rect(-0.64, -0.3, 1.28, 0.6, 0.1, c)}${line('M-.45-.1H.45M-.45.1H.45', black(0.2), 0.05)}`,
  },
  bosu: {
    n: 'Bosu',
    g: 'Equilibrio y fuerza',
    c: '#B07CFF',
    d: c =>
      svg`${disc(0.62, SLATE, 0.05)}${disc(0.5, c)}${disc(0.26, white(0.2))}${disc(0.1, white(0.4), 0, -0.16, -0.17)}`,
  },
  plato: {
    n: 'Plato de equilibrio',
    g: 'Equilibrio y fuerza',
    c: '#FF8A3D',
    d: c =>
      svg`${disc(0.46, c, 0.05)}${disc(0.3, black(0.12))}${around(10, 0.38).map(([x, y]) => disc(0.04, white(0.55), 0, x, y))}`,
  },
  banda: {
    n: 'Banda elástica',
    g: 'Equilibrio y fuerza',
    c: '#3FCB8E',
    d: c => svg`${rope('M-1 0Q0 .16 1 0', c, 0.14)}${disc(0.1, SLATE, 0, -1)}${disc(0.1, SLATE, 0, 1)}`,
  },
  miniband: {
    n: 'Miniband',
    g: 'Equilibrio y fuerza',
    c: '#B07CFF',
    d: c =>
      svg`<g fill="none"><ellipse rx=".34" ry=".19" stroke="${c}" stroke-width=".1"/><ellipse rx=".34" ry=".19" stroke="${black(0.25)}" stroke-width=".02"/></g>`,
  },
  fitball: {
    n: 'Fitball',
    g: 'Equilibrio y fuerza',
    c: '#B07CFF',
    d: c =>
      svg`${disc(0.7, c, 0.05)}${line('M-.62-.25Q0 .2.62-.25', black(0.18), 0.06)}${disc(0.18, white(0.35), 0, -0.24, -0.26)}`,
  },
  mat: {
    n: 'Colchoneta',
    g: 'Equilibrio y fuerza',
    c: '#7A8BA0',
    d: c =>
      svg`<g opacity=".9">${rect(-1, -0.6, 2, 1.2, 0.18, c, 0.05)}</g>${line('M-.33-.6V.6M.33-.6V.6', black(0.22), 0.05)}`,
  },
  ball: {
    n: 'Balón',
    g: 'Balones y pelotas',
    c: '#FFFFFF',
    d: () =>
      svg`${football(0.06)}${line('M0-.15V-.37M.14-.05.35-.12M.09.12.22.3M-.09.12-.22.3M-.14-.05-.35-.12', SEAM, 0.04)}`,
  },
  medball: {
    n: 'Balón medicinal',
    g: 'Balones y pelotas',
    c: '#8B5E3C',
    d: c =>
      svg`${disc(0.42, c, 0.05)}${line('M-.42 0H.42M0-.42V.42', black(0.35), 0.06)}${disc(0.09, white(0.3), 0, -0.14, -0.15)}`,
  },
  tenis: {
    n: 'Pelota de tenis',
    g: 'Balones y pelotas',
    c: '#F2C230',
    d: c =>
      svg`${disc(0.22, c, 0.05)}${line('M-.15-.16Q.02 0-.15.16M.15-.16Q-.02 0 .15.16', '#FFFFFF', 0.04)}`,
  },
  reac: {
    n: 'Pelota de reacción',
    g: 'Balones y pelotas',
    c: '#FF8A3D',
    d: c =>
      svg`${around(6, 0.2).map(([x, y]) => disc(0.13, c, 0.05, x, y))}${disc(0.2, c)}${disc(0.06, white(0.45), 0, -0.07, -0.08)}`,
  },
  cannon: {
    n: 'Lanzador de balones',
    g: 'Balones y pelotas',
    c: '#C9D3DE',
    d: c =>
      svg`<rect x="-.62" y="-.45" width="1.24" height=".95" rx=".18" fill="${SLATE}" stroke="${c}" stroke-width=".09"/>${rect(-0.17, -1.25, 0.34, 0.9, 0.1, c)}${disc(0.2, c, 0, 0, 0.05)}`,
  },
  minigoal: {
    n: 'Mini portería',
    g: 'Porterías y rebote',
    c: 'auto',
    d: c =>
      svg`${line('M-.66-.5V.2M-.33-.5V.2M0-.5V.2M.33-.5V.2M.66-.5V.2M.99-.5V.2', c, 0.04, 0.45)}${goalFrame('M-1 .5V-.5H1V.5', c, 0.14)}`,
  },
  goal: {
    n: 'Portería 7,32 m',
    g: 'Porterías y rebote',
    c: 'auto',
    hasRealSize: true,
    d: c =>
      svg`${line(`${NET.map(x => `M${x}-1V.6`).join('')}M-3.66-.33H3.66M-3.66.33H3.66`, c, 0.05, 0.4)}${goalFrame('M-3.66 1V-1H3.66V1', c, 0.2)}`,
  },
  pared: {
    n: 'Pared de rebote',
    g: 'Porterías y rebote',
    c: '#C9D3DE',
    d: c =>
      svg`${rect(-1, -0.24, 2, 0.48, 0.07, c, 0.05)}${rect(-0.88, -0.13, 1.76, 0.26, 0.04, black(0.16))}${line('M-1 .24H1', white(0.7), 0.06)}`,
  },
  rebounder: {
    n: 'Red de rebote',
    g: 'Porterías y rebote',
    c: 'auto',
    d: c =>
      svg`${rect(-0.85, -0.32, 1.7, 0.64, 0.08, black(0.2))}${line('M-.85-.32.85.32M-.85.32.85-.32M0-.32V.32', c, 0.04, 0.5)}<rect x="-.85" y="-.32" width="1.7" height=".64" rx=".08" fill="none" stroke="${c}" stroke-width=".1"/>`,
  },
  dummy: { n: 'Maniquí', g: 'Porterías y rebote', c: '#F2C230', d: dummy },
  // A wall of dummies; the rebound wall is `pared`.
  wall: {
    n: 'Barrera (3 maniquíes)',
    g: 'Porterías y rebote',
    c: '#F2C230',
    d: c => svg`${[-0.8, 0, 0.8].map(x => svg`<g transform="translate(${x} 0)">${dummy(c)}</g>`)}`,
  },
  luces: {
    n: 'Luces de reacción',
    g: 'Reacción y control',
    c: '#3FCB8E',
    d: c =>
      svg`<circle r=".55" fill="${c}" opacity=".22"/>${disc(0.36, SLATE, 0.05)}${disc(0.26, c)}${disc(0.1, white(0.85))}`,
  },
  balls: {
    n: 'Bolsa de balones',
    g: null,
    c: '#FFFFFF',
    d: () =>
      svg`${rect(-0.7, -0.55, 1.4, 1.1, 0.25, black(0.25))}${BAG.map(([x, y]) => svg`<g transform="translate(${x} ${y}) scale(.7)">${football(0.07)}</g>`)}`,
  },
}

/** The pictures' boxes where they can't be measured, as on a page that isn't laid out; also the `viewBox` of small icons. */
const MATERIAL_BOXES: Readonly<Partial<Record<MaterialKind, Box>>> = {
  goal: [-4.4, -1.6, 8.8, 3.2],
  ladder: [-2.6, -2, 5.2, 4],
  wall: [-1.8, -0.9, 3.6, 1.8],
  mat: [-1.6, -0.8, 3.2, 1.6],
  minigoal: [-1.6, -0.8, 3.2, 1.6],
  rebounder: [-1.4, -0.7, 2.8, 1.4],
  cannon: [-1.6, -1.4, 3.2, 2.2],
  pole: [-1.6, -1.1, 3.2, 2.2],
  balls: [-1.4, -0.7, 2.8, 1.4],
  ball: [-1, -0.5, 2, 1],
  cone: [-1.2, -0.65, 2.4, 1.2],
  ring: [-1.2, -0.6, 2.4, 1.2],
  dummy: [-1.3, -0.75, 2.6, 1.4],
  hurdle: [-1.2, -0.6, 2.4, 1.2],
  flatcone: [-1.1, -0.55, 2.2, 1.1],
}

export function pictureBox(kind: string): Box {
  return lookUp(MATERIAL_BOXES, kind) ?? [-1.4, -1, 2.8, 2]
}

/** How far below the origin of its picture a standing material touches the ground, in picture units. */
export const STANDING_BASE_OFFSETS: Readonly<Partial<Record<MaterialKind, number>>> = {
  cone: 0.42,
  pole: 0.92,
  dummy: 0.44,
  wall: 0.44,
  cannon: 0.5,
}

/** Where the balls of a bag lie. */
const BAG = [
  [-0.3, -0.2],
  [0.3, -0.2],
  [0, 0.25],
  [-0.38, 0.28],
  [0.38, 0.28],
] as const

/** The upright lines of the goal's net, none of them on a post. */
const NET = Array.from({ length: 11 }, (_, k) => Number((-3.05 + k * 0.61).toFixed(2)))

function football(edge: number): Markup {
  return svg`<circle r=".38" fill="#FFFFFF" stroke="${SEAM}" stroke-width="${edge}"/><path d="M0-.15.14-.05.09.12H-.09L-.14-.05Z" fill="${SEAM}"/>`
}

function dummy(colour: string): Markup {
  return svg`${rect(-0.36, -0.18, 0.72, 0.62, 0.26, colour, 0.05)}${disc(0.22, colour, 0.05, 0, -0.42)}`
}

function goalFrame(d: string, colour: string, width: number): Markup {
  return svg`<g stroke-linejoin="round">${line(d, colour, width)}</g>`
}

function rope(d: string, colour: string, width: number): Markup {
  return svg`<g stroke-linecap="round">${line(d, colour, width)}</g>`
}

/** `n` points on a circle, the first to the right. */
function around(n: number, radius: number): [number, number][] {
  return Array.from({ length: n }, (_, i) => {
    const angle = (i / n) * 2 * Math.PI
    return [Number((radius * Math.cos(angle)).toFixed(3)), Number((radius * Math.sin(angle)).toFixed(3))]
  })
}

function disc(r: number, fill: string, edge = 0, x = 0, y = 0): Markup {
  return svg`<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"${outline(edge)}/>`
}

function rect(x: number, y: number, w: number, h: number, r: number, fill: string, edge = 0): Markup {
  return svg`<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" fill="${fill}"${outline(edge)}/>`
}

function shape(d: string, fill: string, edge: number): Markup {
  return svg`<path d="${d}" fill="${fill}"${outline(edge)} stroke-linejoin="round"/>`
}

function line(d: string, colour: string, width: number, opacity = 1): Markup {
  return svg`<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}"${opacity < 1 && svg` opacity="${opacity}"`}/>`
}

/** The thin dark edge that sets a piece off from the grass. */
function outline(width: number): Markup | false {
  return width > 0 && svg` stroke="${black(0.3)}" stroke-width="${width}"`
}

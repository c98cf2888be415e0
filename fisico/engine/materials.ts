import { type Markup, svg } from '../../common/markup.ts'
import { type MaterialColours, MK } from './colours.ts'
import type { EquipmentEntry, EquipmentView } from './equipment.ts'
import { DEGREE, type Point, polar } from './points.ts'
import { arc, box, d, disc, shape, stroke } from './shapes.ts'
import type { FigureItem } from './sheet.ts'

/**
 * The loose material, in the tool panel's order. It is drawn as filled silhouettes, lit from the upper left. Dark and
 * leather parts have a paler edge, so that they can be seen on the dark stage.
 */
export const MATERIALS: readonly (readonly [key: string, entry: EquipmentEntry])[] = [
  [
    'barra',
    {
      n: 'Barra',
      g: 'Pesas',
      att: true,
      two: 'slide',
      len: 58,
      s: view({ r: 28, bot: 28, vb: '-30 -30 60 60' }, barEnd),
      f: view({ r: 88, bot: 27, vb: '-90 -30 180 60' }, barAcross),
    },
  ],
  [
    'plato',
    {
      n: 'Disco',
      g: 'Pesas',
      att: true,
      two: 'ring',
      rad: 22,
      s: view({ r: 24, bot: 22, vb: '-26 -26 52 52' }, plateEdge),
      f: view({ r: 24, bot: 22, vb: '-26 -26 52 52' }, plateFace),
    },
  ],
  [
    'mancuerna',
    {
      n: 'Mancuerna',
      g: 'Pesas',
      att: true,
      s: view({ r: 12, bot: 11, vb: '-20 -20 40 40' }, dumbbellEnd),
      f: view({ r: 24, bot: 10, vb: '-26 -26 52 52' }, dumbbellAcross),
    },
  ],
  [
    'kettlebell',
    {
      n: 'Kettlebell',
      g: 'Pesas',
      att: true,
      two: 'grab',
      rad: 5,
      s: view({ r: 22, bot: 36, vb: '-22 -5 44 44' }, k => kettlebell(k)),
      f: view({ r: 22, bot: 36, vb: '-22 -5 44 44' }, (k, { fx }) => kettlebell(k, fx ?? 1)),
    },
  ],
  [
    'saco',
    {
      n: 'Saco búlgaro',
      g: 'Pesas',
      att: true,
      two: 'slide',
      len: 20,
      s: view({ r: 22, bot: 12, vb: '-20 -22 40 40' }, bagEnd),
      f: view({ r: 40, bot: 14, vb: '-42 -44 84 84' }, bagAcross),
    },
  ],
  [
    'chaleco',
    {
      n: 'Chaleco lastrado',
      g: 'Pesas',
      att: true,
      attTo: ['cuello'],
      follow: true,
      s: view({ r: 30, bot: 62, vb: '-35 -4 70 70' }, vestSide),
      f: view({ r: 34, bot: 62, vb: '-35 -4 70 70' }, vestFront),
    },
  ],
  [
    'balon',
    {
      n: 'Balón medicinal',
      g: 'Balones',
      att: true,
      handsFirst: true,
      two: 'ring',
      rad: 20,
      s: view({ r: 20, bot: 20, vb: '-22 -22 44 44' }, medicineBall),
    },
  ],
  [
    'futbol',
    {
      n: 'Balón de fútbol',
      g: 'Balones',
      att: true,
      handsFirst: true,
      two: 'ring',
      rad: 14,
      s: view({ r: 14, bot: 14, vb: '-16 -16 32 32' }, football),
    },
  ],
  [
    'reaccion',
    {
      n: 'Pelota de reacción',
      g: 'Balones',
      att: true,
      handsFirst: true,
      s: view({ r: 10, bot: 9, vb: '-14 -14 28 28' }, reactionBall),
    },
  ],
  [
    'tenis',
    {
      n: 'Pelota de tenis',
      g: 'Balones',
      att: true,
      handsFirst: true,
      s: view({ r: 8, bot: 6, vb: '-12 -12 24 24' }, tennisBall),
    },
  ],
  [
    'goma',
    {
      n: 'Goma larga',
      g: 'Gomas y suspensión',
      att: true,
      two: 'span',
      hw: 46,
      gy: 0,
      s: view({ r: 50, bot: 8, vb: '-52 -52 104 104' }, longBand),
    },
  ],
  [
    'minibanda',
    {
      n: 'Minibanda',
      g: 'Gomas y suspensión',
      s: view({ r: 16, bot: 5, vb: '-20 -20 40 40' }, k => loopBand(k, 13)),
      f: view({ r: 28, bot: 5, vb: '-30 -30 60 60' }, k => loopBand(k, 27)),
    },
  ],
  [
    'trx',
    {
      n: 'TRX',
      g: 'Gomas y suspensión',
      att: true,
      attTo: ['manoD', 'manoI'],
      s: view({ r: 20, bot: 8, vb: '-12 -150 24 162', fit: [-12, -146, 12, 8] }, strap),
    },
  ],
  [
    'arnes',
    {
      n: 'Arnés de resistencia',
      g: 'Gomas y suspensión',
      att: true,
      attTo: ['cadera'],
      follow: true,
      s: view({ r: 40, bot: 8, vb: '-104 -60 120 120', fit: [-98, -12, 12, 12] }, harnessSide),
      f: view({ r: 30, bot: 8, vb: '-30 -30 60 60' }, harnessFront),
    },
  ],
  [
    'cono',
    {
      n: 'Cono',
      g: 'Suelo y movilidad',
      floor: true,
      s: view({ r: 16, bot: 0, vb: '-19 -33 38 38' }, cone),
    },
  ],
  [
    'pica',
    {
      n: 'Pica',
      g: 'Suelo y movilidad',
      att: true,
      two: 'slide',
      len: 86,
      s: view({ r: 8, bot: 6, vb: '-12 -12 24 24' }, poleEnd),
      f: view({ r: 94, bot: 4, vb: '-96 -30 192 60' }, poleAcross),
    },
  ],
  [
    'comba',
    {
      n: 'Comba',
      g: 'Suelo y movilidad',
      att: true,
      attTo: ['manoD', 'manoI'],
      two: 'span',
      hw: 39.5,
      gy: -4,
      s: view({ r: 20, bot: 112, vb: '-40 -14 80 130' }, ropeSide),
      f: view({ r: 44, bot: 112, vb: '-46 -14 92 130' }, ropeFront),
    },
  ],
  [
    'foam',
    {
      n: 'Foam roller',
      g: 'Suelo y movilidad',
      floor: true,
      s: view({ r: 14, bot: 0, vb: '-18 -30 36 36', top: [[-8, -24, 8, -24]] }, rollerEnd),
      f: view({ r: 56, bot: 0, vb: '-58 -42 116 60', top: [[-54, -24, 54, -24]] }, rollerAcross),
    },
  ],
  [
    'bosu',
    {
      n: 'Bosu',
      g: 'Suelo y movilidad',
      floor: true,
      s: view({ r: 40, bot: 0, vb: '-43 -56 86 86', top: [[-18, -30, 18, -30]] }, halfBall),
    },
  ],
  [
    'deslizador',
    {
      n: 'Deslizador',
      g: 'Suelo y movilidad',
      floor: true,
      s: view({ r: 14, bot: 0, vb: '-18 -20 36 36', top: [[-12, -3, 12, -3]] }, slider),
    },
  ],
]

function view(
  facts: Omit<EquipmentView, 'd'>,
  paint: (k: MaterialColours, item: FigureItem) => Markup,
): EquipmentView {
  return { ...facts, d: (colours, item) => paint(MK(colours), item) }
}

/** A white stroke where the light falls on the material. */
function shine(k: MaterialColours, path: string, width = 2): Markup | undefined {
  return k.ghost ? undefined : stroke(path, '#ffffff', width, svg` stroke-opacity=".42"`)
}

function barEnd(k: MaterialColours): Markup {
  return svg`${disc([0, 0], 27, k.O)}${disc([0, 0], 25, 'none', [k.OD, 3.6])}${disc([0, 0], 17, 'none', [k.OD, 2])}
${disc([0, 0], 8.5, k.M)}${disc([0, 0], 4.4, k.D)}${shine(k, arc(21, 190, 248), 2.4)}`
}

function barAcross(k: MaterialColours): Markup {
  const plates = [1, -1].map(
    side => svg`${box(side * 57.5 - 4.5, -27, 9, 54, 2.2, k.O)}${box(side * 65.8 - 3.5, -20, 7, 40, 2, k.OD)}
${box(side * 72.2 - 2.5, -13, 5, 26, 1.8, k.D, k.ghost ? undefined : [k.M, 1])}${box(side * 49 - 2, -5, 4, 10, 1.4, k.M)}
${shine(k, d`M${side * 57.5 - 2} -22V8`, 1.8)}`,
  )
  return svg`${stroke('M-83.6 0H83.6', k.M, 4.8)}${stroke('M-26 0H26', k.D, 2.2, svg` stroke-opacity=".45"`)}${plates}`
}

function plateEdge(k: MaterialColours): Markup {
  return svg`${box(-4, -22, 8, 44, 1.8, k.O)}${shape('M1.2 -22H2.2A1.8 1.8 0 0 1 4 -20.2V20.2A1.8 1.8 0 0 1 2.2 22H1.2Z', k.OD)}
${shine(k, 'M-2 -17V10', 1.8)}`
}

function plateFace(k: MaterialColours): Markup {
  const slots = [-90, 30, 150].map(angle => stroke(arc(12.4, angle - 24, angle + 24), k.W, 5.4))
  return svg`${disc([0, 0], 22, k.OD)}${disc([0, 0], 19.4, k.O)}${slots}${disc([0, 0], 4.6, k.M)}${disc([0, 0], 2.3, k.D)}`
}

const hexagon = (r: number) =>
  `M${[0, 60, 120, 180, 240, 300]
    .map(angle =>
      polar([0, 0], r, angle * DEGREE)
        .map(n => n.toFixed(1))
        .join(' '),
    )
    .join('L')}Z`

function dumbbellEnd(k: MaterialColours): Markup {
  return svg`${shape(hexagon(10.9), k.O, [k.O, 1.2])}${shape(hexagon(7.6), k.OD)}${disc([0, 0], 3.4, k.M)}
${shine(k, 'M-8.4 -2.2L-5.2 -7.8H1.6', 1.8)}`
}

function dumbbellAcross(k: MaterialColours): Markup {
  const heads = [1, -1].map(
    side => svg`${box(side * 16.5 - 6.5, -10, 13, 20, 2.6, k.O)}
${shape(side > 0 ? 'M19 -10H20.4A2.6 2.6 0 0 1 23 -7.4V7.4A2.6 2.6 0 0 1 20.4 10H19Z' : 'M-19 -10H-20.4A2.6 2.6 0 0 0 -23 -7.4V7.4A2.6 2.6 0 0 0 -20.4 10H-19Z', k.OD)}
${shine(k, d`M${side * 14.5 - 2} -7.2H${side * 14.5 + 2}`, 1.8)}`,
  )
  return svg`${box(-10.5, -2.8, 21, 5.6, 1, k.M)}${stroke('M-5 -2V2M0 -2V2M5 -2V2', k.D, 1, svg` stroke-opacity=".5"`)}${heads}`
}

/** From the front, a kettlebell shows its weight; `flip` keeps the number readable on a mirrored one. */
function kettlebell(k: MaterialColours, flip?: number): Markup {
  return svg`${stroke('M-8 13L-9.2 3.6Q-9.6 0 -6 0H6Q9.6 0 9.2 3.6L8 13', k.M, 5)}
${shape('M-8 36C-11.6 34 -14 28.6 -14 22A14 14 0 0 1 14 22C14 28.6 11.6 34 8 36Z', k.O)}
${shape('M4.6 8.8A14 14 0 0 1 14 22C14 28.6 11.6 34 8 36H2C9 29.6 9.8 16.4 4.6 8.8Z', k.OD)}
${flip && stroke('M-6.6 19.4L-3.8 17.4V27M5.4 17.4C2 19 .6 21.4 .6 23.8M.6 23.9A2.9 2.9 0 1 0 6.4 23.9A2.9 2.9 0 1 0 .6 23.9', k.W, 2.5, svg` transform="scale(${flip} 1)"`)}
${!flip && shine(k, 'M-9.6 20.2C-9 16.6 -7 14.2 -4.2 13', 2.4)}`
}

function bagEnd(k: MaterialColours): Markup {
  return svg`${stroke('M-3.8 -11.6C-4.4 -17 4.4 -17 3.8 -11.6', k.O, 3)}${box(-9, -12, 18, 24, 5, k.BR, [k.BRL, 1.4])}
${stroke('M-8.6 -5Q0 -2.6 8.6 -5M-8.6 5.4Q0 7.8 8.6 5.4', k.BRL, 1.6)}`
}

function bagAcross(k: MaterialColours): Markup {
  const body =
    'M-36.5 -9.4C-33 -13.6 -28 -12.6 -25.6 -9.2C-15 2 15 2 25.6 -9.2C28 -12.6 33 -13.6 36.5 -9.4C39.4 -5.6 35.6 .2 30 4.4C13 16.6 -13 16.6 -30 4.4C-35.6 .2 -39.4 -5.6 -36.5 -9.4Z'
  return svg`${stroke('M-34.4 -10C-37.6 -20.6 -28.6 -20.6 -27 -10.6M34.4 -10C37.6 -20.6 28.6 -20.6 27 -10.6', k.O, 3)}
${shape(body, k.BR, [k.BRL, 1.4])}${stroke('M-14.4 -2.2L-16.6 10.4M0 -.8V13.4M14.4 -2.2L16.6 10.4M-25.2 -8.6L-30.6 3.6M25.2 -8.6L30.6 3.6', k.BRL, 1.6)}`
}

function pocket(k: MaterialColours, x: number, y: number): Markup {
  return svg`${box(x - 6.5, y, 13, 9, 1.8, k.ghost ? k.W : k.O)}${!k.ghost && box(x - 6.5, y, 13, 3, 1.4, k.OD)}`
}

function vestSide(k: MaterialColours): Markup {
  const body =
    'M-6.6 -1.6Q0 5.6 6.6 -1.6L10 2.8C9.2 11 10.6 15.4 14 19.6V57.6Q14 62 9.6 62H-9.6Q-14 62 -14 57.6V19.6C-10.6 15.4 -9.2 11 -10 2.8Z'
  return svg`${shape(body, k.D, [k.M, 1.4])}${[20, 33, 46].map(y => pocket(k, 0, y))}`
}

function vestFront(k: MaterialColours): Markup {
  const body =
    'M-21.6 -1.6H-10.6C-9.6 9.6 9.6 9.6 10.6 -1.6H21.6C20.8 8.6 22.6 14 27 18.4V57.6Q27 62 22.6 62H-22.6Q-27 62 -27 57.6V18.4C-22.6 14 -20.8 8.6 -21.6 -1.6Z'
  return svg`${shape(body, k.D, [k.M, 1.4])}${[20, 33, 46].flatMap(y => [-16.5, 0, 16.5].map(x => pocket(k, x, y)))}`
}

function medicineBall(k: MaterialColours): Markup {
  return svg`${disc([0, 0], 19.2, k.BR, [k.BRL, 1.6])}
${stroke('M-5.2 -17.6C1.6 -9 1.8 7.6 -4.4 17.8M-17.6 -5.4C-9 1.4 8.6 1.8 17.8 -4.6', k.BRL, 2.2)}${shine(k, arc(14.6, 192, 236), 2.4)}`
}

/** The football's white patches. They leave a dark pentagon in the middle, and dark seams between them. */
const PATCHES = [-54, 18, 90, 162, 234].map(middle => {
  const at = (r: number, turn: number) => polar([0, 0], r, (middle + turn) * DEGREE)
  const [a, b, c, e, f, g] = [
    at(5.6, -27),
    at(5.6, 27),
    at(9.2, 29.5),
    at(12.3, 17),
    at(12.3, -17),
    at(9.2, -29.5),
  ]
  return d`M${a[0]} ${a[1]}L${b[0]} ${b[1]}L${c[0]} ${c[1]}L${e[0]} ${e[1]}A12.3 12.3 0 0 0 ${f[0]} ${f[1]}L${g[0]} ${g[1]}Z`
})

function football(k: MaterialColours): Markup {
  return svg`${disc([0, 0], 13.4, k.D, k.ghost ? undefined : [k.M, 0.8])}${PATCHES.map(patch => shape(patch, k.W, [k.W, 0.6]))}`
}

function reactionBall(k: MaterialColours): Markup {
  const edge: [string, number] = [k.YD, 1]
  const knobs = [90, 30, 150, -30, 210, -90].map(angle =>
    disc(polar([0, 0], 5.4, angle * DEGREE), 3.9, k.Y, edge),
  )
  return svg`${disc([0, 0], 5, k.YD)}${knobs}${disc([0, 0], 3.9, k.Y, edge)}${shine(k, 'M-2.2 -1.2Q-1.4 -2.4 0 -2.4M-2 -6.6Q-1.2 -7.8 .2 -7.8', 1.2)}`
}

function tennisBall(k: MaterialColours): Markup {
  return svg`${disc([0, 0], 6, k.TE)}${stroke('M-4.3 -4.2Q-.6 0 -4.3 4.2M4.3 -4.2Q.6 0 4.3 4.2', k.W, 1.2)}`
}

function longBand(k: MaterialColours): Markup {
  const grip = (x: number) => box(x - 2.8, -7.6, 5.6, 15.2, 2, k.D, k.ghost ? undefined : [k.M, 1.4])
  return svg`${stroke('M-44 0Q0 6.4 44 0', k.GR, 5)}${!k.ghost && stroke('M-42 -.8Q0 5.2 42 -.8', k.GRL, 1.4)}${grip(-46)}${grip(46)}`
}

function loopBand(k: MaterialColours, half: number): Markup {
  return svg`${box(1.8 - half, -3.2, 2 * half - 3.6, 6.4, 3.2, 'none', [k.GR, 3.6])}
${!k.ghost && stroke(d`M${5 - half} -3.7H${half - 5}`, k.GRL, 1.2)}`
}

function strap(k: MaterialColours): Markup {
  return svg`${disc([0, -141], 3.6, 'none', [k.M, 2])}${stroke('M0 -26L-7.6 -2M0 -26L7.6 -2', k.Y, 3)}
${stroke('M0 -136V-26', k.Y, 5)}${stroke('M1.6 -135V-27', k.YD, 1.4)}${box(-5, -88, 10, 9, 2, k.D, k.ghost ? undefined : [k.M, 1.4])}
${box(-10.5, -3.5, 21, 7, 3, k.O)}${box(-10.5, -3.5, 4.4, 7, 2, k.OD)}${box(6.1, -3.5, 4.4, 7, 2, k.OD)}`
}

function harnessSide(k: MaterialColours): Markup {
  return svg`${stroke('M-92 -1Q-54 9 -15 1', k.GR, 5)}${!k.ghost && stroke('M-90 -1.6Q-54 7.6 -16 .2', k.GRL, 1.4)}
${box(-97, -9, 7, 16, 1.8, k.O)}${disc([-13, 0], 3, 'none', [k.M, 2])}
${box(-11, -7, 22, 14, 4, k.D, k.ghost ? undefined : [k.M, 1.4])}${box(2.6, -4, 6, 8, 1.6, k.ghost ? k.W : k.O)}`
}

function harnessFront(k: MaterialColours): Markup {
  return svg`${box(-24, -7, 48, 14, 5, k.D, k.ghost ? undefined : [k.M, 1.4])}${box(-7, -5.6, 14, 11.2, 2.4, k.ghost ? k.W : k.O)}${!k.ghost && box(-3.4, -2.6, 6.8, 5.2, 1.6, k.W)}`
}

export function cone(k: MaterialColours): Markup {
  return svg`${shape('M-10.5 -4L-3.4 -26Q-2.8 -28 -.8 -28H.8Q2.8 -28 3.4 -26L10.5 -4Z', k.O)}
${shape('M1.4 -28Q2.9 -27.6 3.4 -26L10.5 -4H4.4Z', k.OD)}${shape('M-7.7 -12.6L-5.8 -18.6H5.8L7.7 -12.6Z', k.W)}
${box(-16, -4, 32, 4, 1.6, k.O)}${box(-16, -1.6, 32, 1.6, 0.8, k.OD)}`
}

function poleEnd(k: MaterialColours): Markup {
  return svg`${disc([0, 0], 6, k.O)}${disc([0, 0], 3.2, k.Y)}`
}

function poleAcross(k: MaterialColours): Markup {
  return svg`${box(-90, -3.5, 180, 7, 3, k.Y)}${box(-78, 0.9, 156, 2.6, 0, k.YD)}
${box(-90, -3.5, 13, 7, 3, k.O)}${box(77, -3.5, 13, 7, 3, k.O)}${shine(k, 'M-70 -1.6H40', 1.2)}`
}

function ropeHandle(k: MaterialColours, x: number): Markup {
  return svg`${box(x - 3.2, -12, 6.4, 19, 3.2, k.O)}${stroke(d`M${x - 2.4} -5.6H${x + 2.4}M${x - 2.4} -1.6H${x + 2.4}M${x - 2.4} 2.4H${x + 2.4}`, k.OD, 1.2)}`
}

function ropeSide(k: MaterialColours): Markup {
  return svg`${stroke('M0 6C-3 40 -17 64 -17 86C-17 111 17 111 17 86C17 64 3 40 0 6', k.GR, 3)}${ropeHandle(k, 0)}`
}

function ropeFront(k: MaterialColours): Markup {
  return svg`${stroke('M-39.5 6C-39.5 62 -32 106 0 106C32 106 39.5 62 39.5 6', k.GR, 3)}${ropeHandle(k, -39.5)}${ropeHandle(k, 39.5)}`
}

function rollerEnd(k: MaterialColours): Markup {
  const middle: Point = [0, -12]
  return svg`${disc(middle, 12, k.O)}${disc(middle, 6.8, k.ghost ? k.W : k.D, [k.M, 1.4])}${!k.ghost && disc(middle, 3.6, k.M)}${shine(k, arc(9.6, 186, 246, middle), 2)}`
}

function rollerAcross(k: MaterialColours): Markup {
  return svg`${box(-55, -24, 110, 24, 4, k.O)}${shape('M-55 -7.6H55V-4A4 4 0 0 1 51 0H-51A4 4 0 0 1 -55 -4Z', k.OD)}
${stroke('M-41 -19V-8M-27.4 -19V-8M-13.8 -19V-8M0 -19V-8M13.8 -19V-8M27.4 -19V-8M41 -19V-8', k.OD, 1.4)}${shine(k, 'M-47 -20.8H47', 1.8)}`
}

function halfBall(k: MaterialColours): Markup {
  return svg`${shape('M-36 -6C-35 -22 -18 -30 0 -30C18 -30 35 -22 36 -6Z', k.O)}
${shape('M5 -29.8C21 -28.4 35 -20.6 36 -6H24.4C23 -17 16 -25.6 5 -29.8Z', k.OD)}
${shine(k, 'M-24.6 -18.6Q-18.6 -24.6 -9 -26.2', 2.4)}${shine(k, 'M-29 -11Q0 -17.6 29 -11', 1.8)}
${box(-38.6, -7.6, 77.2, 7, 3, k.D, k.ghost ? undefined : [k.M, 1.4])}`
}

function slider(k: MaterialColours): Markup {
  return svg`${box(-12.3, -3.7, 24.6, 3, 1.5, k.D, k.ghost ? undefined : [k.M, 1.4])}${box(-10.4, -4.6, 20.8, 2.4, 1.2, k.O)}`
}

import { type Markup, svg } from '../../common/markup.ts'
import { type Colours, MK } from './colours.ts'
import { type EquipmentEntry, paramOf, type SceneParam, type Surface, U } from './equipment.ts'
import { cone } from './materials.ts'
import { DEGREE, type Point, polar } from './points.ts'
import { box, d, disc, line, shape, stroke } from './shapes.ts'
import type { FigureItem } from './sheet.ts'

/**
 * The scenes: large equipment around which an exercise is built, such as a bench or a goal. The origin of each drawing lies
 * on the floor. Surfaces are filled with a pale colour, and frames drawn in a muted one. The accent colour is for what is
 * touched or adjusted.
 */

const [HEIGHT, SPREAD] = ['Altura', 'Separación']
const ang = param('ang', 'Inclinación del respaldo', 0, 85, 5, '°', 0)
const rackBar = param('alt', 'Altura de la barra', 60, 180, 5, ' cm', 140)
const pullUpBar = param('alt', 'Altura de la barra', 180, 260, 5, ' cm', 230)
const boxTop = param('alt', HEIGHT, 20, 90, 5, ' cm', 50)
const stepTop = param('alt', HEIGHT, 10, 40, 5, ' cm', 20)
const matLength = param('len', 'Largo', 120, 200, 10, ' cm', 180)
const anchor = param('alt', 'Altura del anclaje', 20, 180, 5, ' cm', 100)
const diameter = param('diam', 'Diámetro', 45, 75, 5, ' cm', 65)
const hurdles = param('n', 'Cantidad', 1, 6, 1, '', 4)
const hurdleTop = param('alt', HEIGHT, 15, 60, 5, ' cm', 30)
const hurdleSpread = param('sep', SPREAD, 50, 150, 10, ' cm', 90)
const cones = param('n', 'Cantidad', 1, 8, 1, '', 5)
const coneSpread = param('sep', SPREAD, 50, 200, 10, ' cm', 100)
const rungs = param('n', 'Casillas', 3, 10, 1, '', 6)
const poles = param('n', 'Cantidad', 1, 6, 1, '', 4)
const poleSpread = param('sep', SPREAD, 50, 150, 10, ' cm', 100)

/** The length of an agility ladder's square, and the yellow of ladders and poles. */
export const SQUARE = 56
const YELLOW = '#d9a400'
const RUNGS = [1, 2, 3, 4, 5, 6, 7, 8, 9]

export const SCENE_ENTRIES: readonly (readonly [key: string, entry: EquipmentEntry])[] = [
  scene('e_banco', 'Banco', [ang], {
    s: {
      fit: [-90, -125, 60, 0],
      top: item => {
        const end = polar([-10, -48], 72, Math.PI + paramOf(ang, item) * DEGREE)
        return [
          [-10, -48, 52, -48],
          [...end, -10, -48],
        ]
      },
      d: benchSide,
    },
    f: { fit: [-30, -125, 30, 0], top: [[-18, -48, 18, -48]], d: benchFront },
  }),
  scene('e_rack', 'Rack', [rackBar], {
    s: {
      fit: item => [-34, -inUnits(rackBar, item) - 55, 34, 0],
      top: item => [[-6, -inUnits(rackBar, item), 26, -inUnits(rackBar, item), 1]],
      d: rackSide,
    },
    f: {
      fit: item => [-100, -inUnits(rackBar, item) - 55, 100, 0],
      top: item => [[-75, -inUnits(rackBar, item), 75, -inUnits(rackBar, item), 1]],
      d: rackFront,
    },
  }),
  scene('e_dominadas', 'Barra de dominadas', [pullUpBar], {
    s: {
      fit: item => [-60, -inUnits(pullUpBar, item) - 22, 12, 0],
      top: item => [[-7, -inUnits(pullUpBar, item), 7, -inUnits(pullUpBar, item), 1]],
      d: pullUpSide,
    },
    f: {
      fit: item => [-90, -inUnits(pullUpBar, item) - 12, 90, 0],
      top: item => [[-80, -inUnits(pullUpBar, item), 80, -inUnits(pullUpBar, item), 1]],
      d: pullUpFront,
    },
  }),
  scene('e_espaldera', 'Espaldera', undefined, {
    s: {
      fit: [-12, -310, 14, 0],
      top: [[7, 0, 7, -300], ...RUNGS.map((i): Surface => [-4, -30 * i - 6, 12, -30 * i - 6, 1])],
      d: wallBarsSide,
    },
    f: {
      fit: [-52, -310, 52, 0],
      top: RUNGS.map((i): Surface => [-42, -30 * i - 4, 42, -30 * i - 4, 1]),
      d: wallBarsFront,
    },
  }),
  scene('e_cajon', 'Cajón', [boxTop], {
    s: platform(boxTop, 35, (c, h) => crate(c, 35, h)),
    f: platform(boxTop, 30, (c, h) => crate(c, 30, h)),
  }),
  scene('e_escalon', 'Escalón', [stepTop], {
    s: platform(stepTop, 40, (c, h) => step(c, 40, h)),
    f: platform(stepTop, 25, (c, h) => step(c, 25, h)),
  }),
  scene('e_esterilla', 'Esterilla', [matLength], {
    s: {
      fit: item => [-inUnits(matLength, item) / 2, -8, inUnits(matLength, item) / 2, 0],
      top: item => [[-inUnits(matLength, item) / 2, -5, inUnits(matLength, item) / 2, -5]],
      d: (c, item) => mat(c, inUnits(matLength, item) / 2, true),
    },
    f: { fit: [-40, -8, 40, 0], top: [[-40, -5, 40, -5]], d: c => mat(c, 40) },
  }),
  scene('e_pared', 'Pared', undefined, {
    s: { fit: [-20, -320, 4, 0], top: [[0, 0, 0, -320]], d: wallSide },
    f: { fit: [-40, -320, 40, 0], d: wallFront },
  }),
  scene('e_goma', 'Goma en pared', [anchor], {
    s: {
      fit: [-20, -320, 8, 0],
      top: [[0, 0, 0, -320]],
      band: item => ({ from: [6, -inUnits(anchor, item)], to: 'manoD' }),
      d: (c, item) => svg`${wallSide(c)}${hook(c, [6, -inUnits(anchor, item)])}`,
    },
    f: {
      fit: [-40, -320, 40, 0],
      band: item => ({ from: [0, -inUnits(anchor, item)], to: 'manoD' }),
      d: (c, item) => svg`${wallFront(c)}${hook(c, [0, -inUnits(anchor, item)])}`,
    },
  }),
  scene('e_fitball', 'Fitball', [diameter], {
    s: {
      fit: item => [-inUnits(diameter, item) / 2, -inUnits(diameter, item), inUnits(diameter, item) / 2, 0],
      top: item => [[-14, -inUnits(diameter, item), 14, -inUnits(diameter, item)]],
      d: (c, item) => fitball(c, inUnits(diameter, item) / 2),
    },
  }),
  scene('e_porteria', 'Portería', undefined, {
    s: { fit: [-175, -318, 10, 0], d: goalSide },
    f: { fit: [-160, -318, 160, 0], d: goalFront },
  }),
  scene('e_vallas', 'Vallas', [hurdles, hurdleTop, hurdleSpread], {
    s: {
      fit: item => [-14, -inUnits(hurdleTop, item) - 8, rowW(item, hurdles, hurdleSpread) + 40, 0],
      top: item =>
        row(item, hurdles, hurdleSpread).map(
          (x): Surface => [x - 5, -inUnits(hurdleTop, item), x + 5, -inUnits(hurdleTop, item)],
        ),
      d: (c, item) =>
        svg`${row(item, hurdles, hurdleSpread).map(x => hurdleSide(c, x, inUnits(hurdleTop, item)))}`,
    },
    f: {
      fit: item => [-34, -inUnits(hurdleTop, item) - 8, 34, 0],
      top: item => [[-28, -inUnits(hurdleTop, item), 28, -inUnits(hurdleTop, item)]],
      d: (c, item) => hurdleFront(c, inUnits(hurdleTop, item)),
    },
  }),
  scene('e_conos', 'Conos', [cones, coneSpread], {
    s: {
      fit: item => [-14, -28, rowW(item, cones, coneSpread) + 40, 0],
      d: (c, item) =>
        svg`${row(item, cones, coneSpread).map(x => svg`<g transform="translate(${x} 0) scale(.75 .93)">${cone(MK(c))}</g>`)}`,
    },
  }),
  scene('e_escalera', 'Escalera', [rungs], {
    s: {
      fit: item => [-6, -10, paramOf(rungs, item) * SQUARE + 30, 0],
      d: (_, item) => ladder(0, paramOf(rungs, item)),
    },
    f: { fit: [-30, -10, 30, 0], d: () => ladder(-26, 1, 52) },
  }),
  scene('e_picas', 'Picas', [poles, poleSpread], {
    s: {
      fit: item => [-14, -192, rowW(item, poles, poleSpread) + 40, 0],
      d: (c, item) => svg`${row(item, poles, poleSpread).map(x => pole(c, x))}`,
    },
  }),
  scene('e_companero', 'Compañero con goma', undefined, {
    s: {
      fit: [-30, -232, 30, 0],
      band: () => ({ from: [22, -124], to: 'cadera' }),
      d: partner,
    },
  }),
]

function scene(
  key: string,
  n: string,
  params: readonly SceneParam[] | undefined,
  views: Pick<EquipmentEntry, 's' | 'f'>,
): readonly [string, EquipmentEntry] {
  return [key, { n, esc: true, back: true, ...(params && { params }), ...views }]
}

function param(
  k: SceneParam['k'],
  n: string,
  min: number,
  max: number,
  step: number,
  u: string,
  def: number,
): SceneParam {
  return { k, n, min, max, step, u, def }
}

/** Converts a parameter from centimetres to stage units. */
function inUnits(param: SceneParam, item: FigureItem): number {
  return paramOf(param, item) * U
}

/** Where the elements of a row stand, such as hurdles. */
function row(item: FigureItem, amount: SceneParam, spread: SceneParam): number[] {
  return Array.from({ length: Math.round(paramOf(amount, item)) }, (_, i) => i * inUnits(spread, item))
}

function rowW(item: FigureItem, amount: SceneParam, spread: SceneParam): number {
  return (paramOf(amount, item) - 1) * inUnits(spread, item)
}

/** A box or step: joints can rest on its top. */
function platform(
  top: SceneParam,
  half: number,
  paint: (c: Colours, h: number) => Markup,
): EquipmentEntry['s'] {
  return {
    fit: item => [-half - 1, -inUnits(top, item) - 2, half + 1, 0],
    top: item => [[-half, -inUnits(top, item), half, -inUnits(top, item)]],
    d: (c, item) => paint(c, inUnits(top, item)),
  }
}

export function pad(c: Colours, a: Point, b: Point): Markup {
  return svg`${line(a, b, c.G, 13)}${line(a, b, c.T, 8)}`
}

function foot(c: Colours, x: number, half: number): Markup {
  return line([x - half, -2.5], [x + half, -2.5], c.G, 5)
}

function benchSide(c: Colours, item: FigureItem): Markup {
  const tilt = Math.PI + paramOf(ang, item) * DEGREE
  const pivot: Point = [-10, -43]
  const prop = polar(pivot, 50, tilt)
  return svg`${stroke(d`M${prop[0]} ${prop[1]}L${prop[0] + 4} -3M-14 -40L-22 -3M42 -40L46 -3M-17 -20H43`, c.G, 6)}
${foot(c, prop[0] + 4, 6)}${foot(c, -23, 8)}${foot(c, 46, 8)}
${pad(c, pivot, polar(pivot, 70, tilt))}${pad(c, pivot, [50, -43])}${disc(pivot, 4, c.A)}`
}

function benchFront(c: Colours, item: FigureItem): Markup {
  const back = 70 * Math.sin(paramOf(ang, item) * DEGREE)
  return svg`${line([0, -36], [0, -4], c.G, 8)}${foot(c, 0, 22)}
${back > 4 && box(-16.5, -48 - back, 33, back + 10, 6, c.T, [c.G, 3])}${box(-16.5, -48, 33, 12, 5, c.T, [c.G, 3])}`
}

function rackSide(c: Colours, item: FigureItem): Markup {
  const h = inUnits(rackBar, item)
  const holes = Array.from({ length: Math.floor((h + 30) / 22) }, (_, i) =>
    disc([0, -22 * (i + 1)], 1.7, c.bg),
  )
  return svg`${line([0, -4], [0, -h - 50], c.G, 8)}${holes}${foot(c, 0, 22)}${stroke(d`M2 ${-h + 9}H15V${-h + 4}`, c.G, 5)}
${disc([10, -h], 15, c.A)}${disc([10, -h], 10.4, 'none', [MK(c).OD, 2])}${disc([10, -h], 4.4, c.bg)}`
}

/** A loaded bar across the picture. */
function loadedBar(c: Colours, half: number, h: number): Markup {
  const { OD, M } = MK(c)
  const plates = [-1, 1].map(
    side =>
      svg`${box(side * (half - 10) - 3.5, -h - 25, 7, 50, 2, c.A)}${box(side * (half - 3) - 2.5, -h - 17, 5, 34, 2, OD)}`,
  )
  return svg`${line([2 - half, -h], [half - 2, -h], M, 4.8)}${plates}`
}

function rackFront(c: Colours, item: FigureItem): Markup {
  const h = inUnits(rackBar, item)
  const uprights = [-80, 80].map(
    x =>
      svg`${line([x, -4], [x, -h - 50], c.G, 8)}${foot(c, x, 13)}${line([x - 8, -h + 7], [x + 8, -h + 7], c.G, 5)}`,
  )
  return svg`${line([-80, -h - 48], [80, -h - 48], c.G, 6)}${uprights}${loadedBar(c, 98, h)}`
}

function pullUpSide(c: Colours, item: FigureItem): Markup {
  const h = inUnits(pullUpBar, item)
  return svg`${stroke(d`M-40 -4V${-h - 14}H0V${-h}`, c.G, 8)}${line([-38, -h + 20], [-14, -h - 12], c.G, 5)}${foot(c, -40, 20)}
${disc([0, -h], 6, c.A)}`
}

function pullUpFront(c: Colours, item: FigureItem): Markup {
  const h = inUnits(pullUpBar, item)
  const posts = [-84, 84].map(x => svg`${line([x, -4], [x, -h - 6], c.G, 8)}${foot(c, x, 14)}`)
  return svg`${line([-80, -h], [80, -h], c.A, 6)}${posts}`
}

function wallBarsSide(c: Colours): Markup {
  return svg`${line([0, -4.5], [0, -295.5], c.G, 9)}${RUNGS.map(i => disc([4, -30 * i - 6], 4, c.A))}`
}

function wallBarsFront(c: Colours): Markup {
  const bars = RUNGS.map(i =>
    i === 9
      ? line([-43, -30 * i - 4], [43, -30 * i - 4], c.A, 5)
      : svg`${line([-43, -30 * i - 4], [43, -30 * i - 4], c.G, 5)}${line([-42, -30 * i - 4.8], [42, -30 * i - 4.8], c.T, 2.6)}`,
  )
  return svg`${bars}${[-46, 46].map(x => line([x, -4], [x, -304], c.G, 8))}`
}

export function crate(c: Colours, half: number, h: number): Markup {
  return svg`${box(1.5 - half, -h + 1.5, 2 * half - 3, h - 3, 3, c.T, [c.G, 3])}
${h > 40 && stroke(d`M${11 - half} ${-h + 13}V-10M${half - 11} ${-h + 13}V-10`, c.G, 1.6, svg` stroke-opacity=".5"`)}
${line([-7, -h / 2], [7, -h / 2], c.G, 6, svg` stroke-opacity=".6"`)}${line([3 - half, -h + 2], [half - 3, -h + 2], c.A, 4)}`
}

export function step(c: Colours, half: number, h: number): Markup {
  const plate = Math.min(12, h - 4)
  return svg`${[-1, 1].map(side => line([side * (half - 12), -h + plate], [side * (half - 12), -4], c.G, 8))}
${box(1.5 - half, -h + 1.5, 2 * half - 3, plate - 1.5, 3, c.T, [c.G, 3])}${line([3 - half, -h + 2], [half - 3, -h + 2], c.A, 4)}`
}

export function mat(c: Colours, half: number, rolled = false): Markup {
  return svg`${box(-half, -5, 2 * half, 5, 2, c.A)}${box(-half, -1.8, 2 * half, 1.8, 0.9, MK(c).OD)}
${rolled && disc([half - 5, -6], 4, c.bg, [c.A, 2.6])}`
}

function wallSide(c: Colours): Markup {
  const marks = Array.from({ length: 10 }, (_, i) => d`M-16 ${-12 - 31 * i}L-4 ${-24 - 31 * i}`)
  return svg`${box(-18, -320, 18, 320, 0, c.T)}${stroke(marks.join(''), c.G, 1.6, svg` stroke-opacity=".55"`)}
${line([-1.5, -1.5], [-1.5, -318.5], c.G, 3)}`
}

function wallFront(c: Colours): Markup {
  return svg`<g opacity=".55">${box(-260, -320, 520, 320, 0, c.T)}${line([-260, -319], [260, -319], c.G, 3)}</g>`
}

function hook(c: Colours, at: Point): Markup {
  return svg`${disc(at, 7, c.A)}${disc(at, 3, c.bg)}`
}

export function fitball(c: Colours, r: number): Markup {
  const seam = (y: number, dip: number) => {
    const half = Math.sqrt((r - 3) ** 2 - (y + r) ** 2)
    return d`M${-half} ${y}Q0 ${y + dip} ${half} ${y}`
  }
  return svg`${disc([0, -r], r - 1.6, c.T, [c.A, 3.2])}
${stroke(seam(-1.3 * r, 0.42 * r) + seam(-0.66 * r, 0.32 * r), c.A, 2, svg` stroke-opacity=".5"`)}`
}

/** The net seen from the side: a Bézier curve from the crossbar to the ground behind the goal. */
const NET: readonly [Point, Point, Point, Point] = [
  [0, -302],
  [-62, -298],
  [-122, -160],
  [-170, -2],
]

function netPoint(t: number): Point {
  const [a, b, c, e] = NET
  const weight = (i: 0 | 1) =>
    (1 - t) ** 3 * a[i] + 3 * (1 - t) ** 2 * t * b[i] + 3 * (1 - t) * t * t * c[i] + t ** 3 * e[i]
  return [weight(0), weight(1)]
}

const NET_LINES = [0.2, 0.36, 0.52, 0.68, 0.84]
  .map(netPoint)
  .map(([x, y]) => d`M${x} ${y}V-2M${x} ${y}H0`)
  .join('')

function goalSide(c: Colours): Markup {
  const [a, b, e, f] = NET
  return svg`${stroke(NET_LINES, c.G, 1.5, svg` stroke-opacity=".45"`)}
${stroke(d`M${a[0]} ${a[1]}C${b[0]} ${b[1]} ${e[0]} ${e[1]} ${f[0]} ${f[1]}`, c.G, 2.4, svg` stroke-dasharray="7 5"`)}
${line([0, -6], [0, -299], c.G, 12)}${line([0, -5], [0, -299], '#ffffff', 7)}${disc([0, -302], 6.4, '#ffffff', [c.G, 2.5])}`
}

function goalFront(c: Colours): Markup {
  const upright = Array.from({ length: 18 }, (_, i) => d`M${-425 + 50 * i} -300V0`)
  const across = Array.from({ length: 5 }, (_, i) => d`M-452 ${-50 * (i + 1)}H452`)
  const frame = 'M-457 -4V-301H457V-4'
  return svg`${line([-470, -1], [470, -1], '#ffffff', 4)}
${stroke(upright.join('') + across.join(''), c.G, 1.5, svg` stroke-opacity=".45"`)}${stroke(frame, c.G, 12)}${stroke(frame, '#ffffff', 7)}`
}

export function hurdleSide(c: Colours, x: number, h: number): Markup {
  return svg`${line([x, -2.5], [x, -h + 5], c.G, 5)}${foot(c, x, 8)}${disc([x, -h + 5.5], 5.5, c.A)}`
}

export function hurdleFront(c: Colours, h: number): Markup {
  return svg`${[-25, 25].map(x => svg`${line([x, -2.5], [x, -h + 4], c.G, 5)}${foot(c, x, 7)}`)}
${line([-25, -h + 3.5], [25, -h + 3.5], c.A, 7)}`
}

function ladder(from: number, squares: number, length = squares * SQUARE): Markup {
  const dots = Array.from({ length: squares + 1 }, (_, i) =>
    disc([from + (i * length) / squares, -3], 4, YELLOW),
  )
  return svg`${line([from, -3], [from + length, -3], YELLOW, 3.6)}${dots}`
}

function pole(c: Colours, x: number): Markup {
  return svg`${shape(d`M${x - 12} 0Q${x - 11} -6 ${x} -6Q${x + 11} -6 ${x + 12} 0Z`, c.G)}${line([x, -6], [x, -184], YELLOW, 6)}
${[-90, -160].map(y => box(x - 3, y, 6, 30, 0, c.A))}`
}

function partner(c: Colours): Markup {
  return svg`<g opacity=".6">${disc([0, -215], 13, c.G)}${stroke('M0 -196L-4 -120L-18 -66L-30 -7L-20 -4M-4 -120L10 -66L4 -6L15 -5', c.G, 9)}
${stroke('M0 -190L7 -152L22 -124', c.G, 8.5)}</g>`
}

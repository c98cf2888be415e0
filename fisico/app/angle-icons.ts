import { type Markup, svg } from '../../common/markup.ts'
import { GREEN } from '../engine/colours.ts'
import { disc, line } from '../engine/shapes.ts'
import type { ArcGroup } from '../engine/sheet.ts'

/** An icon that shows on a small mannequin what an angle measures. */
export function aIcon(view: 'lado' | 'frente', group: ArcGroup, mode: string): Markup {
  const { points, bones } = MF[view]
  const shown = MICON.get(`${view}:${group}:${mode}`)
  const bone = ([a, b]: MiniBone, colour: string, width: number) =>
    line([...points[a]!], [...points[b]!], colour, width)
  const from = shown?.up ?? shown?.down
  const [x, y] = (from && points[from]) ?? [0, 0]
  return svg`<svg viewBox="0 0 32 35" width="34" height="37" aria-hidden="true">${disc([...points.head!], 3, '#b8b2aa')}${bones.map(it => bone(it, '#cfc9c1', 2.6))}
${from && line([x, y], [x, y + (shown?.up ? -15 : 15)], GREEN, 2, svg` stroke-dasharray="2 2"`)}${shown?.floor && line([2, 33], [30, 33], GREEN, 2.5)}
${shown?.bones.map(it => bone(it, GREEN, 3.6))}</svg>`
}

type MiniPoint = keyof typeof SIDE_POINTS | keyof typeof FRONT_POINTS
type MiniBone = readonly [MiniPoint, MiniPoint]

const SIDE_POINTS = {
  head: [13, 4],
  neck: [11, 8],
  sh: [11, 9],
  hip: [6, 18],
  knee: [17, 20],
  foot: [15, 30],
  hand: [24, 12],
  elbow: [18, 13],
} as const

const FRONT_POINTS = {
  head: [16, 4],
  neck: [16, 8],
  shD: [11, 9],
  shI: [21, 9],
  elbowD: [7, 15],
  handD: [6, 22],
  elbowI: [25, 15],
  handI: [26, 22],
  hip: [16, 19],
  hipD: [13, 19],
  hipI: [19, 19],
  kneeD: [11, 26],
  footD: [10, 33],
  kneeI: [21, 26],
  footI: [22, 33],
} as const

/** The small mannequins of the selection menu, in a box of 32 × 35. */
const MF: Record<
  'lado' | 'frente',
  { points: { readonly [P in MiniPoint]?: readonly [number, number] }; bones: readonly MiniBone[] }
> = {
  lado: {
    points: SIDE_POINTS,
    bones: [
      ['neck', 'hip'],
      ['hip', 'knee'],
      ['knee', 'foot'],
      ['sh', 'elbow'],
      ['elbow', 'hand'],
    ],
  },
  frente: {
    points: FRONT_POINTS,
    bones: [
      ['neck', 'hip'],
      ['shD', 'shI'],
      ['shD', 'elbowD'],
      ['elbowD', 'handD'],
      ['shI', 'elbowI'],
      ['elbowI', 'handI'],
      ['hipD', 'hipI'],
      ['hipD', 'kneeD'],
      ['kneeD', 'footD'],
      ['hipI', 'kneeI'],
      ['kneeI', 'footI'],
    ],
  },
}

/**
 * What an icon shows in green: the measured bones and, for some, a vertical line or the floor. The keys are
 * "view:group:mode"; `AMODES` in `engine/angles.ts` says what each mode measures.
 */
const MICON: ReadonlyMap<
  string,
  { bones: readonly MiniBone[]; up?: MiniPoint; down?: MiniPoint; floor?: true }
> = new Map([
  [
    'lado:rodilla:mp',
    {
      bones: [
        ['hip', 'knee'],
        ['knee', 'foot'],
      ],
    },
  ],
  ['lado:rodilla:pv', { bones: [['knee', 'foot']], down: 'knee' }],
  [
    'lado:cadera:tm',
    {
      bones: [
        ['neck', 'hip'],
        ['hip', 'knee'],
      ],
    },
  ],
  ['lado:cadera:tv', { bones: [['neck', 'hip']], up: 'hip' }],
  ['lado:cadera:ts', { bones: [['neck', 'hip']], floor: true }],
  [
    'lado:hombro:tb',
    {
      bones: [
        ['neck', 'hip'],
        ['sh', 'elbow'],
      ],
    },
  ],
  ['lado:hombro:bv', { bones: [['sh', 'elbow']], up: 'sh' }],
  [
    'lado:codo:ba',
    {
      bones: [
        ['sh', 'elbow'],
        ['elbow', 'hand'],
      ],
    },
  ],
  ['lado:codo:av', { bones: [['elbow', 'hand']], up: 'elbow' }],
  [
    'frente:rodilla:mp',
    {
      bones: [
        ['hipD', 'kneeD'],
        ['kneeD', 'footD'],
      ],
    },
  ],
  ['frente:cadera:pv', { bones: [['hipD', 'kneeD']], down: 'hipD' }],
  [
    'frente:cadera:ep',
    {
      bones: [
        ['hipD', 'kneeD'],
        ['hipI', 'kneeI'],
      ],
    },
  ],
  [
    'frente:hombro:tb',
    {
      bones: [
        ['neck', 'hip'],
        ['shD', 'elbowD'],
      ],
    },
  ],
  [
    'frente:codo:ba',
    {
      bones: [
        ['shD', 'elbowD'],
        ['elbowD', 'handD'],
      ],
    },
  ],
])

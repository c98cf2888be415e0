import { Dumbbell, Football, type IconNode, TennisBall, Timer, TrafficCone, Whistle } from 'lucide'

/** Line drawings of the materials, made for the same grid of 24 and the same stroke as lucide's icons. */

function lines(...paths: string[]): IconNode {
  return paths.map(d => ['path', { d }])
}

function ring(cx: number, cy: number, rx: number, ry = rx): IconNode {
  return [['ellipse', { cx, cy, rx, ry }]]
}

// Markers

export const flatCone: IconNode = [
  ...ring(12, 7.5, 3.2, 1.3),
  ...lines('M8.8 7.5C8.3 11.5 6 14.3 2.5 16c.8 2 4.8 3.3 9.5 3.3s8.7-1.3 9.5-3.3c-3.5-1.7-5.8-4.5-6.3-8.5'),
]
export const tallCone = TrafficCone
export const markerDisc: IconNode = [
  ...ring(12, 10.5, 9.5, 4.7),
  ...ring(12, 10.2, 3.2, 1.3),
  ...lines('M2.5 10.5v2.8c0 2.6 4.3 4.7 9.5 4.7s9.5-2.1 9.5-4.7v-2.8'),
]
export const uprightPole: IconNode = [...lines('M12 2.5v15.8'), ...ring(12, 18.5, 6.5, 2.8)]
export const crossPole = lines('M1.8 11h20.4', 'M6.5 5 2.8 19.5h7.4z', 'M17.5 5l-3.7 14.5h7.4z')
export const hoops: IconNode = [...ring(6.9, 7.4, 4.2), ...ring(17.1, 7.4, 4.2), ...ring(12, 16.6, 4.2)]
export const hurdle = lines('M3.5 5h17v4.5h-17z', 'M6.5 9.5V20', 'M17.5 9.5V20', 'M3 20h6.5', 'M14.5 20H21')

// Coordination and agility

export const agilityLadder = lines(
  'M8 2.5 3.5 21.5',
  'M16 2.5l4.5 19',
  'M7.5 5h9',
  'M6.4 9.5h11.2',
  'M5.2 14.5h13.6',
  'M4 19.5h16',
)
export const skippingRope: IconNode = [
  ['rect', { x: 2.5, y: 2.5, width: 3.6, height: 7, rx: 1.8 }],
  ['rect', { x: 17.9, y: 2.5, width: 3.6, height: 7, rx: 1.8 }],
  ...lines('M4.3 9.5c0 6.8 12.2 3.5 12.2 8.5 0 2-2 3.5-4.5 3.5s-4.5-1.5-4.5-3.5c0-5 12.2-1.7 12.2-8.5'),
]
export const parachute = lines(
  'M2.5 11.5a9.5 9 0 0 1 19 0c-1.9-1.5-4.4-1.5-6.3 0-1.9-1.5-4.5-1.5-6.4 0-1.9-1.5-4.4-1.5-6.3 0z',
  'M2.5 11.5 12 21.5l9.5-10',
  'M8.8 11.5l3.2 10 3.2-10',
)

// Balance and strength

export const stepPlatform = lines(
  'M3.5 8h17a1.5 1.5 0 0 1 0 4.5h-17a1.5 1.5 0 0 1 0-4.5z',
  'M4.5 12.5v4h5v-4',
  'M14.5 12.5v4h5v-4',
)
export const halfBall = lines(
  'M4 15a8 8.5 0 0 1 16 0',
  'M2 15h20',
  'M4.5 15l1 3.5h13l1-3.5',
  'M8 10.2c2.4-1 5.6-1 8 0',
)
export const balanceBoard = lines('M2.5 12.3l19-5.1', 'M7.2 11a5 5 0 0 0 9.6-2.6', 'M4 18.5h16')
export const longBand = lines(
  'M4.2 19.8c-2.2-2.2-1.7-6 1.5-7.5 4-1.8 8.6 1.5 12.6-.3 3.2-1.5 3.7-5.6 1.5-7.8s-6.3-1.7-7.8 1.5c-1.8 4 1.5 8.6-.3 12.6-1.5 3.2-5.3 3.7-7.5 1.5z',
)
export const miniBandsOnLegs = lines(
  'M8.5 2.5l-1 14.5-4 4h6',
  'M15.5 2.5l1 14.5 4 4h-6',
  'M8 9.5h8',
  'M7.7 13.5h8.6',
)
export const miniBand: IconNode = [
  ...ring(12, 9.5, 9.5, 5),
  ...lines('M2.5 9.5v4.3c0 2.8 4.3 5 9.5 5s9.5-2.2 9.5-5V9.5', 'M6 12.8c1.6-.9 3.7-1.4 6-1.4s4.4.5 6 1.4'),
]
export const gymBall: IconNode = [
  ...ring(12, 12, 9.5),
  ...lines('M3.8 7.5c4.7 2.5 11.7 2.5 16.4 0', 'M3 14.5c5 2.7 13 2.7 18 0'),
]
export const gymMat = lines('M2 12.5 8.5 7H22l-6.5 5.5z', 'M2 12.5V17h13.5v-4.5', 'M15.5 17 22 11.5V7')

// Balls

export const ball = Football
export const medicineBall: IconNode = [
  ...ring(12, 12, 9.5),
  ...lines(
    'M6 4.7c2.6 4.3 2.6 10.3 0 14.6',
    'M18 4.7c-2.6 4.3-2.6 10.3 0 14.6',
    'M12 8v8',
    'M10.8 9.7h2.4',
    'M10.8 14.3h2.4',
  ),
]
export const tennisBall = TennisBall
export const reactionBall = lines(
  'M18.1 3.9a2.8 2.8 0 0 1 2.7 4.6 2.8 2.8 0 0 1-2.7 4.6 2.8 2.8 0 0 1-5.2 0 2.8 2.8 0 0 1-2.7-4.6 2.8 2.8 0 0 1 2.7-4.6 2.8 2.8 0 0 1 5.2 0z',
  'M2 14l3.5 7.5L10 16l4 5.5',
)

// Goals and rebounds

export const smallGoal = lines(
  'M2.5 19V6h19v13',
  'M2.5 19l4-3.8h11l4 3.8',
  'M6.5 6v9.2',
  'M12 6v9.2',
  'M17.5 6v9.2',
  'M2.5 10.6h19',
)
export const reboundWall: IconNode = [
  ...ring(18.7, 5, 2.7),
  ...lines('M2.5 2.5H9v19H2.5z', 'M2.5 8.8H9', 'M2.5 15.2H9', 'M20.5 20.5 12.3 13l4.2-5.3'),
]
export const reboundNet = lines(
  'M8 4h13.5L16 17.5H2.5z',
  'M6.2 8.5h13.5',
  'M4.3 13h13.5',
  'M12.5 4 7 17.5',
  'M17 4l-5.5 13.5',
  'M20 8l1.5 12',
)
export const mannequin: IconNode = [
  ...ring(12, 4.3, 2.3),
  ...lines('M6.5 12a3 3 0 0 1 3-3h5a3 3 0 0 1 3 3l-1.8 9.5H8.3z', 'M5 21.5h14', 'M12 13.5v3'),
]

// Reaction and control

export const reactionLight: IconNode = [
  ...ring(12, 18.3, 9.5, 3.2),
  ...lines('M13.5 2 7.5 8.7h4.2L10.5 14l6-6.7h-4.2z'),
]
export const stopwatch = Timer
export const whistle = Whistle
export const bib = lines(
  'M8 2.5a4 5 0 0 0 8 0h3v5.2c0 1.7.8 2.8 2 3.3v10.5H3V11c1.2-.5 2-1.6 2-3.3V2.5z',
  'M3 16.5h18',
)

// Weights

export const barbell: IconNode = [
  ['rect', { x: 4.2, y: 5.5, width: 3.6, height: 13, rx: 1.2 }],
  ['rect', { x: 16.2, y: 5.5, width: 3.6, height: 13, rx: 1.2 }],
  ...lines('M1.5 12h2.7', 'M7.8 12h8.4', 'M19.8 12h2.7'),
]
export const weightPlate: IconNode = [
  ...ring(12, 12, 9.5),
  ...ring(12, 12, 1.8),
  ...lines('M7.8 7.8a6 6 0 0 1 8.4 0', 'M17.4 14.6a6 6 0 0 1-2.4 2.6', 'M9 17.2a6 6 0 0 1-2.4-2.6'),
]
export const dumbbell = Dumbbell
export const kettlebell = lines(
  'M8.2 21.5h7.6a7 7 0 1 0-7.6 0z',
  'M7.7 9.9 6.7 5.6a2.5 2.5 0 0 1 2.4-3.1h5.8a2.5 2.5 0 0 1 2.4 3.1l-1 4.3',
)
export const bulgarianBag = lines(
  'M4.5 6.5a9.4 9.4 0 1 0 15 0 7.8 7.8 0 0 1-15 0z',
  'M4.5 6.5 3 3.5',
  'M19.5 6.5l1.5-3',
)
export const weightedVest = lines(
  'M7.5 2.5 8.5 6a3.6 3.6 0 0 0 7 0l1-3.5 3.5 1.3v17.7H4V3.8z',
  'M12 8.7v12.8',
  'M7 12.5h2',
  'M7 17h2',
  'M15 12.5h2',
  'M15 17h2',
)

// Bands and suspension

export const suspensionTrainer = lines(
  'M8 2.5h8',
  'M12 2.5v3.3',
  'M6.3 13.5 12 5.8l5.7 7.7',
  'M2.5 21.5l3.8-8 3.8 8z',
  'M13.9 21.5l3.8-8 3.8 8z',
)
export const harness: IconNode = [
  ...ring(15.5, 4.3, 2),
  ...lines(
    'M13.5 9 11 14.5l3.5 3v4',
    'M11 14.5 8.5 18l-3.5 1.5',
    'M17.5 12.5l-2.5-1L13.5 9l-4 .5L8 12.5',
    'M2 13.8h7',
    'M2 10.8v6',
  ),
]

// Floor

export const foamRoller: IconNode = [
  ...ring(5.5, 12, 3.5, 6),
  ...ring(5.5, 12, 0.6, 1.2),
  ...lines(
    'M5.5 6H18c2 0 3.5 2.7 3.5 6S20 18 18 18H5.5',
    'M12.5 9v2',
    'M12.5 14v1.5',
    'M17 9v2',
    'M17 14v1.5',
  ),
]
export const slider: IconNode = [
  ...ring(12, 17.5, 9.5, 3.5),
  ...lines('M8 14V4.5h4.5v4.3l5 1.7c1 .4 1.5 1.2 1.5 2.2V14', 'M2 5.5h2.5', 'M2 9.5h2.5'),
]
export const rolledMat = lines('M22 19H9a7 7 0 1 1 7-7 4.2 4.2 0 0 1-8.4 0 1.7 1.7 0 0 1 3.2-.8')

// Gym

export const bench = lines(
  'M4 7.5h16a2 2 0 0 1 0 4H4a2 2 0 0 1 0-4z',
  'M7 11.5 5 19.5',
  'M17 11.5l2 8',
  'M3 19.5h4.5',
  'M16.5 19.5H21',
  'M6 15.5h12',
)
export const squatRack = lines(
  'M6.5 21.5V2.5h11v19',
  'M4 21.5h5',
  'M15 21.5h5',
  'M1.5 9.5h21',
  'M3 6.5v6',
  'M21 6.5v6',
)
export const pullUpBar: IconNode = [
  ...ring(12, 7.8, 2),
  ...lines('M2 2.8h20', 'M6 2.8l3 9.7h6l3-9.7', 'M12 12.5V17', 'M9.5 21.5 12 17l2.5 4.5'),
]
export const wallBars = lines('M5 2.5v19', 'M19 2.5v19', 'M5 5.5h14', 'M5 9.8h14', 'M5 14.2h14', 'M5 18.5h14')
export const jumpBox = lines(
  'M2.5 8.5h13v13h-13z',
  'M2.5 8.5l5.5-6h13.5l-6 6',
  'M21.5 2.5v13l-6 6',
  'M7.2 13.5h3.6',
)
export const stairStep = lines('M2.5 20.5v-15h6.3v5h6.4v5h6.3v5z')

import { build, type FullPose, mirrorPose, type PoseSpec, place, type View } from './skeleton.ts'

/** A posture that the tool panel offers. There is a list for the side view, and one for the front; the back mirrors that. */
interface PresetPose {
  id: string
  n: string
  d: PoseSpec
}

export function posesFor(view: View): readonly PresetPose[] {
  return view === 'lado' ? SIDE : FRONT
}

/** A new pose; an unknown id gives the first of the list. */
export function preset(id: string, view: View): FullPose {
  const entry = posesFor(view).find(pose => pose.id === id) ?? posesFor(view)[0]!
  const pose = build(entry.d, view === 'lado')
  if (view === 'espalda') mirrorPose(pose, true)
  return place(pose, id === 'colgado')
}

const SIDE: readonly PresetPose[] = [
  posture('pie', 'De pie', [200, 160], -90, -90, [80, 96], [96, 88], [88, 91], [93, 90]),
  posture('sentadilla', 'Sentadilla', [170, 200], -60, -65, [25, -15], [30, -10], [8, 100], [12, 98]),
  posture('zancada', 'Zancada', [200, 200], -90, -90, [90, 90], [92, 90], [5, 92], [108, 190]),
  posture('bisagra', 'Bisagra', [180, 160], -18, -15, [92, 92], [90, 90], [78, 96], [82, 96]),
  posture('sentado', 'Sentado', [190, 200], -88, -90, [75, 20], [80, 25], [2, 92], [-2, 90]),
  posture('arriba', 'Tumbado', [230, 250], 180, 180, [2, 0], [-2, 0], [-50, 75], [-55, 72]),
  posture('plancha', 'Plancha', [190, 240], -8, -10, [90, 0], [92, 2], [172, 174], [170, 172]),
  posture('cuadru', 'A gatas', [160, 200], -15, -25, [90, 90], [93, 90], [90, 197], [87, 197]),
  // A hanging pose isn't moved down to the floor: its hip must be so high that the feet don't touch it.
  posture('colgado', 'Colgado', [200, 150], -90, -90, [-80, -88], [-100, -92], [92, 90], [88, 92]),
]

const FRONT: readonly PresetPose[] = [
  posture('pie', 'De pie', [200, 160], -90, -90, [100, 92], [80, 88], [93, 90], [87, 90]),
  posture('sentadilla', 'Sentadilla', [200, 200], -90, -90, [70, -40], [110, -140], [125, 80], [55, 100]),
  posture('arriba', 'Arriba', [200, 160], -90, -90, [-110, -95], [-70, -85], [93, 90], [87, 90]),
  posture('cruz', 'En cruz', [200, 160], -90, -90, [180, 180], [0, 0], [93, 90], [87, 90]),
  posture('abierto', 'Abierto', [200, 170], -90, -90, [-140, -125], [-40, -55], [112, 105], [68, 75]),
  posture('lateral', 'Lateral', [200, 200], -82, -88, [95, 88], [80, 92], [135, 70], [55, 55]),
  posture('unapierna', '1 pierna', [200, 160], -90, -90, [130, 60], [50, 120], [93, 90], [45, 115]),
  posture('colgado', 'Colgado', [200, 150], -90, -90, [-115, -95], [-65, -85], [93, 90], [87, 90]),
]

function posture(
  id: string,
  n: string,
  hip: [number, number],
  t: number,
  h: number,
  aD: [number, number],
  aI: [number, number],
  lD: [number, number],
  lI: [number, number],
): PresetPose {
  return { id, n, d: { hip, t, h, aD, aI, lD, lI } }
}

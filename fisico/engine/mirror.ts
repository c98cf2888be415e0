import { entryOf } from './catalogue.ts'
import type { FigureItem, FigureSheet, Frame, Frames, Holder } from './sheet.ts'
import {
  CENTRE,
  copyPose,
  FLOOR,
  type Joint,
  lowest,
  mirrorPose,
  normPose,
  type Pose,
  place,
  type Side,
  shift,
  sideOf,
  swapSides,
} from './skeleton.ts'

/** Mirrors the whole sheet. Except in the side view, this also swaps the mannequin's right and left limbs. */
export function mirrorSheet(sheet: FigureSheet, centre = CENTRE): void {
  const front = sheet.vista !== 'lado'
  const across = (x: number) => Math.round(2 * centre - x)
  const mirrorFrames = ({ ini, fin }: Frames) => {
    for (const pose of [ini, fin]) if (pose) mirrorPose(pose, front, centre)
  }
  mirrorFrames(sheet.frames)
  // `conv` is a copy of this view's poses, which later shows whether they were changed. It must be mirrored with them.
  for (const cache of Object.values(sheet.vcache ?? {})) {
    const shown = JSON.parse(cache.conv) as Frames
    mirrorFrames(shown)
    cache.conv = JSON.stringify(shown)
  }
  for (const item of sheet.items) mirrorItem(item, front, across)
  for (const arrow of sheet.arrows) {
    arrow.x1 = across(arrow.x1)
    arrow.x2 = across(arrow.x2)
    if (arrow.xc !== undefined) arrow.xc = across(arrow.xc)
  }
  for (const text of sheet.texts) text.x = across(text.x)
  if (front) {
    for (const pose of Object.values(sheet.vcache?.lado?.frames ?? {})) if (pose) swapSides(pose)
    for (const arc of sheet.arcs) arc.s = otherSide(arc.s)
    sheet.trails = sheet.trails.map(opposite)
  } else sheet.dir = sheet.dir === 1 ? -1 : 1
}

/**
 * Gives all bones their standard length again, and moves the mannequin so that the pose of `frame` is in the middle. Of two
 * poses the lower one stands on the floor and the other keeps its height over it: the end of a jump stays in the air.
 */
export function resetPoses(sheet: FigureSheet, frame: Frame): void {
  const side = sheet.vista === 'lado'
  const { ini, fin } = sheet.frames
  const ground = Math.max(lowest(ini), fin ? lowest(fin) : -Infinity)
  const renewed = (pose: Pose) => {
    const norm = normPose(pose, side)
    return shift(norm, [0, FLOOR - (ground - lowest(pose)) - lowest(norm)])
  }
  sheet.frames = { ini: renewed(ini), fin: fin && renewed(fin) }
  const edited = sheet.frames[frame] ?? sheet.frames.ini
  const aside = place(copyPose(edited)).cadera[0] - edited.cadera[0]
  for (const pose of Object.values(sheet.frames)) if (pose) shift(pose, [aside, 0])
}

function mirrorItem(item: FigureItem, front: boolean, across: (x: number) => number): void {
  item.x = across(item.x)
  item.r = -(item.r ?? 0) || 0
  item.fx = item.fx === -1 ? 1 : -1
  if (item.ao) item.ao = [-item.ao[0], item.ao[1]]
  if (front) {
    const { gD, gI } = item
    if (typeof gI === 'number') item.gD = -gI
    if (typeof gD === 'number') item.gI = -gD
    if (item.att) item.att = opposite(item.att) as Holder
    // A two-hand hold is always noted on the right hand.
    if (item.two) item.att = 'manoD'
  } else if (item.two && entryOf(item.t).two === 'ring') {
    // In the side view the hands keep their names: without this, the ball would jump to the other side of them.
    item.cs = (item.cs ?? -1) === -1 ? 1 : -1
  }
}

function otherSide(side: Side): Side {
  return side === 'D' ? 'I' : 'D'
}

function opposite(joint: Joint): Joint {
  const side = sideOf(joint)
  return side ? (`${joint.slice(0, -1)}${otherSide(side)}` as Joint) : joint
}

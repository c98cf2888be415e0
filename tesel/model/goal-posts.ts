import { viewUnit } from './context.ts'
import { materialScale } from './material-frame.ts'
import type { BoardItem, MaterialItem, Point } from './types.ts'
import { fromFrame } from './vector.ts'

type GoalMaterial = MaterialItem & { kind: 'goal' | 'minigoal' }

/** The goals that can be placed, in picture units. */
const GOALS: Readonly<Record<GoalMaterial['kind'], readonly [halfWidth: number, halfDepth: number]>> = {
  goal: [3.66, 1],
  minigoal: [1, 0.5],
}

export function isGoalMaterial(item: BoardItem | undefined): item is GoalMaterial {
  return item?.t === 'mat' && Object.hasOwn(GOALS, item.kind)
}

/** The two posts at the open side of a goal. */
export function goalPosts(goal: GoalMaterial): [Point, Point] {
  const scale = materialScale(goal, viewUnit())
  const [halfWidth, halfDepth] = GOALS[goal.kind]
  const [x, y] = [halfWidth * scale, halfDepth * scale]
  return [fromFrame(goal, -x, y), fromFrame(goal, x, y)]
}

/** The posts of the goal that belongs to the view; the field without lines has none. */
export function viewGoalPosts(view: string | undefined): [Point, Point] | null {
  if (view === 'libre') return null
  return [
    { x: -3.66, y: 0 },
    { x: 3.66, y: 0 },
  ]
}

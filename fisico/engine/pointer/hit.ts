import { distance, type Point } from '../points.ts'
import { isBack } from '../scene-svg.ts'
import type { Joint } from '../skeleton.ts'
import { sp, stage } from '../stage.ts'
import { editor, poseOf, type Tool } from '../state.ts'

/**
 * The attributes of what can be touched, the most important first: scene handles and arrows' ends, texts and angles, joints,
 * items, the mannequin, arrows, items behind the mannequin, trails. Of things in the same row, a press picks the topmost.
 */
const MARKS = [
  ['data-h', 'data-e'],
  ['data-t', 'data-arc'],
  ['data-j'],
  ['data-i'],
  ['data-f'],
  ['data-a'],
  [], // items behind the mannequin
  ['data-tr'],
]
const BEHIND = 6
const HITSEL = MARKS.flat()
  .map(mark => `[${mark}]`)
  .join()

/** What the tools for trails (`ras`) and angles (`arc`) work on. They ignore everything that lies over it. */
const WORKS_ON: Partial<Record<Tool, string>> = { ras: '[data-j]', arc: '[data-arc],[data-j]' }

/** The element that a press means: the most important under the finger, the topmost of equals. */
export function pickTarget(event: PointerEvent): Element | null {
  const { svg } = stage!
  const marks = (editor.tool && WORKS_ON[editor.tool]) ?? HITSEL
  let best: Element | null = null
  let rank = MARKS.length
  for (const element of document.elementsFromPoint(event.clientX, event.clientY)) {
    const marked = element.closest(marks)
    if (!marked || !svg.contains(marked) || rankOf(marked) >= rank) continue
    best = marked
    rank = rankOf(marked)
  }
  if (best?.hasAttribute('data-j')) return nearestJoint(sp(event)) ?? best
  return best ?? (event.target as Element).closest(marks)
}

function rankOf(element: Element): number {
  const rank = MARKS.findIndex(marks => marks.some(mark => element.hasAttribute(mark)))
  const item = editor.ex.items.find(({ id }) => id === element.getAttribute('data-i'))
  return item && isBack(item, editor.ex) ? BEHIND : rank
}

/** How near to a joint a press must be to pick it. */
const JOINT_NEAR = 14

/**
 * Of joints that lie close together, a press picks the nearest, not the topmost. A second press at the same place picks
 * the joint beside it: otherwise one of two hands on a kettlebell could not be reached.
 */
function nearestJoint(at: Point): Element | null {
  const pose = poseOf(editor.frame)
  const [first, second] = [...stage!.svg.querySelectorAll('[data-j]')]
    .flatMap(element => {
      const joint = element.getAttribute('data-j') as Joint
      return pose[joint] ? [{ element, joint, away: distance(at, pose[joint]) }] : []
    })
    .sort((a, b) => a.away - b.away)
  const takesSecond =
    first?.joint === editor.selJ && second && second.away - first.away < 7 && second.away <= JOINT_NEAR
  const chosen = takesSecond ? second : first
  return chosen && chosen.away <= JOINT_NEAR ? chosen.element : null
}

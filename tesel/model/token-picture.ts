import { type Markup, svg } from '../../common/markup.ts'
import { itemScale, KEEPER_ACTIONS } from './catalog.ts'
import { keeperActionBadgeShapes } from './keeper-actions.ts'
import { circlePathD } from './path-data.ts'
import { pointDistance, round2 } from './points.ts'
import { type Shape, shapesToSvg } from './shapes.ts'
import { stepGroupMembers } from './steps.ts'
import { badgeOffset, renderTokenSvg } from './tokens.ts'
import type { Theme, TokenItem } from './types.ts'

/** A token as it stands on the board: the person, what they do there and which step this is. */
export function tokenPicture(token: TokenItem, theme: Theme, u: number) {
  const steps = token.pg ? stepGroupMembers(token.pg) : []
  const stack = steps.filter(step => pointDistance(step, token) <= SAME_SPOT)
  // Several steps on one spot are shown as one person, the last, with all their badges.
  if (stack.length > 1 && stack.at(-1) !== token) return

  const isEarlier = steps.some(step => (step.ps ?? 0) > (token.ps ?? 0))
  return {
    place: svg`translate(${round2(token.x)} ${round2(token.y)}) scale(${itemScale(token)})`,
    opacity: isEarlier ? 0.42 : undefined,
    art: svg`${isEarlier && earlierRing(theme, u)}${renderTokenSvg(token, theme, u)}${actionBadge(token, u)}`,
    beside: shapesToSvg(stepBadges(token, stack.length > 1 ? stack : [token], theme, u)),
    grip: () => svg`<circle r="${round2(1.3 * u)}" fill="rgba(0,0,0,0)"/>`,
  }
}

const SAME_SPOT = 0.12

function earlierRing(theme: Theme, u: number): Markup {
  return svg`<circle r="${round2(1.02 * u)}" fill="none" stroke="${theme.ink}" stroke-width="${round2(0.07 * u)}" stroke-dasharray="${round2(0.22 * u)} ${round2(0.16 * u)}"/>`
}

function actionBadge({ act, ac = 'tr' }: TokenItem, u: number): Markup | false {
  if (!act || !Object.hasOwn(KEEPER_ACTIONS, act)) return false
  const { x, y } = badgeOffset(ac, u)
  return shapesToSvg([...keeperActionBadgeShapes(act, x, y, 0.52 * u), rim(x, y, 0.55, u)])
}

/** One badge for each step, in a row that grows away from the disc. */
function stepBadges(token: TokenItem, steps: readonly TokenItem[], theme: Theme, u: number): Shape[] {
  if (!token.pg && !token.pn) return []
  const corner = badgeOffset(token.sc ?? 'tl', u)
  const first = corner.x > 0 ? 0 : 1 - steps.length
  return steps.flatMap((step, i) => {
    const [x, y] = [corner.x + 0.96 * u * (first + i), corner.y]
    return [
      { d: circlePathD(x, y, 0.48 * u), fill: theme.light ? theme.ink : theme.bg },
      rim(x, y, 0.48, u),
      { txt: String(step.pn || step.ps || 1), x, y, fs: 0.56 * u, color: '#FFFFFF' },
    ]
  })
}

function rim(x: number, y: number, radius: number, u: number): Shape {
  return { d: circlePathD(x, y, radius * u), stroke: '#FFFFFF', w: 0.07 * u }
}

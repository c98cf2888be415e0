import { clamp } from '../../../common/clamp.ts'
import { writeLocal } from '../../../common/local-storage.ts'
import { lookUp } from '../../model/records.ts'
import { type BoardSession, session } from '../../model/session.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'

/** Holding the dock lifts it; it comes down on the nearest side of the stage. */

type DockSide = BoardSession['dock']

const STORED = 'velmar-tesel-dock2'
const HOLD = 450
const EDGE = 4

/** Sides of earlier versions, which also knew corners. */
const OLD_SIDES: Readonly<Record<string, DockSide>> = {
  'dk-bc': 'dk-b',
  'dk-bl': 'dk-b',
  'dk-br': 'dk-b',
  'dk-tl': 'dk-t',
  'dk-tr': 'dk-t',
}
const SIDES: readonly DockSide[] = ['dk-b', 'dk-t', 'dk-l', 'dk-r']

export function setDockSide(side: string): void {
  session.dock = lookUp(OLD_SIDES, side) ?? SIDES.find(known => known === side) ?? 'dk-b'
  writeLocal(STORED, session.dock)
  bumpRev()
}

let landedAt = Number.NEGATIVE_INFINITY

/** The click that follows from letting the dock go presses no button. */
export function swallowsClick(): boolean {
  return performance.now() - landedAt < 350
}

/** A finger that carries the dock must not scroll it: the browser would take the touch away. */
export function keepTouchOfDock(dock: HTMLDivElement): () => void {
  const hold = (event: TouchEvent) => dock.classList.contains('moving') && event.preventDefault()
  dock.addEventListener('touchmove', hold, { passive: false })
  return () => dock.removeEventListener('touchmove', hold)
}

export function pressDock(press: PointerEvent): void {
  if (press.button !== 0) return
  const dock = document.getElementById('dock')!
  const listening = new AbortController()
  const options = { signal: listening.signal }
  let lifted: LiftedDock | undefined
  const holding = setTimeout(() => {
    lifted = liftDock(dock, press)
  }, HOLD)

  const follow = (move: PointerEvent) => {
    if (move.pointerId !== press.pointerId) return
    if (lifted) lifted.follow(move)
    else if (Math.hypot(move.clientX - press.clientX, move.clientY - press.clientY) > 10) letGo()
  }
  const end = (release: PointerEvent) => {
    if (release.pointerId === press.pointerId) letGo()
  }
  const letGo = () => {
    clearTimeout(holding)
    listening.abort()
    lifted?.land()
  }
  window.addEventListener('pointermove', follow, options)
  window.addEventListener('pointerup', end, options)
  window.addEventListener('pointercancel', end, options)
}

interface LiftedDock {
  follow: (move: PointerEvent) => void
  land: () => void
}

function liftDock(dock: HTMLElement, { clientX, clientY, pointerId }: PointerEvent): LiftedDock {
  navigator.vibrate?.(15)
  try {
    dock.setPointerCapture(pointerId)
  } catch {}
  const stageElement = dock.parentElement!
  const stage = stageElement.getBoundingClientRect()
  const { left, top, width, height } = dock.getBoundingClientRect()
  const [gripX, gripY] = [clientX - left, clientY - top]
  const slots = SIDES.map(side => slotOf(side, stage))
  stageElement.append(...slots.map(({ element }) => element))
  dock.classList.add('moving')
  session.trayCat = ''
  bumpRev()

  let side: DockSide | undefined
  return {
    follow(move) {
      const x = clamp(move.clientX - gripX - stage.left, EDGE, stage.width - width - EDGE)
      const y = clamp(move.clientY - gripY - stage.top, EDGE, stage.height - height - EDGE)
      Object.assign(dock.style, { left: `${x}px`, top: `${y}px` })
      const distance = (slot: Slot) => Math.hypot(slot.x - x - width / 2, slot.y - y - height / 2)
      const nearest = slots.reduce((best, slot) => (distance(slot) < distance(best) ? slot : best))
      for (const slot of slots) slot.element.classList.toggle('on', slot === nearest)
      side = nearest.side
    },
    land() {
      landedAt = performance.now()
      dock.classList.remove('moving')
      dock.removeAttribute('style')
      for (const { element } of slots) element.remove()
      if (!side) return
      setDockSide(side)
      showToast(side === 'dk-l' || side === 'dk-r' ? 'Menú colocado en vertical' : 'Menú colocado')
    },
  }
}

interface Slot {
  side: DockSide
  x: number
  y: number
  element: HTMLElement
}

/** Where the dock may come down, marked on the stage. */
function slotOf(side: DockSide, { width, height }: DOMRect): Slot {
  const x = side === 'dk-l' ? 40 : side === 'dk-r' ? width - 40 : width / 2
  const y = side === 'dk-t' ? 40 : side === 'dk-b' ? height - 40 : height / 2
  const element = document.createElement('div')
  element.className = 'dockslot'
  element.dataset.slot = side
  Object.assign(element.style, { left: `${x - 28}px`, top: `${y - 28}px` })
  return { side, x, y, element }
}

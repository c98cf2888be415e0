import { clamp } from '../../../common/clamp.ts'
import { type Lifted, liftByHolding } from '../../../common/held-press.ts'
import { writeLocal } from '../../../common/local-storage.ts'
import { lookUp } from '../../model/records.ts'
import { type BoardSession, session } from '../../model/session.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'

/** Holding the dock lifts it; it comes down on the nearest side of the stage. */

type DockSide = BoardSession['dock']

const STORED = 'velmar-tesel-dock2'
const EDGE = 4

/** In earlier versions the dock could also lie in a corner. These are the sides to which it goes now. */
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

/** Lets the dock be carried to another side, until the returned function is called. */
export function carryDock(dock: HTMLDivElement): () => void {
  return liftByHolding(dock, {
    ms: 450,
    slack: 10,
    find: press => press,
    lift: press => liftDock(dock, press),
  })
}

function liftDock(dock: HTMLElement, press: PointerEvent): Lifted {
  navigator.vibrate?.(15)
  try {
    dock.setPointerCapture(press.pointerId)
  } catch {}
  const stageElement = dock.parentElement!
  const stage = stageElement.getBoundingClientRect()
  const { left, top, width, height } = dock.getBoundingClientRect()
  const [gripX, gripY] = [press.x - left, press.y - top]
  const slots = SIDES.map(side => slotOf(side, stage))
  stageElement.append(...slots.map(({ element }) => element))
  dock.classList.add('moving')
  Object.assign(dock.style, { left: `${left - stage.left}px`, top: `${top - stage.top}px` })
  session.trayCat = ''
  bumpRev()

  let side: DockSide | undefined
  return {
    move(to) {
      const x = clamp(to.x - gripX - stage.left, EDGE, stage.width - width - EDGE)
      const y = clamp(to.y - gripY - stage.top, EDGE, stage.height - height - EDGE)
      Object.assign(dock.style, { left: `${x}px`, top: `${y}px` })
      const distance = (slot: Slot) => Math.hypot(slot.x - x - width / 2, slot.y - y - height / 2)
      const nearest = slots.reduce((best, slot) => (distance(slot) < distance(best) ? slot : best))
      for (const slot of slots) slot.element.classList.toggle('on', slot === nearest)
      side = nearest.side
    },
    end(how) {
      dock.classList.remove('moving')
      dock.removeAttribute('style')
      for (const { element } of slots) element.remove()
      if (!side || how === 'gone') return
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

import { swallowEndingClick } from '../../../common/ending-click.ts'
import { session } from '../../model/session.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { moveLibraryItems } from './board-commands.ts'
import { findFolder } from './folders.ts'
import { expandToExercises } from './move-items.ts'
import { type Panel, startSelecting, stopSelecting, toggleMark } from './panel.ts'

/** A card that is being pressed. After a long press it is marked, and can be carried to a folder. */
interface Press {
  pointer: number
  x: number
  y: number
  kind: 'boards' | 'folders'
  id: string
  timer: ReturnType<typeof setTimeout>
  isHeld: boolean
  isCarried: boolean
  /** The folder under the finger, where the card would be dropped. */
  over: HTMLElement | null
}

const HOLD_MS = 450
/** Pixels that a finger may tremble: beyond them the list scrolls or, after a long press, the card is carried. */
const SCROLL_DISTANCE = 10
const CARRY_DISTANCE = 8

/** Follows long presses on the cards of a panel, until the returned function is called. */
export function carryCards(panel: Panel): () => void {
  const { state } = panel
  const body = panel.body.current!
  const sheet = body.parentElement!
  const listening = new AbortController()
  const { signal } = listening
  let press: Press | undefined

  function down(event: PointerEvent): void {
    letGo()
    const target = event.target as Element
    const card = target.closest<HTMLElement>('[data-card], [data-folder]')
    if (!card || event.button || !event.isPrimary || target.closest('.icon-button')) return
    const { card: board, folder } = card.dataset
    press = {
      pointer: event.pointerId,
      x: event.clientX,
      y: event.clientY,
      kind: board ? 'boards' : 'folders',
      id: (board ?? folder)!,
      timer: setTimeout(hold, HOLD_MS),
      isHeld: false,
      isCarried: false,
      over: null,
    }
  }

  function hold(): void {
    const { kind, id } = press!
    press!.isHeld = true
    navigator.vibrate?.(15)
    if (!state.getState().selecting) startSelecting(panel)
    if (!state.getState()[kind].has(id)) toggleMark(panel, kind, id)
  }

  function move(event: PointerEvent): void {
    if (event.pointerId !== press?.pointer) return
    const { clientX: x, clientY: y } = event
    const distance = Math.hypot(x - press.x, y - press.y)
    if (!press.isHeld) {
      if (distance > SCROLL_DISTANCE) letGo()
      return
    }
    if (!press.isCarried && distance <= CARRY_DISTANCE) return
    press.isCarried = true
    const dragged = state.getState().dragged ?? {
      ...describe(press),
      needsRoot: !sheet.querySelector('[data-drop=""]'),
    }
    state.setState({ dragged: { ...dragged, x, y } })
    aimAt(document.elementFromPoint(x, y)?.closest<HTMLElement>('[data-drop]') ?? null)

    // Near its upper and lower edge, the list scrolls.
    const { top, bottom } = body.getBoundingClientRect()
    if (y < top + 50) body.scrollBy(0, -12)
    else if (y > bottom - 50) body.scrollBy(0, 12)
  }

  function up(event: PointerEvent): void {
    if (event.pointerId !== press?.pointer) return
    const { isHeld, over } = press
    letGo()
    if (!isHeld) return
    swallowEndingClick()
    if (over) void drop(over.dataset.drop || null)
  }

  async function drop(target: string | null): Promise<void> {
    const { boards, folders } = state.getState()
    stopSelecting(panel)
    await moveLibraryItems(expandToExercises(boards), [...folders], target)
    bumpRev()
  }

  /** The browser has taken over the touch, to scroll for example. That doesn't drop a card that is being carried. */
  function cancel(event: PointerEvent): void {
    if (event.pointerId === press?.pointer && !press.isCarried) up(event)
  }

  function aimAt(target: HTMLElement | null): void {
    if (!press || press.over === target) return
    delete press.over?.dataset.over
    press.over = target
    if (target) target.dataset.over = ''
  }

  function letGo(): void {
    aimAt(null)
    clearTimeout(press?.timer)
    press = undefined
    if (state.getState().dragged) state.setState({ dragged: null })
  }

  function describe({ kind, id }: Press): { label: string; thumb: string | undefined } {
    const { boards, folders } = state.getState()
    const count = boards.size + folders.size
    const board = kind === 'boards' ? session.saved.get(id) : undefined
    const name = board?.title ?? findFolder(id)?.name ?? ''
    return { label: count > 1 ? `${count} elementos` : name, thumb: board?.thumb }
  }

  sheet.addEventListener('pointerdown', down, { signal })
  window.addEventListener('pointermove', move, { signal })
  window.addEventListener('pointerup', up, { signal })
  window.addEventListener('pointercancel', cancel, { signal })
  // A held card stays under the finger: the list must not scroll, nor the sheet be pushed away.
  sheet.addEventListener('touchmove', event => press?.isHeld && event.preventDefault(), {
    capture: true,
    passive: false,
    signal,
  })
  sheet.addEventListener(
    'contextmenu',
    event => (event.target as Element).closest('[data-card], [data-folder]') && event.preventDefault(),
    { signal },
  )
  return () => {
    letGo()
    listening.abort()
  }
}

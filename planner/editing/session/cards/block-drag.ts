import { type Lifted, liftByHolding, type Point } from '../../../../common/held-press.ts'
import { isTypingField } from '../../../shell/typing/text-fields.ts'
import type { DropTarget } from '../model/block-list.ts'
import { carryCard } from './carried-card.ts'
import { cardOf } from './show-card.ts'

interface DragEvents {
  /** Folds all cards. Also shows the parts of the session that have no exercise yet, so that one can be dropped there. */
  onLift(): void
  /** Undoes what `onLift` did. Without a target the block stays where it was. */
  onDrop(id: string, target: DropTarget | undefined): void
}

/** Lets a long press lift any card of the list. Returns a function that ends this. */
export function watchBlockDrags(list: HTMLElement, events: DragEvents): () => void {
  const lift = (id: string, at: Point) => liftBlock(id, at, events)
  return liftByHolding(list, { ms: 350, slack: 8, isOnText: true, find: liftableId, lift })
}

function liftableId(event: PointerEvent): string | undefined {
  const target = event.target as HTMLElement
  if (!event.isPrimary || document.querySelector('.ovl')) return undefined
  // The list of materials has long presses of its own. So have the thumbnails of phases, except for a mouse.
  if (target.closest(event.pointerType === 'mouse' ? '.mats' : '.mats, .cxth')) return undefined
  const isEditable = isTypingField(target) || target.isContentEditable || target.matches('select')
  if (isEditable && !target.closest('.block-head')) return undefined
  return target.closest<HTMLElement>('.block')?.dataset.id
}

function liftBlock(id: string, at: Point, events: DragEvents): Lifted | undefined {
  // Lifts nothing if the card is gone, or if the same press has begun to drag its minutes.
  if (cardOf(id)?.querySelector('.drag') !== null) return undefined
  events.onLift()
  const carried = carryCard(cardOf(id)!, at)
  return {
    move: carried.move,
    end(how, { y }) {
      const target = how === 'dropped' ? carried.target() : undefined
      carried.release()
      if (how === 'gone') return
      events.onDrop(id, target)
      // The cards above the dropped one have unfolded: scroll, so that it stays where it was let go.
      window.scrollBy(0, (cardOf(id)?.getBoundingClientRect().top ?? 0) - y + 30)
    },
  }
}

import { liftByHolding } from '../../../common/held-press.ts'
import { clearSelection, getFolderStore, toggleSelection } from '../../core/folders/folder-store.ts'
import { CARD, idOf, isFolder, kindOf } from './card-markup.ts'
import type { DragContext } from './drops.ts'
import { lift, SLACK } from './lift.ts'

const HOLD_MS = 350
/** After a drop, taps on cards do nothing for this long. */
const GUARD_MS = 350

/** A press on one of these doesn't lift the card. The last two are a popover and what lies behind it. */
const CONTROLS = 'button:not(.folder-card-name), input, textarea, select, a, label, .cfgp, .cfgbg'
/** A tap here doesn't end the selection: on its toolbar, in a dialog, on the lock screen or in a popover. */
const KEEPS_SELECTION = '.selection-bar, .ovl, #klk, .cfgp, .cfgbg'

/** Listens for long presses on cards, and for the taps that change a selection. Returns a function that stops this. */
export function watchCardGestures(context: DragContext): () => void {
  const watching = new AbortController()
  let droppedAt = Number.NEGATIVE_INFINITY

  const endLifting = liftByHolding(document.body, {
    ms: HOLD_MS,
    slack: SLACK,
    find: liftableCard,
    lift(card, at) {
      if (!card.isConnected) return undefined
      const lifted = lift(context, card, at)
      return {
        move: lifted.move,
        end(how, last) {
          droppedAt = performance.now()
          lifted.end(how, last)
        },
      }
    },
  })

  function onClick(event: MouseEvent) {
    const target = event.target as Element
    const card = target.closest<HTMLElement>(CARD)
    if (card && event.timeStamp - droppedAt < GUARD_MS) return swallow(event)
    const { msel } = getFolderStore()
    if (!msel || target.closest(KEEPS_SELECTION)) return
    if (!card || kindOf(card) !== msel.w || isFolder(card) !== msel.f) return clearSelection()
    swallow(event)
    toggleSelection(idOf(card))
  }

  document.addEventListener('click', onClick, { signal: watching.signal, capture: true })
  return () => {
    endLifting()
    watching.abort()
  }
}

function liftableCard({ target }: PointerEvent): HTMLElement | null {
  const element = target as Element
  const hasOwnHold = element.closest('[data-hold]') && !getFolderStore().msel
  if (hasOwnHold || element.closest(CONTROLS) || document.querySelector('.ovl')) return null
  return element.closest(CARD)
}

function swallow(event: Event): void {
  event.preventDefault()
  event.stopPropagation()
}

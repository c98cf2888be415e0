import { createStore } from 'zustand/vanilla'
import { isTypingField } from '../../shell/typing/text-fields.ts'
import type { ClubTab } from './club-texts.ts'

interface ClubPageState {
  readonly tab: ClubTab
  /** The page or the set-up shows. */
  readonly shown: boolean
  /** The page is open and saves by itself. */
  readonly auto: boolean
  /** Opens the page; absent within the set-up. */
  readonly ir?: (() => void) | undefined
  /** To be run when the page opens. */
  readonly pend?: (() => void) | undefined
  /** Stores the kits and staff that are being edited; returns an empty text, or why that failed. */
  readonly saveLists?: () => Promise<string>
  /** Closes what is being edited in place (a field, a person, the stadium), keeping its changes. */
  readonly closeCard?: (() => void) | undefined
}

/** What outlives the club's page, so that an undo can bring it back. */
export const clubPageState = createStore<ClubPageState>(() => ({ tab: 'ident', shown: false, auto: false }))

/** Somebody types, or has a card open that knows its entry by its place: what shows stands still meanwhile. */
export function isBeingEdited(): boolean {
  const focused = globalThis.document?.activeElement
  return (!!focused && isTypingField(focused)) || !!clubPageState.getState().closeCard
}

/** Back is no press outside a card, so whoever leaves closes it first. */
export function closeOpenCard(): void {
  const { closeCard } = clubPageState.getState()
  if (!closeCard) return
  closeCard()
  clubPageState.setState({ closeCard: undefined })
}

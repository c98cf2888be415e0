import { createStore } from 'zustand/vanilla'
import { isTypingField } from '../../shell/typing/text-fields.ts'
import type { ClubTab } from './club-texts.ts'

interface ClubPageState {
  readonly tab: ClubTab
  /** The club's page or its set-up is on the screen. */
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

/** Outlives the club's page, so that an undo that is pressed elsewhere can open the page again. */
export const clubPageState = createStore<ClubPageState>(() => ({ tab: 'ident', shown: false, auto: false }))

/** Whether the user is typing or has a card open. The page must not change then: a card finds its entry by its position. */
export function isBeingEdited(): boolean {
  const focused = globalThis.document?.activeElement
  return (!!focused && isTypingField(focused)) || !!clubPageState.getState().closeCard
}

/** Call it before leaving the page: cards close by themselves only on a press outside them, not on "back". */
export function closeOpenCard(): void {
  const { closeCard } = clubPageState.getState()
  if (!closeCard) return
  closeCard()
  clubPageState.setState({ closeCard: undefined })
}

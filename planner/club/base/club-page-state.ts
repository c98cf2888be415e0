import { createStore } from 'zustand/vanilla'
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

/** Back is no press outside a card, so whoever leaves closes it first. */
export function closeOpenCard(): void {
  const { closeCard } = clubPageState.getState()
  if (!closeCard) return
  clubPageState.setState({ closeCard: undefined })
  closeCard()
}

import { createStore } from 'zustand/vanilla'
import type { ClubTab } from './club-texts.ts'

interface ClubPageState {
  readonly tab: ClubTab
  /** The page is open and saves by itself. */
  readonly auto: boolean
  /** Opens the page; absent within the set-up. */
  readonly ir?: (() => void) | undefined
  /** To be run when the page opens. */
  readonly pend?: (() => void) | undefined
}

/** What outlives the club's page, so that an undo can bring it back. */
export const clubPageState = createStore<ClubPageState>(() => ({ tab: 'ident', auto: false }))

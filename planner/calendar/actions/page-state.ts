import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import type { BoundaryMovePlan } from '../../club/base/team-edits.ts'
import type { Spot } from '../../core/profile/editor-opening.ts'
import type { Mesocycle } from '../../core/time/seasons.ts'
import type { DaySlot } from '../model/days.ts'
import type { BoundaryMarker } from '../model/milestones.ts'

/**
 * The dialog that is open on the calendar's page, and the change that waits until the coach chooses a day for it. Each visit
 * starts with neither.
 */

export interface TeamDay {
  readonly iso: string
  readonly team: string
}

export type CalendarDialog =
  | { readonly k: 'add'; readonly spot: Spot }
  | { readonly k: 'placed'; readonly id: string; readonly spot: Spot }
  | { readonly k: 'slot'; readonly slot: DaySlot }
  | { readonly k: 'time'; readonly id: string }
  | { readonly k: 'dayMenu' | 'copy' | 'clear' | 'dayOff' | 'newMesocycle'; readonly day: TeamDay }
  | { readonly k: 'mesocycle'; readonly team: string; readonly mesocycle: Mesocycle; readonly del?: boolean }
  | { readonly k: 'boundary'; readonly move: BoundaryMove }
  /** `t` is the archived season to activate, `cur` the current one that it replaces. */
  | { readonly k: 'activate'; readonly team: string; readonly t: string; readonly cur: string }

export interface BoundaryMove {
  readonly plan: BoundaryMovePlan
  readonly label: string
  readonly iso: string
}

/** A new mesocycle whose last day the coach has yet to choose. */
export interface PendingMesocycle extends Pick<Mesocycle, 'a' | 'n' | 'c'> {
  readonly k: 'new'
  readonly team: string
}

/** What waits for the next tap on a day: a start or an end to be moved there, or a new mesocycle to end there. */
export type PendingChange = BoundaryMarker | PendingMesocycle

interface PageState {
  readonly dialog: CalendarDialog | undefined
  readonly move: PendingChange | undefined
}

const idle: PageState = { dialog: undefined, move: undefined }
const pageState = createStore(() => idle)

export const getPageState = pageState.getState

export function usePageState<S>(select: (state: PageState) => S): S {
  return useStore(pageState, select)
}

/** Opens a dialog in place of the one that is open. */
export function openDialog(dialog: CalendarDialog): void {
  pageState.setState({ dialog })
}

export function closeDialog(): void {
  pageState.setState({ dialog: undefined })
}

/** For a button that closes its dialog before it acts. */
export function closing(action: () => unknown): () => void {
  return () => {
    closeDialog()
    action()
  }
}

export function beginMove(move: PendingChange): void {
  pageState.setState({ dialog: undefined, move })
}

export function endMove(): void {
  pageState.setState({ move: undefined })
}

export function resetPageState(): void {
  pageState.setState(idle)
}

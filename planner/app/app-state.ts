import { createStore } from 'zustand/vanilla'
import { treePath } from '../core/profile/account-docs.ts'
import type { AppContext, ChooserState } from '../core/profile/context.ts'
import type { Profile } from '../core/profile/profile.ts'

/** What somebody made of the profiles that he saw. */
export interface ProfilesEdit {
  readonly seen: readonly Profile[]
  readonly made: readonly Profile[]
  /** Who the administrator was, as far as he saw. */
  readonly admin?: string
  /** The texts that travel with them, where those change too. */
  readonly cats?: readonly string[]
}

/** Who uses the planner and where they are in it; the screens see it as the app's context. */
export type AppState = Pick<
  AppContext,
  | ('phase' | 'account' | 'bootErr' | 'onb')
  | ('profs' | 'tcats' | 'prof' | 'datap' | 'wel' | 'keep')
  | ('view' | 'opening' | 'dlg' | 'locked' | 'loading')
> & {
  /** Counts the entries into a profile: screens begin anew with each. */
  readonly entries: number
  /** Whoever is in may no longer be where they are, and has unsaved work there. */
  readonly isOut: boolean
  /** What shows of the profiles already and is still to be written. */
  readonly unsaved: readonly ProfilesEdit[]
  /** The stamp of the stored list that was last replaced here: for a moment, reads may still answer with it. */
  readonly replaced: number
}

export const freshChooser: ChooserState = { adm: false, manage: false, busy: false }

/** Nobody has a profile open, and no dialog of whoever had one. */
export const nobodyIn = {
  prof: undefined,
  datap: undefined,
  onb: undefined,
  loading: undefined,
  locked: false,
  isOut: false,
  dlg: undefined,
  wel: freshChooser,
} satisfies Partial<AppState>

/** Nobody is signed in. */
export const nobody = {
  ...nobodyIn,
  account: undefined,
  bootErr: undefined,
  profs: [],
  tcats: [],
  unsaved: [],
  replaced: 0,
  keep: { on: false },
} satisfies Partial<AppState>

const fromHome = { from: 'dash' } as const

export const appStore = createStore<AppState>(() => ({
  ...nobody,
  phase: 'boot',
  view: 'dash',
  opening: fromHome,
  entries: 0,
}))

export const getApp = appStore.getState
export const setApp = (part: Partial<AppState>): void => appStore.setState(part)

/** The signed-in account's part of every path; empty when nobody is. */
export function accountKey(): string {
  return getApp().account?.uid ?? ''
}

/** Where a profile's data lie; without one, those of the profile shown, and nowhere while none is. */
export function dataPath(profile: Profile | undefined = getApp().datap): string {
  return profile ? treePath(accountKey(), profile) : ''
}

export function showView(view: AppState['view'], opening: AppState['opening'] = fromHome): void {
  setApp({ view, opening })
}

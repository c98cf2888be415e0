import { createStore } from 'zustand/vanilla'
import { treePath } from '../core/profile/account-docs.ts'
import type { AppContext, ChooserState } from '../core/profile/context.ts'
import type { Profile } from '../core/profile/profile.ts'

/** A change to the list of profiles: the list as the user saw it, and what they made of it. */
export interface ProfilesEdit {
  readonly seen: readonly Profile[]
  readonly made: readonly Profile[]
  /** The administrator's id in the list that was seen. */
  readonly admin?: string
  /** New `cats` of the `ProfileList`, if they change, too. */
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
  /** The open profile was deleted, or may no longer see the data shown, but an open screen still has unsaved work. */
  readonly isOut: boolean
  /** Changes to the profiles: the screens show them already, but the cloud doesn't have them yet. */
  readonly unsaved: readonly ProfilesEdit[]
  /** The stamp of the stored profiles that this device last replaced: for a moment, reads may still answer with those. */
  readonly replaced: number
}

export const freshChooser: ChooserState = { unlocked: false, manage: false, busy: false }

/** No profile is open, nor any dialog of the one that was. */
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

/** The account's part of every path; empty when nobody is signed in. */
export function accountKey(): string {
  return getApp().account?.uid ?? ''
}

/** The path of a profile's data, by default of the profile shown; empty while none is shown. */
export function dataPath(profile: Profile | undefined = getApp().datap): string {
  return profile ? treePath(accountKey(), profile) : ''
}

export function showView(view: AppState['view'], opening: AppState['opening'] = fromHome): void {
  setApp({ view, opening })
}

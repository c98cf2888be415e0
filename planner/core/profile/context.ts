import { createContext, useContext } from 'react'
import type { CloudStore } from '../cloud/store.ts'
import type { devicePrefsStore } from './device-prefs.ts'
import type { EditorOpening } from './editor-opening.ts'
import type { Profile, ProfilePrefs, Theme } from './profile.ts'

/** The app's state and actions, for every screen; `AppProvider` provides them. */
export function useApp(): AppContext {
  const app = useContext(AppContext)
  if (!app) throw new Error('Falta AppProvider')
  return app
}

export const AppContext = createContext<AppContext | undefined>(undefined)

export interface AppContext {
  readonly store: CloudStore
  /** Settings of this device, not of a profile. */
  readonly prefs: typeof devicePrefsStore
  readonly identity: { uid(): string }

  readonly phase: Phase
  setPhase(phase: Phase): void
  /** The club given at sign-up, while its set-up is still to be done. */
  readonly onb: SignupClub | undefined
  endOnb(): void

  readonly account: Account | undefined
  readonly profs: readonly Profile[]
  /** Texts stored with the profiles; written back as they were read. */
  readonly tcats: readonly string[]
  /** The profile that is in: the one that was entered. */
  readonly prof: Profile | undefined
  /** The profile whose data are shown. */
  readonly datap: Profile | undefined
  /** The profile whose theme, preferences and list options apply. */
  readonly prefProf: Profile | undefined

  /** State of the profile chooser. */
  readonly wel: ChooserState
  setWel(part: Partial<ChooserState>): void
  readonly view: View
  /** What the editor was opened for. It is kept while the editor's settings are open, to return to the same session. */
  readonly opening: EditorOpening
  go(view: View, opening?: EditorOpening): void
  /** The dialog that is open over the current screen. Each new request opens it afresh. */
  readonly dlg: DialogRequest | undefined
  setDlg(request: DialogRequest | undefined): void

  readonly locked: boolean
  lock(): void
  unlock(): void
  /** Set while a profile is being entered: this profile, and the one whose data it looks at, if that is another. */
  readonly loading: { readonly p: Profile; readonly asP?: Profile } | undefined

  /** Loads the account just signed in; fails when its data cannot be read. */
  afterAuth(signup?: PendingSignup): Promise<void>
  readonly bootErr: string | undefined
  retryBoot(): Promise<void>
  signOut(): Promise<void>
  /** Without `password`, the coach confirms the deletion with Google. */
  deleteAccount(password?: string): Promise<void>

  enterProfile(profile: Profile, viewed?: Profile): Promise<void>
  switchProfile(): void
  /** Looks at another profile's data, or at one's own again. */
  viewAs(profileId: string): void
  /** `seen` is the list that `list` was made from, if that wasn't `profs`. */
  saveProfiles(list: readonly Profile[], cats?: readonly string[], seen?: readonly Profile[]): Promise<void>
  /**
   * Reads the profiles again. Call this before one is entered or its rights are changed: another device may have changed
   * them. Returns the latest list that can be had within a moment, however slow the connection.
   */
  reloadProfiles(): Promise<readonly Profile[]>
  setTeams(profileId: string, teams: readonly string[]): Promise<void>
  /** Runs `action` if the administrator is in or has given their PIN. Else a dialog asks for it, and goes on with `next`. */
  gate(next: GatedStep, profileId: string | undefined, action: () => void): void
  /** Whether this device opens straight into a profile, and which. */
  readonly keep: KeepSession
  setKeep(keep: KeepSession): void

  setTheme(theme: Theme): void
  /** An absent or empty value removes the preference. */
  setPref<K extends keyof ProfilePrefs>(key: K, value: ProfilePrefs[K] | '' | null): void
  /** Changes the profile that is in and saves it; fails with "sin perfil" when none is. */
  patchSelf(change: (profile: Profile) => Profile): Promise<Profile>
  /** The path of a profile's data, by default of the profile shown. */
  dataPath(profile?: Profile): string
}

/** "welcome" is the profile chooser. */
type Phase = 'boot' | 'login' | 'signup' | 'welcome' | 'app'

/** "dash" is the list of sessions, "exlist" that of exercises. Views whose names begin with "set" are settings pages. */
export type View = 'dash' | 'exlist' | 'cal' | 'favs' | 'edit' | 'exedit' | 'pizarra' | `set${string}`

export const isEditorView = (view: View): view is 'edit' | 'exedit' => view === 'edit' || view === 'exedit'

export interface Account {
  readonly uid: string
  readonly email: string
}

export interface ChooserState {
  /** The administrator's PIN was given, or a profile was entered. */
  readonly unlocked: boolean
  readonly manage: boolean
  /** A profile is being entered. */
  readonly busy: boolean
}

export interface KeepSession {
  readonly on: boolean
  readonly pid?: string
}

export type GatedStep = 'manage' | 'add' | 'edit' | 'del'

/**
 * A dialog about profiles or the account. `pform` is a profile's form, `ppin` asks for a PIN. `pdel` deletes a profile,
 * `adel` the administrator's, `acdel` the account. `atrans` hands on the administration, `pwchg` changes the password.
 */
export type DialogRequest =
  | {
      readonly k: 'pform'
      readonly mode: 'new' | 'edit'
      readonly pid?: string
      /** The new profile becomes the administrator, as the account has none. */
      readonly first?: boolean
      /** Somebody edits their own profile. */
      readonly self?: boolean
    }
  | { readonly k: 'ppin'; readonly purpose: 'enter'; readonly pid: string }
  | {
      readonly k: 'ppin'
      readonly purpose: 'adm'
      readonly pid: string
      readonly next: GatedStep
      /** The profile that `next` edits or deletes; `pid` is the administrator's. */
      readonly pid2?: string
    }
  | { readonly k: 'pdel'; readonly pid: string }
  | { readonly k: 'atrans' | 'adel' | 'acdel' | 'pwchg' }

export interface SignupClub {
  readonly name: string
  readonly logo: string
  readonly c1: string
}

/** What the sign-up wizard hands over for the account's first profile. */
export interface PendingSignup {
  readonly name: string
  readonly pin: string
  readonly club?: SignupClub & { readonly c2: string }
  /** The club's set-up follows at once. */
  readonly setup: boolean
}

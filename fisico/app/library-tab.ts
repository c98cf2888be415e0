import { store } from '../engine/store.ts'

export type LibraryTab = 'mine' | 'pre'

const KEY = 'velmar-fisico-libtab'

/** The library's tab: the user's own sheets or the predefined exercises. The page always opens on the own ones. */
export let libTab: LibraryTab = 'mine'

export function setLibraryTab(tab: LibraryTab): void {
  libTab = tab
  store.set(KEY, tab)
}

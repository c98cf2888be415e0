import { store } from '../engine/store.ts'

export type LibraryTab = 'mine' | 'pre'

const KEY = 'velmar-fisico-libtab'

/** The library's tab. Nothing reads the stored value: the page always opens on the user's own sheets. */
export let libTab: LibraryTab = 'mine'

export function setLibraryTab(tab: LibraryTab): void {
  libTab = tab
  store.set(KEY, tab)
}

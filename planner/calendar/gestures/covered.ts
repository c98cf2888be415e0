import { getPageState } from '../actions/page-state.ts'

/** A dialog, a menu or a dragged card has the user's hand: the page takes no gesture. */
export function isCovered(): boolean {
  return !!getPageState().dialog || document.documentElement.matches('.menu-abierto, .ms2drag')
}

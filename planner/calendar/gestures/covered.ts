import { getPageState } from '../actions/page-state.ts'

/** Whether a dialog or a menu is open, or a card is being dragged: then gestures are not for the page. */
export function isCovered(): boolean {
  return !!getPageState().dialog || document.documentElement.matches('.menu-abierto, .ms2drag')
}

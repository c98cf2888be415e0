/**
 * The inputs for a session's time and field pass on their text when they lose the focus. "Back" doesn't take it from them,
 * and some taps on buttons don't either, so whatever saves or leaves calls this first.
 */
export function endTyping(): void {
  document.querySelector<HTMLElement>('.header-input input:focus')?.blur()
}

/**
 * The inputs for a session's time and field pass on their text when they lose the focus. Neither "back" nor every tap on a
 * button takes the focus from them, so whatever saves or leaves calls this first.
 */
export function endTyping(): void {
  document.querySelector<HTMLElement>('.header-input input:focus')?.blur()
}

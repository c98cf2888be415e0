/**
 * To be called before a session is saved or closed. The inputs for its time and practice field pass on their text only when
 * they lose the focus, but "back" and some taps on buttons leave the focus where it is.
 */
export function endTyping(): void {
  document.querySelector<HTMLElement>('.header-input input:focus')?.blur()
}

/**
 * A session's time and field are taken over when their input is left. Back doesn't leave it, nor need a tap on a
 * button do so: whatever saves or leaves does this first.
 */
export function endTyping(): void {
  document.querySelector<HTMLElement>('.header-input input:focus')?.blur()
}

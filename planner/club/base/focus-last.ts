/** Puts the cursor into what was added last, once it is there. */
export function focusLast(selector: string): void {
  setTimeout(() => [...document.querySelectorAll<HTMLElement>(selector)].at(-1)?.focus())
}

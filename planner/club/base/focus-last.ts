/** Puts the cursor into the last element that matches `selector`, once the page shows what was just added. */
export function focusLast(selector: string): void {
  setTimeout(() => [...document.querySelectorAll<HTMLElement>(selector)].at(-1)?.focus())
}

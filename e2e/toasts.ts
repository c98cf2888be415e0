import { expect, type Page } from '@playwright/test'

/** Keeps the planner's messages in the page: on a busy machine, a test may look only after they have disappeared. */
export function keepToasts(): void {
  const told: string[] = []
  Object.assign(globalThis, { told })
  const hear = (changes: MutationRecord[]) => {
    for (const node of changes.flatMap(({ addedNodes }) => [...addedNodes])) {
      if (!(node instanceof HTMLElement) || !node.matches('.ktoast')) continue
      // The label of its button is left out.
      const text = [...node.childNodes].map(child => (child instanceof Text ? child.data : '')).join('')
      told.push(node.matches('.ktoast-warning') ? `⚠ ${text}` : text)
    }
  }
  new MutationObserver(hear).observe(document, { childList: true, subtree: true })
}

/** Waits for a message, then forgets it and all earlier ones. The text of a warning begins with "⚠ ". */
export async function expectToast(page: Page, text: string): Promise<void> {
  const take = () =>
    page.evaluate(text => {
      const { told } = globalThis as unknown as { told: string[] }
      const at = told.indexOf(text)
      return at < 0 ? told : told.splice(0, at + 1).at(-1)
    }, text)
  await expect.poll(take).toBe(text)
}

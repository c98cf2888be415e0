import type { Locator, Page } from '@playwright/test'

/** The button of exactly this name. */
export function button(within: Page | Locator, name: string | RegExp): Locator {
  return within.getByRole('button', { name, exact: true })
}

/** Focuses a text field, and puts the caret behind the first `after` characters or, without that, at the end. */
export async function placeCaret(field: Locator, after?: number): Promise<void> {
  await field.evaluate((field: HTMLInputElement, after = field.value.length) => {
    field.focus()
    field.setSelectionRange(after, after)
  }, after)
}

/** Holds Enter down until the key repeats. */
export async function holdEnter({ keyboard }: Page): Promise<void> {
  await keyboard.down('Enter')
  await keyboard.down('Enter')
  await keyboard.up('Enter')
}

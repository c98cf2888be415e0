import type { Locator, Page } from '@playwright/test'

/** The button of exactly this name. */
export function button(within: Page | Locator, name: string | RegExp): Locator {
  return within.getByRole('button', { name, exact: true })
}

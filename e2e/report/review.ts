import type { Locator } from '@playwright/test'
import { button } from '../editing/editor.ts'
import type { Page } from '../harness.ts'

/** Steps for tests of the review, where a coach accepts or rejects the texts proposed from an exercise's boards. */

export function autoButton(page: Page): Locator {
  return page.getByRole('button', { name: /^Rellenar desde la pizarra/ }).and(page.locator(':not([inert] *)'))
}

export async function openReview(page: Page): Promise<Locator> {
  await autoButton(page).click()
  const review = page.getByRole('dialog', { name: 'Rellenar desde la pizarra' })
  // Tests tap marks at their coordinates, so the dialog must have stopped moving.
  await review.evaluate(dialog => Promise.all(dialog.getAnimations().map(({ finished }) => finished)))
  return review
}

export function field(within: Page | Locator, name: string): Locator {
  return within.getByRole('textbox', { name, exact: true })
}

/** The painted words of a field: `y` are proposed, `r` to be removed, `g` accepted, `k` kept, `b` typed. */
export function painted(field: Locator, paint: 'y' | 'r' | 'g' | 'k' | 'b'): Locator {
  return field.locator('..').locator(`.mark.${paint}`)
}

/** Taps a painted mark, or rests the mouse on it, and returns its popover. */
export async function pointAt(mark: Locator): Promise<Locator> {
  const page = mark.page()
  const { x, y, hasTouch } = await mark.evaluate(run => {
    run.scrollIntoView({ block: 'center' })
    const { left, top, width, height } = run.getClientRects()[0]!
    return { x: left + width / 2, y: top + height / 2, hasTouch: navigator.maxTouchPoints > 0 }
  })
  await (hasTouch ? page.touchscreen.tap(x, y) : page.mouse.move(x, y))
  return page.getByRole('group', { name: 'Aceptar o rechazar el cambio' })
}

export async function decide(mark: Locator, choice: 'Aceptar' | 'Rechazar'): Promise<void> {
  const decision = button(await pointAt(mark), choice)
  const hasTouch = await mark.page().evaluate(() => navigator.maxTouchPoints > 0)
  // Not a click on a touch screen: two taps on marks with only a click between them would count as a double tap.
  await (hasTouch ? decision.tap() : decision.click())
}

/** The picture and the board of an exercise or a phase, as they are stored. */
export function storedBoard(items: readonly object[]) {
  const img = 'data:image/gif;base64,R0lGODlhAQABAIAAAC9aPwAAACwAAAAAAQABAAACAkQBADs='
  return { img, board: { v: 1, json: JSON.stringify({ view: 'area', items }) } }
}

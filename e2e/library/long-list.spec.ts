import { leave, untilEditorShown } from '../editing/editor.ts'
import { expect, phone, test } from '../planner/planner.ts'
import { scrollDownTo } from './cards.ts'
import { hand } from './hand.ts'
import { card, stock } from './stock.ts'

const SESSIONS = 150

test.use(phone)

test.beforeEach(async ({ page, planner, cloud }) => {
  const library = await stock(page, cloud, planner.luisTree)
  for (let n = 1; n <= SESSIONS; n++) library.session(`t${n}`, `Sesión ${n}`)
  await planner.enter(page, 'luis')
  await card(page, 'Sesión 1').waitFor()
})

test('a long list grows as it is scrolled, and is still at its end after a visit to the editor', async ({
  page,
}) => {
  const last = card(page, `Sesión ${SESSIONS}`)
  await expect(last).toHaveCount(0)
  await scrollDownTo(last)

  await last.press('Enter')
  await untilEditorShown(page)
  await leave(page)
  await expect(card(page, `Sesión ${SESSIONS - 2}`)).toBeInViewport()
})

test('a search typed far down the list shows its first results', async ({ page }) => {
  await scrollDownTo(card(page, `Sesión ${SESSIONS}`))
  await page.getByPlaceholder(/^Buscar/).evaluate(field => field.focus({ preventScroll: true }))
  await page.keyboard.type('sesion 1')
  await expect(page.locator('#khn')).toHaveText('70')
  await expect(card(page, 'Sesión 1')).toBeInViewport()
})

test('lifting a card renders the whole list, so that it can be dragged to any place', async ({ page }) => {
  await hand(page, 'touch').hold(card(page, 'Sesión 4'))
  await expect(page.getByRole('article')).toHaveCount(SESSIONS)
})

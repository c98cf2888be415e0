import { phone, test } from '../planner/planner.ts'
import { expectUnder } from '../speed.ts'
import { sendTouch } from '../touch.ts'
import { workOf, workUntilShown } from '../work.ts'
import { hand } from './hand.ts'
import { card, stock } from './stock.ts'

test.use(phone)

for (const count of [300, 1000])
  test(`dragging among ${count} cards`, async ({ page, planner, cloud }) => {
    const library = await stock(page, cloud, planner.luisTree)
    for (let i = 0; i < count; i++) library.session(`t${i}`, `Sesión ${i}`)
    library.folders({ tr: Array.from({ length: 100 }, (_, i) => ({ id: `f${i}`, name: `Carpeta ${i}` })) })
    await planner.enter(page, 'luis')
    const { hold, carryTo, moveTo } = hand(page, 'touch')
    await hold(card(page, 'Sesión 5'))
    await carryTo(card(page, 'Sesión 4'))

    // The finger crosses about five cards. What the page does between two moves is measured, too.
    const MOVES = 50
    const moving = await workOf(page, async () => {
      for (let i = 0; i < MOVES; i++) await moveTo({ x: 200, y: 150 + i * 11 })
    })
    if (count === 300) expectUnder('a move', moving / MOVES, 8)
    const dropping = await workUntilShown(page, () => sendTouch(page, 'touchEnd', []))
    expectUnder(`the first manual order of ${count}`, dropping, 100)
  })

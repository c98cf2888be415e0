import { expectUsuallyUnder } from '../speed.ts'
import { workUntilShown } from '../work.ts'
import { button, expect, openClub, test, writeClub } from './club-page.ts'

const MOVES = 60

test('dragging a slider of the colour picker is smooth', async ({ page, planner, cloud }) => {
  writeClub(cloud, planner)
  await planner.enter(page)
  await openClub(page)
  await button(page, 'Elegir otro color: Color principal').click()
  const hue = page.getByRole('slider', { name: 'Tono' })

  await expectUsuallyUnder(async () => {
    await hue.hover({ position: { x: 2, y: 10 } })
    const { x, y, width } = (await hue.boundingBox())!
    await page.mouse.down()
    const work = await workUntilShown(page, () => page.mouse.move(x + width + 5, y + 10, { steps: MOVES }))
    await page.mouse.up()
    await expect(hue).toHaveAttribute('aria-valuenow', '360')
    return [['a move of a slider', work / MOVES, 8]]
  })
})

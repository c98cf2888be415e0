import { stock } from '../library/stock.ts'
import { expect, type Page, test } from '../planner/planner.ts'
import { expectUnder, expectUsuallyUnder, medianOfTries } from '../speed.ts'
import { workOf } from '../work.ts'
import { descriptionField, leave, middleOf, minutesField, nameField, openItem } from './editor.ts'

const BLOCKS = 12
const REPEATS = 30

/** A picture that doesn't compress, of some 450,000 characters. */
function paintNoise(): string {
  const canvas = Object.assign(document.createElement('canvas'), { width: 400, height: 240 })
  const pixels = new ImageData(400, 240)
  for (const index of pixels.data.keys()) pixels.data[index] = Math.random() * 256
  canvas.getContext('2d')!.putImageData(pixels, 0, 0)
  return canvas.toDataURL()
}

/** A block of 700,000 characters: the picture `img`, and a board that makes up the rest. */
function heavyBlock(img: string) {
  const cone = (index: number) => ({
    id: `c${10_000 + index}`,
    t: 'mat',
    kind: 'cono',
    x: index % 30,
    y: 12.25,
  })
  const length = Math.ceil((700_000 - img.length) / JSON.stringify(cone(0)).length)
  const json = JSON.stringify({ id: 'p', items: Array.from({ length }, (_, index) => cone(index)) })
  return { type: 'principal', dur: 10, img, board: { v: 1, json } }
}

/** The average work of a `step` that is repeated. For a pointer's move, this includes the frame that follows it. */
async function workOfEach(page: Page, step: (index: number) => Promise<unknown>): Promise<number> {
  const work = await workOf(page, async () => {
    for (let index = 0; index < REPEATS; index++) await step(index)
  })
  return work / REPEATS
}

test('typing and dragging stay quick in a session full of pictures', async ({ page, cloud, planner }) => {
  test.slow()
  const library = await stock(page, cloud, planner.martaTree)
  library.session('s1', 'Vacía', {}, Array(BLOCKS).fill({ type: 'principal' }))
  library.session('s2', 'Llena', {}, Array(BLOCKS).fill(heavyBlock(await page.evaluate(paintNoise))))
  await planner.enter(page)

  /** Waits until the page has stored the unsaved work on the device. That happens in pauses, and isn't measured. */
  async function untilWorkStored() {
    await expect
      .poll(() => workOf(page, () => page.waitForTimeout(1000)), { timeout: 60_000 })
      .toBeLessThan(20)
  }

  async function workOfKey(name: string) {
    await openItem(page, name)
    await untilWorkStored()
    await descriptionField(page).first().click()
    const typing = () =>
      workOfEach(page, async () => {
        await page.keyboard.press('a')
        await page.evaluate(() => new Promise(requestAnimationFrame))
      })
    return medianOfTries(typing)
  }

  const light = await workOfKey('Vacía')
  await leave(page, 'Descartar')
  const heavy = await workOfKey('Llena')
  expectUnder('a key among 12 heavy blocks', heavy, 16)
  expectUnder('the same against 12 empty ones', heavy / light, 2, 'times')

  await expectUsuallyUnder(async () => {
    await untilWorkStored()
    await minutesField(page).first().hover()
    const minutes = await middleOf(minutesField(page).first())
    await page.mouse.down()
    await page.mouse.move(minutes.x, minutes.y - 12)
    const ofMinutes = await workOfEach(page, index =>
      page.mouse.move(minutes.x, minutes.y - 18 - 6 * (index % 10)),
    )
    await page.mouse.up()

    await untilWorkStored()
    await nameField(page).first().hover()
    await page.mouse.down()
    await page.locator('.block.dragging').waitFor()
    const ofBlock = await workOfEach(page, index => page.mouse.move(400, 200 + 6 * index))
    await page.mouse.up()
    return [
      ['a move that drags minutes', ofMinutes, 8],
      ['a move that drags a block', ofBlock, 8],
    ]
  }, 3)
})

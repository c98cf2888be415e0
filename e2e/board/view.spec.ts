import { expect, test } from './editor.ts'
import { line, token, zone } from './items.ts'

test('the coach zooms, pans, changes the view and opens another board', async ({ coach, page }) => {
  await test.step('another view shows every item, and a message says if items were moved for that', async () => {
    await coach.open([token('a', 20, 70), zone('z', 0, 60, { w: 30 })], { view: 'tres' })
    await page.locator('#bView').click()
    await page.locator('[data-v=tres]').click()
    await expect(page.locator('.views')).toHaveCount(0)
    expect(await coach.undoSteps()).toBe(0)
    await page.locator('#bView').click()
    await page.locator('[data-v=area]').click()
    await expect(coach.toast()).toHaveText('He recolocado los elementos para que quepan en esta vista')
    for (const item of await coach.items()) expect((item as { y: number }).y).toBeLessThan(27.5)
    await page.keyboard.press('Control+z')
    expect(await coach.item('a')).toMatchObject({ x: 20, y: 70 })
  })

  await test.step('switching to other views and back moves no items', async () => {
    const switchView = async (view: string) => {
      await page.locator('#bView').click()
      await page.locator(`[data-v=${view}]`).click()
    }
    for (const view of ['area', 'medio', 'tres']) await switchView(view)
    expect([await coach.item('a'), await coach.undoSteps()]).toMatchObject([{ x: 20, y: 70 }, 0])

    // A moved item stays where it is once the coach has drawn around it: its former position is outside his drawing.
    await switchView('area')
    const before = await coach.item('a')
    await page.evaluate(() => editor.toggleSketchMode())
    await coach.drag([-5, 5], [5, 15])
    await page.evaluate(() => editor.toggleSketchMode())
    await page.getByRole('button', { name: 'Mantener' }).click()
    for (const view of ['medio', 'area', 'medio']) await switchView(view)
    expect(await coach.item('a')).toEqual(before)
  })

  await test.step('panning stops at the edges of the view, and zooming keeps the point under the pointer', async () => {
    await coach.open([])
    const before = await page.locator('#svg').getAttribute('viewBox')
    await page.keyboard.down('Space')
    await coach.drag([0, 10], [8, 18])
    expect(await page.locator('#svg').getAttribute('viewBox')).toBe(before)
    await page.keyboard.up('Space')

    const at = await coach.at(-10, 8)
    await page.mouse.move(at.x, at.y)
    for (let i = 0; i < 20; i++) await page.mouse.wheel(0, -200)
    const held = await coach.at(-10, 8)
    expect(Math.hypot(held.x - at.x, held.y - at.y)).toBeLessThan(6)
    expect(await page.evaluate(() => editor.session.zoom.k)).toBe(5)
    await page.keyboard.down('Space')
    await coach.drag([-10, 8], [-6, 12], [-2, 14])
    await page.keyboard.up('Space')
    const [x, y] = (await page.locator('#svg').getAttribute('viewBox'))!.split(' ').map(Number)
    // The upper left corner of the whole view.
    expect([x! >= -26, y! >= -5.5]).toEqual([true, true])
  })

  await test.step('two fingers on a trackpad zoom as far as they spread; on a zoomed page the browser gets them', async () => {
    await coach.open([])
    const middle = await coach.at(0, 10)
    await page.mouse.move(middle.x, middle.y)
    await page.keyboard.down('Control')
    for (let i = 0; i < 10; i++) await page.mouse.wheel(0, -10 * Math.LN2)
    await page.keyboard.up('Control')
    const zoom = () => page.evaluate(() => editor.session.zoom.k)
    await expect.poll(zoom).toBeCloseTo(2, 1)
    const isLeft = await page.locator('#svg').evaluate(svg => {
      document.documentElement.classList.add('zoomed')
      const isLeft = svg.dispatchEvent(new WheelEvent('wheel', { deltaY: 100, cancelable: true }))
      document.documentElement.classList.remove('zoomed')
      return isLeft
    })
    expect(isLeft).toBe(true)
    expect(await zoom()).toBeCloseTo(2, 1)
  })

  await test.step('at any zoom, a line can be touched in a strip at least as wide as a fingertip', async () => {
    await coach.open([line('l', [-20, 8], [20, 8])])
    const isHit = async (pixels: number) => {
      const { x, y } = await coach.at(0, 8)
      return page.evaluate(([x, y]) => !!document.elementFromPoint(x, y)?.closest('[data-id=l]'), [
        x,
        y + pixels,
      ] as const)
    }
    expect([await isHit(11), await isHit(16)]).toEqual([true, false])
    const middle = await coach.at(0, 8)
    await page.mouse.move(middle.x, middle.y)
    for (let i = 0; i < 20; i++) await page.mouse.wheel(0, -200)
    expect(await page.evaluate(() => editor.session.zoom.k)).toBe(5)
    // The strip is never narrower than .45 m, which is more than a fingertip at this zoom.
    expect([await isHit(18), await isHit(24)]).toEqual([true, false])
  })

  await test.step('a menu closes at a press outside, and another board begins with the whole view', async () => {
    await coach.open([token('a', 0, 10)], { grid: 2 })
    await page.locator('#bGrid').click()
    await expect(page.locator('.grids .on')).toHaveText('Cada 2 m')
    await coach.tap(0, 20)
    await expect(page.locator('.views')).toHaveCount(0)

    await coach.pick('line:pass')
    await coach.tap(5, 10)
    await page.mouse.wheel(0, -500)
    await coach.open([], { view: 'medio' })
    await expect(page.locator('.flecha-cancelar')).toHaveCount(0)
    expect(await page.locator('#svg').getAttribute('viewBox')).toBe('-37 -5 74 60.5')
    expect(await page.evaluate(() => [editor.session.tool, editor.session.dirty])).toEqual(['select', false])
  })
})

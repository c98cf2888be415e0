import { phoneSideways } from '../harness.ts'
import { type Coach, expect, test } from './editor.ts'
import { token } from './items.ts'

test.use(phoneSideways)

const dock = (coach: Coach) => coach.page.locator('#dock')

async function openFullscreen(coach: Coach): Promise<void> {
  await coach.open([token('a', 0, 10)])
  await coach.page.evaluate(() => editor.setFullscreen(true))
}

test('in full screen the dock holds the tools, and keeps out of the way', async ({ coach, page }) => {
  await test.step('tools come from the tray, which folds away for the work on the field', async () => {
    await openFullscreen(coach)
    await page.tap('[data-dk=lineas]')
    await page.tap('#tray [data-tool="line:pass"]')
    await expect(dock(coach)).toBeHidden()
    await coach.drag([-5, 15], [5, 15])
    expect(await coach.items()).toHaveLength(2)
    await page.tap('#toolchipX')
    await expect(dock(coach)).toBeVisible()
    await expect(page.locator('#tray')).toBeHidden()

    await page.tap('[data-dk=search]')
    await expect(page.locator('#fsQ')).toBeFocused()
    await page.keyboard.type('pica')
    await expect(page.locator('#fsRes .tool')).toHaveText(['Pica vertical', 'Pica horizontal'])
    await page.keyboard.press('Escape')
    await expect(page.locator('#tray')).toBeHidden()
    await page.tap('[data-dk=undo]')
    expect(await coach.items()).toHaveLength(1)
    await page.tap('[data-dk=exit]')
    await expect(dock(coach)).toBeHidden()
  })

  await test.step('the popover and the dock make room for each other', async () => {
    await openFullscreen(coach)
    await coach.tap(0, 10)
    await expect(page.locator('#pop')).toBeVisible()
    await expect(dock(coach)).toBeHidden()
    await page.click('#fsTab')
    await expect(page.locator('#pop')).toBeHidden()
    await expect(dock(coach)).toBeVisible()
  })

  await test.step('while sketching, the dock offers sketch tools, and undoes strokes', async () => {
    await openFullscreen(coach)
    await page.click('[data-dk=sklapiz]')
    await expect(page.locator('#tray')).toContainText('Dibujo')
    await page.click('#tray [data-sktool=ln]')
    await expect(page.locator('#tray')).toBeHidden()
    await expect(page.locator('[data-dk=undo]')).toBeDisabled()
    await coach.drag([-5, 15], [5, 15])
    await page.click('[data-dk=undo]')
    await expect(page.locator('[data-dk=redo]')).toBeEnabled()
    await expect(page.locator('[data-dk=clear]')).toBeDisabled()
    await expect(page.locator('[data-dk=fichas]')).toHaveCount(0)
  })

  await test.step('after a long press, the dock can be dragged to another side, and no button is pressed', async () => {
    await openFullscreen(coach)
    const dockBox = await dock(coach).boundingBox()
    const button = (await page.locator('[data-dk=material]').boundingBox())!
    const [x, y] = [button.x + 10, button.y + 10]
    await page.mouse.move(x, y)
    await page.mouse.down()
    await expect(page.locator('.dockslot')).toHaveCount(4)
    expect(await dock(coach).boundingBox()).toEqual(dockBox)
    await page.mouse.up()
    await expect(page.locator('#tray')).toBeHidden()
    await expect(coach.toast()).toBeEmpty()

    // The same with a finger, which the browser would rather use to scroll.
    await coach.touch([{ x, y }])
    await expect(page.locator('.dockslot')).toHaveCount(4)
    await coach.touch([{ x: x - 60, y: y + 40 }], [{ x: 300, y: 190 }], [{ x: 60, y: 190 }])
    await expect(page.locator('.dockslot.on')).toHaveAttribute('data-slot', 'dk-l')
    await coach.touch([])
    await expect(coach.toast()).toHaveText('Menú colocado en vertical')
    expect((await dock(coach).boundingBox())!.x).toBe(10)
    expect(await page.evaluate(() => localStorage['velmar-tesel-dock2'])).toBe('dk-l')
  })
})

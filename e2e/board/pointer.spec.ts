import { placeCaret } from '../controls.ts'
import { expect, test } from './editor.ts'
import { line, token, zone } from './items.ts'

const tied = (id: string) => ({ id, k: 'a' }) as const

test('single items and whole selections are moved, and a selection is turned', async ({ coach, page }) => {
  await test.step('a tap selects an item, a drag moves it in one undo step, and neither redraws the field', async () => {
    await coach.open([token('a', 0, 10), token('b', 8, 10)])
    const ground = await coach.countChanges('#gField, #gGrid')
    await coach.tap(0, 10)
    expect([await coach.selected(), await coach.undoSteps()]).toEqual([['a'], 0])
    await coach.drag([0, 10], [4, 15])
    expect(await coach.item('a')).toMatchObject({ x: 4, y: 15 })
    expect(await coach.undoSteps()).toBe(1)
    await coach.pick('tok:gk')
    await coach.tap(-3, 8)
    await page.keyboard.press('Control+z')
    await page.keyboard.press('Control+z')
    expect(await coach.item('a')).toMatchObject({ x: 0, y: 10 })
    await page.mouse.wheel(0, -300)
    expect(await ground()).toBe(0)
  })

  for (const locked of [{}, { lock: true as const }])
    await test.step('a second tap in the same place selects the item below', async () => {
      await coach.open([zone('z', 0, 10), token('below', 0, 10), token('above', 0.2, 10, locked)])
      const taps = []
      for (let i = 0; i < 3; i++) {
        await coach.tap(0.1, 10)
        taps.push(...(await coach.selected()))
      }
      expect(taps).toEqual(['above', 'below', 'above'])
      await coach.drag([0.1, 10], [3, 10])
      expect(await coach.selected()).toEqual(['above'])
    })

  await test.step('a group, Ctrl and a drawn box select several items, which then move in one undo step', async () => {
    await coach.open([token('a', -6, 10, { grp: 'g' }), token('b', -2, 10, { grp: 'g' }), token('c', 6, 10)])
    await coach.tap(-6, 10)
    expect(await coach.selected()).toEqual(['a', 'b'])
    await page.keyboard.down('Control')
    await coach.tap(6, 10)
    expect(await coach.selected()).toEqual(['a', 'b', 'c'])
    await coach.tap(-2, 10)
    await page.keyboard.up('Control')
    expect(await coach.selected()).toEqual(['c'])
    await coach.drag([-8, 6], [-4, 13])
    expect(await coach.selected()).toEqual(['a', 'b'])
    await coach.drag([-6, 10], [-6, 17])
    expect([await coach.item('a'), await coach.item('b')]).toMatchObject([{ y: 17 }, { y: 17 }])
    expect(await coach.undoSteps()).toBe(1)
    await coach.tap(0, 22)
    expect(await coach.selected()).toEqual([])
  })

  await test.step('locked items of a selection stay in place while the others move', async () => {
    await coach.open([token('a', -4, 12), token('b', 4, 12), zone('z', 0, 12, { w: 12, lock: true })])
    await coach.drag([-8, 8], [8, 16])
    await coach.drag([-4, 12], [-4, 17])
    expect(await coach.items()).toMatchObject([{ y: 17 }, { y: 17 }, { y: 12 }])
  })

  await test.step('several items turn about their middle', async () => {
    await coach.open([token('a', -4, 12), token('b', 4, 12)])
    await coach.drag([-8, 8], [8, 16])
    // The handle stands straight above the middle: a quarter turn brings it to the right.
    const [handle, middle] = [await coach.handle('mrot'), await coach.at(0, 12)]
    const scale = (await coach.at(1, 0)).x - (await coach.at(0, 0)).x
    const reach = (middle.y - handle.y) / scale
    await coach.dragHandle('mrot', reach, reach)
    expect([await coach.item('a'), await coach.item('b')]).toMatchObject([
      { x: 0, y: 8, rot: 0 },
      { x: 0, y: 16, rot: 0 },
    ])
  })

  await test.step('arrows follow what they are tied to while it moves', async () => {
    await coach.open([
      token('a', -5, 10),
      token('b', 5, 10),
      line('l', [0, 0], [1, 1], { a1: tied('a'), a2: tied('b') }),
    ])
    const [from, to] = [await coach.at(-5, 10), await coach.at(-5, 18)]
    await page.mouse.move(from.x, from.y)
    await page.mouse.down()
    await page.mouse.move(to.x, to.y, { steps: 5 })
    await page.evaluate(() => new Promise(requestAnimationFrame))
    const shown = await page.locator('#gItems [data-id=l] .art').boundingBox()
    expect(shown!.y + shown!.height).toBeGreaterThan((await coach.at(0, 17)).y)
    await page.mouse.up()
  })

  await test.step('an item that is tied to a locked arrow stays in place until it is untied', async () => {
    await coach.open([token('a', 0, 10), line('l', [0, 10], [8, 10], { a1: tied('a'), lock: true })])
    await coach.drag([0, 10], [0, 15])
    await expect(coach.toast()).toHaveText(
      'Está unida a una flecha bloqueada: pulsa «Soltar» en su menú para moverla',
    )
    expect(await coach.item('a')).toMatchObject({ y: 10 })
    await page.locator('#pop [data-act=unpin]').click()
    await expect(coach.toast()).toHaveText('Ficha soltada: ya puedes moverla')
    await coach.drag([0, 10], [0, 15])
    expect(await coach.item('a')).toMatchObject({ y: 15 })
  })

  await test.step('undo in the middle of a drag takes the item back and ends the drag', async () => {
    await coach.open([token('a', 0, 10)])
    const [from, to] = [await coach.at(0, 10), await coach.at(6, 10)]
    await page.mouse.move(from.x, from.y)
    await page.mouse.down()
    await page.mouse.move(to.x, to.y, { steps: 4 })
    await page.keyboard.press('Control+z')
    await page.mouse.move(to.x, to.y + 60, { steps: 4 })
    await page.mouse.up()
    expect(await coach.item('a')).toMatchObject({ x: 0, y: 10 })
  })
})

test('the field repaints only what changes, and padlocks never change size', async ({ coach, page }) => {
  await test.step('zooming and panning redraw no item, and a drag doesn’t redraw the palette', async () => {
    await coach.open([token('a', 0, 10), line('l', [-5, 5], [5, 5])])
    const items = await coach.countChanges('#gItems')
    const from = await coach.at(0, 20)
    await page.mouse.move(from.x, from.y)
    for (let i = 0; i < 5; i++) await page.mouse.wheel(0, -100)
    await page.keyboard.down('Space')
    await coach.drag([0, 20], [4, 16])
    await page.keyboard.up('Space')
    expect(await items()).toBe(0)
    // Each of the five turns, by 100 pixels, has multiplied the zoom by e^0.15.
    expect(await page.evaluate(() => editor.session.zoom.k)).toBeCloseTo(Math.exp(0.75), 2)
    expect(await coach.selected()).toEqual([])

    const tools = await coach.countChanges('#tools')
    await coach.drag([0, 10], [2, 8])
    expect(await tools()).toBe(0)
  })

  await test.step('a padlock keeps its size at any zoom', async () => {
    await coach.open([token('a', 0, 10, { lock: true })])
    const disc = page.locator('#gLock circle')
    // On the screen, in pixels. The disc's own width is 22.
    const width = () => disc.evaluate(circle => (circle as SVGCircleElement).getScreenCTM()!.a * 22)
    expect(await width()).toBeCloseTo(16.5, 1)
    const at = await coach.at(0, 12)
    await page.mouse.move(at.x, at.y)
    await page.mouse.wheel(0, -900)
    await expect.poll(width).toBeCloseTo(16.5, 1)
  })
})

test('Space presses only buttons reached by Tab, and clearing the board asks first', async ({
  coach,
  page,
}) => {
  await test.step('Space presses a button reached by Tab, but not one that was clicked', async () => {
    await coach.open([token('a', 0, 10)])
    await page.locator('#bGrid').focus()
    await page.keyboard.press('Tab')
    await page.keyboard.press('Shift+Tab')
    await page.keyboard.press('Space')
    await page.locator('.views [data-g="2"]').click()
    expect(await page.evaluate(() => editor.boardContext.board!.grid)).toBe(2)

    // After a click on a tool, Space moves the field instead of pressing the tool again.
    await page.locator('[data-tool="tok:gk"]').click()
    await page.keyboard.press('Space')
    expect(await page.evaluate(() => editor.session.tool)).toBe('tok:gk')
  })

  await test.step('clearing the board asks first, and undo brings back its items and its sketch', async () => {
    const clear = () => page.evaluate(() => void editor.COMMANDS.clear.run())
    const stroke = { id: 's', t: 'pen' as const, c: 'auto', p: [0, 5, 5, 5] }
    await coach.open([token('a', 0, 10)], { sk: { v: 1, s: [stroke] } })
    await clear()
    await expect(page.locator('.modal')).toContainText('¿Borrar todo lo de esta pizarra?')
    await page.getByRole('button', { name: 'Cancelar' }).click()
    expect(await coach.items()).toHaveLength(1)
    await clear()
    await page.getByRole('button', { name: 'Borrar todo' }).click()
    await expect(coach.toast()).toHaveText('Pizarra vaciada')
    await expect(page.locator('#gItems > *, #gSkDone > *')).toHaveCount(0)
    await clear()
    await expect(coach.toast()).toHaveText('La pizarra ya está vacía')
    await page.keyboard.press('Control+z')
    await expect(page.locator('#gItems > *, #gSkDone > *')).toHaveCount(2)
  })
})

test('unfinished drawings vanish, the keyboard focus stays, and a double click answers no question', async ({
  coach,
  page,
}) => {
  await test.step('neither an unfinished line nor the eraser’s ring stays on the field', async () => {
    await coach.open([token('a', 0, 15)])
    // «Cancelar» stays beside the first end of an unfinished line when the view changes.
    await coach.pick('line:pass')
    await coach.tap(-10, 10)
    const beside = async () => {
      const button = (await page.locator('.flecha-cancelar').boundingBox())!
      const end = await coach.at(-10, 10)
      return [Math.round(button.x - end.x), Math.round(button.y + button.height - end.y)]
    }
    const before = await beside()
    await page.click('#bView')
    await page.click('[data-v=tres]')
    expect(await beside()).toEqual(before)

    // A line that is still being drawn is discarded when another tool is chosen.
    const [from, to] = [await coach.at(0, 30), await coach.at(20, 40)]
    await page.mouse.move(from.x, from.y)
    await page.mouse.down()
    await page.mouse.move(to.x, to.y, { steps: 4 })
    await coach.pick('select')
    await page.mouse.up()
    expect(await coach.items()).toHaveLength(1)

    await page.evaluate(() => editor.toggleSketchMode())
    await page.click('[data-sktool=goma]')
    await coach.drag([0, 10], [4, 10])
    await page.getByText('Salir').click()
    await expect(page.locator('.sketching')).toHaveCount(0)
    await expect(page.locator('#gSkLive > *')).toHaveCount(0)
  })

  await test.step('typing keeps the caret, and buttons that open a list or a panel keep the focus', async () => {
    await coach.open([token('a', 0, 15, { num: 4, label: 'PXY' })])
    await coach.tap(0, 15)
    await page.fill('#pNum', '10')
    await expect(page.locator('#pKind text')).toHaveText('10')
    await placeCaret(page.locator('#pLab'), 0)
    await page.keyboard.type('ab')
    await expect(page.locator('#pLab')).toHaveValue('ABPXY')
    for (const state of ['Bloquear', 'Desbloquear'])
      await page.getByRole('button', { name: state, exact: true }).press('Enter')
    await expect(page.getByRole('button', { name: 'Bloquear', exact: true })).toBeFocused()
    for (const [opener, choice] of [
      ['#pKind', '[data-ddl=pKind] button >> nth=2'],
      ['#bView', '[data-v=medio]'],
    ] as const) {
      await page.locator(opener).press('Enter')
      await page.locator(choice).press('Enter')
      await expect(page.locator(opener)).toBeFocused()
    }
    await page.locator('#layers').press('Enter')
    await expect(page.locator('#layers [aria-expanded=true]')).toBeFocused()
  })

  await test.step('a double click doesn’t answer the question that its first click opened', async () => {
    await page.evaluate(() => {
      const ask = () => void editor.confirmBox('¿Borrar?', [{ t: 'Borrar', v: true }])
      document.querySelector('#bGrid')!.addEventListener('click', ask, { once: true })
    })
    await page.dblclick('#bGrid')
    await expect(page.getByRole('dialog', { name: '¿Borrar?' })).toBeVisible()
  })
})

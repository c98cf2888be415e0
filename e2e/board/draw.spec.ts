import type { BoardItem, LineItem } from '../../tesel/model/types.ts'
import { expect, test } from './editor.ts'
import { line, token, zone } from './items.ts'

test('arrows are drawn by a drag or two taps, and stay tied to what they touch', async ({ coach, page }) => {
  await test.step('a dragged arrow is tied to the person at its start and gets the next number', async () => {
    await coach.open([token('a', -5, 10), line('l', [0, 20], [5, 20], { n: 3 })])
    await coach.pick('line:pass')
    // The rim of a token lies .67 m from its middle.
    await coach.drag([-4.3, 10], [6, 14])
    const [, , pass] = (await coach.items()) as [BoardItem, BoardItem, LineItem]
    expect(pass).toMatchObject({ t: 'line', kind: 'pass', n: 4, a1: { id: 'a', k: 2 }, x2: 6, y2: 14 })
    expect(pass.pts).toBeUndefined()
    expect([await coach.undoSteps(), await coach.selected()]).toEqual([1, []])
    await coach.pick('select')
    await coach.drag([-5, 10], [-5, 20])
    expect((await coach.item<LineItem>(pass.id)).y1).toBeCloseTo(20, 1)
  })

  await test.step('a curved drag draws a bent arrow, a slightly shaky one a straight arrow', async () => {
    await coach.open([])
    await coach.pick('line:run')
    await coach.drag([-10, 18], [-6, 12], [0, 9], [6, 12], [10, 18])
    await coach.drag([-10, 24], [0, 23.6], [10, 24])
    const [bent, straight] = (await coach.items()) as [LineItem, LineItem]
    expect(bent.pts!.length).toBeGreaterThan(0)
    expect(bent.pts!.length).toBeLessThan(4)
    expect(straight.pts).toBeUndefined()
  })

  await test.step('two taps draw an arrow; a second tap on the same spot is ignored', async () => {
    await coach.open([])
    await coach.pick('line:pass')
    await coach.tap(-5, 10)
    const cancel = page.locator('.flecha-cancelar')
    await expect(cancel).toBeVisible()
    await coach.tap(-4.9, 10)
    await expect(cancel).toBeVisible()
    expect(await coach.items()).toEqual([])
    await coach.tap(5, 12)
    await expect(cancel).toBeHidden()
    expect(await coach.items()).toMatchObject([{ x1: -5, y1: 10, x2: 5, y2: 12 }])

    // Each of these gives up the arrow that was begun.
    for (const end of [
      () => cancel.click(),
      () => page.mouse.wheel(0, 100),
      () => coach.pick('tok:gk'),
      () => coach.tap(0, 20, 'right'),
    ]) {
      // Picking the active tool again would put it back.
      if (await page.evaluate(() => editor.session.tool !== 'line:pass')) await coach.pick('line:pass')
      await coach.tap(-5, 16)
      await expect(cancel).toBeVisible()
      await end()
      await expect(cancel).toBeHidden()
    }
    await expect(coach.toast()).toHaveText('Terminado')
  })

  await test.step('the tool for a pass and its return draws both arrows, side by side', async () => {
    await coach.open([])
    await coach.pick('line:pair')
    await coach.drag([-5, 10], [5, 10])
    const common = { kind: 'pass', nt: 0.3, off: 0.5 }
    const lines = await coach.items()
    expect(lines).toMatchObject([
      { x1: -5, y1: 10.5, x2: 5, y2: 10.5, n: 1, ...common },
      { x1: 5, y1: 9.5, x2: -5, y2: 9.5, n: 2, ...common },
    ])
    expect(await coach.selected()).toEqual([lines[0]!.id])
  })

  await test.step('on a coarse grid a short arrow keeps its length', async () => {
    await coach.open([], { grid: 2 })
    for (const tool of ['line:pass', 'line:pair']) {
      await coach.pick(tool)
      await coach.drag([-0.4, 10], [0.45, 10])
    }
    const lines = (await coach.items()) as LineItem[]
    expect(lines).toHaveLength(3)
    // `y1` would be null if it could not be computed.
    for (const { x1, x2, y1 } of lines) expect([Math.abs(x2 - x1) > 0.3, y1 !== null]).toEqual([true, true])
  })
})

test('zones, measures and shot cones take a few taps or drags, and messages say what is missing', async ({
  coach,
  page,
}) => {
  await test.step('a tiny new zone is enlarged, and lies under everything except a larger zone around it', async () => {
    await coach.open([token('a', 20, 20)])
    await coach.pick('zone:rect')
    await coach.drag([0, 8], [3, 8.5])
    await coach.pick('zone:circle')
    await coach.drag([-8, 10], [-7.2, 10])
    await coach.tap(10, 10)
    await coach.pick('zone:rect')
    await coach.drag([-8.5, 9.5], [-7.5, 10.5])
    expect(await coach.items()).toMatchObject([
      { shape: 'circle', x: -8, y: 10, w: 2, h: 2 },
      { shape: 'rect', x: -8, y: 10 },
      { shape: 'rect', x: 1.5, y: 8.25, w: 3, h: 1 },
      { id: 'a' },
    ])
    expect(await coach.undoSteps()).toBe(3)
  })

  await test.step('a tap measures a zone, a drag draws a measured shape, and messages explain refusals', async () => {
    await coach.open([zone('z', 0, 10), zone('round', 12, 10, { shape: 'ellipse' })])
    const toastAfterTap = async (tool: string, x: number, y: number) => {
      if (!(await coach.page.evaluate(tool => editor.session.tool === tool, tool))) await coach.pick(tool)
      await coach.tap(x, y)
      return coach.toast().textContent()
    }
    await coach.pick('meas:area')
    await coach.tap(1, 10)
    expect(await toastAfterTap('meas:area', 1, 10)).toBe('Esa zona ya tiene el área')
    expect(await toastAfterTap('meas:area', 0, 20)).toBe(
      'Arrastra de esquina a esquina o toca dentro de una zona',
    )
    await coach.drag([-10, 18], [-6, 18.1])
    await expect(coach.toast()).toHaveText('Arrastra en diagonal para marcar un rectángulo')
    expect(await toastAfterTap('meas:diam', 0, 10)).toBe(
      'El diámetro solo vale para zonas circulares o elípticas',
    )
    await coach.tap(12, 10)
    await coach.drag([-10, 18], [-7, 18])
    expect((await coach.items()).slice(2)).toMatchObject([
      { t: 'meas', kind: 'area', z: 'z' },
      { t: 'meas', kind: 'diam', z: 'round' },
      { t: 'meas', kind: 'diam', shape: 'circle', x: -10, y: 18, w: 6, h: 6 },
    ])
  })

  await test.step('three taps make a shot cone, and one undo removes it', async () => {
    await coach.open([token('a', 2, 14)])
    await coach.pick('cone:shot')
    await coach.tap(-3.66, 0)
    await coach.tap(3.66, 0)
    await coach.tap(-8, 20)
    await expect(coach.toast()).toHaveText('Toca el balón o la ficha desde donde sale el tiro')
    await coach.tap(2, 14)
    const [, cone, shot] = await coach.items()
    expect(cone).toMatchObject({
      t: 'cone',
      a: { post: 0 },
      b: { post: 1 },
      s: { id: 'a' },
      color: '#FF5A4E',
    })
    expect(shot).toMatchObject({ t: 'line', kind: 'shot', cn: cone!.id })
    expect([await coach.selected(), await coach.undoSteps()]).toEqual([[cone!.id], 1])
    // The tool stays active, and can start from the posts on which the last cone stands.
    await coach.tap(-3.66, 0)
    await coach.tap(3.66, 0)
    await expect(page.locator('#toolchip')).toContainText('toca el balón o la ficha que tira')
    await expect(page.locator('#gTemp circle')).toHaveCount(2)
    await page.keyboard.press('Control+z')
    expect(await coach.items()).toHaveLength(1)
  })
})

test('a tool can be dragged from the palette to the field, and a formation is placed at the goal', async ({
  coach,
  page,
}) => {
  await test.step('a tool dragged out of the palette is dropped on the field', async () => {
    await coach.open([])
    const tile = (await page.locator('[data-tool="tok:gk"]').boundingBox())!
    const to = await coach.at(0, 5)
    await page.mouse.move(tile.x + 20, tile.y + 20)
    await page.mouse.down()
    await page.mouse.move(to.x, to.y, { steps: 5 })
    await expect(page.locator('.palette-ghost svg')).toBeVisible()
    await page.mouse.up()
    await expect(page.locator('.palette-ghost')).toBeHidden()
    const [keeper] = await coach.items()
    expect(keeper).toMatchObject({ kind: 'gk', num: 1, label: 'P1', rot: 90 })
    expect((keeper as { y: number }).y).toBeCloseTo(5, 1)

    // A tap on the tile picks the tool; a second tap goes back to selecting.
    await page.locator('[data-tool="tok:gk"]').click()
    expect(await page.evaluate(() => editor.session.tool)).toBe('tok:gk')
    await page.locator('[data-tool="tok:gk"]').click()
    expect(await page.evaluate(() => editor.session.tool)).toBe('select')
  })

  await test.step('a formation is placed as one group: at the goal or, on a field without one, around the tap', async () => {
    await coach.open([])
    await coach.pick('grp:duelo')
    await coach.tap(15, 20)
    const items = await coach.items()
    expect(items.filter(({ t }) => t === 'tok')).toMatchObject([
      { x: 0, y: 1.3, label: 'P1' },
      { x: 0, y: 20.7, label: 'RIV1', rot: -90 },
    ])
    expect(await coach.selected()).toEqual(items.map(({ id }) => id))

    await page.keyboard.press('Escape')
    await coach.pick('grp:fila')
    await coach.tap(15, 20)
    // The second formation has a goalkeeper on the line, too, but uses the one who stands there already.
    const onLine = (await coach.items()).filter(item => item.t === 'tok' && item.y === 1.3)
    expect(onLine).toHaveLength(1)

    await coach.open([], { view: 'libre' })
    await coach.pick('grp:duelo')
    await coach.tap(15, 5)
    expect((await coach.items())[0]).toMatchObject({ x: 15, y: 6.3 })
  })
})

import type { Point } from '../../tesel/model/types.ts'
import { phoneSideways } from '../harness.ts'
import { drawWithPen, loseTouch, middleOf, sendTouch } from '../touch.ts'
import { expect, test } from './editor.ts'
import { line, token } from './items.ts'

test.use(phoneSideways)

/** Frames for `coach.touch`: one finger on its way to `to`, where it arrives with the last frame. */
function framesTo(from: Point, to: Point, count = 6): Point[][] {
  return Array.from({ length: count }, (_, i) => {
    const t = (i + 1) / count
    return [{ x: from.x + (to.x - from.x) * t, y: from.y + (to.y - from.y) * t }]
  })
}

test('zooming with two fingers keeps the field under them, and draws nothing', async ({ coach, page }) => {
  await test.step('a second finger takes away the token that the first one has placed', async () => {
    await coach.open([token('a', -20, 20)])
    await coach.pick('tok:pl')
    const [a, b] = [await coach.at(-2, 10), await coach.at(2, 10)]
    const middle = { x: (a.x + b.x) / 2, y: a.y }
    const spread = (factor: number): Point[] => [
      { x: middle.x - (middle.x - a.x) * factor, y: a.y },
      { x: middle.x + (b.x - middle.x) * factor, y: a.y },
    ]
    const items = await coach.countChanges('#gItems')
    await coach.touch([a])
    expect(await coach.items()).toHaveLength(2)
    await coach.touch([a, b], spread(1.5), spread(2), spread(2.5), [spread(2.5)[0]!], [])
    expect(await page.evaluate(() => editor.session.zoom.k)).toBeCloseTo(2.5, 1)
    const held = await coach.at(0, 10)
    expect([Math.abs(held.x - middle.x) < 2, Math.abs(held.y - middle.y) < 2]).toEqual([true, true])
    expect([await coach.items(), await coach.undoSteps()]).toEqual([
      [expect.objectContaining({ id: 'a' })],
      0,
    ])
    // Only placing and removing the token changes the items: the zoom itself redraws none.
    expect(await items()).toBeLessThanOrEqual(3)
    await page.locator('#zoomReset').click()
    expect(await page.evaluate(() => editor.session.zoom.k)).toBe(1)
  })

  await test.step('zooming with two fingers leaves no dot in a sketch', async () => {
    await coach.open([])
    await page.evaluate(() => editor.toggleSketchMode())
    const strokes = () => page.evaluate(() => editor.boardContext.board!.sk?.s.length ?? 0)
    const [a, b] = [await coach.at(0, 10), await coach.at(8, 10)]
    await coach.touch([a], [a, b], [a, { x: b.x + 40, y: b.y }], [])
    expect(await strokes()).toBe(0)
    expect(await page.evaluate(() => editor.session.zoom.k)).toBeGreaterThan(1)
    const [from, to] = [await coach.at(0, 10), await coach.at(4, 10)]
    await coach.touch([from], [to], [])
    expect(await strokes()).toBe(1)

    // Nor does it erase anything; a quick finger does, all the way.
    await page.evaluate(() => Object.assign(editor.session.lapiz, { herr: 'goma' }))
    const middle = await coach.at(2, 10)
    await coach.touch([middle], [middle, b], [middle, { x: b.x + 40, y: b.y }], [])
    expect(await strokes()).toBe(1)
    const [start, end] = [await coach.at(-1, 10), await coach.at(5, 10)]
    await coach.touch([start], [end], [])
    expect(await strokes()).toBe(0)
  })

  await test.step('one tool is dragged at a time; a zoom removes what its first finger placed', async () => {
    await coach.open([])
    const tiles = await Promise.all(
      ['tok:gk', 'tok:gkr'].map(tool => page.locator(`#tools [data-tool="${tool}"]`).boundingBox()),
    )
    const [one, other] = tiles.map(tile => ({ x: tile!.x + 20, y: tile!.y + 10 }))
    const out = { x: one!.x - 90, y: one!.y }
    await coach.touch([one!], [out], [out, other!], [out, { x: other!.x - 90, y: other!.y }], [out], [])
    await expect(page.locator('.palette-ghost')).toHaveCount(0)

    await coach.open([token('a', -5, 10)])
    const [a, b, c] = [await coach.at(3, 14), await coach.at(5, 10.1), await coach.at(10, 18)]
    for (const tool of ['tok:pl', 'grp:fila']) {
      await coach.pick(tool)
      await coach.touch([a], [b], [b, c], [])
      expect(await coach.items(), tool).toHaveLength(1)
    }
    await expect(page.locator('#gTemp > *')).toHaveCount(0)
  })
})

test('if the page misses the end of a touch, its line stays, and the next finger draws and moves as usual', async ({
  coach,
  page,
}) => {
  await coach.open([token('a', -10, 14)])
  await coach.pick('line:pass')
  const [from, to] = [await coach.at(0, 10), await coach.at(8, 10)]
  await sendTouch(page, 'touchStart', [from])
  for (const at of framesTo(from, to)) await sendTouch(page, 'touchMove', at)
  await loseTouch(page)
  // A palm that lay still must not begin the next line.
  await sendTouch(page, 'touchStart', [from])
  await loseTouch(page)
  await coach.touch([await coach.at(0, 20)], ...framesTo(await coach.at(0, 20), await coach.at(8, 20)), [])
  expect(await coach.items()).toMatchObject([{ id: 'a' }, { y1: 10, x2: 8 }, { y1: 20, x2: 8 }])

  // A zoom ends, too, though the page has missed the lifting of both fingers.
  await sendTouch(page, 'touchStart', [from, to])
  await loseTouch(page)
  await page.evaluate(() => editor.pickTool(null))
  const person = await coach.at(-10, 14)
  await coach.touch([person], ...framesTo(person, await coach.at(-10, 20)), [])
  expect((await coach.item<ReturnType<typeof token>>('a')).y).toBeGreaterThan(19)
  expect(await page.evaluate(() => editor.session.zoom.k)).toBe(1)

  // A pen that follows doesn't take the finger for the hand that holds it.
  const [before, there] = [Date.now() - 2000, await coach.at(-10, 20)]
  await sendTouch(page, 'touchStart', [there], before)
  for (const at of framesTo(there, person)) await sendTouch(page, 'touchMove', at, before)
  await loseTouch(page)
  await drawWithPen(page, to, to)
  expect((await coach.item<ReturnType<typeof token>>('a')).y).toBeLessThan(15)
})

test('a short drag that the system takes over for "back" leaves no trace, but one of two seconds stays', async ({
  coach,
  page,
}) => {
  const cutShort = async (ms: number) => {
    const [from, to] = [await coach.at(-20, 14), await coach.at(-12, 14)]
    const now = Date.now()
    await sendTouch(page, 'touchStart', [from], now)
    for (const at of framesTo(from, to)) await sendTouch(page, 'touchMove', at, now + ms / 2)
    await sendTouch(page, 'touchCancel', [], now + ms)
  }
  const state = () =>
    page.evaluate(() => {
      const { undoS, redoS, dirty } = editor.session
      return JSON.stringify([editor.boardContext.board!.items, undoS, redoS, dirty])
    })
  await coach.open([token('a', -20, 14)])
  // Gives the coach a step to redo, which must stay, too.
  await coach.drag([-20, 14], [-20, 20])
  await page.evaluate(() => editor.COMMANDS.undo.run())
  await page.evaluate(() => Object.assign(editor.session, { dirty: false }))
  const before = await state()
  for (const tool of ['select', 'tok:pl', 'line:pass', 'zone:rect']) {
    await page.evaluate(key => Object.assign(editor.session, { tool: key }), tool)
    await cutShort(200)
    expect(await state(), tool).toBe(before)
  }
  await cutShort(2000)
  expect((await coach.items()).map(({ t }) => t)).toEqual(['zone', 'tok'])

  await page.evaluate(() => editor.toggleSketchMode())
  await page.evaluate(() => Object.assign(editor.session.lapiz, { herr: 'ln' }))
  for (const ms of [200, 2000]) await cutShort(ms)
  expect(await page.evaluate(() => editor.boardContext.board!.sk?.s)).toMatchObject([{ t: 'ln' }])
})

test('a hand that lies on the screen neither draws nor zooms beside its pen', async ({ coach, page }) => {
  await coach.open([])
  await coach.pick('line:pass')
  const [from, to, palm] = [await coach.at(-8, 10), await coach.at(8, 10), await coach.at(12, 20)]
  await sendTouch(page, 'touchStart', [palm])
  await drawWithPen(page, from, to)
  await sendTouch(page, 'touchEnd', [])
  await drawWithPen(page, from, to, async () => {
    await sendTouch(page, 'touchStart', [palm])
    await sendTouch(page, 'touchMove', [{ x: palm.x + 30, y: palm.y }])
    await sendTouch(page, 'touchCancel', [])
  })
  const line = { x1: -8, y1: 10, x2: 8, y2: 10 }
  expect(await coach.items()).toMatchObject([line, line])

  // Nor does it end what the pen carries from the palette.
  const tile = await middleOf(page.locator('#tools [data-tool="tok:gk"]'))
  await drawWithPen(page, tile, to, async () => {
    await sendTouch(page, 'touchStart', [palm])
    await sendTouch(page, 'touchCancel', [])
  })
  expect(await coach.items()).toMatchObject([line, line, { t: 'tok' }])
})

test('what a pen does beside the field stays, though its hand comes down on the field meanwhile', async ({
  coach,
  page,
}) => {
  await coach.open([])
  const [at, other, palm] = [await coach.at(-8, 10), await coach.at(-8, 20), await coach.at(12, 20)]
  const tile = await middleOf(page.locator('#tools [data-tool="tok:gk"]'))
  const now = Date.now()
  const restHand = () => sendTouch(page, 'touchStart', [palm], now)

  await drawWithPen(page, tile, at, restHand)
  await sendTouch(page, 'touchCancel', [], now + 100)
  expect(await coach.items()).toHaveLength(1)

  await drawWithPen(page, tile, other, restHand)
  await drawWithPen(page, at, at)
  await sendTouch(page, 'touchEnd', [])
  expect(await coach.items()).toHaveLength(2)

  await page.click('#pop')
  const copy = await middleOf(page.locator('#pop').getByRole('button', { name: 'Duplicar' }))
  await drawWithPen(page, copy, copy, restHand)
  await drawWithPen(page, other, other)
  expect(await coach.items()).toHaveLength(3)
})

test('a finger can select, move, draw and bend things without an exact hit', async ({ coach, page }) => {
  await test.step('the popover starts as a button in the corner', async () => {
    await coach.open([token('a', 0, 10, { label: 'POR' })])
    const at = await coach.at(0, 10)
    await page.touchscreen.tap(at.x, at.y)
    await expect(page.locator('#pop')).toHaveText('POR')
    const [stage, pop] = [
      await page.locator('#stage').boundingBox(),
      await page.locator('#pop').boundingBox(),
    ]
    expect([pop!.x - stage!.x, pop!.y - stage!.y, pop!.height]).toEqual([8, 8, 44])
  })

  await test.step('a finger drags what it touches, and from an empty spot it selects with a box', async () => {
    await coach.open([token('a', 0, 10)])
    const [from, to] = [await coach.at(0, 10), await coach.at(8, 15)]
    await coach.touch([from], ...framesTo(from, to), [])
    const { x, y } = await coach.item<ReturnType<typeof token>>('a')
    expect([Math.round(x), Math.round(y)]).toEqual([8, 15])
    const [corner, other] = [await coach.at(4, 12), await coach.at(12, 18)]
    await coach.touch([corner], ...framesTo(corner, other), [])
    expect(await coach.selected()).toEqual(['a'])
  })

  await test.step('a tap just beside a person selects them, and a drag then moves them without resizing', async () => {
    await coach.open([token('a', 0, 14)])
    const at = await coach.at(0, 14)
    await coach.touch([{ x: at.x - 14, y: at.y }], [])
    expect(await coach.selected()).toEqual(['a'])
    await coach.touch([at], [{ x: at.x + 20, y: at.y }], [{ x: at.x + 50, y: at.y }], [])
    const moved = await coach.item<ReturnType<typeof token>>('a')
    expect(moved.x).toBeGreaterThan(4)
    expect(moved).not.toHaveProperty('s')
  })

  await test.step('a finger that rolls a little unties no arrow, and a short drag moves only a little', async () => {
    const tied = { a1: { id: 'a', k: 'a' }, a2: { id: 'b', k: 'a' } } as const
    await coach.open([
      token('a', -8, 14),
      token('b', 8, 14),
      token('c', 3, 20),
      line('l', [0, 0], [1, 1], tied),
    ])
    const [middle, person] = [await coach.at(0, 14), await coach.at(3, 20)]
    await coach.touch([middle], [{ x: middle.x + 6, y: middle.y + 7 }], [])
    expect([await coach.item('l'), await coach.undoSteps()]).toMatchObject([tied, 0])
    await coach.touch([person], [{ x: person.x + 12, y: person.y }], [])
    const { x } = await coach.item<ReturnType<typeof token>>('c')
    expect([x > 3, x < 3.4]).toEqual([true, true])
  })

  await test.step('a finger beside small people selects them, not their ball or a cone', async () => {
    await coach.open([
      token('a', 0, 14, { ball: true }),
      { id: 'c', t: 'mat', kind: 'cone', x: 2, y: 14, bz: 1 },
    ])
    const at = await coach.at(0, 14)
    await coach.touch([{ x: at.x + 9, y: at.y }], [])
    expect(await coach.selected()).toEqual(['a'])
    await coach.touch([{ x: at.x + 6, y: at.y + 6 }], [{ x: at.x - 40, y: at.y }], [])
    const moved = await coach.item<ReturnType<typeof token>>('a')
    expect(moved.x).toBeLessThan(-2)
    expect(moved).not.toHaveProperty('bp')

    // The browser counts a touch just beside a button as one on the button. This one must reach the field.
    await coach.pick('tok:gk')
    const button = (await page.locator('#toolchipX').boundingBox())!
    await coach.touch([{ x: button.x + button.width / 2, y: button.y - 7 }], [])
    expect(await coach.items()).toHaveLength(3)
  })

  await test.step('a line tool shows every anchor, and a magnifier once the finger is near one', async () => {
    await coach.open([token('a', -8, 14), token('b', 8, 14)])
    await coach.touch([await coach.at(0, 24)], [])
    await coach.pick('line:pass')
    // Nine for each person.
    expect(await page.locator('#gAnch circle').count()).toBe(18)
    const [from, far, near] = [await coach.at(-20, 22), await coach.at(0, 22), await coach.at(7, 14.3)]
    await coach.touch([from], ...framesTo(from, far))
    await expect(page.locator('#lupa')).toHaveCount(0)
    await coach.touch(...framesTo(far, near))
    await expect(page.locator('#lupa')).toBeVisible()
    await coach.touch([])
    await expect(page.locator('#lupa')).toHaveCount(0)
  })

  await test.step('two quick taps bend an arrow, and two on the bend make it straight again', async () => {
    await coach.open([line('l', [-10, 12], [10, 12])])
    const at = await coach.at(-6, 12)
    await coach.touch([at], [], [at], [])
    await expect(coach.toast()).toHaveText('Punto de giro añadido: arrástralo para dar forma a la flecha')
    await expect(page.locator('#gSel [data-h=q0]')).toBeVisible()
    const bend = await coach.handle('q0')
    await coach.touch([bend], [], [bend], [])
    expect(await coach.item('l')).not.toHaveProperty('pts')
  })

  await test.step('a tap presses nothing that appears under the finger', async () => {
    await page.evaluate(() => localStorage.setItem('velmar-tesel-popmini', '0'))
    await page.reload()
    await coach.open([line('l', [-16, 12], [16, 12])])
    await page.evaluate(() => {
      addEventListener('click', ({ target }) =>
        document.body.append(`Pressed: ${(target as Element).outerHTML}`),
      )
    })
    const at = await coach.at(3, 12)
    await coach.touch([at], [])
    await expect(page.locator('#pop')).toBeVisible()
    expect(await page.evaluate(({ x, y }) => !!document.elementFromPoint(x, y)?.closest('#pop'), at)).toBe(
      true,
    )
    await expect(page.getByText('Pressed:')).toHaveCount(0)

    // The last tap redraws the element under the finger before the finger is lifted.
    await coach.open([token('a', 0, 17)])
    await coach.pick('cone:shot')
    for (const target of [await coach.at(-3.66, 0), await coach.at(3.66, 0), await coach.at(0, 17)])
      await coach.touch([target], [])
    await expect(page.locator('#pop')).toContainText('Cono de tiro')
    await expect(page.getByText('Pressed:')).toHaveCount(0)
  })
})

test('a person dropped beyond the edge stays in sight, and a pinch on the popover does not zoom the page', async ({
  coach,
  page,
}) => {
  await coach.open([token('a', 20, 10)])
  const from = await coach.at(20, 10)
  await coach.touch([from], ...framesTo(from, { x: 840, y: from.y }), [])
  expect(await coach.items()).toMatchObject([{ x: 24.8 }])

  const box = (await page.locator('.pop').boundingBox())!
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2]
  const spread = (by: number) => [
    { x: x - by, y },
    { x: x + by, y },
  ]
  await coach.touch(...[15, 30, 50, 70, 90, 110].map(spread), [])
  expect(await page.evaluate(() => visualViewport!.scale)).toBe(1)
})

test('start, bend and number of a short arrow can each be dragged', async ({ coach }) => {
  for (const [key, moved] of [
    ['p1', { x1: expect.closeTo(-2, 0) }],
    ['mid', { cx: expect.any(Number) }],
    ['num', { ndy: expect.any(Number) }],
  ] as const) {
    await coach.open([line('l', [0, 12], [4.5, 12], { kind: 'gk', n: 1 })])
    await coach.touch([await coach.at(2.25, 12)], [])
    const from = await coach.handle(key)
    await coach.touch([from], ...framesTo(from, { x: from.x - 20, y: from.y + 30 }), [])
    expect(await coach.item('l'), key).toMatchObject(moved)
  }
})

test.describe('on a small phone', () => {
  test.use({ viewport: { width: 667, height: 375 } })

  test('a long message fits on the screen', async ({ coach }) => {
    await coach.open([
      token('a', 0, 14),
      line('l', [0, 14], [8, 14], { a1: { id: 'a', k: 'a' }, lock: true }),
    ])
    const at = await coach.at(0, 14)
    await coach.touch([at], ...framesTo(at, { x: at.x, y: at.y + 40 }), [])
    await expect(coach.toast()).toContainText('Está unida a una flecha bloqueada')
    await expect(coach.toast()).toBeInViewport({ ratio: 1 })
  })
})

for (const [device, viewport] of Object.entries({
  phone: phoneSideways.viewport,
  tablet: { width: 1024, height: 768 },
}))
  test.describe(`on a ${device}`, () => {
    test.use({ viewport })

    test('a finger can drag a person and each of their badges and handles', async ({ coach }) => {
      const badges = { pn: 1, act: 'catch', ball: true, label: 'POR' } as const
      for (const more of [{ rot: 45 }, { rot: 90, s: 0.6 }])
        for (const [key, moved] of [
          ['bstep', { sc: 'bl' }],
          ['bact', { ac: 'bl' }],
          ['bball', { bp: 5 }],
          ['lbl', { lo: expect.any(Object) }],
          ['rot', { rot: 135 }],
          ['scale', { s: expect.any(Number) }],
        ] as const) {
          await coach.open([token('a', 0, 14, { ...badges, ...more })])
          const at = await coach.at(0, 14)
          await coach.touch([at], [])
          const from = await coach.handle(key)
          await coach.touch([from], ...framesTo(from, { x: at.x - 40, y: at.y + 40 }), [])
          const item = await coach.item<ReturnType<typeof token>>('a')
          expect(item, `${key} ${JSON.stringify(more)}`).toMatchObject({ x: 0, ...moved })
          // Dragging the person changes nothing but the position.
          await coach.touch([{ x: at.x + 5, y: at.y - 5 }], ...framesTo(at, { x: at.x + 60, y: at.y }), [])
          const { x, y, ...rest } = await coach.item<ReturnType<typeof token>>('a')
          expect(x).toBeGreaterThan(3)
          expect({ ...rest, x: 0, y: 14 }).toEqual(item)
        }
    })

    test('a person who looks down can be resized, even if the finger lands closer to the rotation handle', async ({
      coach,
    }) => {
      for (const more of [{}, { label: 'P1' }, { label: 'P1', lp: 't', s: 0.6 }] as const) {
        await coach.open([token('a', 0, 14, { rot: 90, ...more })])
        await coach.touch([await coach.at(0, 14)], [])
        const { x, y } = await coach.handle('scale')
        await coach.touch([{ x: x - 5, y }], ...framesTo({ x, y }, { x: x + 30, y: y + 30 }), [])
        const { rot, s = 1 } = await coach.item<ReturnType<typeof token>>('a')
        expect([rot, s > 1], JSON.stringify(more)).toEqual([90, true])
      }
    })

    test('a person at an edge can be resized, wherever they look', async ({ coach }) => {
      for (const [x, y] of [
        [25.5, 11],
        [0, 27],
        [25.5, 27],
      ] as const)
        for (const rot of [-135, 90, 180]) {
          await coach.open([token('a', x, y, { rot })])
          const at = await coach.at(x, y)
          await coach.touch([at], [])
          const from = await coach.handle('scale')
          await coach.touch([from], ...framesTo(from, { x: (from.x + at.x) / 2, y: (from.y + at.y) / 2 }), [])
          const { s = 1, ...item } = await coach.item<ReturnType<typeof token>>('a')
          expect({ ...item, small: s < 1 }, `${x} ${y} ${rot}`).toMatchObject({ x, y, rot, small: true })
        }
    })

    test('a person beside the selected one can be selected, too', async ({ coach }) => {
      await coach.open([token('a', 0, 14, { label: 'POR' }), token('b', 0, 16.4)])
      await coach.touch([await coach.at(0, 14)], [])
      await coach.touch([await coach.at(0, 16.6)], [])
      expect(await coach.selected()).toEqual(['b'])
    })
  })

test("a line's end and bend can be dragged again after a drop beyond the edge", async ({ coach }) => {
  const dropOutside = (from: Point) => coach.touch([from], ...framesTo(from, { x: 840, y: from.y + 40 }), [])
  await coach.open([{ id: 'l', t: 'line', kind: 'pass', x1: 0, y1: 10, x2: 18, y2: 10 }])
  await coach.touch([await coach.at(4, 10)], [])
  const edge = await coach.at(26, 10)
  for (const key of ['p2', 'mid']) {
    await dropOutside(await coach.handle(key))
    await expect.poll(async () => (await coach.handle(key)).x, key).toBeLessThan(edge.x)
  }
  expect(await coach.items()).toMatchObject([{ x2: 24.8, cx: expect.any(Number) }])

  await coach.open([])
  await coach.pick('line:pass')
  await dropOutside(await coach.at(0, 10))
  expect(await coach.items()).toMatchObject([{ x2: 24.8 }])
})

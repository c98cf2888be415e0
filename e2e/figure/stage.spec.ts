import { distance, type Point } from '../../fisico/engine/points.ts'
import { expect, phone } from '../harness.ts'
import { drawWithPen, loseTouch, sendTouch } from '../touch.ts'
import { type Stage, straightWay, test } from './stage.ts'

const undoSteps = (stage: Stage) => stage.page.evaluate(() => figure.editor.hist.length)
const toasts = (stage: Stage) => stage.page.evaluate(() => figure.heard.toasts)
const view = (stage: Stage) =>
  stage.page.evaluate(() => {
    const { zf, ox, oy } = figure.editor
    return { zf, ox, oy }
  })

/** Begins again with a blank sheet, on which the mannequin stands. */
const startBlank = (stage: Stage) => stage.page.evaluate(() => figure.start())

test.describe('with a finger', () => {
  test.use(phone)

  test('a finger drags the body and its equipment, each time in one undo step', async ({ stage }) => {
    await test.step('a hand is dragged to the edge of its reach, under a magnifier, in one undo step', async () => {
      const { page } = stage
      const hand = async () => (await stage.sheet()).frames.ini.manoD!
      const before = await hand()
      // This touch selects the mannequin, so that its joints can be dragged. A slight roll of the fingertip moves nothing.
      await stage.touch([straightWay([199, 110], [201, 112], 3)])
      expect([await hand(), await undoSteps(stage)]).toEqual([before, 0])
      const touch = await page.evaluateHandle(
        ([x, y]) => {
          const touch = { isHeld: false }
          // As an iPad tells an Apple Pencil's touches from a finger's.
          Object.defineProperty(Touch.prototype, 'touchType', { value: 'stylus' })
          document
            .elementFromPoint(x, y)!
            .addEventListener('touchmove', event =>
              setTimeout(() => Object.assign(touch, { isHeld: event.defaultPrevented })),
            )
          return touch
        },
        await stage.pixel(before),
      )
      await stage.drag(before, [349, 79], {
        steps: 40,
        async look() {
          await page.waitForTimeout(200)
          await expect(page.locator('.magnifier')).toBeVisible()
          const pieces = await page.locator('.stage [id^=stage-]').count()
          await expect(page.locator('.magnifier use')).toHaveCount(pieces)
        },
      })
      await expect(page.locator('.magnifier')).toHaveCount(0)
      expect(distance(await hand(), [272.5, 79.2])).toBeLessThan(2)
      expect(await undoSteps(stage)).toBe(1)
      // Otherwise iPads take quick presses of an Apple Pencil for handwriting.
      expect(await touch.jsonValue()).toEqual({ isHeld: true })
      await page.evaluate(() => figure.undo())
      expect(await hand()).toEqual(before)
      await page.evaluate(() => figure.redo())
      expect(distance(await hand(), [272.5, 79.2])).toBeLessThan(2)
    })

    await test.step('an item is placed, dragged, put in a hand and freed, each in one undo step', async () => {
      await startBlank(stage)
      const { page } = stage
      const item = async () => (await stage.sheet()).items[0]!
      await page.evaluate(() => {
        figure.editor.placeMat = 'mancuerna'
      })
      await stage.touch([[[290, 60]]])
      expect(await item()).toMatchObject({ t: 'mancuerna', x: 290, y: 60, att: null })
      expect(await page.evaluate(() => [figure.editor.placeMat, figure.editor.sel?.t])).toEqual([null, 'i'])

      await stage.drag([290, 60], [280, 120], { steps: 50 })
      expect(await item()).toMatchObject({ x: 280, y: 120 })
      expect(await undoSteps(stage)).toBe(2)
      await page.evaluate(() => figure.undo())
      expect(await item()).toMatchObject({ x: 290, y: 60 })
      await page.evaluate(() => figure.undo())
      expect((await stage.sheet()).items).toHaveLength(0)
      await page.evaluate(() => {
        figure.redo()
        figure.redo()
      })

      const hand = (await stage.sheet()).frames.ini.manoD!
      await stage.drag([280, 120], hand)
      expect(await item()).toMatchObject({ att: 'manoD' })
      expect(await undoSteps(stage)).toBe(3)

      await stage.touch([[hand]], { pause: 600 })
      expect(await item()).toMatchObject({ att: null, x: Math.round(hand[0]), y: Math.round(hand[1]) })
      expect(await toasts(stage)).toContain('Suelto: arrástralo donde quieras')
      expect(await page.evaluate(() => figure.heard.vibrations)).toEqual([30])
      expect(await undoSteps(stage)).toBe(4)
    })

    await test.step('dragging equipment, or a hand that holds it, moves both', async () => {
      await startBlank(stage)
      await stage.page.evaluate(() => figure.addMatAt('futbol', [205, 150]))
      const before = await stage.sheet()
      expect(before.items[0]).toMatchObject({ att: 'manoD' })
      await stage.drag(before.frames.ini.manoD!, [250, 90], { steps: 30 })
      const poseAfter = (await stage.sheet()).frames.ini
      expect(distance(poseAfter.manoD!, [250, 90])).toBeLessThan(8)
      expect(distance(poseAfter.codoD!, before.frames.ini.codoD!)).toBeGreaterThan(5)

      // The other hand takes hold of the ball, too. The next drag then moves the ball, not that hand.
      await stage.touch([[[199, 110]]])
      await stage.drag(poseAfter.manoI!, [240, 100], { steps: 30 })
      expect((await stage.sheet()).items[0]).toMatchObject({ two: true })
      await stage.drag([245, 95], [235, 40], { steps: 30 })
      const { items, frames } = await stage.sheet()
      expect(items[0]).toMatchObject({ two: true })
      for (const hand of [frames.ini.manoD!, frames.ini.manoI!])
        expect(distance(hand, [235, 40])).toBeLessThan(20)
      // Dragged farther than the arms reach, the ball stays in both hands.
      await stage.drag([235, 40], [335, 60], { steps: 30 })
      const { manoD, manoI } = (await stage.sheet()).frames.ini
      expect(distance(manoD!, manoI!)).toBeLessThan(28)
    })

    await test.step('the medicine ball of a scene stays in the hand while it is dragged', async () => {
      await stage.page.evaluate(() => {
        figure.start()
        figure.placeScene('campo', 5, false)
      })
      const [x, y] = (await stage.sheet()).frames.ini.manoD!
      await stage.drag([x, y], [x + 30, y + 50], { steps: 30 })
      expect((await stage.sheet()).items[0]).toMatchObject({ t: 'balon', att: 'manoD' })
    })

    await test.step('a hand raises the bar that it grips, or slides along it when dragged sideways', async () => {
      const bar = async () => {
        const { items, frames } = await stage.sheet()
        return { ...items[0]!, manoD: frames.ini.manoD!, manoI: frames.ini.manoI! }
      }
      await stage.page.evaluate(() => {
        const sheet = figure.blank('frente')
        sheet.items = [{ id: 'barra', t: 'barra', x: 0, y: 0, att: 'manoD', two: true }]
        figure.start(sheet)
      })
      const { manoD } = await bar()
      await stage.drag(manoD, [manoD[0], 60], { steps: 30 })
      const up = await bar()
      expect(up).toMatchObject({ two: true, manoD: [expect.any(Number), expect.closeTo(60, -1)] })
      expect(up.manoI[1]).toBeCloseTo(up.manoD[1], 0)
      await stage.drag(up.manoD, [up.manoD[0] - 20, 60], { steps: 30 })
      const wide = await bar()
      expect(wide.manoD[0]).toBeLessThan(up.manoD[0] - 10)
      expect(wide.manoI).toEqual(up.manoI)
    })

    await test.step('the view follows a body that was moved out of sight', async () => {
      await stage.drag([199, 120], [199, 10], { steps: 20 })
      const head = (await stage.sheet()).frames.ini.cabeza!
      const { y } = await stage.page.evaluate(() => figure.editor.view)
      expect(head[1]).toBeLessThan(-30)
      expect(head[1] - 16).toBeGreaterThan(y)
    })
  })

  test('two fingers zoom and move the view, and change nothing on the sheet', async ({ stage }) => {
    await test.step('two fingers zoom and pan within the limits, even if both begin on one pixel', async () => {
      await stage.touch([straightWay([190, 150], [20, 150]), straightWay([210, 150], [380, 150])])
      const close = await view(stage)
      expect(close.zf).toBe(4)
      // Zoomed in, one finger moves the view and changes nothing of the sheet.
      await stage.page.evaluate(() => {
        figure.editor.sel = { t: 'fig' }
      })
      const [x, y, w] = await stage.page.evaluate(() => {
        const { view } = figure.editor
        return [view.x + 4, view.y + 4, view.w]
      })
      await stage.drag([x!, y!], [x! + w! / 3, y!])
      expect((await view(stage)).ox).toBeCloseTo(close.ox - w! / 3, 0)
      expect(await stage.page.evaluate(() => figure.editor.sel)).toEqual({ t: 'fig' })

      const middle: Point = [x! + w! / 2, y! + 10]
      await stage.touch([
        [middle, middle, [middle[0] - 1, middle[1]]],
        [middle, middle, [middle[0] + 1, middle[1]]],
      ])
      expect(Object.values(await view(stage)).every(Number.isFinite)).toBe(true)
      await expect(stage.page.locator('[aria-label="Dibujo de la lámina"]')).not.toHaveAttribute(
        'viewBox',
        /NaN/,
      )
      expect(await undoSteps(stage)).toBe(0)
    })

    await test.step('a second finger ends a drag, and both fingers zoom', async () => {
      await startBlank(stage)
      const { page } = stage
      await page.evaluate(() => figure.addMatAt('cono', [290, 260]))
      const [x, y] = await stage.pixel([290, 262])
      const first = { x: x + 20, y, id: 0 }
      await sendTouch(page, 'touchStart', [{ x, y, id: 0 }])
      await sendTouch(page, 'touchMove', [first])
      const moved = (await stage.sheet()).items[0]!.x
      expect(moved).toBeGreaterThan(295)
      await sendTouch(page, 'touchStart', [first, { x: 100, y: 100, id: 1 }])
      await sendTouch(page, 'touchMove', [
        { ...first, x: 60 },
        { x: 100, y: 100, id: 1 },
      ])
      expect(await page.evaluate(() => [figure.editor.drag, figure.editor.pinching])).toEqual([null, true])
      await sendTouch(page, 'touchEnd', [first])
      await sendTouch(page, 'touchMove', [{ ...first, x: 200 }])
      await sendTouch(page, 'touchEnd', [])
      expect((await stage.sheet()).items[0]!.x).toBe(moved)
      expect(await page.evaluate(() => figure.editor.pinching)).toBe(false)
    })

    await test.step('a hand that lies on the screen neither ends a drag of its pen nor zooms', async () => {
      await startBlank(stage)
      const { page } = stage
      await page.evaluate(() => figure.addMatAt('cono', [290, 260]))
      const [x, y] = await stage.pixel([290, 262])
      await drawWithPen(page, { x, y }, { x: x - 80, y }, async () => {
        await sendTouch(page, 'touchStart', [{ x: 100, y: 100 }])
        await sendTouch(page, 'touchMove', [{ x: 110, y: 110 }])
        await sendTouch(page, 'touchEnd', [])
      })
      expect((await stage.sheet()).items[0]!.x).toBeLessThan(250)
    })

    await test.step('what a pen has put down stays when it presses again', async () => {
      await startBlank(stage)
      const { page } = stage
      const [x, y] = await stage.pixel([290, 270])
      const above = { x, y: y - 300 }
      const placed = async () => (await stage.sheet()).items.map(({ t, y }) => [t, Math.round(y)])
      const pickCone = () =>
        page.evaluate(() => {
          figure.editor.placeMat = 'cono'
        })
      await pickCone()
      await loseTouch(page, () => drawWithPen(page, { x, y }, { x, y }))
      await drawWithPen(page, above, above)
      expect(await placed()).toEqual([['cono', 270]])

      // So does what it carries there from the panel, though its hand has put something down meanwhile.
      await pickCone()
      await sendTouch(page, 'touchStart', [{ x, y: y - 100 }])
      await page.evaluate(() => figure.addMatAt('balon', [290, 100]))
      await drawWithPen(page, above, above)
      await sendTouch(page, 'touchEnd', [])
      expect(await placed()).toContainEqual(['balon', 100])
    })

    await test.step('the first of two fingers puts no material down', async () => {
      await startBlank(stage)
      const { page } = stage
      await page.evaluate(() => {
        figure.editor.placeMat = 'cono'
      })
      await stage.touch([straightWay([190, 150], [150, 150]), straightWay([210, 150], [250, 150])])
      expect((await stage.sheet()).items).toEqual([])
      expect(await page.evaluate(() => figure.editor.placeMat)).toBe('cono')
    })
  })
})

test.describe('with a mouse', () => {
  const press = async (stage: Stage, at: Point) => {
    await stage.page.mouse.move(...(await stage.pixel(at)))
    await stage.page.mouse.down()
  }

  test('a mouse selects what was meant, and its wheel zooms', async ({ stage }) => {
    await test.step('a press selects the most important thing under it, or clears the selection', async () => {
      const { page } = stage
      await page.evaluate(() => {
        const sheet = figure.blank()
        sheet.items = [
          { id: 'delante', t: 'balon', x: 199, y: 110 },
          { id: 'detras', t: 'e_cajon', x: 199, y: 270, esc: true, p: { alt: 90 } },
        ]
        sheet.texts = [{ id: 'texto', s: 'Sube', x: 199, y: 95 }]
        sheet.arrows = [{ id: 'flecha', x1: 150, y1: 230, x2: 250, y2: 230 }]
        figure.start(sheet)
      })
      const pressed: [Point, object | null][] = [
        [[199, 98], { t: 't', id: 'texto' }],
        [[199, 122], { t: 'i', id: 'delante' }],
        [[199, 215], { t: 'fig' }],
        [[227, 180], { t: 'i', id: 'detras' }],
        [[232, 230], { t: 'a', id: 'flecha' }],
        [[60, 60], null],
      ]
      for (const [at, selected] of pressed) {
        await press(stage, at)
        await page.mouse.up()
        expect(await page.evaluate(() => figure.editor.sel), String(at)).toEqual(selected)
      }
      expect(await undoSteps(stage)).toBe(0)
      const isMenuPrevented = page.evaluate(
        () =>
          new Promise(heard =>
            window.addEventListener('contextmenu', event => heard(event.defaultPrevented), { once: true }),
          ),
      )
      await page.mouse.click(...(await stage.pixel([199, 98])), { button: 'right' })
      expect(await page.evaluate(() => figure.editor.sel)).toBeNull()
      expect(await isMenuPrevented).toBe(true)
    })

    await test.step('repeated presses take joints that lie on one another in turn, the nearest first', async () => {
      const { page } = stage
      await page.evaluate(() => {
        const sheet = figure.blank()
        Object.assign(sheet.frames.ini, { manoD: [250, 100], manoI: [254, 100] })
        figure.start(sheet)
        figure.editor.sel = { t: 'fig' }
        figure.render()
      })
      const taken = async () => {
        await press(stage, [250.5, 101])
        const joint = await page.evaluate(() => figure.editor.drag?.j)
        await page.mouse.up()
        return joint
      }
      expect([await taken(), await taken(), await taken()]).toEqual(['manoD', 'manoI', 'manoD'])
    })

    await test.step('the wheel zooms within the limits, and a drag with the mouse shows no magnifier', async () => {
      await startBlank(stage)
      const { page } = stage
      await press(stage, [199, 110])
      await page.mouse.up()
      const { manoD } = (await stage.sheet()).frames.ini
      await press(stage, manoD!)
      await page.mouse.move(...(await stage.pixel([260, 200])), { steps: 10 })
      await page.mouse.wheel(0, -10)
      await page.waitForTimeout(200)
      await expect(page.locator('.magnifier')).toHaveCount(0)
      await page.mouse.up()
      // A trackpad's turns are small, and sideways ones zoom nothing.
      await page.mouse.wheel(50, 0)
      await page.mouse.wheel(0, -10)
      await expect.poll(async () => (await view(stage)).zf).toBeCloseTo(1.015, 3)
      // A mouse's are small too on a Mac, but each is a whole step.
      await page.mouse.wheel(0, -4.000244140625)
      await expect.poll(async () => (await view(stage)).zf).toBeCloseTo(1.117, 3)
      for (const [delta, limit] of [
        [-100, 4],
        [100, 0.6],
      ] as const) {
        for (let turn = 0; turn < 25; turn++) await page.mouse.wheel(0, delta)
        await expect.poll(async () => (await view(stage)).zf).toBe(limit)
      }
      expect(await view(stage)).toEqual({ zf: 0.6, ox: 0, oy: 0 })
    })
  })

  test('scenes and arrows are adjusted by dragging, and playing the movement changes nothing', async ({
    stage,
  }) => {
    await test.step('a scene is adjusted by its orange points, with the value beside the pointer', async () => {
      const { page } = stage
      await page.evaluate(() => figure.placeScene('gym', 1, false))
      await press(stage, [209, 95])
      await page.mouse.move(...(await stage.pixel([209, 70])), { steps: 8 })
      await expect(page.getByText('Altura de la barra: 160 cm')).toBeVisible()
      await page.mouse.up()
      expect((await stage.sheet()).items[0]).toMatchObject({ t: 'e_rack', p: { alt: 160 } })
    })

    await test.step('while the movement plays, nothing can be selected, and the sheet stays as it was', async () => {
      await startBlank(stage)
      const { page } = stage
      await page.evaluate(() => figure.play())
      expect(await toasts(stage)).toEqual(['Crea primero la postura final'])
      const before = await page.evaluate(() => {
        const sheet = figure.blank()
        sheet.frames.fin = structuredClone(sheet.frames.ini)
        sheet.frames.fin.manoD![0] += 40
        figure.start(sheet)
        figure.play()
        return JSON.stringify(figure.editor.ex)
      })
      await page.waitForTimeout(300)
      await press(stage, [199, 110])
      await page.mouse.up()
      expect(await page.locator('[data-f], [data-j]').count()).toBe(0)
      await page.evaluate(() => figure.play())
      expect(await page.locator('[data-f]').count()).toBe(1)
      expect(await page.evaluate(() => [JSON.stringify(figure.editor.ex), figure.editor.anim])).toEqual([
        before,
        null,
      ])
    })

    await test.step('the pen reports its stroke; arrows can be bent, and stop at the floor', async () => {
      await startBlank(stage)
      const { page } = stage
      await page.evaluate(() => {
        figure.editor.tool = 'pen'
      })
      await press(stage, [80, 60])
      for (const at of [
        [91, 71],
        [100, 60],
      ] as Point[])
        await page.mouse.move(...(await stage.pixel(at)))
      await page.mouse.up()
      const [stroke] = await page.evaluate(() => figure.heard.strokes)
      expect(stroke).toHaveLength(3)

      await page.evaluate(() => {
        const sheet = figure.blank()
        sheet.arrows = [{ id: 'a', x1: 300, y1: 100, x2: 300, y2: 200 }]
        figure.start(sheet)
      })
      const drag = async (from: Point, to: Point) => {
        await press(stage, from)
        await page.mouse.move(...(await stage.pixel(to)), { steps: 10 })
        await page.mouse.up()
      }
      await drag([300, 130], [300, 260])
      expect((await stage.sheet()).arrows[0]).toMatchObject({ x1: 300, y1: 164, x2: 300, y2: 264 })
      await drag([300, 214], [320, 214])
      expect((await stage.sheet()).arrows[0]).toMatchObject({ xc: 340, yc: 214 })
    })
  })
})

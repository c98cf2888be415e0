import type { SketchStroke } from '../../tesel/model/types.ts'
import { expect, type Hand, test } from './editor.ts'

const strokes = (hand: Hand): Promise<SketchStroke[]> =>
  hand.page.evaluate(() => JSON.parse(JSON.stringify(editor.boardContext.board!.sk?.s ?? [])))

const sketchTool = (hand: Hand, tool: string) => hand.page.click(`.side [data-sktool=${tool}]`)

async function openSketch(hand: Hand): Promise<void> {
  await hand.open([])
  await hand.page.evaluate(() => editor.toggleSketchMode())
}

test('a coach sketches over the board, rubs out, fills and writes', async ({ hand, page }) => {
  await test.step('shapes are drawn, cut by the eraser and brought back', async () => {
    await openSketch(hand)
    await sketchTool(hand, 're')
    await hand.drag([-5, 5], [5, 15])
    await sketchTool(hand, 'goma')
    await hand.tap(0, 5)
    expect((await strokes(hand)).map(({ t, p }) => [t, ...p!])).toEqual([
      ['pen', -5, 5, -0.7, 5],
      ['pen', 0.7, 5, 5, 5, 5, 15, -5, 15, -5, 5],
    ])
    await page.keyboard.press('Control+z')
    expect(await strokes(hand)).toMatchObject([{ t: 're', p: [-5, 5, 5, 15] }])
    await page.keyboard.press('Control+y')
    expect(await strokes(hand)).toHaveLength(2)
    expect(await hand.steps()).toBe(0)
  })

  await test.step('a pen tap leaves a dot, a shape needs a drag, and a long stroke comes in pieces', async () => {
    await openSketch(hand)
    await sketchTool(hand, 'pen')
    await hand.tap(0, 5)
    await sketchTool(hand, 'ci')
    await hand.tap(0, 10)
    expect(await strokes(hand)).toMatchObject([{ t: 'pen', p: [0, 5] }])

    await sketchTool(hand, 'mk')
    await page.evaluate(() => {
      const event = (type: string, i: number, coalescedEvents: PointerEvent[] = []) =>
        new PointerEvent(type, {
          clientX: 100 + 3 * (i % 200),
          clientY: 150 + Math.floor(i / 200) * 8,
          pointerId: 9,
          buttons: 1,
          bubbles: true,
          isPrimary: true,
          coalescedEvents,
        })
      const stage = document.querySelector('#svg')!
      stage.dispatchEvent(event('pointerdown', 0))
      // A quick hand: the browser tells of many points at once.
      for (let i = 0; i < 4100; i += 100) {
        const between = Array.from({ length: 100 }, (_, more) => event('pointermove', i + more))
        stage.dispatchEvent(event('pointermove', i + 99, between))
      }
      stage.dispatchEvent(event('pointerup', 4100))
    })
    expect(await strokes(hand)).toMatchObject([{ t: 'pen' }, ...Array(3).fill({ t: 'mk', o: 0.4 })])
  })

  await test.step('what strokes enclose is filled, and goes at a touch of the eraser', async () => {
    await openSketch(hand)
    await sketchTool(hand, 'ci')
    await hand.drag([0, 10], [5, 10])
    await sketchTool(hand, 'fl')
    await hand.tap(12, 10)
    await expect(hand.toast()).toHaveText('Esa zona no está cerrada')
    await hand.tap(5, 10)
    await expect(hand.toast()).toHaveText('Toca dentro de una zona, no sobre una línea')
    await page.click('[aria-label="Color #FFD21F"]')
    await hand.tap(1, 9)
    await expect(page.locator('#gSkDone path[fill="#FFD21F"]')).toBeVisible()
    await sketchTool(hand, 'goma')
    await hand.tap(-1, 11)
    expect(await strokes(hand)).toMatchObject([{ t: 'ci' }])
  })

  await test.step('texts are written, changed and emptied; an answer that comes too late is dropped', async () => {
    await openSketch(hand)
    await sketchTool(hand, 'tx')
    await hand.tap(0, 10)
    await page.fill('#ibIn', ' Presión ')
    await page.keyboard.press('Enter')
    expect(await strokes(hand)).toMatchObject([{ t: 'tx', s: 'Presión' }])
    await hand.tap(1, 10)
    await expect(page.getByRole('dialog')).toContainText('Editar texto')
    await page.fill('#ibIn', '')
    await page.click('text=Aceptar')
    expect(await strokes(hand)).toEqual([])

    await hand.tap(0, 10)
    await page.evaluate(() => editor.openBoard(editor.newBoard()))
    await page.fill('#ibIn', 'Tarde')
    await page.keyboard.press('Enter')
    expect(await strokes(hand)).toEqual([])
  })
})

test('leaving asks about strokes, and never about paper alone', async ({ hand, page }) => {
  await openSketch(hand)
  const question = page.getByRole('dialog')
  const isOn = () => page.evaluate(() => editor.session.lapiz.on)
  await page.click('.side >> text=En blanco')
  await expect(page.locator('#gItems')).toBeHidden()
  await page.click('.side >> text=Salir')
  expect(await isOn()).toBe(false)

  await page.evaluate(() => editor.toggleSketchMode())
  await hand.drag([0, 5], [5, 9])
  await page.click('.side >> text=Campo')
  await page.click('.side >> text=Salir')
  await expect(question).toContainText('¿Quieres mantener el dibujo?')
  await page.keyboard.press('Escape')
  expect(await isOn()).toBe(true)
  await page.click('.side >> text=Salir')
  await question.getByRole('button', { name: 'Descartar' }).click()
  expect(await page.evaluate(() => editor.boardContext.board!.sk)).toEqual({ v: 1, s: [], bg: 'blanco' })

  await page.evaluate(() => editor.toggleSketchMode())
  await hand.drag([0, 5], [5, 9])
  await page.click('.side >> text=Salir')
  await question.getByRole('button', { name: 'Mantener' }).click()
  expect(await strokes(hand)).toHaveLength(1)
  await expect(page.locator('#gSkDone path')).toBeVisible()
})

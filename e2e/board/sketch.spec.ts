import type { SketchStroke } from '../../tesel/model/types.ts'
import { type Coach, expect, test } from './editor.ts'

const strokes = (coach: Coach): Promise<SketchStroke[]> =>
  coach.page.evaluate(() => JSON.parse(JSON.stringify(editor.boardContext.board!.sk?.s ?? [])))

const sketchTool = (coach: Coach, tool: string) => coach.page.click(`.side [data-sktool=${tool}]`)

async function openSketch(coach: Coach): Promise<void> {
  await coach.open([])
  await coach.page.evaluate(() => editor.toggleSketchMode())
}

test('a coach sketches over the board, rubs out, fills and writes', async ({ coach, page }) => {
  await test.step('shapes are drawn, cut by the eraser and brought back', async () => {
    await openSketch(coach)
    await sketchTool(coach, 're')
    await coach.drag([-5, 5], [5, 15])
    await sketchTool(coach, 'goma')
    await coach.tap(0, 5)
    expect((await strokes(coach)).map(({ t, p }) => [t, ...p!])).toEqual([
      ['pen', -5, 5, -0.7, 5],
      ['pen', 0.7, 5, 5, 5, 5, 15, -5, 15, -5, 5],
    ])
    await page.keyboard.press('Control+z')
    expect(await strokes(coach)).toMatchObject([{ t: 're', p: [-5, 5, 5, 15] }])
    // The eraser still touches the line when its work is undone.
    await page.mouse.down()
    expect(await strokes(coach)).toHaveLength(2)
    await page.keyboard.press('Control+z')
    await page.mouse.up()
    expect(await strokes(coach)).toMatchObject([{ t: 're' }])
    // A line that is half drawn gives way to what is redone.
    await sketchTool(coach, 'ln')
    await page.mouse.move(400, 400)
    await page.mouse.down()
    await page.mouse.move(500, 400, { steps: 3 })
    await page.keyboard.press('Control+y')
    await page.mouse.up()
    expect(await strokes(coach)).toMatchObject([{ t: 'pen' }, { t: 'pen' }])
    expect(await coach.undoSteps()).toBe(0)
  })

  await test.step('a pen tap leaves a dot, a shape needs a drag, and a long stroke is stored in pieces', async () => {
    await openSketch(coach)
    await sketchTool(coach, 'pen')
    await coach.tap(0, 5)
    await sketchTool(coach, 'ci')
    await coach.tap(0, 10)
    expect(await strokes(coach)).toMatchObject([{ t: 'pen', p: [0, 5] }])

    await sketchTool(coach, 'mk')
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
      // The stroke is quick: the browser reports many points with each event.
      for (let i = 0; i < 4100; i += 100) {
        const between = Array.from({ length: 100 }, (_, more) => event('pointermove', i + more))
        stage.dispatchEvent(event('pointermove', i + 99, between))
      }
      stage.dispatchEvent(event('pointerup', 4100))
    })
    expect(await strokes(coach)).toMatchObject([{ t: 'pen' }, ...Array(3).fill({ t: 'mk', o: 0.4 })])
  })

  await test.step('an enclosed area can be filled, and one touch of the eraser removes the fill', async () => {
    await openSketch(coach)
    await sketchTool(coach, 'ci')
    await coach.drag([0, 10], [5, 10])
    await sketchTool(coach, 'fl')
    await coach.tap(12, 10)
    await expect(coach.toast()).toHaveText('Esa zona no está cerrada')
    await coach.tap(5, 10)
    await expect(coach.toast()).toHaveText('Toca dentro de una zona, no sobre una línea')
    await page.click('[aria-label="Color #FFD21F"]')
    await coach.tap(1, 9)
    await expect(page.locator('#gSkDone path[fill="#FFD21F"]')).toBeVisible()
    await sketchTool(coach, 'goma')
    await coach.tap(-1, 11)
    expect(await strokes(coach)).toMatchObject([{ t: 'ci' }])
  })

  await test.step('a text that is emptied is deleted, and one for a board that was closed meanwhile is dropped', async () => {
    await openSketch(coach)
    await sketchTool(coach, 'tx')
    await coach.tap(0, 10)
    await page.fill('#ibIn', ' Presión ')
    await page.keyboard.press('Enter')
    expect(await strokes(coach)).toMatchObject([{ t: 'tx', s: 'Presión' }])
    await coach.tap(1, 10)
    await expect(page.getByRole('dialog')).toContainText('Editar texto')
    await page.fill('#ibIn', '')
    await page.click('text=Aceptar')
    expect(await strokes(coach)).toEqual([])

    await coach.tap(0, 10)
    await page.evaluate(() => editor.openBoard(editor.newBoard()))
    await page.fill('#ibIn', 'Tarde')
    await page.keyboard.press('Enter')
    expect(await strokes(coach)).toEqual([])
  })
})

test('leaving the sketch asks about its strokes, but not about a blank background alone', async ({
  coach,
  page,
}) => {
  await openSketch(coach)
  const question = page.getByRole('dialog')
  const isOn = () => page.evaluate(() => editor.session.lapiz.on)
  await page.click('.side >> text=En blanco')
  await expect(page.locator('#gItems')).toBeHidden()
  await page.click('.side >> text=Salir')
  expect(await isOn()).toBe(false)

  await page.evaluate(() => editor.toggleSketchMode())
  await coach.drag([0, 5], [5, 9])
  await page.click('.side >> text=Campo')
  await page.click('.side >> text=Salir')
  await expect(question).toContainText('¿Quieres mantener el dibujo?')
  await page.keyboard.press('Escape')
  expect(await isOn()).toBe(true)
  await page.click('.side >> text=Salir')
  await question.getByRole('button', { name: 'Descartar' }).click()
  expect(await page.evaluate(() => editor.boardContext.board!.sk)).toEqual({ v: 1, s: [], bg: 'blanco' })

  await page.evaluate(() => editor.toggleSketchMode())
  await coach.drag([0, 5], [5, 9])
  await page.click('.side >> text=Salir')
  await question.getByRole('button', { name: 'Mantener' }).click()
  expect(await strokes(coach)).toHaveLength(1)
  await expect(page.locator('#gSkDone path')).toBeVisible()

  // Once the drawing is deleted, leaving asks nothing.
  await page.evaluate(() => editor.toggleSketchMode())
  await page.evaluate(() => void editor.COMMANDS.clear.run())
  await question.getByRole('button', { name: 'Borrar dibujo' }).click()
  await page.click('.side >> text=Salir')
  expect(await isOn()).toBe(false)
  expect(await strokes(coach)).toEqual([])
})

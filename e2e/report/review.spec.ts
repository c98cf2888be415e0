import { line, material, token } from '../../planner/report/text/test-boards.ts'
import { placeCaret } from '../controls.ts'
import { button, descriptionField, leave, nameField, openItem, save, write } from '../editing/editor.ts'
import { openBoard, placeOnBoard, saveBoard } from '../editing/frames.ts'
import { goBack } from '../history.ts'
import { goTo, stock } from '../library/stock.ts'
import { expect, phone, test } from '../planner/planner.ts'
import { middleOf } from '../touch.ts'
import { autoButton, decide, field, openReview, painted, pointAt, storedBoard } from './review.ts'

test('a drawn board fills in the exercise, as far as the coach agrees', async ({ page, planner, cloud }) => {
  test.slow()
  const setup = 'Material:\n- petos\n- conos a 1.5 m'
  const library = await stock(page, cloud, planner.martaTree)
  library.exercise('e', 'Tiros', { gk: 2, setup, text: 'L1 tira a P1.', mats: [{ name: 'Petos', n: 4 }] })
  await page.clock.install({ time: Date.now() })
  await planner.enter(page)
  await goTo(page, 'Ejercicios')
  await openItem(page, 'Tiros')
  await expect(autoButton(page)).toHaveCount(0)

  await openBoard(button(page, 'Dibujar pizarra'))
  await placeOnBoard(page, 'Portero', [0, 1])
  await placeOnBoard(page, 'Lanzador', [0, 14])
  await placeOnBoard(page, 'Cono', [-8, 8], [8, 8])
  await placeOnBoard(page, 'Disparo', [0, 14], [0, 1])
  await saveBoard(page)

  const review = await openReview(page)
  const description = descriptionField(review)
  const people = page.locator('.block .gk .count-row')
  const materials = page.locator('.block .mats .count-row')

  await test.step('the coach accepts changes, and types words of his own', async () => {
    await expect(description).toHaveValue('L1 tira dispara a P1.')
    await expect(button(review, 'Aplicar marcados (0)')).toBeEnabled()
    await decide(painted(description, 'y'), 'Aceptar')
    await expect(await pointAt(painted(description, 'g'))).toContainText('Antes: tira')
    await placeCaret(description)
    await description.pressSequentially(' Manos firmes')
    await expect(painted(description, 'b')).toHaveText('Manos')

    await expect(button(review, 'antes 2').locator('s')).toHaveText('2')
    await expect(button(review, 'se quitaría')).toBeVisible()
    await button(review, 'Antes 4, propuesta quitar').hover()
    await button(review, 'Aceptar').click()
    await expect(button(review, 'Petos quitado: cambiar la respuesta')).toBeVisible()
  })

  await test.step('"back" closes only the list of materials, and a reopened review goes on where it was left', async () => {
    await button(review, 'Añadir material').click()
    await button(page, 'Aros').first().click()
    await goBack(page)
    await expect(button(review, 'Quitar Aros')).toBeVisible()
    await button(review, 'Cerrar sin aplicar').click()
    await expect(descriptionField(page)).toHaveValue('L1 tira a P1.')
    await openReview(page)
  })

  await test.step('accepted changes are applied, and the other texts stay exactly as they were', async () => {
    await page.clock.pauseAt(await page.evaluate(() => Date.now() + 60_000))
    await button(review, 'Aplicar marcados (2)').click()
    await expect(descriptionField(page)).toHaveValue('L1 dispara a P1. Manos firmes')
    await expect(field(page, 'Disposición inicial')).toHaveValue(setup)
    await expect(people).toHaveText(['Porteros2', 'Auxiliares1'])
    await expect(materials).toHaveText(['Conos2', 'Balones1', 'Aros1'])
    // The offer to undo stays for 8 s.
    await page.clock.runFor(7900)
    await button(page.getByRole('status').filter({ hasText: 'Datos aplicados' }), 'Deshacer').click()
    await page.clock.resume()
    await expect(descriptionField(page)).toHaveValue('L1 tira a P1.')
    await expect(materials).toHaveText(['Petos4'])
  })

  await test.step('everything is applied; a changed board is reported until its proposal is discarded', async () => {
    await button(await openReview(page), 'Actualizar todo').click()
    await expect(field(page, 'Disposición inicial')).toHaveValue(
      'El portero (P1) en el centro de la portería. El lanzador (L1) dentro del área, en el centro. ' +
        'Dos conos dentro del área, a la izquierda y a la derecha.',
    )
    await expect(nameField(page)).toHaveValue('Tiros')
    await save(page)
    await leave(page)
    await openItem(page, 'Tiros')
    await expect(autoButton(page)).toHaveAccessibleName('Rellenar desde la pizarra')

    await openBoard(button(page, 'Editar pizarra'))
    await placeOnBoard(page, 'Portero', [12, 3])
    await saveBoard(page)
    await expect(autoButton(page)).toHaveAccessibleName(/la pizarra ha cambiado/)
    await button(await openReview(page), 'Descartar propuesta').click()
    await expect(autoButton(page)).toHaveAccessibleName('Rellenar desde la pizarra')
    await expect(people.first()).toHaveText('Porteros1')
  })

  await test.step('the coach’s later words are marked for removal, and undoing the update restores them', async () => {
    const advice = 'L1 dispara a P1. Manos firmes, codos juntos'
    await write(page.locator('.block'), { text: advice })
    await openBoard(button(page, 'Editar pizarra'))
    await placeOnBoard(page, 'Cono', [0, 20])
    await saveBoard(page)
    await openReview(page)
    await expect(painted(description, 'r')).toHaveText('Manos firmes, codos juntos')
    await button(review, 'Actualizar todo').click()
    await expect(descriptionField(page)).toHaveValue('L1 dispara a P1.')
    await placeCaret(descriptionField(page))
    await page.keyboard.type(' Otra vez')
    await button(page.getByRole('status').filter({ hasText: 'Datos actualizados' }), 'Deshacer').click()
    await expect(descriptionField(page)).toHaveValue(advice)
    // Undoing that, in turn, brings back what the coach typed after the update.
    await button(page.locator('.keb'), 'Deshacer').click()
    await expect(descriptionField(page)).toHaveValue('L1 dispara a P1. Otra vez')
  })
})

test.describe('on a phone', () => {
  test.use(phone)

  test('the phases of a session’s exercise are reviewed step by step', async ({ page, planner, cloud }) => {
    const [POR, LAN] = [token('gk', 'POR', 0, 1), token('aux', 'LAN', 0, 14)]
    const cone = material('cone', 9, 20)
    const shot = storedBoard([POR, LAN, cone, line('shot', LAN, POR), line('dive', POR, [0, 1])])
    const ph = [
      { id: 'a', dmode: 'steps', text: 'Saludo\nAgua' },
      { id: 'b', dmode: 'steps', text: 'Juego libre\nVuelta al sitio', note: 'Vieja', ...shot },
    ]
    const main = storedBoard([POR, LAN, cone])
    const library = await stock(page, cloud, planner.martaTree)
    library.session('s', 'Martes', {}, [
      { type: 'principal', name: 'Caídas', dur: 15, cx: true, ph, ...main },
    ])
    await page.clock.install({ time: Date.now() })
    await planner.enter(page)
    await openItem(page, 'Martes')
    await button(page, 'Fase 2').last().tap()
    const review = await openReview(page)
    const step = (number: number) => field(review, `Paso ${number}`)

    await test.step('a reopened review shows the note that was written since', async () => {
      await expect(button(review, 'Fase 2, con cambios por decidir')).toHaveAttribute('aria-pressed', 'true')
      await button(review, 'Cerrar sin aplicar').tap()
      await field(page, 'Nota final (sin número)').fill('Nueva')
      await openReview(page)
      await expect(field(review, 'Nota final (sin número)')).toHaveValue('Nueva')
    })

    await test.step('deciding by tap opens no keyboard, and the same choice again takes the decision back', async () => {
      await decide(painted(step(1), 'r'), 'Rechazar')
      await expect(step(1)).not.toBeFocused()
      await expect(step(2)).toHaveValue('Vuelta al sitio')
      await decide(painted(step(1), 'k'), 'Rechazar')
      await expect(step(2)).toHaveValue('LAN dispara a POR.')
    })

    await test.step('typing in a proposed step accepts it, and removing a proposed step keeps the old one', async () => {
      await placeCaret(step(2), 'LAN'.length)
      await page.keyboard.type(' nunca')
      await expect(step(1)).toHaveValue('LAN nunca dispara a POR.')
      await expect(step(1)).toBeFocused()
      await button(review, 'Quitar paso 3').tap()
      await expect(step(2)).toHaveValue('Vuelta al sitio')
      await expect(button(review, 'Fase 2, con cambios por decidir')).toHaveCount(0)
    })

    await review.getByRole('switch', { name: 'Pasos correlativos entre fases' }).tap()
    await expect(step(4)).toHaveValue('Vuelta al sitio')
    await button(review, 'Fase anterior').tap()
    await expect(review).toContainText('Sin propuesta: aquí no hay pizarra de Tesel con flechas.')
    await placeCaret(field(review, 'Nombre del ejercicio'), 'Caídas Caída tras '.length)
    // A phone's keyboard sends the whole unfinished word again at each letter.
    const keyboard = await page.context().newCDPSession(page)
    for (const text of ['u', 'un'])
      await keyboard.send('Input.imeSetComposition', { text, selectionStart: 2, selectionEnd: 2 })
    await keyboard.send('Input.insertText', { text: 'un ' })
    await page.clock.pauseAt(await page.evaluate(() => Date.now() + 60_000))
    const { x, y } = await middleOf(button(review, 'Aplicar'))
    await page.touchscreen.tap(x, y)
    await expect(button(page.locator('.ktoast'), 'Deshacer')).toBeVisible()
    // The second half of a double tap on "Aplicar" must not press what has come up in its place.
    await page.mouse.move(x, y)
    await page.mouse.down({ clickCount: 2 })
    await page.mouse.up({ clickCount: 2 })
    await page.clock.resume()

    await expect(nameField(page)).toHaveValue('Caída tras un disparo')
    await expect(field(page, 'Paso 3')).toHaveValue('LAN nunca dispara a POR.')
    await expect(field(page, 'Nota final (sin número)')).toHaveValue('Nueva')
    // The offer to undo disappears with the editor.
    await leave(page, 'Descartar')
    expect(await page.getByText('Datos rellenados desde la pizarra').count()).toBe(0)
  })

  test('accepting a change while the keyboard still composes a word loses neither that word nor a step', async ({
    page,
    planner,
    cloud,
  }) => {
    const [POR, LAN] = [token('gk', 'POR', 0, 1), token('aux', 'LAN', 0, 14)]
    const shots = [line('shot', LAN, POR), line('dive', POR, [0, 1]), line('pass', POR, LAN)]
    const board = storedBoard([POR, LAN, ...shots, line('shot', LAN, POR), line('dive', POR, [3, 1])])
    const text = 'LAN tira a POR.\nPOR salta y bloca.\nDescanso.\nLAN tira otra vez a POR.'
    const library = await stock(page, cloud, planner.martaTree)
    library.exercise('e', 'Tiros', { dmode: 'steps', text, ...board })
    await planner.enter(page)
    await goTo(page, 'Ejercicios')
    await openItem(page, 'Tiros')
    const review = await openReview(page)
    // An open keyboard leaves so little room that deciding on step 2 scrolls the unfinished word out of sight.
    await page.setViewportSize({ width: 390, height: 300 })
    await placeCaret(field(review, 'Paso 5'))
    await page.keyboard.press('ArrowLeft')
    const keyboard = await page.context().newCDPSession(page)
    for (const text of [' y', ' ya'])
      await keyboard.send('Input.imeSetComposition', { text, selectionStart: 3, selectionEnd: 3 })
    await decide(painted(field(review, 'Paso 2'), 'r'), 'Aceptar')
    await button(review, /^Aplicar marcados/).tap()
    await expect(field(page, 'Paso 3')).toHaveValue(/ ya\.$/)
    await expect(field(page, 'Paso 4')).toHaveValue('LAN tira otra vez a POR.')
  })
})

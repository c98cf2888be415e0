import { expect, phone, test } from '../planner/planner.ts'
import { middleOf, sendTouch } from '../touch.ts'
import { addBlock, answer, button, newSession } from './editor.ts'

test.use(phone)

test('a coach’s own categories and materials are stored, and their changes reach the whole session', async ({
  page,
  planner,
  cloud,
}) => {
  const path = `${planner.martaTree}/opts/lists`
  const others = { fmap: { 'ex:x': 'f' }, matsF: [{ name: 'Saco', e: '' }] }
  cloud.write(path, others)
  await planner.enter(page)
  await newSession(page)
  const first = await addBlock(page, 'Calentamiento')
  const dialog = page.getByRole('dialog')
  const tile = (name: string) => dialog.locator('.material-tile', { hasText: name }).first()

  async function enter(placeholder: string, name: string) {
    await dialog.getByPlaceholder(placeholder).fill(name)
    await page.keyboard.press('Enter')
  }

  await test.step('typing the name of an existing category ticks it, and a new category is stored', async () => {
    await button(first, 'Elegir categorías').tap()
    await button(dialog, '＋ Añadir categoría').tap()
    await enter('Nombre de la categoría', '  juego   aéreo ')
    await expect(button(dialog, 'Elegir Juego aéreo')).toHaveAttribute('aria-pressed', 'true')
    await dialog.getByPlaceholder('Nombre de la categoría').fill('salida  rápida')
    // After an accidental tap beside it, the dialog asks before it closes, and keeps what was typed.
    await page.touchscreen.tap(5, 5)
    await button(page, 'Seguir editando').tap()
    await button(dialog, 'Añadir').tap()
    await button(dialog, 'Salida rápida').tap()
    await button(dialog, '＋ Añadir subcategoría').tap()
    await enter('Nombre de la subcategoría', 'al pie')
    await answer(page, 'Listo')
    await expect(button(first, 'Elegir categorías')).toHaveText('Juego aéreo +1')
    await expect
      .poll(() => cloud.read(path))
      .toMatchObject({ ...others, cats: ['Salida rápida'], subs: { 'Salida rápida': ['Al pie'] } })
  })

  await test.step('repeated taps on one spot add to the same material', async () => {
    await button(first, 'Añadir material').tap()
    await expect(button(dialog, 'Básicos')).toBeVisible()
    const { x, y } = await middleOf(tile('Vallas'))
    for (let taps = 0; taps < 3; taps++) await page.touchscreen.tap(x, y)
    await button(dialog, 'Quitar una unidad de Vallas').first().tap()
    await button(dialog, 'Añadir otro').tap()
    await enter('Nombre del material', 'trineo')
    await expect(button(dialog, 'Tus habituales')).toBeVisible()
    await answer(page, 'Listo')
    await expect(first.locator('.mats li')).toHaveText(['Vallas2', 'TTrineo1'])
  })

  const second = await addBlock(page, 'Parte principal')

  await test.step('a long press on a coach’s own material renames it in every block, and adds it to none', async () => {
    await button(second, 'Añadir material').tap()
    await sendTouch(page, 'touchStart', [await middleOf(tile('Trineo'))])
    await page.getByRole('heading', { name: 'Editar material' }).waitFor()
    await sendTouch(page, 'touchEnd', [])
    // Refused: the app has a material of this name.
    await enter('Nombre del material', 'CONOS')
    await enter('Nombre del material', 'carro')
    await answer(page, 'Listo')
    await expect(second.locator('.mats li')).toHaveCount(0)
    await expect.poll(() => cloud.read(path)?.mats).toEqual([{ name: 'Carro', e: '' }])
  })

  await test.step('a deleted category is removed from every block', async () => {
    await button(second, 'Elegir categorías').tap()
    await button(dialog, 'Salida rápida').tap()
    // This button appears under the last tap. Another `tap` this soon would be dropped as part of a double tap.
    await button(dialog, 'Eliminar la categoría «Salida rápida»').click()
    await answer(page, 'Listo')
    await expect(button(first, 'Elegir categorías')).toHaveText('Juego aéreo')
    await expect(first.locator('.mats li')).toHaveText(['Vallas2', 'CCarro1'])
    await expect.poll(() => cloud.read(path)?.cats).toEqual([])
  })
})

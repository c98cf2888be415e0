import type { Point } from '../../fisico/engine/points.ts'
import { phone } from '../harness.ts'
import { expect, test } from './app.ts'

test.use(phone)

test('a coach makes a sheet with a thumb', async ({ app, page }) => {
  await app.newSheet()
  await app.nameField.fill('Sentadilla con balón')
  await app.nameField.press('Enter')

  // A swipe over a tile scrolls the panel. After a long press, the finger drags the material onto the sheet.
  await app.tab('Material').tap()
  const tiles = page.locator('.tiles')
  const ball = app.button('Balón medicinal')
  const [x, y] = await app.middleOf(page.getByRole('button', { name: 'Saco búlgaro' }))
  await app.dragFinger([x, y], [x, y - 160])
  await expect.poll(() => tiles.evaluate(it => it.scrollTop)).toBeGreaterThan(60)
  await page.waitForTimeout(600)
  expect((await app.sheet()).items).toEqual([])
  await ball.scrollIntoViewIfNeeded()
  const scrolled = await tiles.evaluate(it => it.scrollTop)
  await app.dragFinger(await app.middleOf(ball), await app.pixel([250, 60]), { hold: 340, steps: 20 })
  const [item] = (await app.sheet()).items
  expect(item).toMatchObject({ t: 'balon', x: 250, y: 60 })
  expect(await tiles.evaluate(it => it.scrollTop)).toBe(scrolled)
  await expect(ball).toHaveAttribute('aria-pressed', 'false')

  // On phones, the menu of a selected thing begins folded to a small button.
  await app.button('Abrir los ajustes de Balón medicinal').tap()
  await app.selectionMenu.getByRole('button', { name: 'Más grande' }).tap()
  expect((await app.sheet()).items[0]!.s).toBe(1.1)
  await app.selectionMenu.getByRole('button', { name: 'Minimizar' }).tap()

  // Makes a movement from standing to a squat, and plays it.
  await app.button('+ Final').tap()
  await app.pressTile('Posturas', 'Sentadilla')
  await app.button('Ver movimiento').tap()
  await expect(app.button('Ver movimiento')).toHaveAttribute('aria-pressed', 'true')
  await expect(app.selectionMenu).toBeHidden()
  await app.button('Ver movimiento').tap()

  // Once the mannequin is selected by a tap, a joint follows the finger.
  const before = (await app.sheet()).frames.fin!
  await app.touch([[[before.cuello[0], before.cuello[1] + 30]]])
  await app.drag(before.manoD!, [before.manoD![0] - 20, before.manoD![1] - 40], { steps: 20 })
  const after = (await app.sheet()).frames.fin!
  expect(after.manoD![1]).toBeLessThan(before.manoD![1] - 20)
  expect(after.pieD).toEqual(before.pieD)

  await app.button('Guardar').tap()
  await app.expectToast('Guardado en Mis láminas')
  await app.button('Volver a la lista').tap()
  await expect(app.tab('Mis láminas · 1')).toBeVisible()
  await expect(page.getByRole('button', { name: /Sentadilla con balón De lado/ })).toBeVisible()
})

test('a swipe hides the tools or closes a bottom sheet; a long press on a card opens its menu', async ({
  app,
  page,
}) => {
  await test.step('on a phone held sideways, the tools, a row of tiles and a menu fit in', async () => {
    const upright = page.viewportSize()!
    await page.setViewportSize({ width: 844, height: 390 })
    await app.newSheet()
    for (const name of ['Boli de flechas', 'Ajustes de vista', 'De pie', 'Colgado'])
      await expect(app.button(name)).toBeInViewport({ ratio: 0.9 })

    const tools = page.getByRole('toolbar', { name: 'Herramientas de dibujo' })
    const bar = (await tools.boundingBox())!
    await app.tab('Material').tap()
    await app.dragFinger(await app.middleOf(app.button('Disco')), [bar.x - 30, bar.y + 40], { hold: 340 })
    await app.button('Abrir los ajustes de Disco').tap()
    await app.button('Mostrar las herramientas').tap()
    const menu = (await app.selectionMenu.boundingBox())!
    expect(menu.x + menu.width).toBeLessThan(bar.x)
    await page.setViewportSize(upright)
    await page.reload()
  })

  await test.step('a swipe hides the tools, and the tab at the edge brings them back', async () => {
    await app.newSheet()
    const bar = page.getByRole('toolbar', { name: 'Herramientas de dibujo' })
    const tab = app.button('Mostrar las herramientas')
    const [x, y] = await app.middleOf(bar)
    // Only a swipe towards the edge hides the bar.
    await app.dragFinger([x, y], [x - 60, y])
    await expect(bar).toBeVisible()
    await app.dragFinger([x - 15, y], [x + 25, y])
    await app.expectToast('Para sacarla, toca la pestaña del borde')
    await expect(bar).toBeHidden()
    expect(await app.readSetting('velmar-fisico-vbarmini')).toBe(true)
    // The browser swallows a tap right after a swipe.
    await page.waitForTimeout(400)
    await tab.tap()
    await expect(bar).toBeVisible()
    // A press elsewhere also hides the bar, but only until the next visit: that isn't stored.
    await app.touch([[[199, 110]]])
    await expect(bar).toBeHidden()
    expect(await app.readSetting('velmar-fisico-vbarmini')).toBe(false)
  })

  await test.step('a bottom sheet closes when it is pulled down far enough, or springs back', async () => {
    await page.reload()
    await app.newSheet()
    const more = app.button('Más opciones')
    const sheet = page.getByRole('dialog', { name: 'Más opciones' })
    const grab = app.button('Arrastra hacia abajo para cerrar')
    const open = async () => {
      await more.tap()
      await expect(sheet).toBeVisible()
      // Waits until the sheet has slid in.
      await page.waitForTimeout(300)
      return app.middleOf(grab)
    }
    const [x, y] = await open()
    await app.dragFinger([x, y], [x, y + 60], { steps: 6, step: 60 })
    await expect(sheet).toBeVisible()
    await app.dragFinger([x, y], [x, y + 80], { steps: 6, step: 60 })
    await expect(sheet).toBeHidden()
    await open()
    await grab.tap()
    await expect(sheet).toBeHidden()
    await open()
    await page.getByRole('heading', { name: 'Más opciones' }).tap()
    await expect(sheet).toBeVisible()
    // Messages show in front of the sheet.
    await page.evaluate(() => {
      navigator.clipboard.write = () => Promise.reject(new Error('refused'))
    })
    await app.button('Copiar imagen').tap()
    await app.expectToast('No se pudo copiar: usa Descargar')
    await app.touch([[[199, 60]]])
    await expect(sheet).toBeHidden()
  })

  await test.step('a card that is held shows its menu, and the release presses nothing', async () => {
    await page.reload()
    // Discards what an earlier step may have left unsaved: opening a card would otherwise ask about it.
    await app.newSheet()
    await app.button('Volver a la lista').tap()
    await app.tab(/Predeterminadas/).tap()
    await page.getByRole('button', { name: /^Fuerza/ }).tap()
    const card = page.getByRole('button', { name: /^Sentadilla goblet/ })
    await card.scrollIntoViewIfNeeded()
    const menu = page.getByRole('dialog', { name: 'Opciones de la lámina' })
    // Near the bottom, the menu opens under the finger. Lifting the finger must not press one of its buttons.
    const low: Point = [100, page.viewportSize()!.height - 30]
    await app.dragFinger(low, low, { hold: 500, steps: 1 })
    await page.waitForTimeout(300)
    await expect(menu).toBeVisible()
    await page.keyboard.press('Escape')
    await page.waitForTimeout(400)
    const at = await app.middleOf(card)
    await app.dragFinger(at, at, { hold: 500, steps: 1 })
    // A stray press beside the menu right after that does not close it.
    await app.dragFinger([200, 60], [200, 60], { steps: 1 })
    await expect(menu.getByRole('button')).toHaveText(['Meter en el ejercicio', 'Editar'])
    await page.waitForTimeout(800)
    const [x, y] = await app.middleOf(menu.getByText('Sentadilla goblet'))
    await app.dragFinger([x, y], [x, y + 140], { step: 30 })
    await expect(menu).toBeHidden()

    await page.waitForTimeout(400)
    // A touch that is short, and moves, opens no menu.
    await app.dragFinger(at, [at[0], at[1] + 9], { hold: 100, steps: 1 })
    await page.waitForTimeout(500)
    await expect(menu).toBeHidden()
    const held = await app.middleOf(card)
    await app.dragFinger(held, held, { hold: 600, steps: 1 })
    await menu.getByRole('button', { name: 'Editar' }).tap()
    await app.expectToast('Cámbialo a tu gusto y pulsa Guardar')
    await expect(app.nameField).toHaveValue('Sentadilla goblet')
  })

  await test.step('a text field at the edge stays open after the tap; saving keeps its text', async () => {
    await page.reload()
    await app.newSheet()
    await app.nameField.fill('Prueba')
    await app.nameField.press('Enter')
    await app.pickTool('Texto')
    const { width } = page.viewportSize()!
    await app.dragFinger([width - 10, 430], [width - 10, 430], { hold: 100, steps: 1 })
    await page.waitForTimeout(100)
    await page.getByPlaceholder('Escribe aquí').fill('Baja')
    await app.button('Guardar').tap()
    await app.expectToast('Guardado en Mis láminas')
    expect(await app.library()).toMatchObject([{ texts: [{ s: 'Baja' }] }])
  })
})

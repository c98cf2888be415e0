import type { Locator } from '@playwright/test'
import { expect, phone, phoneSideways } from '../harness.ts'
import { goBack } from '../history.ts'
import { coverWithKeyboard } from '../keyboard.ts'
import { loseTouch, middleOf, sendTouch } from '../touch.ts'
import { drag, test } from './open-kit.ts'

test('one back closes one layer, however fast dialogs follow each other, and never leaves the page', async ({
  kit,
}) => {
  const dialog = kit.getByRole('dialog')
  const start = kit.url()
  // Back skips history entries that were added without a press of the user. Each `evaluate` counts as a press, but only for
  // some seconds: a busy machine needs one for each round.
  for (let round = 0; round < 30; round++)
    await kit.evaluate(async () => {
      const until = async (done: () => boolean) => {
        while (!done()) await new Promise(requestAnimationFrame)
      }
      const press = async (label: string) => {
        const find = () =>
          [...document.querySelectorAll('button')].find(button => button.textContent === label)
        await until(() => !!find())
        find()!.click()
      }
      await press('Formulario')
      await press('Siguiente')
      await until(() => document.querySelector('.ovl h3')?.textContent === 'Otro diálogo')
      history.back()
      await until(() => !document.querySelector('.ovl'))
    })
  expect(kit.url()).toBe(start)

  // Escape closes a dialog first, and then the menu below it. A double click opens the menu and doesn't close it again.
  await kit.getByRole('button', { name: 'Opciones' }).dblclick()
  await kit.getByRole('menuitem', { name: 'Eliminar' }).click()
  await expect(kit.getByRole('heading', { name: '¿Eliminar «Porteros base»?' })).toBeVisible()
  // Holding the key down repeats it, but closes only one layer.
  await kit.keyboard.down('Escape')
  await kit.keyboard.down('Escape')
  await kit.keyboard.up('Escape')
  await expect(dialog).toHaveCount(0)
  await expect(kit.getByRole('menu')).toBeVisible()
  await kit.keyboard.press('Escape')
  await expect(kit.getByRole('menu')).toHaveCount(0)
  await expect(kit.getByRole('button', { name: 'Opciones' })).toBeFocused()

  // Opening and closing has left no spare entries in the history: the next back leaves the page.
  await goBack(kit)
  expect(kit.url()).not.toBe(start)
})

for (const [held, device, keyboard] of [
  ['upright', phone, 320],
  ['sideways', phoneSideways, 200],
] as const)
  test.describe(`on a phone held ${held}`, () => {
    test.use(device)

    test('a dialog fits above a keyboard that the browser lays over the page', async ({ kit }) => {
      await kit.getByRole('button', { name: 'Formulario' }).tap()
      const field = kit.getByLabel('Nueva contraseña')
      await field.fill('secreta')
      await field.selectText()
      const dialog = kit.getByRole('dialog')
      const button = dialog.getByRole('button', { name: 'Siguiente' })
      const bottom = async (thing: Locator) => {
        const { y, height } = (await thing.boundingBox())!
        return y + height
      }
      for (const pushed of [0, 90]) {
        await coverWithKeyboard(kit, keyboard, pushed)
        await expect.poll(async () => (await dialog.boundingBox())!.y).toBeGreaterThanOrEqual(pushed)
        expect(await bottom(button)).toBeLessThanOrEqual(device.viewport.height - keyboard + pushed)
        await expect.poll(() => bottom(field)).toBeLessThan((await button.boundingBox())!.y)
      }
      await coverWithKeyboard(kit, 0)
      await expect(kit.locator('html')).not.toHaveClass(/kbd/)

      await coverWithKeyboard(kit, keyboard)
      await expect(kit.locator('html')).toHaveClass(/kbd/)
      // On an iPhone's home screen, a keyboard may close without an event.
      await kit.evaluate(() => Reflect.deleteProperty(visualViewport!, 'height'))
      await field.blur()
      await expect(kit.locator('html')).not.toHaveClass(/kbd/)
    })
  })

test('only the second half of a double click is dropped, not quick presses', async ({ kit }) => {
  const pressAgain = async (name: string, clickCount: number) => {
    const { x, y } = await middleOf(kit.getByRole('button', { name, exact: true }))
    await kit.mouse.move(x, y)
    await kit.mouse.down({ clickCount })
    await kit.mouse.up({ clickCount })
  }
  const title = kit.getByRole('dialog').getByRole('heading')
  await kit.getByRole('button', { name: 'Aviso', exact: true }).click()
  // Quick presses of two neighbouring buttons both count, even if the browser takes them for a double click.
  await pressAgain('Formulario', 2)
  await expect(title).toHaveText('Cambiar contraseña')

  // The next dialog has its own "Siguiente" in the same place: the second half of a double click must not press it.
  await pressAgain('Siguiente', 1)
  await expect(title).toHaveText('Otro diálogo')
  await pressAgain('Siguiente', 2)
  await expect(title).toHaveText('Otro diálogo')
  // Somebody who goes on pressing the button means it: after half a second, the press counts.
  await expect(async () => {
    await pressAgain('Siguiente', 3)
    await expect(title).toHaveText('Cambiar contraseña', { timeout: 50 })
  }).toPass({ intervals: [100], timeout: 10_000 })

  // After typing in between, the second press counts as a press of its own.
  await kit.evaluate(async () => {
    const next = () =>
      [...document.querySelectorAll('button')].find(({ textContent }) => textContent === 'Siguiente')!
    const first = next()
    first.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }))
    while (next() === first) await new Promise(requestAnimationFrame)
    next().dispatchEvent(new InputEvent('beforeinput', { bubbles: true }))
    next().dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 2 }))
  })
  await expect(title).toHaveText('Cambiar contraseña')
})

test('a dialog asks before it discards typed text, and an inline edit can be undone', async ({ kit }) => {
  await test.step('a dialog asks before it discards typed text, keeps the focus and covers the whole screen', async () => {
    const backdrop = kit.locator('[data-a=dlgbg]').first()
    const outside = { position: { x: 20, y: 20 } }
    const question = kit.getByRole('heading', { name: '¿Descartar los cambios?' })
    await kit.getByRole('button', { name: 'Formulario' }).click()
    const dialog = kit.getByRole('dialog', { name: 'Cambiar contraseña' })
    const field = dialog.getByLabel('Contraseña actual')
    expect(await backdrop.boundingBox()).toEqual({ x: 0, y: 0, width: 1280, height: 800 })

    await field.fill('a')
    await backdrop.click(outside)
    await expect(question).toBeVisible()
    await goBack(kit)
    await expect(question).toBeVisible()
    await kit.locator('[data-a=vent-seguir]').click()
    await expect(question).toHaveCount(0)

    // A press that begins in the box and ends outside selects text; it closes nothing.
    const box = (await field.boundingBox())!
    await field.fill('')
    await kit.mouse.move(box.x + 9, box.y + 9)
    await kit.mouse.down()
    await kit.mouse.move(9, 9, { steps: 4 })
    await kit.mouse.up()
    await expect(dialog).toBeVisible()

    // Tab goes round inside the dialog.
    await dialog.getByRole('button', { name: 'Cancelar' }).focus()
    await kit.keyboard.press('Tab')
    await expect(field).toBeFocused()

    await backdrop.click(outside)
    await expect(dialog).toHaveCount(0)
    await expect(kit.getByRole('button', { name: 'Formulario' })).toBeFocused()

    // A fixed dialog can only be closed by its buttons.
    await kit.getByRole('button', { name: 'Diálogo fijo' }).click()
    await kit.keyboard.press('Escape')
    for (let back = 0; back < 3; back++) {
      await goBack(kit)
      await kit.waitForTimeout(100)
    }
    await backdrop.click(outside)
    await expect(kit.getByRole('dialog')).toBeVisible()
  })

  await test.step('a press outside ends an inline edit and offers to undo it; Cancel puts the old value back', async () => {
    await kit.reload()
    const name = (text: string) => kit.getByRole('button', { name: text, exact: true })
    await name('Campo Norte').click()
    await kit.getByLabel('Estadio').fill('Campo Sur')
    // Selecting text with the mouse may end beside the field: only a press that begins there ends the edit.
    const { x, y, height } = (await kit.getByLabel('Estadio').boundingBox())!
    await kit.mouse.move(x + 60, y + height / 2)
    await kit.mouse.down()
    await kit.mouse.move(x + 60, y + 2 * height, { steps: 4 })
    await kit.mouse.up()
    await expect(kit.getByLabel('Estadio')).toBeVisible()
    await kit.getByRole('heading', { name: 'Iconos' }).click()
    await expect(name('Campo Sur')).toBeVisible()
    await kit.getByRole('button', { name: 'Deshacer' }).click()
    await name('Campo Norte').click()
    await kit.getByLabel('Estadio').fill('Campo Este')
    await kit.locator('[data-a=flot-no]').click()
    await kit.locator('[data-a=flot-desc]').click()
    await expect(name('Campo Norte')).toBeVisible()
  })

  const message = kit.locator('.ktoast')
  await test.step('a plain confirmation is not shown while there is an offer to undo, but it is afterwards', async () => {
    await kit.getByRole('button', { name: 'Aviso con botón' }).click()
    await kit.getByRole('button', { name: 'Aviso', exact: true }).click()
    await message.getByRole('button', { name: 'Deshacer' }).click()
    await expect(message).toHaveText('Deshecho')
    await kit.getByRole('button', { name: 'Aviso', exact: true }).click()
    await expect(message).toHaveText('Guardado')
  })

  await test.step("a message about the app's own upkeep waits until a warning has been read", async () => {
    await kit.getByRole('button', { name: 'Aviso e informe' }).click()
    await expect(message).toHaveText('Ya existe')
    await expect(message).toHaveText('Carpetas al día')
    await expect(message).toHaveCount(0)
  })
})

test.describe('on a phone', () => {
  test.use(phone)

  test('dialogs and sheets close when their top is pulled down far enough, and the page behind never scrolls', async ({
    kit,
  }) => {
    const dialog = kit.getByRole('dialog')
    const top = async (sheet = dialog) => {
      await sheet.evaluate(element =>
        Promise.all(element.getAnimations().map(animation => animation.finished)),
      )
      return Math.round((await sheet.boundingBox())!.y)
    }
    await kit.getByRole('button', { name: 'Aviso con botón' }).tap()
    await kit.getByRole('button', { name: 'Pregunta' }).tap()
    // The offer to undo stays within reach, above the sheet.
    const box = kit.locator('.ktoast')
    const sheetTop = await top()
    await expect.poll(async () => (await box.boundingBox())!.y + 56).toBeLessThan(sheetTop)
    await kit.getByRole('button', { name: 'Deshacer' }).tap()
    await dialog.getByRole('button', { name: 'Cancelar' }).tap()
    await expect(dialog).toHaveCount(0)

    await kit.getByRole('button', { name: 'Diálogo largo' }).tap()
    const from = await top()
    const height = 844 - from

    // Only a pull that begins at the dialog's top moves it.
    await drag(kit, [200, from + 50], [200, from + 50 + 0.6 * height], 400)
    expect(await top()).toBe(from)
    // The page never hears that this finger is lifted: the next one finds the dialog in its place, and doesn't pull it.
    await sendTouch(kit, 'touchStart', [{ x: 200, y: from + 10 }])
    for (const y of [30, 80]) await sendTouch(kit, 'touchMove', [{ x: 200, y: from + y }])
    await loseTouch(kit)
    await drag(kit, [200, from + 0.5 * height], [200, from + 0.6 * height], 400)
    expect(await top()).toBe(from)
    await drag(kit, [200, from + 10], [200, from + 10 + 0.3 * height], 900)
    await expect.poll(() => top()).toBe(from)
    await drag(kit, [200, from + 10], [200, from + 10 + 0.4 * height], 900)
    await expect(dialog).toHaveCount(0)

    // With something typed, the same pull asks first.
    await kit.getByRole('button', { name: 'Formulario' }).tap()
    await dialog.getByLabel('Contraseña actual').fill('a')
    const formTop = await top()
    await drag(kit, [200, formTop + 10], [200, 830], 300)
    await kit.locator('[data-a=vent-descartar]').tap()
    await expect(dialog).toHaveCount(0)

    const menu = kit.getByRole('menu')
    await kit.getByRole('button', { name: 'Ordenar' }).tap()
    const menuTop = await top(menu)
    const scrolled = await kit.evaluate(() => scrollY)
    await drag(kit, [200, 300], [200, 100], 200)
    await drag(kit, [200, menuTop + 10], [200, menuTop + 80], 900)
    await expect.poll(() => top(menu)).toBe(menuTop)
    expect(await kit.evaluate(() => scrollY)).toBe(scrolled)
    await drag(kit, [200, menuTop + 10], [200, menuTop + 100], 900)
    await expect(menu).toHaveCount(0)
  })
})

import { expect, phone } from '../harness.ts'
import { coverWithKeyboard } from '../keyboard.ts'
import { type Finger, loseTouch, sendTouch } from '../touch.ts'
import { drag, test } from './open-kit.ts'

test('lists, dates and cards obey the keyboard and the mouse', async ({ kit }) => {
  await test.step('lists and dates are chosen with the keyboard alone', async () => {
    const press = async (...keys: string[]) => {
      for (const key of keys) await kit.keyboard.press(key)
    }
    const mesocycle = kit.getByRole('button', { name: /^Mesociclo/ })
    await mesocycle.focus()
    await press('Enter')
    await expect(kit.getByRole('option', { name: '2ª vuelta' })).toBeFocused()
    await press('ArrowDown', 'Enter')
    await expect(mesocycle).toHaveAccessibleName('Mesociclo: Final de temporada')
    await expect(mesocycle).toBeFocused()
    await press('ArrowDown', 's', 'Enter')
    await expect(mesocycle).toHaveAccessibleName('Mesociclo: Sin mesociclo')
    await press('Enter', 'Escape')
    await expect(kit.getByRole('listbox')).toHaveCount(0)
    await expect(kit.getByRole('button', { name: /^Carpeta/ })).toHaveAccessibleName('Carpeta: Sin mesociclo')

    await kit.getByRole('button', { name: 'Periodo' }).click()
    const picker = kit.getByRole('dialog', { name: 'Periodo' })
    await picker.getByLabel('Inicio (día/mes/año)').click()
    await kit.keyboard.type('12052026')
    await kit.keyboard.press('Tab')
    await kit.keyboard.type('31052026')
    await expect(picker.getByRole('button', { name: '31 de mayo de 2026' })).toHaveAttribute(
      'aria-pressed',
      'true',
    )
    await press('Enter')
    await expect(picker).toHaveCount(0)
    await expect(kit.getByLabel('Periodo elegido')).toHaveText('2026-05-12 2026-05-31')

    // The first days of the month cannot be chosen: Tab leads to the first that can.
    const date = kit.getByRole('button', { name: /^Fecha: / }).first()
    await date.click()
    await kit.getByLabel('Fecha (día/mes/año)').fill('05052026')
    await kit.getByRole('button', { name: 'Mes anterior' }).click()
    await press('Tab', 'Tab', 'Tab', 'Tab', 'ArrowRight', 'Enter')
    await expect(date).toHaveAccessibleName('Fecha: 11 abr 2026')
  })

  await test.step('a held card is dragged to its new place; letting go opens its tools, not the card', async () => {
    const grid = kit.locator('.ms2')
    const middle = async (name: string) => {
      const { x, y, width, height } = (await grid.locator(`[data-sc=${name}]`).boundingBox())!
      return [x + width / 2, y + height / 2] as const
    }
    const order = () =>
      grid.evaluate(element =>
        [...element.querySelectorAll<HTMLElement>('[data-sc]')]
          .sort((a, b) => Number(a.style.order) - Number(b.style.order))
          .map(card => card.dataset.sc),
      )
    await grid.scrollIntoViewIfNeeded()
    // The text in a card can still be selected.
    await grid.getByText('Carga').dblclick({ position: { x: 30, y: 25 } })
    expect(await kit.evaluate(() => `${getSelection()}`)).toContain('Carga')
    const [x, y] = await middle('Objetivo')
    const [toX, toY] = await middle('Carga')
    await kit.mouse.move(x, y)
    await kit.mouse.down()
    await kit.waitForTimeout(500)
    await kit.mouse.move(toX - 20, toY, { steps: 5 })
    await kit.mouse.up()
    await expect(kit.getByRole('toolbar', { name: 'Opciones de Objetivo' })).toBeVisible()
    expect(await order()).toEqual(['Objetivo', 'Carga', 'Material', 'Equipos'])

    await kit.getByRole('button', { name: '2 unidades' }).click()
    await expect(grid.locator('[data-sc=Objetivo]')).toHaveAttribute('data-sz', '2')
    await kit.getByRole('button', { name: 'Ocultar tarjeta' }).click()
    await kit.getByRole('button', { name: '+ Objetivo' }).click()
    await kit.getByRole('button', { name: 'Restablecer orden' }).click()
    expect(await order()).toEqual(['Carga', 'Material', 'Equipos', 'Objetivo'])
  })
})

test("Spanish is corrected as it is typed, and the page learns the height of a phone's keyboard", async ({
  kit,
}) => {
  await test.step('a correction shows in the field and reaches the app, and Backspace takes it back', async () => {
    const field = kit.getByLabel('Descripción')
    const savedText = kit.getByLabel('Guardado')
    await field.pressSequentially('el p1 saca el balon . despues bloca')
    await expect(field).toHaveValue('El P1 saca el balón. Después bloca')
    await expect(savedText).toHaveText('El P1 saca el balón. Después bloca')

    await field.fill('')
    await field.pressSequentially('corre despues ')
    await expect(field).toHaveValue('Corre después ')
    await kit.keyboard.press('Backspace')
    await expect(field).toHaveValue('Corre despues ')
    expect(await field.evaluate((area: HTMLTextAreaElement) => area.selectionStart)).toBe(14)
    await kit.keyboard.press('Backspace')
    await kit.keyboard.type(' ya')
    await expect(field).toHaveValue('Corre despues ya')

    // The undo keys in one field change nothing in another.
    const otherField = kit.getByLabel('Nombre')
    await otherField.press('ControlOrMeta+z')
    await expect(field).toHaveValue('Corre despues ya')

    // While a coach dictates to a phone, it replaces all that was said since he began.
    await field.fill('')
    const phoneKeyboard = await kit.context().newCDPSession(kit)
    for (const text of ['linea.', 'linea. Valon'])
      await phoneKeyboard.send('Input.imeSetComposition', { text, selectionStart: 12, selectionEnd: 12 })
    await expect(field).toHaveValue('linea. Valon')
    await phoneKeyboard.send('Input.insertText', { text: 'linea. Valon ' })
    await expect(field).toHaveValue('linea. Balón ')
    // The last word is corrected when the field is left.
    await otherField.evaluate(input => input.setAttribute('data-corr', '1'))
    await otherField.pressSequentially('Corre despues')
    await otherField.blur()
    await expect(otherField).toHaveValue('Corre después')
  })

  await test.step("the keyboard's height is converted to pixels of the zoomed page", async () => {
    const root = kit.locator('html')
    const reportKeyboard = (height: unknown) =>
      kit.evaluate(
        px => (window as unknown as { __velmarKbNorba(px: unknown): void }).__velmarKbNorba(px),
        height,
      )
    // At this width, the page is shown 1.1 times as large.
    await reportKeyboard(330)
    await expect(root).toHaveClass(/kbd/)
    await expect(root).toHaveCSS('--kb', '300px')
    await reportKeyboard('-50')
    await expect(root).not.toHaveClass(/kbd/)
    await expect(root).toHaveCSS('--kb', '0px')
  })
})

test.describe('on a phone', () => {
  test.use(phone)

  test('a thumb hits every control, swipes to the next tab and writes above the keyboard', async ({
    kit,
  }) => {
    await test.step('every control is large enough', async () => {
      const small = await kit.evaluate(() => {
        const controls = [...document.querySelectorAll<HTMLElement>('button, input, textarea')]
        return controls
          .map(control => {
            const { width, height } = control.getBoundingClientRect()
            // A small control has an invisible rim that can be pressed, too.
            const reach = getComputedStyle(control, '::after')
            const extra = reach.position === 'absolute' ? -2 * Number.parseFloat(reach.top) || 0 : 0
            return {
              name: control.ariaLabel || control.textContent,
              width: width + extra,
              height: height + extra,
            }
          })
          .filter(({ width, height }) => width < 44 || height < 44)
      })
      expect(small).toEqual([])
    })

    await test.step('a swipe goes to the next tab, unless it is slow and short, or diagonal', async () => {
      const tab = (name: string) => kit.getByRole('tab', { name })
      await tab('Identidad').scrollIntoViewIfNeeded()
      const { y } = (await kit.getByText('Contenido de').boundingBox())!
      await drag(kit, [300, y], [250, y], 500)
      await drag(kit, [300, y], [100, y - 200], 200)
      await expect(tab('Identidad')).toHaveAttribute('aria-selected', 'true')
      await kit.getByText('Contenido de').scrollIntoViewIfNeeded()
      const now = (await kit.getByText('Contenido de').boundingBox())!.y
      await drag(kit, [300, now], [120, now], 200)
      await expect(tab('Instalaciones')).toHaveAttribute('aria-selected', 'true')
    })

    await test.step('a second finger picks up no second card', async () => {
      const grid = kit.locator('.ms2')
      await grid.scrollIntoViewIfNeeded()
      const at = async (name: string) => {
        const { x, y, height } = (await grid.locator(`[data-sc=${name}]`).boundingBox())!
        return { x: x + 150, y: y + height / 2 }
      }
      const [first, second] = [await at('Carga'), await at('Equipos')]
      const touch = async (type: 'touchStart' | 'touchEnd', fingers: Finger[]) => {
        await sendTouch(kit, type, fingers)
        await kit.waitForTimeout(550)
      }
      await touch('touchStart', [first])
      await touch('touchStart', [first, second])
      await expect(grid.locator('.drag')).toHaveAttribute('data-sc', 'Carga')
      // The page never hears that the fingers are lifted: the next touch still picks up a card.
      await loseTouch(kit)
      await touch('touchStart', [second])
      await expect(grid.locator('.drag')).toHaveAttribute('data-sc', 'Equipos')
      await touch('touchEnd', [])
      await expect(grid.locator('.drag')).toHaveCount(0)
      // The page ignores the click that ends a drag. This touch sent none, but a click made by code must still work.
      const saved = kit.waitForEvent('download')
      await kit.evaluate(() => {
        const link = document.createElement('a')
        document.body.append(Object.assign(link, { href: 'data:,1', download: 'ficha.txt' }))
        link.click()
      })
      await saved
      await kit.getByRole('button', { name: 'Listo' }).tap()
    })

    await test.step('what is typed stays above the keyboard, and Enter leads to the next field', async () => {
      const field = kit.getByLabel('Descripción')
      await kit.getByLabel('Nombre').tap()
      await expect(kit.getByLabel('Nombre')).toHaveAttribute('enterkeyhint', 'next')
      // Phones send Enter while they are still composing the last word.
      const keyboard = await kit.context().newCDPSession(kit)
      await keyboard.send('Input.imeSetComposition', { text: 'ya', selectionStart: 2, selectionEnd: 2 })
      await kit.keyboard.press('Enter')
      await expect(kit.getByLabel('Fecha', { exact: true }).first()).toBeFocused()

      await field.evaluate(area => area.scrollIntoView({ block: 'end' }))
      await field.tap()
      await kit.evaluate(() =>
        (window as unknown as { __velmarKbNorba(px: number): void }).__velmarKbNorba(330),
      )
      await field.pressSequentially('uno\ndos\ntres\ncuatro\ncinco')
      const bottom = async () => (await field.boundingBox())!.y + (await field.boundingBox())!.height
      await expect.poll(bottom).toBeLessThan(844 - 330)

      await coverWithKeyboard(kit, 330, 300, 'sight')
      // As at the end of a page, where Safari counts the window as less high.
      await kit.evaluate(() => Object.defineProperty(window, 'innerHeight', { get: () => 400 }))
      await field.press('.')
      await kit.waitForTimeout(500)
      expect(await bottom()).toBeLessThan(844 - 330)
      expect(await bottom()).toBeGreaterThan(200)
    })
  })
})

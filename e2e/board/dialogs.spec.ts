import { expect, test } from './editor.ts'

test('a dialog is answered by button, key or backdrop; a folder needs a name', async ({ coach, page }) => {
  await test.step('the focus stays inside the dialog, and returns when it closes', async () => {
    const ask = () =>
      page.evaluateHandle(() => ({
        answer: editor.confirmBox(editor.svg`¿Borrar «${'<b>x</b>'}»?<small>No se puede deshacer.</small>`, [
          { t: 'Cancelar', v: false, cls: 'ghost' },
          { t: 'Borrar', v: true, cls: 'primary' },
        ]),
      }))
    await page.focus('#tSearch')
    const first = await ask()
    await expect(page.getByRole('dialog')).toContainText('¿Borrar «<b>x</b>»?')
    await expect(page.getByText('Borrar', { exact: true })).toBeFocused()
    await page.keyboard.press('Tab')
    await expect(page.getByText('Cancelar')).toBeFocused()

    const second = await ask()
    await page.keyboard.press('Escape')
    expect(await second.evaluate(({ answer }) => answer)).toBe(null)
    await expect(page.getByRole('dialog')).toHaveCount(1)
    await page.keyboard.press('Shift+Tab')
    await page.keyboard.press('Enter')
    expect(await first.evaluate(({ answer }) => answer)).toBe(true)
    await expect(page.locator('#tSearch')).toBeFocused()

    // An Enter key held down since before the dialog opened doesn't answer it.
    await page.keyboard.down('Enter')
    const third = await ask()
    await page.keyboard.down('Enter')
    await page.keyboard.up('Enter')
    await page.mouse.click(5, 400)
    expect(await third.evaluate(({ answer }) => answer)).toBe(null)
    expect(await coach.items()).toEqual([])
  })

  await test.step('a folder needs a name, and the default colour is returned as null', async () => {
    const answer = await coach.page.evaluateHandle(() => ({
      answer: editor.folderBox({ name: 'Cadete', color: '#4FC3F0' }),
    }))
    await page.fill('#fbIn', '  ')
    await page.keyboard.press('Enter')
    await expect(page.locator('#fbIn')).toBeFocused()
    await page.click('[aria-label="Color #7FD19B"]')
    await page.fill('#fbIn', ' Juvenil ')
    await page.keyboard.press('Enter')
    expect(await answer.evaluate(({ answer }) => answer)).toEqual({ name: 'Juvenil', color: null })
  })
})

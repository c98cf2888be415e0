import { holdEnter } from '../controls.ts'
import { expect, phone, test } from '../planner/planner.ts'
import { card, goTo, listedNames, openSettings, stock } from './stock.ts'

const HOUR = 3_600_000

test.use(phone)

test('the trash keeps things for thirty days, gives them back and is emptied', async ({
  page,
  planner,
  cloud,
}) => {
  await page.clock.install({ time: Date.now() })
  const library = await stock(page, cloud, planner.luisTree)
  const deletedAgo = (hours: number) => ({ delAt: Date.now() - hours * HOUR })
  library.session('old', 'Caducado', deletedAgo(31 * 24), [{}])
  library.session('last', 'Último día', deletedAgo(29 * 24 + 1), [{}])
  library.session('new', 'Salidas por alto con oposición y segunda jugada', deletedAgo(1), [{}])
  library.exercise('x', 'Volea', deletedAgo(2))
  library.exercise('y', 'Volea')
  await planner.enter(page, 'luis')
  await openSettings(page, 'Papelera')
  const rows = page.locator('.trash-row')
  const press = (row: number, name: string) => rows.nth(row).getByRole('button', { name }).click()
  await expect(rows).toHaveText([/^Salidas.*en 30 días/, /^Último día.*en 1 díaR/, /^Volea/])

  // Only one row at a time asks "¿Seguro?", and it stops asking after four seconds.
  await page.clock.pauseAt(Date.now() + 60_000)
  await press(0, 'Eliminar')
  await press(1, 'Eliminar')
  await expect(rows).toHaveText([/Eliminar$/, /¿Seguro\?$/, /Eliminar$/])
  await page.clock.runFor(4000)
  await press(1, 'Eliminar')
  await press(1, '¿Seguro?')
  await page.clock.resume()
  await expect(rows).toHaveCount(2)

  await press(1, 'Restaurar')
  await expect(rows).toHaveCount(1)
  const emptyButton = page.getByRole('button', { name: 'Vaciar papelera' })
  await emptyButton.focus()
  await holdEnter(page)
  await expect(page.getByRole('button', { name: '¿Seguro? Se borra todo' })).toBeVisible()
  await page.clock.runFor(4000)
  await emptyButton.dblclick()
  await page.getByText('La papelera está vacía.').waitFor()
  await expect.poll(() => cloud.under(`${planner.luisTree}/saved`).size).toBe(0)
  await goTo(page, 'Ejercicios')
  await expect(listedNames(page)).toHaveText(['Volea (2)', 'Volea'])
})

test('the keyboard focus moves to the next item when one is deleted or restored, and into an opened folder', async ({
  page,
  planner,
  cloud,
}) => {
  // Safari has it only since 17.4.
  await page.addInitScript(() => Reflect.deleteProperty(Element.prototype, 'checkVisibility'))
  const library = await stock(page, cloud, planner.luisTree)
  for (const name of ['Uno', 'Dos', 'Tres']) library.session(name, name)
  library.folders({ tr: [{ id: 'plan', name: 'Plan' }] })
  await planner.enter(page, 'luis')
  await page.getByRole('button', { name: 'Plan', exact: true }).press('Enter')
  await expect(page.getByRole('main')).toBeFocused()
  await page.goBack()
  const menuEntry = (name: string) => page.getByRole('menuitem', { name })
  for (const [name, next] of [
    ['Uno', 'Dos'],
    ['Dos', 'Tres'],
  ] as const) {
    await card(page, name).getByRole('button', { name: 'Ajustes' }).press('Enter')
    await menuEntry('Eliminar').press('Enter')
    await menuEntry('¿Seguro?').press('Enter')
    // The focus moves to the next card's name, not to the card itself, which Enter would open.
    await expect(card(page, next).locator(':focus')).toHaveText(next)
  }

  // Until the cloud has both deletions, the trash could show a restored session once more.
  const trashed = () =>
    JSON.stringify([...cloud.under(`${planner.luisTree}/saved/`).values()]).match(/delAt/g)
  await expect.poll(trashed).toHaveLength(2)
  await openSettings(page, 'Papelera')
  const restoreButtons = page.getByRole('button', { name: 'Restaurar' })
  await expect(restoreButtons).toHaveCount(2)
  await restoreButtons.first().press('Enter')
  await expect(restoreButtons).toHaveCount(1)
  await expect(page.locator('.trash-row:focus')).toBeVisible()
  await page.keyboard.press('Tab')
  await expect(restoreButtons).toBeFocused()
})

import { expect, fillDevice, test } from './app.ts'

test('a sheet is saved, changed, copied and deleted; what is not saved is never lost silently', async ({
  app,
  page,
}) => {
  await app.newSheet()
  await app.button('Guardar').click()
  await app.expectToast('Ponle un nombre arriba antes de guardar')
  await expect(app.nameField).toBeFocused()
  await app.nameField.fill('Plancha')
  await app.button('Volver a la lista').click()
  await page
    .getByRole('dialog', { name: '¿Salir sin guardar?' })
    .getByRole('button', { name: 'Seguir editando' })
    .click()
  await app.button('Guardar').click()
  await app.expectToast('Guardado en Mis láminas')
  await app.button('Volver a la lista').click()
  await expect(app.tab('Mis láminas · 1')).toBeVisible()

  const card = page.getByRole('button', { name: /^Plancha De lado · \d+\/\d+\/\d{4}$/ })
  await card.click()
  await app.expectToast('Dentro de Norba, esto lo añadiría al ejercicio')
  await card.click({ button: 'right' })
  const menu = page.getByRole('dialog', { name: 'Opciones de la lámina' })
  await expect(menu.getByRole('button', { name: 'Meter en el ejercicio' })).toBeFocused()
  await menu.getByRole('button', { name: 'Duplicar' }).click()
  await app.expectToast('Duplicado')
  await expect(app.tab('Mis láminas · 2')).toBeVisible()
  const copy = page.getByRole('button', { name: /^Plancha \(copia\)/ })
  // Just after a card's menu has opened, a press would count as the end of the long press that opened it.
  await page.waitForTimeout(700)
  await copy.click({ button: 'right' })
  await menu.getByRole('button', { name: 'Borrar' }).click()
  await page
    .getByRole('dialog', { name: '¿Borrar «Plancha (copia)»?' })
    .getByRole('button', { name: 'Borrar' })
    .click()
  await expect(copy).toBeHidden()
  await expect(app.tab('Mis láminas · 1')).toBeVisible()

  // After a reload in the middle of work, a button above the cards leads back to it.
  await page.waitForTimeout(700)
  await card.click({ button: 'right' })
  await menu.getByRole('button', { name: 'Editar' }).click()
  await app.pressTile('Posturas', 'Plancha')
  const { frames } = await app.sheet()
  await page.reload()
  await app.button('Seguir con la lámina sin guardar').click()
  expect((await app.sheet()).frames).toEqual(frames)
  await app.button('Volver a la lista').click()
  await expect(page.getByRole('dialog', { name: '¿Salir sin guardar?' })).toBeVisible()
  await app.button('Salir sin guardar').click()
  await expect(app.button('Seguir con la lámina sin guardar')).toBeVisible()

  // A sheet that was left unsaved is replaced without another question, also after a reload.
  await page.reload()
  await expect(app.button('Seguir con la lámina sin guardar')).toBeVisible()
  await app.button('+ Nueva Lámina').click()
  await expect(app.nameField).toHaveValue('')
})

test('predefined exercises are browsed, found and changed; on a full device, a message says that nothing was saved', async ({
  app,
  page,
}) => {
  await test.step('predefined exercises are browsed, found and changed', async () => {
    await app.button('Modificar una ya creada').click()
    await expect(
      page.getByText('Elige la lámina que quieres modificar: se abre directo en el editor.'),
    ).toBeVisible()
    const list = page.locator('.library-list')
    await expect(list.getByRole('button')).toHaveText([
      /Movilidad12 láminas/,
      /Estiramientos13 láminas/,
      /Fuerza38 láminas/,
      /Potencia5 láminas/,
      /Pliometría14 láminas/,
      /Equilibrio24 láminas/,
    ])
    await list.getByRole('button', { name: /Pliometría/ }).click()
    await expect(page.locator('.chips button')).toHaveText(['Todas 14', 'Tren inferior 14'])
    await expect(list.getByRole('heading')).toHaveText(['Rodilla y muslo · 11', 'Cadera, glúteo e ingle · 3'])
    await list.getByRole('button', { name: /^Rodilla y muslo/ }).click()
    await expect(list.locator('.card')).toHaveCount(3)
    await app.button('Volver a los tipos').click()
    await app.button('Zona').click()
    await expect(list.getByRole('button')).toHaveText([/62/, /14/, /24/, /6/])

    const search = page.getByRole('searchbox', { name: 'Buscar', exact: true })
    for (const [text, count] of [
      ['plancha', 8],
      ['hombro', 13],
      ['sentadilla bulgara', 1],
    ] as const) {
      await search.fill(text)
      await expect(list.locator('.card')).toHaveCount(count)
    }
    await search.fill('natación')
    await expect(page.getByText('Nada con «natación».')).toBeVisible()
    await search.fill('sentadilla búlgara')
    await list.locator('.card').click()
    await app.expectToast('Cámbialo a tu gusto y pulsa Guardar')
    const first = await app.sheet()
    await app.nameField.fill('Búlgara de Marta')
    await app.button('Guardar').click()
    await app.button('Volver a la lista').click()
    await expect(page.getByRole('button', { name: /^Búlgara de Marta/ })).toBeVisible()
    // Changed once more, the predefined exercise becomes another new sheet.
    await app.button('Modificar una ya creada').click()
    await search.fill('sentadilla búlgara')
    await list.locator('.card').click()
    expect((await app.sheet()).id).not.toBe(first.id)
  })

  await test.step('on a full device, saving fails with a message, and the sheet stays unsaved', async () => {
    await page.reload()
    await app.newSheet()
    await app.nameField.fill('Plancha')
    await fillDevice(page.locator('body'))
    await app.button('Guardar').click()
    await app.expectToast('No se pudo guardar: no hay espacio o el navegador no lo permite.')
    await app.button('Volver a la lista').click()
    await expect(page.getByRole('dialog', { name: '¿Salir sin guardar?' })).toBeVisible()
  })
})

const EVIL = '"><img src=x onerror=alert(1)>'

test.describe('with a library that somebody tampered with', () => {
  const evil = {
    id: EVIL,
    nombre: EVIL,
    fecha: EVIL,
    frames: { ini: { cadera: [200, 150], cuello: [200, 80], manoD: ['x', null] } },
    items: [
      // No equipment is called `constructor`, but every object has a property of that name.
      { id: EVIL, t: 'constructor', x: 'NaN', y: EVIL },
      { id: 'b', t: 'e_vallas', esc: true, p: { n: 1e9 } },
    ],
    texts: [{ id: EVIL, s: EVIL, x: 1, y: 1 }],
    arcs: [EVIL, { g: 'rodilla' }],
  }
  test.use({
    stored: {
      'velmar-fisico-lib': [null, 'x', { id: 'sin postura' }, evil],
      'velmar-fisico-grupos': 'texto',
      'velmar-fisico-expo3': 'texto',
    },
  })

  test('markup in its texts is shown as text, and what is no sheet is left out', async ({ app, page }) => {
    // The tab counts whatever is stored.
    await expect(app.tab('Mis láminas · 4')).toBeVisible()
    const card = page.locator('.card')
    await expect(card).toHaveCount(1)
    await expect(card).toContainText(EVIL)
    await card.click({ button: 'right' })
    await app.button('Editar').click()
    await expect(app.nameField).toHaveValue(EVIL)
    await app.button('Más opciones').click()
    await app.button(/Descargar imagen PNG/).click()
    await expect(page.locator('.preview')).toContainText(EVIL.slice(0, 20))
    await expect(page.locator('[onerror]')).toHaveCount(0)
  })
})

import { sample } from '../../fisico/engine/sheet.ts'
import { readDatabase } from '../device-database.ts'
import { fillDevice, storedLibrary } from './app.ts'
import { expect, test } from './planner.ts'

/** Each picture's width, and the colour in its corner, as `planner.lastMessage()` gives them. The card is orange. */
const PICTURES = { image: [1080, '255,255,255,255'], imageCard: [1080, '232,96,28,255'] }

test("the editor opens an exercise's sheet, and gives it back to the planner with two pictures", async ({
  planner,
}) => {
  const { editor, page } = planner
  await expect(editor.getByRole('heading', { name: 'Preparación física' })).toBeVisible()
  await expect.poll(() => planner.sentTypes()).toEqual(['ready'])
  expect(await editor.locator('html').getAttribute('data-theme')).toBe('dark')

  // When a double tap in the planner has opened the editor, its second tap lands here, but presses nothing.
  const predefinedTab = editor.getByRole('tab', { name: /^Predeterminadas/ })
  await predefinedTab.dispatchEvent('click', { detail: 2 })
  await expect(predefinedTab).toHaveAttribute('aria-selected', 'false')

  // A message that isn't from the planner, or has no sheet, changes nothing.
  await planner.say({ type: 'init', ejercicio: sample(), title: '' }, 'velmar-otra')
  await planner.say({ type: 'init', title: 'Sin lámina' })
  await expect(editor.getByRole('heading', { name: 'Preparación física' })).toBeVisible()

  // A sheet without postures opens empty. Its name comes from `title`, cut at 80 characters, but not within an emoji.
  await planner.say({ type: 'init', ejercicio: { frames: {} }, title: `${'a'.repeat(79)}😀bcd` })
  await expect(planner.nameField).toHaveValue('a'.repeat(79))
  await planner.say({ type: 'init', ejercicio: { ...sample(), nombre: '' }, title: 'Sentadilla' })
  await expect(planner.nameField).toHaveValue('Sentadilla')
  await planner.say({ type: 'back' })
  await expect(editor.getByRole('heading', { name: 'Preparación física' })).toBeVisible()

  await planner.say({ type: 'init', ejercicio: sample(), title: 'Otro nombre' })
  await expect(planner.nameField).toHaveValue('Sentadilla goblet')
  await editor.getByRole('button', { name: 'Zancada' }).click()
  await planner.say({ type: 'back' })
  await expect(planner.editorButton('Seguir editando')).toBeVisible()
  await planner.say({ type: 'back' })
  await expect(planner.editorButton('Seguir editando')).toBeHidden()
  // The second half of a double tap doesn't answer the question that the first half has opened.
  await planner.editorButton('Volver a la lista').dblclick()
  await planner.editorButton('Seguir editando').click()

  // A double click sends the sheet only once, as it was then: the name typed right afterwards isn't in it.
  await planner.editorButton('Guardar').dblclick()
  await planner.nameField.fill('Cambiado después')
  await expect(editor.locator('.toast')).toHaveText('Guardado en Mis láminas y enviado a Norba')
  expect(await planner.sentTypes()).toEqual(['ready', 'save'])
  expect(await planner.lastMessage()).toMatchObject({
    source: 'velmar-fisico',
    title: 'Sentadilla goblet',
    ejercicio: { nombre: 'Sentadilla goblet', sample: false },
    ...PICTURES,
  })
  // The device stores only the library, no draft: the planner keeps unsaved work.
  expect(await readDatabase(page, 'velmar-fisico', 'kept')).toHaveLength(1)

  // With another name the sheet is stored as a new one, beside the one that it came from.
  await planner.nameField.fill('Sentadilla de Marta')
  await planner.editorButton('Guardar').click()
  await expect.poll(() => planner.sentTypes()).toEqual(['ready', 'save', 'save'])
  const own = async () => (await storedLibrary(page)).map(({ nombre }) => nombre)
  expect(await own()).toEqual(['Sentadilla de Marta', 'Sentadilla goblet'])

  // It is also stored as a new one if the exercise's sheet and the library's differ: either may have been changed elsewhere.
  const { ejercicio } = (await planner.lastMessage()) as { ejercicio?: object }
  await planner.say({ type: 'init', ejercicio: { ...ejercicio, suelo: 'campo' } })
  await planner.editorButton('Guardar').click()
  await expect.poll(() => planner.sentTypes()).toEqual(['ready', 'save', 'save', 'save'])
  expect(await own()).toEqual(['Sentadilla de Marta', 'Sentadilla de Marta', 'Sentadilla goblet'])

  // Leaving while a sheet is being sent adds no "close": the planner removes the frame itself, once it has the sheet.
  await editor.locator('body').evaluate(body => {
    for (const press of ['save', 'home', 'leave'])
      body.querySelector<HTMLElement>(`[data-do=${press}]`)!.click()
  })
  await expect.poll(() => planner.sentTypes()).toEqual(['ready', 'save', 'save', 'save', 'save'])
})

test('changing a library sheet inside an exercise, even twice, leaves it as it was and adds one copy', async ({
  planner,
}) => {
  const { editor, page } = planner
  const own = async () => (await storedLibrary(page)).map(({ frames }) => frames.ini)
  /** Presses something, and waits until the planner has been sent one more sheet. */
  const expectSent = async (press: () => Promise<void>) => {
    const before = await planner.sentTypes()
    await press()
    await expect.poll(() => planner.sentTypes()).toEqual([...before, 'save'])
  }
  /** Opens the exercise's sheet again, changes its posture if `posture` is given, and saves. */
  const edit = async (posture?: string) => {
    const { ejercicio } = (await planner.lastMessage()) as { ejercicio?: object }
    await planner.say({ type: 'init', ejercicio })
    if (posture) await planner.editorButton(posture).click()
    await expectSent(() => planner.editorButton('Guardar').click())
  }
  /** Sends the last sheet of the coach's own library, as it is. */
  const sendOwnSheet = async () => {
    await planner.editorButton('Volver a la lista').click()
    await expectSent(() => editor.locator('.card').last().click())
  }

  await planner.say({ type: 'init', ejercicio: sample() })
  await expectSent(() => planner.editorButton('Guardar').click())
  const [first] = await own()
  await sendOwnSheet()
  await edit()
  expect(await own()).toEqual([first])
  await edit('Zancada')
  await edit('Sentadilla')
  const [changed, ...others] = await own()
  expect(others).toEqual([first])
  expect(changed).not.toEqual(first)
})

test('a predefined exercise is sent as it is; a new sheet is sent only with a name, but even from a full device', async ({
  planner,
}) => {
  await test.step('a predefined exercise is sent as it is, and the library leads back to the planner', async () => {
    const { editor } = planner
    await editor.getByRole('tab', { name: 'Predeterminadas · 106' }).click()
    await planner.editorButton(/^Fuerza/).click()
    await planner.editorButton(/^Sentadilla De lado/).click()
    await expect.poll(() => planner.sentTypes()).toEqual(['ready', 'save'])
    expect(await planner.lastMessage()).toMatchObject({ title: 'Sentadilla', ...PICTURES })
    await editor.getByRole('tab', { name: 'Mis láminas · 0' }).click()
    await planner.editorButton('Volver a Norba').click()
    await planner.say({ type: 'back' })
    await expect.poll(() => planner.sentTypes()).toEqual(['ready', 'save', 'close', 'close'])
  })

  await test.step('a sheet is not sent without a name, but it is sent from a full device', async () => {
    await planner.page.reload()
    const { editor } = planner
    await planner.editorButton('+ Nueva Lámina').click()
    await planner.editorButton('Guardar').click()
    await expect(editor.locator('.toast')).toHaveText('Ponle un nombre arriba antes de guardar')
    await planner.nameField.fill('Plancha')
    await fillDevice(editor.locator('body'))
    await planner.editorButton('Guardar').click()
    await expect(editor.locator('.toast')).toHaveText(
      'No se pudo guardar: no hay espacio o el navegador no lo permite.',
    )
    await expect.poll(() => planner.sentTypes()).toEqual(['ready', 'save'])
  })
})

import { expect, test } from './editor.ts'
import { line, token, zone } from './items.ts'

test('the palette has tabs, a search, and groups that stay folded after a reload', async ({
  coach,
  page,
}) => {
  await page.click('#tabs >> text=Líneas')
  await expect(page.locator('#tools section')).toHaveCount(6)
  await page.fill('#tSearch', ' tiro ')
  await expect(page.locator('#tools')).toContainText('Resultados · 4')
  await expect(page.locator('#tabs [aria-pressed=true]')).toHaveCount(0)
  await page.fill('#tSearch', 'zzz ')
  await expect(page.locator('#tools')).toHaveText(
    'Nada con «zzz». Prueba con otra palabra (p. ej. «cono», «caída», «zona»).',
  )
  await page.keyboard.press('Escape')
  await expect(page.locator('#tabs [aria-pressed=true]')).toHaveText('Líneas')

  await page.click('[data-grp="lineas:Combinaciones"]')
  await page.reload()
  await page.click('#tabs >> text=Líneas')
  await expect(page.locator('[data-tool="line:ptiro"]')).toBeHidden()
  await expect(page.locator('[data-tool="line:run"]')).toBeVisible()

  // A click or Enter picks a tool; picking the same tool again puts it back.
  await page.click('[data-tool="line:pass"]')
  await expect(page.locator('#toolchip')).toContainText('Dibujando: Pase raso · arrastra en el campo')
  await page.focus('[data-tool="line:mid"]')
  await page.keyboard.press('Enter')
  await expect(page.locator('#tools [aria-pressed=true]')).toHaveText('Media altura')
  await page.click('[data-tool="line:mid"]')
  await expect(page.locator('#toolchip')).toHaveCount(0)
  expect(await coach.items()).toEqual([])
})

test('people, lines and zones are changed in their popover, in one undo step each', async ({
  coach,
  page,
  consoleErrors,
}) => {
  await test.step("a new label and colour reach a person's other positions, a new ball and action do not", async () => {
    // Tokens with the same `pg` are one person in different positions.
    const steps = { kind: 'gk', color: '#F2C230', num: 1, pg: 'p' } as const
    await coach.open([token('a', 0, 5, { ...steps, ps: 1 }), token('b', 8, 5, { ...steps, ps: 2 })])
    await coach.tap(0, 5)
    await page.fill('#pLab', 'pe')
    await expect(page.locator('#pLab')).toHaveValue('PE')
    await page.click('#pCol')
    await page.click('[aria-label="Color #3FCB8E"]')
    await page.click('[title="Con balón"]')
    await page.click('#pAct')
    await page.click('[data-ddl=pAct] >> text=Parada en cruz')
    // A change closes the open list. Changing the person back must not open it again.
    await page.click('#pAct')
    await page.click('[title="Quitar balón"]')
    await page.click('[title="Con balón"]')
    await expect(page.locator('#pop .list')).toHaveCount(0)
    await page.click('[aria-label="Subir el paso"]')
    expect(await coach.items()).toMatchObject([
      { id: 'a', label: 'PE', color: '#3FCB8E', ball: true, act: 'cross', pn: 2 },
      { id: 'b', label: 'PE', color: '#3FCB8E', pn: 3 },
    ])
    expect(await coach.item('b')).not.toHaveProperty('ball')
    expect(await coach.undoSteps()).toBe(1)

    // A phone's keyboard hands over the whole word at each letter.
    const keyboard = await page.context().newCDPSession(page)
    await page.locator('#pLab').selectText()
    for (const text of ['p', 'po', 'por'])
      await keyboard.send('Input.imeSetComposition', { text, selectionStart: 3, selectionEnd: 3 })
    expect(await coach.item('a')).toMatchObject({ label: 'POR' })
    await keyboard.send('Input.insertText', { text: 'por' })
    await expect(page.locator('#pLab')).toHaveValue('POR')

    // What undo brings back shows in the field, though the popover never closed.
    await page.keyboard.press('Escape')
    await page.locator('#svg').press('Control+z')
    await expect(page.locator('#pLab')).toHaveValue('')
    await page.focus('#pLab')
    await keyboard.send('Input.imeSetComposition', { text: 'p', selectionStart: 1, selectionEnd: 1 })
    await page.keyboard.press('Enter')
    expect(await coach.selected()).toEqual([])
    await expect(page.locator('#pop')).toBeHidden()
  })

  await test.step('a line can get another number and kind, and a movement can end with a catch', async () => {
    await coach.open([line('l', [-5, 10], [5, 10])])
    await coach.tap(-3, 10)
    await page.click('[title="Número anterior"]')
    expect(await coach.item('l')).not.toHaveProperty('n')
    await page.click('[title="Número siguiente"]')
    for (let i = 0; i < 7; i++) await page.click('[title="Número más grande"]')
    expect(await coach.item('l')).toMatchObject({ n: 1, ns: 3 })
    await page.click('#pLine')
    await page.click('[data-ddl=pLine] >> text=Desplazamiento')
    await page.click('#pFin')
    await page.click('[data-ddl=pFin] >> text=Blocaje')
    expect(await coach.item('l')).toMatchObject({ kind: 'gk', fin: 'catch', color: '#F28A2E' })
    await expect(page.locator('#legend')).toContainText('Desplazamiento y blocaje')
  })

  await test.step('a circle that becomes a rectangle loses its diameter in the same undo step', async () => {
    await coach.open([
      zone('z', 0, 10, { w: 10, h: 4 }),
      { id: 'm', t: 'meas', kind: 'diam', z: 'z' },
      { id: 'a', t: 'meas', kind: 'area', z: 'z' },
    ])
    await page.evaluate(() => {
      editor.session.sel = 'z'
      editor.renderBoard()
    })
    await page.click('#pop >> text=Círculo')
    expect(await coach.item('z')).toMatchObject({ w: 10, h: 10 })
    await page.click('#pop >> text=Rectángulo')
    expect((await coach.items()).map(({ id }) => id)).toEqual(['z', 'a'])
    await page.fill('#pZone', '  ')
    expect(await coach.item('z')).not.toHaveProperty('name')
    expect(await coach.undoSteps()).toBe(1)
  })

  await test.step('an item that cannot be shown can still be deleted', async () => {
    consoleErrors.ignore(/is not a function|not iterable/)
    await coach.open([token('a', 0, 10), token('b', 9, 10, { label: 5 as never })])
    await coach.tap(9, 10)
    await expect(page.locator('#pop')).toContainText('Este elemento está dañado')
    await coach.tap(0, 10)
    await expect(page.locator('#pNum')).toBeVisible()
    await coach.tap(9, 10)
    await page.click('#pop [data-act=del]')
    expect(await coach.items()).toHaveLength(1)
  })
})

test('popover, layers and legend keep out of the way, and stay folded or open', async ({ coach, page }) => {
  await test.step('the popover keeps off the selection, stays where it is dragged, and folds to a button', async () => {
    const pop = page.locator('#pop')
    const popoverPosition = async () => {
      const { x, y } = (await pop.boundingBox())!
      return { x: Math.round(x), y: Math.round(y) }
    }
    await coach.open([token('a', 0, 3), token('b', 0, 20)])
    await coach.tap(0, 3)
    const [token1, box] = [await coach.at(0, 3), (await pop.boundingBox())!]
    expect(box.y).toBeGreaterThan(token1.y)

    const grip = (await pop.locator('.grip').boundingBox())!
    const [x, y] = [grip.x + grip.width / 2, grip.y + 8]
    await page.mouse.move(x, y)
    await page.mouse.down()
    await page.mouse.move(x - 100, y + 60, { steps: 4 })
    await page.mouse.up()
    const dragged = await popoverPosition()
    expect(dragged).toEqual({ x: Math.round(box.x - 100), y: Math.round(box.y + 60) })

    await pop.locator('.grip').click()
    await expect(pop).toHaveText('Compañero')
    await pop.getByRole('button', { name: 'Abrir los ajustes de Compañero' }).click()
    expect(await popoverPosition()).toEqual(dragged)

    await coach.tap(0, 20)
    expect(await popoverPosition()).not.toEqual(dragged)
    await page.setViewportSize({ width: 700, height: 800 })
    const stage = (await page.locator('#stage').boundingBox())!
    await expect.poll(async () => (await popoverPosition()).x).toBeLessThan(stage.x + stage.width - 300)
    await page.reload()
    expect(await page.evaluate(() => localStorage['velmar-tesel-popmini'])).toBe('0')
  })

  await test.step('layers can be hidden and shown again, and a folded legend stays folded after a reload', async () => {
    await coach.open([
      token('a', 0, 5, { kind: 'rv' }),
      token('b', 5, 5, { kind: 'gk' }),
      line('l', [0, 9], [9, 9]),
    ])
    await page.click('#layers')
    await page.click('[data-ly=rv]')
    await page.click('[data-ly=ln]')
    await expect(page.locator('#layers .badge')).toHaveText('2')
    await expect(page.locator('#gItems > [data-id]')).toHaveCount(1)
    await expect(page.locator('#legend')).toHaveCount(0)
    await page.click('text=Mostrar todo')
    await expect(page.locator('#gItems > [data-id]')).toHaveCount(3)
    await page.click('#legend')
    await expect(page.locator('#legend')).toHaveAttribute('title', 'Mostrar leyenda')
    await page.reload()
    await coach.open([line('l', [0, 9], [9, 9])])
    await expect(page.locator('#legend')).toHaveAttribute('title', 'Mostrar leyenda')
  })
})

import type { Point } from '../../fisico/engine/points.ts'
import type { FigureSheet, Frames } from '../../fisico/engine/sheet.ts'
import type { Joint, Pose } from '../../fisico/engine/skeleton.ts'
import { expect, test } from './app.ts'

const expectNear = (pose: Pose, points: { [J in Joint]?: Point }) => {
  for (const [joint, [x, y]] of Object.entries(points)) {
    const at = pose[joint as Joint]!
    expect(Math.hypot(at[0] - x, at[1] - y), `${joint} at ${at}`).toBeLessThan(1.5)
  }
}

// The menu of what is selected starts folded, so that it covers nothing.
test.use({ viewport: { width: 1200, height: 900 }, stored: { 'velmar-fisico-popmini': true } })

test('the page opens on the library, and repainting keeps the keyboard focus', async ({ app, page }) => {
  await test.step('the page opens on the library, with the example behind it', async () => {
    await expect(page.getByRole('heading', { name: 'Preparación física' })).toBeVisible()
    await expect(app.tab('Mis láminas · 0')).toHaveAttribute('aria-selected', 'true')
    await expect(page.getByText('Todavía no tienes láminas propias.')).toBeVisible()
    await expect(app.nameField).toHaveValue('Sentadilla goblet')
    await expect(page.getByText('Ejemplo · De lado')).toBeAttached()
    // Whichever tab was open last, the library opens on the coach's own sheets.
    await page.evaluate(() => localStorage.setItem('velmar-fisico-libtab', '"pre"'))
    await page.reload()
    await expect(app.tab(/Mis láminas/)).toHaveAttribute('aria-selected', 'true')
  })

  await test.step('the keyboard focus stays where it was, whatever is painted anew', async () => {
    const press = async (name: string | RegExp) => {
      await app.button(name).focus()
      await page.keyboard.press('Enter')
    }
    await app.tab(/Predeterminadas/).focus()
    await page.keyboard.press('Enter')
    await press(/^Fuerza/)
    await expect(app.button('Volver a los tipos')).toBeFocused()
    await press('Core 9')
    await expect(app.button('Core 9')).toBeFocused()

    await press('+ Nueva Lámina')
    await press('Ajustes de vista')
    await press('Frente')
    await expect(app.button('Ajustes de vista')).toBeFocused()
    await app.tab('Escenas').focus()
    await page.keyboard.press('Enter')
    await press('Rack')
    await expect(app.button('Rack')).toBeFocused()

    await press('Más opciones')
    await page.keyboard.press('Shift+Tab')
    await expect(page.getByRole('dialog').getByRole('button').last()).toBeFocused()
    await page.keyboard.press('Tab')
    await expect(app.button('Arrastra hacia abajo para cerrar')).toBeFocused()
    await page.keyboard.press('Escape')
    await expect(app.button('Más opciones')).toBeFocused()
  })
})

test('a movement is drawn and traced, and is the same after a change of view and back', async ({
  app,
  page,
}) => {
  await test.step('both postures and the trail between them are drawn', async () => {
    await app.newSheet()
    await app.pickTool('Espejo')
    const sheet = await app.sheet()
    expect(sheet.dir).toBe(-1)
    expectNear(sheet.frames.ini, { cadera: [201.3, 155.1] })
    await app.pickTool('Espejo')
    expect((await app.sheet()).dir).toBe(1)

    await app.button('+ Final').click()
    await app.expectToast('Coloca la postura final. En gris ves la de inicio')
    await app.pressTile('Posturas', 'Sentadilla')
    await app.pickTool('Rastro del movimiento')
    await app.mouse([253.6, 139.2])
    const trail = await page.locator('[data-tr="manoD"]').getAttribute('d')
    const points = [...trail!.matchAll(/(-?[\d.]+) (-?[\d.]+)/g)].map(([, x, y]) => [Number(x), Number(y)])
    // The hand moves through these points.
    for (const [x, y] of [
      [224.2, 158.7],
      [242.7, 156.8],
      [253.3, 149],
    ] as Point[])
      expect(Math.min(...points.map(([px, py]) => Math.hypot(px! - x, py! - y)))).toBeLessThan(1)

    // The trail tool also works on a joint that shows an angle.
    const { frames } = await app.sheet()
    await app.pickTool('Arco y grados')
    await app.mouse(frames.fin!.rodillaD!)
    await app.pickTool('Rastro del movimiento')
    await app.mouse(frames.fin!.rodillaD!)
    expect((await app.sheet()).trails).toEqual(['manoD', 'rodillaD'])

    await app.setView('Frente')
    await app.expectToast('De frente')
    await app.setView('Lado')
    expect((await app.sheet()).frames).toEqual(frames)
  })

  await test.step('another view shows the same body, and what both hands hold stays in them', async () => {
    await page.reload()
    await app.newSheet()
    const before = (await app.sheet()).frames
    await app.setView('Frente')
    expectNear((await app.sheet()).frames.ini, {
      hombroD: [177.7, 79],
      hombroI: [219.7, 79],
      codoD: [156.8, 116.5],
      manoD: [177.7, 152.3],
      pieD: [187.7, 263],
    })
    await app.setView('Lado')
    expect((await app.sheet()).frames).toEqual(before)

    await app.pressTile('Posturas', 'Sentadilla')
    const { manoD, manoI } = (await app.sheet()).frames.ini as Required<Pose>
    await app.pressTile('Material', 'Barra')
    await app.expectToast('Toca el dibujo para poner: barra')
    // Puts the bar down, and drags it to the middle between both hands.
    await app.mouse([130, 130])
    await app.mouse([130, 130], [(manoD[0] + manoI[0]) / 2, (manoD[1] + manoI[1]) / 2])
    const held = await app.sheet()
    expect(held.items[0]).toMatchObject({ t: 'barra', two: true })
    await app.setView('Frente')
    await app.setView('Lado')
    expect((await app.sheet()).frames).toEqual(held.frames)
  })
})

test('a limb follows the drag as far as its bones, the knee and the floor allow', async ({ app }) => {
  const bones: [Joint, Joint, number][] = [
    ['cadera', 'cuello', 76],
    ['hombroD', 'codoD', 38],
    ['codoD', 'manoD', 36],
    ['caderaD', 'rodillaD', 54],
    ['rodillaD', 'pieD', 54],
  ]
  const pose = async () => (await app.sheet()).frames.ini as Required<Pose>
  const start = async () => {
    await app.newSheet()
    await app.mouse([199, 110])
    return pose()
  }
  let from = await start()
  const elbow = from.codoD
  // The pointer goes farther than the arm reaches.
  await app.mouse(from.manoD, [300, 120], [349, 79])
  let now = await pose()
  expectNear(now, { manoD: [272.5, 79.2] })
  expect(Math.hypot(now.codoD[0] - elbow[0], now.codoD[1] - elbow[1])).toBeGreaterThan(5)
  // The pointer goes below the floor.
  await app.mouse(now.pieD, [now.pieD[0] + 10, 330])
  now = await pose()
  expect(now.pieD[1]).toBeLessThanOrEqual(264)
  for (const [a, b, length] of bones)
    expect(Math.hypot(now[a][0] - now[b][0], now[a][1] - now[b][1])).toBeCloseTo(length, 1)

  await app.button('Volver a la lista').click()
  await app.button('Salir sin guardar').click()
  from = await start()
  await app.pickTool('Ajustes de vista')
  await app.page.getByRole('switch', { name: 'Imán' }).click()
  // The pointer leads the foot forwards around the knee, which hardly bends that way.
  const [kx, ky] = from.rodillaD
  const circle = Array.from({ length: 25 }, (_, i): Point => {
    const angle = Math.PI / 2 - (i / 24) * (Math.PI / 2)
    return [kx + 54 * Math.cos(angle), ky + 54 * Math.sin(angle)]
  })
  await app.mouse(from.pieD, ...circle)
  expectNear(await pose(), { pieD: [220.8, 259.1] })
})

test('a scene such as a pull-up bar poses the figure, joins or replaces another scene, is adjusted and removed', async ({
  app,
  page,
}) => {
  const scenes = async () => (await app.sheet()).items.map(({ t, x }) => [t, x])
  await app.newSheet()
  await app.pressTile('Escenas', 'Dominadas')
  await app.expectToast('Dominadas: arrastra los puntos naranjas para ajustarla')
  const hanging = await app.sheet()
  expect(hanging).toMatchObject({ suelo: 'gym', items: [{ t: 'e_dominadas', x: 199 }] })
  expectNear(hanging.frames.ini, { manoD: [199, -17.5] })
  expect(hanging.frames.ini.pieD![1]).toBeCloseTo(239.9, 0)

  await app.pressTile('Escenas', 'Cajón')
  await expect(page.getByRole('dialog', { name: 'Ya hay una escena' })).toBeVisible()
  await app.button('Añadir').click()
  expect(await scenes()).toContainEqual(['e_cajon', 369])
  expect((await app.sheet()).frames).toEqual(hanging.frames)
  await app.pressTile('Escenas', 'Dominadas')
  await expect(page.getByRole('dialog', { name: '¿Quitar «Dominadas»?' })).toBeVisible()
  await page.keyboard.press('Escape')
  await app.pressTile('Escenas', 'Rack')
  await app.button('Cambiar').click()
  expect(await scenes()).toHaveLength(1)

  // An orange point raises the rack's bar.
  await app.mouse([209, 95], [209, 70])
  expect((await app.sheet()).items[0]).toMatchObject({ t: 'e_rack', p: { alt: 160 } })
  await app.pressTile('Escenas', 'Rack')
  await app.button('Quitar').click()
  expect(await app.sheet()).toMatchObject({ items: [], suelo: null })
  await app.button('Deshacer').click()
  expect(await scenes()).toHaveLength(1)
})

test('arrows, texts and angles are drawn, changed and rubbed out', async ({ app, page }) => {
  await app.newSheet()
  await app.pickTool('Boli de flechas')
  const { mouse } = page
  const stroke = async (...way: Point[]) => {
    const [first, ...rest] = await Promise.all(way.map(point => app.pixel(point)))
    await mouse.move(...first!)
    await mouse.down()
    for (const at of rest) await mouse.move(...at)
    await mouse.up()
  }
  // A bent stroke becomes a bent arrow, a nearly straight one a straight arrow, and a short one none.
  await stroke([80, 60], [91, 71], [100, 60])
  await stroke([80, 200], [130, 210], [180, 200])
  await stroke([120, 60], [137, 60])
  await app.expectToast('Haz un trazo un poco más largo')
  const { arrows } = await app.sheet()
  expect(arrows).toHaveLength(2)
  expect(arrows[0]).toMatchObject({ x1: 80, y1: 60, x2: 100, y2: 60, xc: 92, yc: 82 })
  expect(arrows[1]).not.toHaveProperty('xc')
  await app.button('Discontinua').click()
  await stroke([300, 60], [300, 120])
  expect((await app.sheet()).arrows[2]).toMatchObject({ dash: true })

  await app.pickTool('Texto')
  await app.mouse([320, 160])
  await page.getByPlaceholder('Escribe aquí').fill('Baja en 3 s')
  await page.keyboard.press('Enter')
  await app.expectToast('Arrastra el texto para moverlo. Doble toque para cambiarlo')
  await page.waitForTimeout(400)
  await mouse.dblclick(...(await app.pixel([320, 160])))
  const field = page.getByPlaceholder('Escribe aquí')
  await expect(field).toHaveValue('Baja en 3 s')
  await expect(field).toBeFocused()
  await field.fill('Sube despacio')
  await app.button('Hecho').click()
  expect((await app.sheet()).texts).toMatchObject([{ s: 'Sube despacio', x: 320, y: 160 }])

  await app.pickTool('Arco y grados')
  const { rodillaD } = (await app.sheet()).frames.ini as Required<Pose>
  await app.mouse(rodillaD)
  await app.mouse(rodillaD)
  expect((await app.sheet()).arcs).toMatchObject([{ g: 'rodilla', s: 'D', m: 'mp' }])

  await app.pickTool('Goma')
  await app.mouse([320, 160])
  await app.mouse([199, 110])
  await app.expectToast('El maniquí no se borra')
  const rubbed = await app.sheet()
  expect([rubbed.texts, rubbed.arrows]).toMatchObject([[], { length: 3 }])
  await app.button('Deshacer').click()
  expect((await app.sheet()).texts).toHaveLength(1)
})

test.describe('with the whole menu beside what is selected', () => {
  test.use({ stored: { 'velmar-fisico-popmini': false } })

  test('equipment and the whole drawing are changed from their menus', async ({ app, page }) => {
    await test.step('equipment is turned, sized, put behind the body and let go; its menu can be moved away', async () => {
      await app.newSheet()
      await app.pressTile('Material', 'Mancuerna')
      await app.mouse([320, 60])
      const item = async () => (await app.sheet()).items[0]!
      const press = async (name: string, times = 1) => {
        for (let i = 0; i < times; i++) await app.selectionMenu.getByRole('button', { name }).click()
      }
      await press('Girar a la izquierda', 6)
      await press('Más pequeño', 20)
      expect(await item()).toMatchObject({ r: -90, s: 0.4 })
      await press('Más grande', 6)
      await press('Detrás del cuerpo')
      expect(await item()).toMatchObject({ s: 1, z: 'back' })

      const box = (await app.selectionMenu.boundingBox())!
      await page.mouse.move(box.x + 40, box.y + 30)
      await page.mouse.down()
      await page.waitForTimeout(450)
      await page.mouse.move(box.x - 160, box.y + 130, { steps: 5 })
      await page.mouse.up()
      // For a moment after the drag, the menu's buttons don't react.
      await page.waitForTimeout(250)
      const moved = (await app.selectionMenu.boundingBox())!
      expect([moved.x - box.x, moved.y - box.y].map(Math.round)).toEqual([-200, 100])
      await press('Girar a la derecha')
      expect((await app.selectionMenu.boundingBox())!.x).toBeCloseTo(moved.x, 0)

      const { manoD } = (await app.sheet()).frames.ini as Required<Pose>
      await app.mouse([320, 60], manoD)
      await expect(app.selectionMenu).toContainText('Enganchado a la mano derecha')
      // Looking to the other side, the figure's nearer arm is its left one.
      await app.pickTool('Espejo')
      await expect(app.selectionMenu).toContainText('Enganchado a la mano izquierda')
      await app.pickTool('Espejo')
      await press('Soltar de la mano derecha')
      expect(await item()).toMatchObject({ att: null, x: Math.round(manoD[0]) + 30 })
      await press('Borrar')
      expect((await app.sheet()).items).toEqual([])
      await expect(app.selectionMenu).toBeHidden()
    })

    await test.step('with a ball in both hands, the menu offers to hold it from the other side', async () => {
      await app.setView('Frente')
      await app.pressTile('Material', 'Balón medicinal')
      await app.mouse([320, 60])
      await app.mouse([320, 60], [199, 152])
      await app.selectionMenu.getByRole('button', { name: 'Manos por debajo del balón' }).click()
      await expect(
        app.selectionMenu.getByRole('button', { name: 'Manos por encima del balón' }),
      ).toBeVisible()
    })

    await test.step('limbs swap sides, the end posture copies the start, and the drawing begins again', async () => {
      await page.reload()
      await app.newSheet()
      await app.nameField.fill('Plancha')
      await app.button('+ Final').click()
      await app.pressTile('Posturas', 'Bisagra')
      await app.pressTile('Material', 'Cono')
      await app.mouse([320, 230])
      const full = await app.sheet()
      await app.button('Más opciones').click()
      await app.button('Cambiar lado').click()
      expect((await app.sheet()).frames.fin!.codoD).toEqual(full.frames.fin!.codoI)
      await app.button('Igualar Final a Inicio').click()
      await app.expectToast('La postura final ahora es igual que la de inicio')
      const even: Frames = (await app.sheet()).frames
      expect(even.fin).toEqual(even.ini)

      await app.button('Más opciones').click()
      await app.button('Empezar de cero').click()
      await page
        .getByRole('dialog', { name: '¿Empezar el dibujo de cero?' })
        .getByRole('button', { name: 'Empezar de cero' })
        .click()
      const empty: FigureSheet = await app.sheet()
      expect(empty).toMatchObject({ nombre: 'Plancha', items: [], frames: { fin: null } })
      // Undo doesn't change a name that was typed meanwhile.
      await app.nameField.fill('Plancha alta')
      for (let i = 0; i < 3; i++) await app.button('Deshacer').click()
      expect(await app.sheet()).toMatchObject({ nombre: 'Plancha alta', frames: full.frames })

      await app.button('Más opciones').click()
      const sheet = page.getByRole('dialog', { name: 'Más opciones' })
      await expect(sheet).toBeFocused()
      await page.keyboard.press('Escape')
      await expect(sheet).toBeHidden()
      await expect(app.button('Más opciones')).toBeFocused()
    })
  })

  test('the editor copes with hurried, slow and careless input', async ({ app, page }) => {
    await test.step('undoing a drag right after writing keeps the text', async () => {
      await app.newSheet()
      await app.pickTool('Texto')
      await app.mouse([300, 100])
      await page.getByPlaceholder('Escribe aquí').fill('Baja')
      await app.mouse([200, 120], [230, 110])
      await app.button('Deshacer').click()
      expect((await app.sheet()).texts).toHaveLength(1)
    })

    await test.step('a new sheet opens without the tool that was chosen before', async () => {
      await page.reload()
      await app.newSheet()
      await app.pickTool('Goma')
      await app.button('Volver a la lista').click()
      await app.newSheet()
      await app.mouse([199, 110], [239, 110])
      expect((await app.sheet()).frames.ini.cadera[0]).toBeGreaterThan(230)
    })

    await test.step('the undo keys take back the drawing, not the name', async () => {
      await page.reload()
      await app.newSheet()
      await app.nameField.fill('Zancada')
      await app.pressTile('Posturas', 'Zancada')
      const lunge = (await app.sheet()).frames
      await page.keyboard.press('Control+z')
      expect((await app.sheet()).frames).not.toEqual(lunge)
      await page.keyboard.press('Control+Shift+z')
      expect((await app.sheet()).frames).toEqual(lunge)
      await expect(app.nameField).toHaveValue('Zancada')

      // During a drag these keys do nothing.
      const [x, y] = await app.pixel(lunge.ini.manoD!)
      await page.mouse.move(x, y)
      await page.mouse.down()
      await page.mouse.move(x + 40, y - 20, { steps: 4 })
      await page.keyboard.press('Control+z')
      await page.mouse.move(x + 80, y - 60, { steps: 4 })
      await page.mouse.up()
      expect((await app.sheet()).frames).not.toEqual(lunge)
      await page.keyboard.press('Control+z')
      expect((await app.sheet()).frames).toEqual(lunge)
    })

    await test.step('a mouse released beside the tool bar does not fold the bar when it returns', async () => {
      await page.reload()
      await app.newSheet()
      const bar = page.getByRole('toolbar', { name: 'Herramientas de dibujo' })
      const { x, y, width } = (await bar.boundingBox())!
      await page.mouse.move(x + 4, y + 30)
      await page.mouse.down()
      await page.mouse.move(x - 3, y + 30)
      await page.mouse.up()
      await page.mouse.move(x + 4, y + 30)
      await page.mouse.move(x + width - 2, y + 30, { steps: 5 })
      await expect(bar).toBeVisible()
    })

    await test.step('a slow click presses a button in the menu of the selected thing', async () => {
      await page.reload()
      await app.newSheet()
      await app.pressTile('Material', 'Cono')
      await app.mouse([100, 100])
      const turn = app.selectionMenu.getByRole('button', { name: 'Girar a la derecha' })
      await turn.click({ delay: 450 })
      expect((await app.sheet()).items[0]!.r).toBe(15)
    })

    await test.step('a switch in the download dialog does not scroll the dialog back to its top', async () => {
      await page.reload()
      await page.setViewportSize({ width: 844, height: 390 })
      await app.newSheet()
      await app.button('Más opciones').click()
      await app.button(/^Descargar imagen PNG/).click()
      const dots = page.getByRole('switch', { name: 'Puntos del maniquí' })
      await dots.click()
      expect(await page.locator('.sheet-body').evaluate(it => it.scrollTop)).toBeGreaterThan(0)
    })

    await test.step('the last change before a reload is kept', async () => {
      await page.reload()
      await app.newSheet()
      // Waits until the new sheet is stored: then only its name is still to be written.
      await page.waitForTimeout(500)
      await app.nameField.fill('Zancada')
      await page.reload()
      await expect(app.nameField).toHaveValue('Zancada')
    })
  })
})

test('a drag does not repaint the panel, and is stored only once', async ({ app, page }) => {
  await app.newSheet()
  await app.mouse([199, 110])
  const { manoD } = (await app.sheet()).frames.ini
  await page.evaluate(() => {
    const counts = { tiles: 0, drafts: 0 }
    Object.assign(globalThis, { counts })
    new MutationObserver(changes => {
      counts.tiles += changes.length
    }).observe(document.querySelector('.tiles')!, { subtree: true, childList: true, attributes: true })
    const { put } = IDBObjectStore.prototype
    IDBObjectStore.prototype.put = function (value, key) {
      if ([key].flat()[0] === 'draft') counts.drafts++
      return put.call(this, value, key)
    }
  })
  const [x, y] = await app.pixel(manoD!)
  await page.mouse.move(x, y)
  await page.mouse.down()
  for (let i = 1; i <= 100; i++) await page.mouse.move(x + i, y - i)
  await page.mouse.up()
  const counts = () => page.evaluate(() => (globalThis as unknown as { counts: object }).counts)
  await expect.poll(counts).toMatchObject({ drafts: 1 })
  // Leaves time for a second draft, which must not come.
  await page.waitForTimeout(500)
  expect(await counts()).toEqual({
    tiles: 0,
    drafts: 1,
  })
})

test('predefined exercises are painted once, not each time their tab opens', async ({ app, page }) => {
  await app.tab(/Predeterminadas/).click()
  const row = await page.locator('.type-row').first().elementHandle()
  await app.tab(/Mis láminas/).click()
  await app.tab(/Predeterminadas/).click()
  await expect.poll(() => row!.evaluate(row => row.isConnected)).toBe(true)
})

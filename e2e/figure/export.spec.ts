import { readFileSync } from 'node:fs'
import { expect, type Page, test } from './app.ts'

const LONG = 'Sentadilla búlgara con dos mancuernas y salto final'

/** The size of the picture that covers the page, and how many dark pixels the logo's corner has. */
async function shownPicture(page: Page) {
  const picture = page.getByAltText('Imagen de la lámina')
  await expect(picture).toBeVisible()
  return picture.evaluate(async (image: HTMLImageElement) => {
    await image.decode()
    const canvas = new OffscreenCanvas(image.naturalWidth, image.naturalHeight)
    const pen = canvas.getContext('2d')!
    pen.drawImage(image, 0, 0)
    const dark = (x: number, y: number, w: number, h: number) => {
      const { data } = pen.getImageData(x, y, w, h)
      let count = 0
      for (let i = 0; i < data.length; i += 4) if (data[i]! + data[i + 1]! + data[i + 2]! < 150) count++
      return count
    }
    const { width, height } = canvas
    return { size: `${width}×${height}`, logo: dark(0, height - 110, width / 2, 110) }
  })
}

test('the picture is previewed, shown and copied, and an app that contains the page can save it', async ({
  app,
  page,
  context,
}) => {
  await test.step('the picture is previewed, shown in each shape, and copied', async () => {
    await context.grantPermissions(['clipboard-read', 'clipboard-write'])
    await app.newSheet()
    await app.nameField.fill(LONG)
    await app.button('Más opciones').click()
    await app.button(/Descargar imagen PNG/).click()
    const sheet = page.getByRole('dialog', { name: 'Descargar imagen' })
    const preview = sheet.locator('.preview')
    await expect(preview).toContainText('Sentadilla búlgara con dos mancuern…')
    await expect(preview).toContainText('Inicio')
    await expect(sheet.getByRole('group', { name: 'Qué postura' }).getByRole('button')).toHaveText(['Inicio'])

    for (const [shape, size, height] of [
      ['3:4', '1080×1440', 176],
      ['4:3', '1080×810', 99],
      ['1:1', '1080×1080', 132],
    ] as const) {
      await sheet.getByRole('button', { name: shape }).click()
      expect(await preview.boundingBox()).toMatchObject({ width: 132, height })
      await app.button('Descargar PNG').click()
      const picture = await shownPicture(page)
      expect(picture.size).toBe(size)
      expect(picture.logo).toBeGreaterThan(500)
      await app.button('Cerrar').click()
    }
    await sheet.getByRole('switch', { name: 'Cuadrícula' }).click()
    expect(await app.readSetting('velmar-fisico-expo3')).toMatchObject({ ar: '1:1', grid: true, fm: 't' })

    // The name is cut within this emoji, which must not break the picture.
    await page.keyboard.press('Escape')
    await app.nameField.fill(`${'a'.repeat(34)}😀bcdef`)
    await app.button('Más opciones').click()
    await app.button('Copiar imagen').click()
    await app.expectToast('Imagen copiada')
    expect(
      await page.evaluate(async () => {
        const [item] = await navigator.clipboard.read()
        return (await createImageBitmap(await item!.getType('image/png'))).width
      }),
    ).toBe(1080)
    await page.evaluate(() => {
      navigator.clipboard.write = () => Promise.reject(new Error('refused'))
    })
    await app.button('Copiar imagen').click()
    await app.expectToast('No se pudo copiar: usa Descargar')
  })

  await test.step('an app that contains the page saves the picture, or the editor says why it couldn’t', async () => {
    await page.reload()
    await app.newSheet()
    await app.nameField.fill('Plancha: 30 s')
    await app.button('Más opciones').click()
    await app.button(/Descargar imagen PNG/).click()
    const download = async (answer: string) => {
      await page.evaluate(answer => {
        const save = async (name: string, file: Blob) => {
          if (answer !== 'saved') throw Object.assign(new Error(answer), { code: answer })
          document.title = `${name} ${file.type}`
        }
        globalThis.velmarHost = { downloads: async () => (answer === 'none' ? null : { save }) }
      }, answer)
      await app.button('Descargar PNG').click()
      await expect(app.button('Descargar PNG')).not.toHaveAttribute('aria-busy', 'true')
    }
    await download('saved')
    await app.expectToast('Imagen guardada')
    await expect(page).toHaveTitle('Plancha 30 s.png image/png')
    await download('none')
    await app.expectToast('Descargar no está disponible aquí')
    await download('broken')
    await app.expectToast('No se pudo guardar la imagen')
    // The user has declined in that app, so the editor says and shows nothing.
    await download('declined')
    await expect(page.getByAltText('Imagen de la lámina')).toBeHidden()
    // If that app can't be reached, the editor shows the picture, so that the user can save it.
    await download('host_unavailable')
    await expect(page.getByAltText('Imagen de la lámina')).toBeVisible()
  })
})

test('a photo under the figure is fitted, faded and taken away', async ({ app, page }) => {
  await app.newSheet()
  const file = {
    name: 'portero.png',
    mimeType: 'image/png',
    buffer: readFileSync('public/static/icon-512.png'),
  }
  const choose = async (chosen: typeof file) => {
    const opened = page.waitForEvent('filechooser')
    await app.button('Foto de calco').click()
    const chooser = await opened
    // Outside the page, iPhones may ignore the file field.
    expect(await chooser.element().evaluate(field => field.isConnected)).toBe(true)
    await chooser.setFiles(chosen)
  }
  await app.button('Más opciones').click()
  await choose({ ...file, buffer: Buffer.from('no') })
  await app.expectToast('No se pudo leer la imagen')
  await choose(file)
  await app.expectToast('Coloca los puntos encima del cuerpo de la foto')
  const photo = page.locator('#stage-photo')
  await expect(photo).toHaveAttribute('opacity', '0.45')
  const [x, y, width, height] = (await page
    .getByRole('img', { name: 'Dibujo de la lámina' })
    .getAttribute('viewBox'))!
    .split(' ')
    .map(Number) as [number, number, number, number]
  const box = await photo.evaluate((it: SVGImageElement) => {
    const { x, y, width, height } = it.getBBox()
    return { x, y, width, height }
  })
  expect(box.height).toBeCloseTo(height, 0)
  expect([box.x + box.width / 2, box.y]).toEqual([expect.closeTo(x + width / 2, 0), expect.closeTo(y, 0)])
  await page.keyboard.press('Escape')
  await page.getByRole('slider', { name: 'Transparencia de la foto' }).fill('80')
  await expect(photo).toHaveAttribute('opacity', '0.8')

  // A photo from a camera is made smaller: nobody sees the difference under the figure.
  const large = await page.evaluate(() =>
    Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 }).toDataURL('image/jpeg'),
  )
  await app.button('Más opciones').click()
  await choose({ ...file, mimeType: 'image/jpeg', buffer: Buffer.from(large.split(',')[1]!, 'base64') })
  const size = () =>
    photo.evaluate(async it => {
      const image = Object.assign(new Image(), { src: it.getAttribute('href') })
      await image.decode()
      return [image.width, image.height]
    })
  await expect.poll(size).toEqual([1600, 1200])
  await page.keyboard.press('Escape')
  await app.button('Quitar').click()
  await expect(photo).toBeHidden()
  expect((await app.sheet()) as object).not.toHaveProperty('bg')
})

import { button, expect, openClub, type Page, phone, test } from './club-page.ts'

test.use(phone)

/** Draws a shield on a white or a transparent background. */
function drawCrest(page: Page, background: string): Promise<string> {
  return page.evaluate(background => {
    const canvas = document.createElement('canvas')
    canvas.width = canvas.height = 600
    const pen = canvas.getContext('2d')!
    pen.fillStyle = background
    pen.fillRect(0, 0, 600, 600)
    const shield = new Path2D('M100 80 300 40 500 80V320C500 440 400 520 300 560 200 520 100 440 100 320Z')
    pen.fillStyle = '#C8102E'
    pen.fill(shield)
    pen.fillStyle = '#FFFFFF'
    pen.fillRect(220, 200, 160, 160)
    pen.fillStyle = '#0B3F8A'
    pen.fillRect(260, 240, 80, 80)
    return canvas.toDataURL().split(',')[1]!
  }, background)
}

test('a crest loses its background, gives the page its colours, and can have the background back', async ({
  page,
  planner,
}) => {
  await planner.enter(page)
  await openClub(page)
  const upload = async (background: string) => {
    const buffer = Buffer.from(await drawCrest(page, background), 'base64')
    await page
      .locator('.club-data input[type=file]')
      .setInputFiles({ name: 'e.png', mimeType: 'image/png', buffer })
  }
  const crest = page.getByRole('main').getByAltText('Escudo', { exact: true })
  const cornerColour = () =>
    crest.evaluate(async (image: HTMLImageElement) => {
      await image.decode()
      const canvas = document.createElement('canvas')
      const pen = canvas.getContext('2d')!
      pen.drawImage(image, 0, 0)
      return [...pen.getImageData(1, 1, 1, 1).data].join()
    })

  await upload('#FFFFFF')
  const withoutBackground = page.getByRole('radio', { name: 'Sin fondo' })
  await expect(withoutBackground).toBeChecked()
  await expect(button(page, /^Elegir otro color/)).toHaveText(['#C8102E', '#0B3F8A'])
  expect(await cornerColour()).toBe('0,0,0,0')
  const accentColour = () => page.evaluate(() => document.documentElement.style.getPropertyValue('--accent'))
  expect(await accentColour()).toBe('#C8102E')

  await page.getByRole('radio', { name: 'Con fondo' }).click()
  await expect(withoutBackground).not.toBeChecked()
  expect(await cornerColour()).toBe('255,255,255,255')

  // A crest that has no background can get a white one.
  await upload('transparent')
  await expect(withoutBackground).toBeChecked()
  await page.getByRole('radio', { name: 'Con fondo' }).click()
  await expect(withoutBackground).not.toBeChecked()
  expect(await cornerColour()).toBe('255,255,255,255')
  await withoutBackground.click()
  expect(await cornerColour()).toBe('0,0,0,0')
})

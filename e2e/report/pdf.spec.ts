import { answer, button, openItem } from '../editing/editor.ts'
import { card, stock } from '../library/stock.ts'
import { standInForShell } from '../native-shell.ts'
import { expect, test } from '../planner/planner.ts'
import { boardPictures, downloadReport, readReport } from './pdf.ts'

test('a session is printed from the list, also offline, under the name that is typed', async ({
  page,
  context,
  cloud,
  planner,
  consoleErrors,
}) => {
  const [img] = await boardPictures(page, 1)
  const library = await stock(page, cloud, planner.martaTree)
  library.session('s', 'Martes', {}, [
    { type: 'principal', name: 'Blocajes', dur: 20, text: '3–4 series → descanso', img },
    { type: 'calentamiento', name: 'Movilidad', dur: 10, text: 'Muy largo. '.repeat(2000) },
  ])
  await planner.enter(page)
  const open = () => button(card(page, 'Martes'), 'Descargar informe').click()
  const canvases = await page.evaluateHandle(() => {
    const made: HTMLCanvasElement[] = []
    const { createElement } = document
    document.createElement = (name: string) => {
      const element = createElement.call(document, name)
      if (element instanceof HTMLCanvasElement) made.push(element)
      return element
    }
    return made
  })

  await open()
  await expect(page.getByRole('img', { name: 'Página 1' })).toBeVisible()
  // iPhones end pages whose canvases hold too much.
  const sizes = await canvases.evaluate(made => made.map(({ width, height }) => width * height))
  expect(sizes.length).toBeGreaterThan(2)
  expect(Math.max(...sizes)).toBeLessThan(100_000)
  await expect(page.getByText('«Movilidad» no cabe entero en la hoja.')).toBeVisible()
  const download = await downloadReport(page, 'Sesión 1/2: "A"')
  expect(download.suggestedFilename()).toBe('Sesión 1 2 A.pdf')
  const { text, pictures } = await readReport(download)
  expect(text).toMatch(/Martes.*Movilidad.*\[…\].*Blocajes.*3–4 series -> descanso.*Resumen/)
  expect(pictures).toBeGreaterThanOrEqual(1)
  await expect(page.getByText('Informe descargado')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)

  consoleErrors.ignore(/ERR_INTERNET_DISCONNECTED|Could not reach/)
  await context.setOffline(true)
  await open()
  expect((await downloadReport(page, '')).suggestedFilename()).toBe('informe.pdf')
})

test('the page format that is chosen shows in the sample, and in the reports after a restart', async ({
  page,
  cloud,
  planner,
}) => {
  const library = await stock(page, cloud, planner.martaTree)
  library.session('s', 'Martes', {}, [{ type: 'principal', name: 'Blocajes', dur: 20 }])
  await planner.enter(page)
  await openItem(page, 'Martes')
  await button(page, 'Ajustes de la cabecera y del informe').click()
  const sample = page.getByRole('img', { name: 'Hoja 1 del informe de ejemplo' })
  const isWide = () => sample.evaluate((sheet: HTMLImageElement) => sheet.naturalWidth > sheet.naturalHeight)
  expect(await isWide()).toBe(false)
  await button(page, 'Hoja').click()
  await page
    .getByRole('radio', { name: /Horizontal/ })
    .first()
    .click()
  await expect.poll(isWide).toBe(true)

  await page.reload()
  await button(card(page, 'Martes'), 'Descargar informe').click()
  const { width, height } = (await page.getByRole('img', { name: 'Página 1' }).boundingBox())!
  expect(width).toBeGreaterThan(height)
  await answer(page, 'Volver')
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('cancelling the share of a report shows no message, and a share that fails shows an error', async ({
  page,
  cloud,
  planner,
}) => {
  await standInForShell(page)
  const library = await stock(page, cloud, planner.martaTree)
  library.session('s', 'Martes', {}, [{ type: 'principal', name: 'Blocajes', dur: 20 }])
  await planner.enter(page)
  await button(card(page, 'Martes'), 'Descargar informe').click()
  const share = async (refusal: string) => {
    await page.evaluate(refusal => Object.assign(shell.refusals, { 'Galeria compartir': refusal }), refusal)
    await answer(page, 'Descargar PDF')
    await answer(page, 'Descargar')
  }

  await share('Share canceled')
  await expect.poll(() => page.evaluate(() => shell.calls)).toContain('Galeria compartir')
  await expect(button(page, 'Descargar PDF')).toBeEnabled()
  await expect(page.getByText(/Informe descargado|No se pudo/)).toHaveCount(0)
  await share('No space left')
  await expect(page.getByText('No se pudo descargar el informe.')).toBeVisible()
})

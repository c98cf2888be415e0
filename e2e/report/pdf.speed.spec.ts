import { button } from '../editing/editor.ts'
import { card, stock } from '../library/stock.ts'
import { test } from '../planner/planner.ts'
import { expectUnder } from '../speed.ts'
import { boardPictures, downloadReport, readReport } from './pdf.ts'

test('a report with 30 pictures is quickly shown and not too large', async ({ page, cloud, planner }) => {
  const pictures = await boardPictures(page, 30)
  const text = 'El portero bloca el balón y lo devuelve con la mano.\n'.repeat(6)
  const blocks = Array.from({ length: 15 }, (_, i) => ({
    type: 'principal',
    name: `Ejercicio ${i + 1}`,
    dur: 6,
    text,
    img: pictures[2 * i],
    ph: [{ id: 'p', img: pictures[2 * i + 1], text, dmode: 'steps' }],
  }))
  const library = await stock(page, cloud, planner.martaTree)
  library.session('s', 'Larga', {}, blocks)
  await planner.enter(page)

  const start = Date.now()
  await button(card(page, 'Larga'), 'Descargar informe').click()
  await page.getByRole('img', { name: 'Página 1', exact: true }).waitFor()
  // Such a report should be built within 4 s, and shown within 5 s more. Both are measured together here: if they take less
  // than 4 s, neither is too slow.
  expectUnder('reading, building and showing it', Date.now() - start, 4000)
  const report = await readReport(await downloadReport(page))
  test.expect(report.pictures).toBeGreaterThanOrEqual(30)
  expectUnder('its file', report.bytes / 1e6, 8, 'MB')
})

import { getDocument } from 'pdfjs-dist/legacy/build/pdf.mjs'
import { expect, test } from 'vitest'
import { type Block, newBlock } from '../../core/blocks/block.ts'
import { normalizeReportOptions } from '../../core/profile/report-options.ts'
import { reportPalette } from './palette.ts'
import { latin1Only } from './printable.ts'
import { SHEETS } from './report.ts'
import { defaultReportName, type ReportInput } from './report-input.ts'
import { writeReport } from './write-report.ts'

const MM = 25.4 / 72
/** The head of a JPEG of one pixel: jsPDF reads no further. */
const d = `data:image/jpeg;base64,${Buffer.from('ffd8ffe000104a46494600010100000100010000ffc0000b080001000101011100ffd9', 'hex').toString('base64')}`
const pictures = new Map([['board', { d, w: 1000, h: 640 }]])

const block = (fields: Partial<Block> = {}): Block => ({
  ...newBlock('calentamiento', 10),
  name: 'Uno',
  text: 'Hola.',
  dmode: 'text',
  gk: 0,
  aux: 0,
  ...fields,
})
const phase = (text: string) => ({ id: text, img: 'board', text, dmode: 'steps' as const })
const complex = (...texts: string[]) =>
  block({ name: 'Circuito', cx: true, img: 'board', ph: texts.map(phase) })
const sentences = (count: number) =>
  Array.from({ length: count }, (_, i) => `El portero bloca el balón número ${i + 1} y lo devuelve.`).join(
    '\n',
  )

interface PrintedText {
  text: string
  page: number
  x: number
  y: number
  right: number
  sheet: (typeof SHEETS)['v' | 'h']
}

/** Writes a report and reads back every text with where it begins and ends, in millimetres from the top left. */
async function printed(input: ReportInput, chosen: object = {}) {
  const options = normalizeReportOptions(chosen)
  const logo = { d, w: 400, h: 96 }
  const report = writeReport(input, {
    options,
    palette: reportPalette(options.style, undefined),
    pictures,
    logo,
  })
  const pdf = await getDocument({ data: await report.file.arrayBuffer(), verbosity: 0 }).promise
  const texts: PrintedText[] = []
  for (const [i, orientation] of report.layout.pages.entries()) {
    const sheet = SHEETS[orientation]
    for (const item of (await (await pdf.getPage(i + 1)).getTextContent()).items) {
      if (!('str' in item) || !item.str.trim() || item.str.startsWith('Página')) continue
      const [x, y] = [item.transform[4] * MM, sheet.height - item.transform[5] * MM]
      texts.push({ text: item.str, page: i + 1, x, y, right: x + item.width * MM, sheet })
    }
  }
  const place = (start: string) => {
    const { page, x, y } = texts.find(({ text }) => text.startsWith(start))!
    return [page, Number(x.toFixed(1)), Number(y.toFixed(1))]
  }
  return { ...report, texts, place, words: texts.map(({ text }) => text).join(' ') }
}

test('header, bar, exercise and summary stand in their places', async () => {
  const input = {
    blocks: [block()],
    team: 'Juvenil A',
    title: 'Sesión 1',
    date: '2024-03-05',
    ses: '2023-24',
  }
  const { place, layout } = await printed(input, { hd: { crest: false } })
  const places = {
    'Informe de entrenamiento': [14, 22],
    'Juvenil A': [14, 29],
    'Sesión 1': [14, 35],
    'Temporada 2023-24': [14, 41],
    'Fecha: 05/03/2024': [14, 47],
    Calentamiento: [17, 65.3],
    Uno: [19, 77.2],
    '10 min': [15, 84.1],
    'Hola.': [14, 94.5],
    'Resumen del entrenamiento': [17, 114.9],
  }
  for (const [text, point] of Object.entries(places)) expect(place(text), text).toEqual([1, ...point])
  expect(layout.ex).toEqual({ p: 1, y0: 57, y1: expect.closeTo(104.6) })
})

test.each([
  ['no exercises', [], {}, 'v'],
  ['a complex exercise first', [complex('a'), block()], {}, 'hv'],
  ['a complex exercise last', [block(), complex('a')], {}, 'vhv'],
  ['a complex exercise without phases yet', [block({ cx: true })], {}, 'v'],
  [
    'a complex exercise that was made a physical one',
    [{ ...complex('a'), type: 'fisico' as const }, block()],
    { cxh: true },
    'v',
  ],
  ['everything in landscape for a complex exercise', [block(), complex('a'), block()], { cxh: true }, 'hhhh'],
  ['pairs of exercises', [block(), block(), block()], { orient: 'h' }, 'hhh'],
  ['pairs, but no summary', [block(), block()], { orient: 'h', sm: { on: false } }, 'h'],
  ['pairs, but no minutes to sum up', [block({ dur: 0 }), block({ dur: 0 })], { orient: 'h' }, 'h'],
  ['an exercise that shrinks to stay under the header', [block({ text: sentences(46) })], {}, 'vv'],
  ['an exercise that would be cut under the header', [block({ text: sentences(60) })], {}, 'vvv'],
  [
    'a pair that would be cut under the header',
    [block({ text: sentences(20) }), block()],
    { orient: 'h', font: 'x' },
    'hhh',
  ],
  ['a complex exercise that would be cut under the header', [complex(sentences(16), 'a', 'b')], {}, 'hhv'],
  ['an exercise that ends in blank lines', [block({ text: `Hola.${'\n'.repeat(80)}` })], {}, 'v'],
])('upright (v) and landscape (h) pages of a report with %s: $3', async (_, blocks, options, pages) => {
  expect((await printed({ blocks }, options)).layout.pages.join('')).toBe(pages)
})

test('in landscape two parts have a bar each, their exercises begin level and are numbered by part', async () => {
  const blocks = [
    block({ name: '' }),
    block({ name: 'Dos' }),
    block({ name: '' }),
    block({ type: 'calma', name: 'Fin' }),
  ]
  const { place } = await printed({ blocks }, { orient: 'h' })
  expect(place('Ejercicio 3')).toEqual([2, 19, 32.2])
  expect(place('Fin')).toEqual([2, 158.5, 32.2])
  expect(place('Vuelta a la calma')).toEqual([2, 156.5, 20.3])
})

test.each([
  [true, 'Fase 2 · pasos 4-6'],
  [undefined, 'Fase 2 · pasos 1-3'],
] as const)('with steps numbered across phases (%s), the second phase is "%s"', async (cor, heading) => {
  const { words } = await printed({ blocks: [{ ...complex('a\nb\n\nc', 'd\ne\nf', 'g'), cor }] })
  expect(words).toContain(heading)
})

test('materials are listed under a single small picture; without one, beside the repetitions', async () => {
  const fields = {
    vars: 'Tres series',
    mats: [
      { name: 'Conos', e: '', n: 4 },
      { name: 'Picas', e: '' },
    ],
  }
  const blocks = [
    block({ ...fields, img: 'board' }),
    block({ ...fields, mats: [{ name: 'Conos', e: '', n: 6 }] }),
  ]
  const { place, texts } = await printed({ blocks })
  expect(place('4 x Conos')[1]).toBe(17)
  expect(place('6 x Conos')[1]).toBe(165)
  // The summary lists each material once, with the largest number that an exercise needs.
  expect(texts.slice(-3, -1).map(({ text }) => text)).toEqual(['6 x Conos', '1 x Picas'])
})

test.each([{}, { font: 'x', img: 'l' }, { font: 'x', img: 'm', orient: 'h', bar: 'tag' }])(
  'with the options %j, no text runs off the sheet, and shortened texts are marked',
  async options => {
    const long = 'Circuito de blocajes con desplazamiento lateral y caída '.repeat(4)
    const mats = Array.from({ length: 12 }, (_, i) => ({ name: `Material de entrenamiento ${i}`, e: '' }))
    const full = {
      cats: ['Bajo palos', 'Juego aéreo', 'Uno contra uno'],
      gk: 3,
      aux: 2,
      mats,
      vars: 'Tres series',
    }
    const blocks = [
      block({ ...full, type: 'fisico', ser: 3, rep: 10, name: long, img: 'board', text: 'x'.repeat(300) }),
      block({ ...full, name: 'Largo', img: 'board', text: sentences(120) }),
      { ...complex(sentences(40), 'a'), ...full },
    ]
    const input = {
      blocks,
      team: long,
      date: '2026-03-05',
      time: '18:00–19:30',
      camp: 'Campo de hierba artificial',
    }
    const { texts, cut, words } = await printed(input, options)
    for (const { text, right, y, sheet } of texts) {
      expect(right, text).toBeLessThan(sheet.width - 12.5)
      expect(y, text).toBeLessThanOrEqual(sheet.bottom)
    }
    expect(cut.slice(-2)).toEqual(['Largo', 'Circuito'])
    expect(texts.filter(({ text }) => text === '[…]').length).toBeGreaterThanOrEqual(2)
    expect(words).toMatch(/Hora: 18:00–19:30.*Circuito de blocajes[^|]*…/)
    for (const shown of [/Tres series/g, /Porteros: 3/g]) expect(words.match(shown)).toHaveLength(2)
  },
)

test('a text that has to be shortened leaves the column beside it complete', async () => {
  const mats = Array.from({ length: 40 }, (_, i) => ({ name: `Pica ${i}`, e: '' }))
  const blocks = [block({ img: 'board', mats, text: sentences(50), vars: sentences(50) })]
  const { words, cut } = await printed({ blocks }, { img: 's', sm: { on: false } })
  expect(cut).toEqual(['Uno'])
  expect(words).toContain('1 x Pica 39')
})

test('the page of a complex exercise is scaled down before its texts are shortened', async () => {
  const { cut, words } = await printed({ blocks: [block(), complex(sentences(12), 'a', 'b')] })
  expect(cut).toEqual([])
  expect(words).toContain('número 12')
})

test.each([
  ['3–4 series “así”… ñ º · €', '3–4 series “así”… ñ º · €'],
  ['a\u0301 \u2212 5\u202fm\tya', 'á - 5 m ya'],
  ['A → B ≥ 2 ← ≤', 'A -> B >= 2 <- <='],
  ['Łukasz Čech 🧤\u0007\r', 'Lukasz Cech '],
  ['5′ 30″ al ﬁn, ﬂojo', `5' 30" al fin, flojo`],
  ['● Uno ≠ dos … 1⅓ ½ 10⁶ H₂O ①', '• Uno =/= dos … 1 1/3 ½ 10 6 H2O 1'],
])('%j prints as %j', (text, expected) => {
  expect(latin1Only(text)).toBe(expected)
})

test.each([
  ['', 'Entrenamiento 05-03-2024'],
  ['Sesión 1/2: "A"', 'Sesión 1 2 A 05-03-2024'],
])('the session %j proposes the file name %j', (name, expected) => {
  expect(defaultReportName('tr', name, '2024-03-05')).toBe(expected)
})

import { expect, test } from 'vitest'
import { blank, type FigureSheet, sample } from '../engine/sheet.ts'
import { exportSvg, type FigureExportSettings, fileName } from './export-card.ts'

const SETTINGS: FigureExportSettings = {
  fr: 'ini',
  ar: '1:1',
  bg: 'w',
  floor: true,
  grid: false,
  dots: false,
}
const picture = (sheet: FigureSheet, settings: Partial<FigureExportSettings> = {}, size = 1080) =>
  exportSvg(sheet, { ...SETTINGS, ...settings }, size)
const named = (nombre: string) => picture({ ...blank(), nombre }).svg.text

test('the picture has the chosen shape', () => {
  const sizes = (['1:1', '3:4', '4:3'] as const).map(ar => {
    const { W, H } = picture(blank(), { ar })
    return `${W}×${H}`
  })
  expect(sizes).toEqual(['1080×1080', '1080×1440', '1080×810'])
})

test('the header says which poses are shown, and a long name is cut to leave room for that', () => {
  const { fin } = sample().frames
  const cases: [Partial<FigureExportSettings>, FigureSheet['frames']['fin'], string][] = [
    [{ fr: 'both' }, null, '>Inicio<'],
    [{ fr: 'fin' }, fin, '>Final<'],
    [{ fr: 'both' }, fin, '>Inicio → Final<'],
    [{ fr: 'sup' }, fin, '>Inicio → Final<'],
  ]
  for (const [settings, end, label] of cases) {
    const sheet = sample()
    sheet.frames.fin = end
    expect(picture(sheet, settings).svg.text).toContain(label)
  }
  expect(named('')).toContain('>Lámina<')
  expect(named('Sentadilla búlgara con dos mancuernas y salto final')).toContain(
    '>Sentadilla búlgara con dos mancuern…<',
  )
})

test('no name breaks the document', () => {
  const names = [`${'a'.repeat(34)}😀bcdef`, 'a\u0000b', '</text><script>', '\ud83d']
  for (const name of names) {
    const text = named(name)
    expect(() => encodeURIComponent(text)).not.toThrow()
    expect(text).not.toContain('<script')
    expect(text).not.toContain('\u0000')
  }
})

test('the picture needs nothing from the page', () => {
  const text = picture(sample(), { fr: 'sup', grid: true, dots: true }).svg.text
  expect(text).not.toMatch(/var\(|href="(?!#)|currentColor/)
})

test('figures side by side stand on one floor, also when one of them jumps', () => {
  const sheet = sample()
  sheet.arrows = []
  for (const point of Object.values(sheet.frames.fin!)) point[1] -= 60
  const text = picture(sheet, { fr: 'both' }).svg.text
  const boxes = [...text.matchAll(/<svg x="[^"]+" y="([^"]+)" [^>]+ viewBox="\S+ (\S+) [^"]+" overflow/g)]
  // In the units of each pose, the floor is at y = 270.
  const floors = boxes.map(([, top, y]) => Number(top) + 270 - Number(y))
  expect(floors).toHaveLength(2)
  expect(floors[0]).toBeCloseTo(floors[1]!, 1)
  expect(Number(/<line x1="0" y1="([^"]+)"/.exec(text)![1])).toBeCloseTo(floors[0]!, 0)
})

test('a single pose leaves room for the trail that leads away from it', () => {
  const sheet = { ...sample(), trails: ['manoD' as const] }
  for (const point of Object.values(sheet.frames.fin!)) point[0] += 300
  const [, x, width] = / viewBox="(\S+) \S+ (\S+) \S+" overflow/.exec(picture(sheet).svg.text)!
  expect(Number(x) + Number(width)).toBeGreaterThan(sheet.frames.fin!.manoD![0])
})

test("the planner's picture has no header, brand or panel around it", () => {
  const text = picture(sample(), { plain: true }).svg.text
  expect(text).not.toMatch(/Inicio|velmar|clip/)
})

test('the file is named after the sheet, as far as files allow', () => {
  const cases = {
    'Sentadilla búlgara 2.0': 'Sentadilla búlgara 2.0',
    ' a/b:c? ': 'abc',
    '¡¿?!': 'lámina',
    '': 'lámina',
  }
  for (const [name, file] of Object.entries(cases)) expect(fileName(name)).toBe(`${file}.png`)
})

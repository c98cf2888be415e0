import { expect, test } from 'vitest'
import { getReportOptions, normalizeReportOptions } from './report-options.ts'

test('report options are complete whatever is stored', () => {
  const options = normalizeReportOptions({
    style: 'x',
    font: 'g',
    cxh: 'true',
    hd: { crest: false, foo: false },
  })
  expect(options).toMatchObject({ style: 'auto', font: 'g', cxh: false })
  expect(options.hd).toEqual({
    ...{ crest: false, team: true, title: true, season: true },
    ...{ date: true, time: true, camp: true, total: true },
  })
  expect(options.ex).toEqual({ cats: true, min: true, part: true, setup: false, vars: true, mats: true })
  expect(normalizeReportOptions(null)).toEqual(getReportOptions())
})

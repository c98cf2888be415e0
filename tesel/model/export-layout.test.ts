import { expect, test } from 'vitest'
import { exportLayout } from './export-layout.ts'
import type { ExportOptions } from './types.ts'

/** Width, height and the legend's place, for a picture of the pitch's view "area". */
function size(options: ExportOptions, entries = 0) {
  const { width, height, legend } = exportLayout(
    options,
    Math.round(((options.width ?? 2800) * 33) / 52),
    entries,
  )
  return [width, height, legend]
}

const planner = { clean: true, foto: true, width: 1600 }

test.each<[string, ExportOptions, number, number, number, string]>([
  ['with header', { header: true }, 5, 2968, 2376, 'bl'],
  ['without header', {}, 5, 2968, 2166, 'bl'],
  ['without footer', { foot: false, width: 800 }, 0, 848, 556, 'bl'],
  ['with the legend in a corner', { width: 800, header: true, legPos: 'tr' }, 5, 848, 679, 'tr'],
  ['with the legend below', { width: 800, header: true, legPos: 'below' }, 5, 848, 769, 'below'],
  ['with eleven entries below, in three rows', { width: 800, legPos: 'below' }, 11, 848, 619 + 130, 'below'],
  ['for the planner', planner, 5, 1600, 1015, 'bl'],
  ['for the planner, with header', { ...planner, header: true }, 5, 1600, 1135, 'bl'],
  [
    'for the planner, with the legend below',
    { ...planner, width: 800, header: true, legPos: 'below' },
    5,
    800,
    658,
    'below',
  ],
  [
    'as a thumbnail, which has neither a header nor a legend below',
    { clean: true, width: 420, header: true, legPos: 'below' },
    5,
    420,
    267,
    'bl',
  ],
])('lays out a picture %s', (_, options, entries, width, height, legend) => {
  expect(size(options, entries)).toEqual([width, height, legend])
})

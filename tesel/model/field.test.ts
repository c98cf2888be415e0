import { expect, test } from 'vitest'
import { THEMES } from './catalog.ts'
import { renderBannerStripSvg, renderFieldSvg, renderGridSvg } from './field.ts'

const field = (view: string) => String(renderFieldSvg(view, THEMES.dark))

test('in every view, the stripes of the grass line up with the goal line and end inside the view', () => {
  const bands = (view: string) =>
    [...field(view).matchAll(/y="([-\d.]+)" width="[\d.]+" height="([\d.]+)" fill="#2D573B"/g)].map(
      ([, y, height]) => [Number(y), Number(y) + Number(height)],
    )
  expect(bands('area')).toEqual([
    [-4, 0],
    [4, 8],
    [12, 16],
    [20, 24],
  ])
  expect(['medio', 'tres', 'libre'].map(view => bands(view).length)).toEqual([8, 11, 6])
  expect(bands('tres').at(-1)).toEqual([76, 79.5])
})

test('only views of a pitch show the goal and the advertising boards behind it', () => {
  expect(field('area').match(/ 0V-2/g)).toHaveLength(12) // eleven net lines and one post
  expect(field('libre')).not.toContain('V-2')
  expect(
    ['area', 'libre', 'completo', 'constructor'].map(view => String(renderBannerStripSvg(view)) !== ''),
  ).toEqual([true, false, false, false])
  expect(field('constructor')).toBe(field('area'))
})

test('the dots of the grid are scaled with the view, and each grid has an id of its own', () => {
  expect(String(renderGridSvg('area', 0))).toBe('')
  expect(String(renderGridSvg('tres', 5))).toContain('r="0.2"')
  expect(String(renderGridSvg('area', 1, undefined, true, 'x'))).toContain('id="gp1areax"')
  expect(String(renderGridSvg('area', 2))).not.toBe(String(renderGridSvg('area', 2)))
})

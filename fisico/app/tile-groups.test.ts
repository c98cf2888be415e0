import { expect, test } from 'vitest'
import { foldText } from '../../common/text.ts'
import { preset } from '../engine/presets.ts'
import { blank } from '../engine/sheet.ts'
import { foundTiles, groupsFor, posture } from './tile-groups.ts'

test.each([
  ['banco', ['Banco']],
  ['cono', ['Cono', 'Conos']],
  ['cajon', ['Cajón']],
  ['SENTADILLA', ['Sentadilla']],
  ['natación', []],
])('searching for "%s" finds %j', (text, names) => {
  expect(foundTiles(foldText(text), blank(), null).map(({ name }) => name)).toEqual(names)
})

test('a tile is marked while its material waits to be placed, or its scene is on the sheet', () => {
  const sheet = { ...blank(), items: [{ id: 'a', t: 'e_rack', x: 0, y: 270, esc: true }] }
  const on = (tab: 'material' | 'escenas') =>
    groupsFor(tab, sheet, 'cono').flatMap(({ tiles }) =>
      tiles.filter(tile => tile.on).map(({ name }) => name),
    )
  expect([on('material'), on('escenas')]).toEqual([['Cono'], ['Rack']])
})

test('a posture looks to the same side as the figure on the sheet', () => {
  const [x, y] = preset('sentadilla', 'lado').manoD
  expect(posture('sentadilla', { vista: 'lado', dir: -1 }).manoD).toEqual([400 - x, y])
})

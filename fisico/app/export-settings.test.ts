import { expect, test } from 'vitest'
import { exportSettings } from './export-settings.ts'

test('missing and invalid settings are replaced by usable ones', () => {
  const usual = { fr: 'ini', ar: '1:1', bg: 'w', floor: true, grid: false, dots: false }
  expect(exportSettings({})).toEqual(usual)
  expect(exportSettings({ fr: 'sup', ar: '3:4', bg: 'e', floor: false, grid: true })).toEqual({
    ...usual,
    fr: 'sup',
    ar: '3:4',
    bg: 'e',
    floor: false,
    grid: true,
  })
  expect(exportSettings({ fr: 7, ar: '0:0', bg: 'x', dots: 'si' })).toEqual({ ...usual, bg: 't' })
})

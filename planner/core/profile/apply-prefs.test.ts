import { expect, test } from 'vitest'
import { getExerciseStore } from '../exercises/exercise-store.ts'
import { getSessionStore, restoreSort } from '../sessions/session-store.ts'
import { applyProfilePrefs } from './apply-prefs.ts'
import { getReportOptions } from './report-options.ts'

test('lists, order and reports follow the profile; what no list offers is left alone', () => {
  restoreSort({ ex: { k: 'dur', d: 'desc' } })
  applyProfilePrefs({
    prefs: {
      trv: 'grid',
      exv: 'list',
      str: { k: 'count', d: 'desc' },
      sex: { k: 'count', d: 'asc' },
      inf: { style: 'sobrio' },
    },
  })
  expect(getSessionStore()).toMatchObject({ trv: 'grid', sort: { tr: { k: 'count', d: 'desc' } } })
  expect(getExerciseStore()).toMatchObject({ xv: 'list', sort: { ex: { k: 'dur', d: 'desc' } } })
  expect(getReportOptions().style).toBe('sobrio')
  applyProfilePrefs({})
  expect(getSessionStore()).toMatchObject({ trv: 'grid', sort: { tr: { k: 'count' } } })
  expect(getReportOptions().style).toBe('auto')
})

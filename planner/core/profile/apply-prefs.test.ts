import { expect, test } from 'vitest'
import { getExerciseStore } from '../exercises/exercise-store.ts'
import { getSessionStore } from '../sessions/session-store.ts'
import { applyProfilePrefs, preferredSort } from './apply-prefs.ts'
import { getReportOptions } from './report-options.ts'

test("the lists' views and the report's style come from the profile's preferences", () => {
  applyProfilePrefs({ prefs: { trv: 'grid', exv: 'list', inf: { style: 'sobrio' } } })
  expect([getSessionStore().trv, getExerciseStore().xv, getReportOptions().style]).toEqual([
    'grid',
    'list',
    'sobrio',
  ])
  applyProfilePrefs({})
  expect([getSessionStore().trv, getReportOptions().style]).toEqual(['grid', 'auto'])
})

test('the sort order chosen in the settings replaces the last one, unless the list does not offer it', () => {
  const prefs = { str: { k: 'count', d: 'desc' }, sex: { k: 'count', d: 'asc' } } as const
  const stored = { tr: { k: 'name' }, ex: { k: 'dur', d: 'desc' }, fv: { k: 'mod' } }
  const sort = { tr: { k: 'count', d: 'desc' }, ex: { k: 'dur', d: 'desc' }, fv: { k: 'mod' } }
  expect(preferredSort({ prefs }, stored)).toMatchObject(sort)
})

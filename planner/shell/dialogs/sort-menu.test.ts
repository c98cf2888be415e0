import { expect, test } from 'vitest'
import { pressSortKey } from './sort-menu.tsx'

test.each([
  ['date', ['date desc', 'date asc', 'manual asc', 'date desc']],
  ['name', ['name asc', 'name desc', 'manual asc', 'name asc']],
])('repeated presses on "%s" sort by it, then the other way round, then by hand', (key, steps) => {
  let sort = pressSortKey({ k: 'team', d: 'desc' }, key)
  for (const step of steps) {
    expect(`${sort.k} ${sort.d}`).toBe(step)
    sort = pressSortKey(sort, key)
  }
})

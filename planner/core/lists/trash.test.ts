import { expect, test } from 'vitest'
import { splitExpiredTrash, splitTrash } from './trash.ts'

test('the trash keeps an item for thirty days to the millisecond', () => {
  const now = Date.parse('2026-03-31T12:00:00Z')
  const kept = { delAt: Date.parse('2026-03-01T12:00:00Z') }
  const old = { delAt: kept.delAt - 1 }
  const live = {}
  expect(splitTrash([kept, live])).toEqual({ live: [live], trash: [kept] })
  expect(splitExpiredTrash([kept, old, live], now)).toEqual({ keep: [kept, live], old: [old] })
})

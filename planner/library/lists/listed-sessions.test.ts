import { expect, test } from 'vitest'
import type { FolderTree } from '../../core/folders/folder-tree.ts'
import { normalizeSessionSummary } from '../../core/sessions/session-summary.ts'
import { relativeTime } from '../cards/relative-time.ts'
import { inListOrder, sectionsByAge, sessionLister } from './listed-sessions.ts'
import { otherFigures, partsLabel } from './session-figures.ts'

/** A Thursday. */
const TODAY = '2026-03-05'

const TREE: FolderTree = {
  fd: {
    tr: [
      { id: 'team', name: 'Cadete', auto: 'team', team: 'Cadete' },
      { id: 'own', name: 'Amistosos', parent: 'team' },
    ],
    ex: [],
  },
  fm: new Map([['tr:filed', 'own']]),
}

function session(id: string, fields: object = {}) {
  return { ...normalizeSessionSummary(fields), id }
}

/** `places` are the days of sessions in the calendar, each written as "session date team". */
function lister(places: string[], tree = TREE) {
  const read = places.map(id => {
    const [tid = '', date = '', team = ''] = id.split(' ')
    return { id, tid, date, team }
  })
  return sessionLister(read, tree, TODAY)
}

test.each([
  ['the next day to come', ['a 2026-04-01 A', 'a 2026-03-09 A', 'a 2026-03-04 A'], 'A', '2026-03-09'],
  ['today before later days', ['a 2026-03-06 A', 'a 2026-03-05 B'], '2 equipos', '2026-03-05'],
  ['the last day when all are past', ['a 2026-02-01', 'a 2026-01-01 A'], 'A', '2026-02-01'],
  ['nothing of another session, or of a calendar entry without a date', ['b 2026-03-05 A', 'a  A'], '', ''],
])('a session shows %s', (_, places, team, date) => {
  expect(lister(places)(session('a', { team: 'Old', date: '2020-01-01' }))).toMatchObject({ team, date })
})

test("a session that isn't in the calendar shows its folder's team, and is hidden with it", () => {
  expect(lister([])(session('filed'))).toMatchObject({ team: 'Cadete', date: '', isHidden: false })
  expect(lister([], { ...TREE, hidden: new Set(['cadete']) })(session('filed')).isHidden).toBe(true)
})

test('a session without minutes shows the parts that have exercises', () => {
  const summary = { count: 2, total: 0, types: { principal: 2 }, tmin: { principal: 0 } }
  expect(partsLabel(lister([])(session('a', summary)))).toBe('Parte principal')
})

test('sessions are found by name, tag, team, categories and date, whatever the capitals and accents', () => {
  const listed = lister(['a 2026-03-05 Alevín', 'a 2026-04-07 Alevín'])
  expect(listed(session('a', { tag: 'Lluvia', cats: ['Juego aéreo'] })).text).toBe(
    'entrenamiento lluvia alevin juego aereo 05/03/2026 2026-03-05',
  )
})

test.each([
  ['manual', 'asc', ['placed', 'new', 'first', 'second']],
  ['team', 'asc', ['second', 'placed', 'first', 'new']],
  ['date', 'desc', ['placed', 'second', 'first', 'new']],
] as const)('sorting by %s, %s gives the order %j', (k, d, ids) => {
  const sessions = [
    session('first', { mo: 0, savedAt: 4 }),
    session('second', { mo: 1, savedAt: 3 }),
    session('new', { savedAt: 2 }),
    session('placed', { savedAt: 1 }),
  ].map(lister(['placed 2026-03-09 B', 'second 2026-03-06 A']))
  expect(inListOrder({ k, d }, sessions).map(({ id }) => id)).toEqual(ids)
})

test.each([
  [TODAY, { Hoy: 1, 'Esta semana': 2, Anteriores: 2 }],
  ['2026-03-02', { Hoy: 3, Anteriores: 2 }],
])('sessions are in the right sections on %s: %j', (today, counts) => {
  const times = ['2026-03-05T00:00', '2026-03-04T23:59', '2026-03-02T00:00', '2026-03-01T23:59', 0]
  const sections = sectionsByAge(
    times.map(time => ({ savedAt: new Date(time).getTime() })),
    today,
  )
  expect([...sections].map(([label, { length }]) => [label, length])).toEqual(Object.entries(counts))
})

test.each([
  [-5, 'ahora'],
  [59, 'hace 59 min'],
  [90, 'hace 1 h'],
  [47 * 60, 'ayer'],
  [48 * 60, 'hace 2 días'],
  [7 * 24 * 60, '26/02/2026'],
])('saved %i minutes ago: "%s"', (minutes, text) => {
  const now = new Date(`${TODAY}T12:00`).getTime()
  expect(relativeTime(now - minutes * 60_000, now)).toBe(text)
})

test.each([
  [
    { tmin: { calma: 5, fisico: 10 }, total: 15, mats: 2 },
    'Preparación física 10 min, Vuelta a la calma 5 min',
    '15 min · 2 M',
  ],
  [{ types: { principal: 2 }, gk: 3 }, 'Parte principal', '3 P'],
  [{}, 'Sin ejercicios', ''],
])('a session with %j shows "%s" and "%s"', (fields, parts, others) => {
  expect([partsLabel(session('a', fields)), otherFigures(session('a', fields))]).toEqual([parts, others])
})

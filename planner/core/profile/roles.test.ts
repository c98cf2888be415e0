import { expect, test } from 'vitest'
import {
  countViewers,
  firstLetters,
  hasClubRights,
  isAdmin,
  isEditor,
  isViewer,
  profileInitials,
  roleOf,
  viewableProfiles,
} from './roles.ts'

test.each([
  // profile, role, administers, changes the club, only reads, writes
  [{ admin: true, role: 'viewer' }, 'admin', true, true, false, true],
  [{ admin: false, role: 'admin' }, 'coach', false, false, false, true],
  [{ admin: false, role: 'coach', power: true }, 'coach', false, true, false, true],
  [{ admin: false, role: 'viewer', power: true }, 'viewer', false, false, true, false],
  [undefined, 'coach', false, false, false, false],
] as const)('%j is %s', (profile, ...expected) => {
  const rights = [isAdmin, hasClubRights, isViewer, isEditor].map(may => may(profile))
  expect([roleOf(profile), ...rights]).toEqual(expected)
})

test('a guest may see the profiles listed in `views` that still exist; an administrator never counts as a guest', () => {
  const profiles = [{ id: 'a' }, { id: 'b' }, { id: 'c' }]
  expect(viewableProfiles({ views: ['c', 'gone', 'a'] }, profiles)).toEqual(['c', 'a'])
  expect(viewableProfiles({}, profiles)).toEqual([])
  expect(
    countViewers([
      { admin: false, role: 'viewer' },
      { admin: true, role: 'viewer' },
    ]),
  ).toBe(1)
})

test.each([
  ['Marta Ruiz Soler', 'MR', 'MA'],
  [' álex  ', 'ÁL', 'ÁL'],
  ['j', 'J', 'J'],
  ['  ', '?', '?'],
  ['🧤 Iker', '🧤I', '🧤'],
])('the initials of %j are %s, its first letters %s', (name, initials, first) => {
  expect([profileInitials(name), firstLetters(name)]).toEqual([initials, first])
})

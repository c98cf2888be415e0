import { expect, test } from 'vitest'
import { mayOpen } from './settings-home.tsx'

const ADMIN = { id: 'a', name: 'Marta', admin: true }
const COACH = { id: 'c', name: 'Luis', admin: false, role: 'coach' } as const
const GUEST = { id: 'g', name: 'Ana', admin: false, role: 'viewer' } as const

test.each([
  ['settings', ADMIN, COACH, GUEST],
  ['setme', ADMIN, COACH, GUEST],
  ['setaj', ADMIN, COACH, GUEST],
  ['sethelp', ADMIN, COACH, GUEST],
  ['setclub', ADMIN, COACH],
  ['setteams', ADMIN, COACH],
  ['setbackup', ADMIN, COACH],
  ['settrash', ADMIN, COACH],
  ['setusers', ADMIN],
] as const)('the page "%s" opens for the listed people only', (view, ...people) => {
  expect([ADMIN, COACH, GUEST].filter(person => mayOpen(view, person))).toEqual(people)
})

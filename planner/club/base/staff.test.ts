import { expect, test } from 'vitest'
import { initialsOf, isCustomRole } from './staff.ts'

test.each([
  ['Ana María López', 'AL'],
  [' óscar ', 'Ó'],
  ['  ', '?'],
])('"%s" has the initials %s', (name, initials) => expect(initialsOf(name)).toBe(initials))

test.each([
  [{ r: 'Delegado' }, false],
  [{ r: 'Utillero' }, true],
  [{ r: '' }, false],
  [{ r: '', ro: true }, true],
])('%j is a role of one’s own: %s', (member, isCustom) => expect(isCustomRole(member)).toBe(isCustom))

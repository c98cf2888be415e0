import { expect, test } from 'vitest'
import { initialsOf, isCustomRole, mailLink, phoneLink } from './staff.ts'

test.each([
  ['Ana María López', 'AL'],
  [' óscar ', 'Ó'],
  ['  ', '?'],
])('"%s" has the initials %s', (name, initials) => expect(initialsOf(name)).toBe(initials))

test.each([
  [{ r: 'Delegado' }, false],
  [{ r: 'Utillero' }, true],
  [{ r: '' }, false],
])('%j has a role that was typed: %s', (member, isCustom) => expect(isCustomRole(member)).toBe(isCustom))

test('links carry the number or the address and nothing else', () => {
  expect(phoneLink('+34 600 12 34 56')).toBe('tel:+34600123456')
  expect(mailLink('ana@club.es')).toBe('mailto:ana@club.es')
  expect(mailLink('ana@club.es?bcc=x@y.es')).toBe('mailto:ana@club.es%3Fbcc%3Dx%40y.es')
})

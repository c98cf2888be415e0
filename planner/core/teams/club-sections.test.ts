import { expect, test } from 'vitest'
import {
  applyClubOverrides,
  buildClubOverrides,
  type ClubIdentity,
  clubInfoKeys,
  clubSections,
  dropClubOverride,
} from './club-sections.ts'

const CLUB: ClubIdentity = {
  ...{ name: 'CD Norba', logo: 'data:image/png;base64,AA', c1: '#0B5FA5', c2: '#FFFFFF' },
  ...{ pal: ['#0B5FA5'], nobg: true },
}
const INFO = { sg: 'CDN', yr: '1950', ig: '@norba', en: 'La Vía' }

test('every field of the club belongs to one section', () => {
  const fields = clubSections.flatMap(section => section.keys as readonly string[])
  expect(fields.toSorted()).toEqual([...clubInfoKeys, 'sc', 'cp'].sort())
})

test('a coach who changes nothing gets no values of his own; another palette is no change', () => {
  expect(buildClubOverrides(CLUB, INFO, null, { ...CLUB, pal: [] }, { ...INFO, web: '' })).toBeNull()
})

test('a changed section is the coach’s own, and stays so even if it equals the club’s again', () => {
  const first = buildClubOverrides(CLUB, INFO, null, CLUB, { ...INFO, ig: '' }, 5)
  expect(first).toEqual({ v: 1, t: 5, sec: { red: {} } })
  const seen = applyClubOverrides(CLUB, INFO, first)
  expect(seen).toEqual({ club: CLUB, info: { sg: 'CDN', yr: '1950', en: 'La Vía' }, own: ['red'] })

  const second = buildClubOverrides(CLUB, INFO, first, CLUB, INFO)
  expect(second?.sec).toEqual({ red: { ig: '@norba' } })
  expect(dropClubOverride(second, 'red')).toBeNull()
})

test('keeping the crest’s background is a change; without a crest the coach sees no club identity', () => {
  const withBackground = buildClubOverrides(CLUB, INFO, null, { ...CLUB, nobg: false }, INFO)
  expect(withBackground?.sec).toMatchObject({ esc: { club: { nobg: false } } })
  const none = buildClubOverrides(CLUB, INFO, withBackground, { ...CLUB, logo: '' }, { ...INFO, sg: 'X' })
  expect(none?.sec).toEqual({ esc: { club: null }, dat: { sg: 'X', yr: '1950' } })
  expect(applyClubOverrides(CLUB, INFO, none)).toMatchObject({ club: null, own: ['esc', 'dat'] })
  expect(dropClubOverride(none, 'esc')?.sec).toEqual({ dat: { sg: 'X', yr: '1950' } })
})

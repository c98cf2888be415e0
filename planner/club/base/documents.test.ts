import { expect, test } from 'vitest'
import {
  clubInfoKey,
  clubInfoOwnPart,
  normalizeClubDoc,
  normalizeClubInfo,
  normalizeClubOverrides,
  shownNetworks,
} from './documents.ts'

const CREST = 'data:image/png;base64,AA'

test('a club without a crest has no identity', () => {
  const club = { name: 'Norba', logo: CREST, c1: '#0b5fa5', c2: 'url(x)', pal: ['#0b5fa5', 'x'] }
  expect(normalizeClubDoc({ club, info: { sg: 'CDN', eq: [{ n: 'A' }] } })).toEqual({
    club: { name: 'Norba', logo: CREST, c1: '#0b5fa5', c2: '', pal: ['#0b5fa5'], nobg: true },
    info: { sg: 'CDN' },
  })
  expect(normalizeClubDoc({ club: { ...club, logo: '' } })).toEqual({ club: null, info: {} })
  expect(normalizeClubDoc(undefined)).toEqual({ club: null, info: {} })
})

test.each([
  [{ sg: '  ', yr: 1898, other: 1 }, { yr: '1898' }],
  [{ sc: ['ig', 'foo', 'ig'] }, { sc: ['ig', 'ig'] }],
  [
    { cp: [{ n: ' Campo 1 ', s: 'Tierra', gk: 1 }, {}, {}, {}, {}, {}, { n: 'Séptimo' }] },
    { cp: [{ n: 'Campo 1', s: 'Tierra', m: '', gk: true }] },
  ],
])('the info %j reads as %j', (stored, info) => expect(normalizeClubInfo(stored)).toEqual(info))

test('teams keep their link to the club, but not the state of their cards', () => {
  const { eq } = normalizeClubInfo({
    eq: [{ n: ' ' }, { id: 'q1', n: 'A', of: 'e1', nm: 1, ed: true, hid: true }],
  })
  expect(eq).toHaveLength(1)
  expect(eq![0]).toMatchObject({ id: 'q1', n: 'A', k: 1, of: 'e1', nm: true })
  expect(eq![0]).not.toHaveProperty('ed')
  expect(clubInfoOwnPart({ web: 'x', eq, ct: [{ n: 'Ana' }] })).toEqual({ web: 'x' })
})

test('a long list of teams is read in full: saving would delete a team that is missing from it', () => {
  const eq = Array.from({ length: 48 }, (_, i) => ({ id: `${i}`, n: `Equipo ${i}` }))
  expect(normalizeClubInfo({ eq }).eq).toHaveLength(48)
})

test("the key of a club's info doesn't depend on the order of its fields", () => {
  expect(clubInfoKey({ web: ' x', sg: 'A', yr: '' })).toBe(clubInfoKey({ sg: 'A', web: 'x' }))
})

test('a section that a coach has made his own stays his own even if it is empty', () => {
  const stored = { t: 5, sec: { esc: {}, dat: { sg: '', ig: 'no' }, cam: 3, est: { en: 'La Vía' } } }
  expect(normalizeClubOverrides(stored)).toEqual({
    v: 1,
    t: 5,
    sec: { esc: { club: null }, dat: {}, est: { en: 'La Vía' } },
  })
  expect(normalizeClubOverrides(null)).toEqual({ v: 1, t: 0, sec: {} })
})

test('social networks are shown if they are chosen or filled in, always in the same order', () => {
  expect(shownNetworks({ sc: ['tt', 'ig'], yt: 'Canal' }).map(({ key }) => key)).toEqual(['ig', 'yt', 'tt'])
})

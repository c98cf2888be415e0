import { expect, test } from 'vitest'
import { firstPosition, mapFrameUrl, parsePosition, suggestionsOf, venueQuery } from './addresses.ts'

const place = (properties: object) => ({ geometry: { coordinates: [-2.9494, 43.2641] }, properties })

test('a road or town gives no place name; duplicates and places without a position are left out', () => {
  const ground = {
    name: 'La Vega',
    street: 'Calle Mayor',
    housenumber: '3',
    city: 'Bilbao',
    postcode: '48001',
    state: 'Euskadi',
  }
  const features = [
    place(ground),
    place({ ...ground, osm_key: 'building' }),
    { properties: { name: 'Sin sitio' } },
    place({ city: 'Bilbao' }),
    place({ name: 'Parada', street: 'Gran Vía', osm_key: 'highway', county: 'Bizkaia' }),
    place({ name: 'Lezama' }),
  ]
  expect(suggestionsOf({ features })).toMatchObject([
    {
      t: 'La Vega · Calle Mayor 3, Bilbao, 48001, Euskadi',
      ed: 'Calle Mayor 3',
      ec: 'Bilbao',
      ep: '48001',
      ll: '43.264100,-2.949400',
      n: 'La Vega',
    },
    { t: 'Parada · Gran Vía, Bizkaia', n: '' },
    { t: 'Lezama', ed: 'Lezama', n: '' },
  ])
  expect(suggestionsOf({ features: [...'abcdef'].map(name => place({ name })) })).toHaveLength(5)
  expect(suggestionsOf('<html>')).toEqual([])
})

test.each([
  [[{ lat: '43.2641', lon: '-2.9494' }], { lat: 43.2641, lon: -2.9494 }],
  [[], undefined],
  [[{ lat: null, lon: '' }], undefined],
])("the geocoder's answer %j gives the position %j", (answer, expected) => {
  expect(firstPosition(answer)).toEqual(expected)
})

test("a position is two numbers, so no other text gets into the map's address", () => {
  expect(parsePosition('43.2,-2.9&layer=x')).toBeUndefined()
  expect(mapFrameUrl(parsePosition('43.2,-2.9')!)).toMatch(
    /\?bbox=-2.904000,43.197500,-2.896000,43.202500&layer=mapnik&marker=43.200000,-2.900000$/,
  )
})

test('the stadium is looked up by its picked position, or else by its typed address', () => {
  expect(venueQuery({ ed: ' Mayor 3 ', ec: '', ep: '48001' })).toBe('Mayor 3, 48001')
  expect(venueQuery({ ed: 'Mayor 3', el: '1,2' })).toBe('1,2')
})

import { expect, test } from 'vitest'
import { blank, type FigureSheet, normalizeSheet, sample, uid } from './sheet.ts'

const pose = blank().frames.ini

test('a sheet that the editor made is read unchanged, but without the poses of its other view', () => {
  const sheet: FigureSheet = {
    ...sample(),
    fecha: '5/3/2025',
    vcache: { frente: { frames: { ini: pose, fin: null }, dir: 1, places: {}, held: [], conv: '' } },
  }
  const { vcache, ...kept } = sheet
  const copy = normalizeSheet(JSON.parse(JSON.stringify(sheet)))!
  expect(copy).toMatchObject(kept)
  expect(copy.vcache).toBeUndefined()
})

test.each([
  null,
  undefined,
  'x',
  [],
  {},
  { frames: null },
  { frames: { ini: {} } },
  { frames: { ini: { cadera: [0, 0] } } },
])('%j is no sheet', document => expect(normalizeSheet(document)).toBeNull())

test('old sheets are upgraded: angles become records, poses get shoulders and hip joints', () => {
  const { hombroD, hombroI, caderaD, caderaI, ...old } = pose as Required<typeof pose>
  const sheet = normalizeSheet({
    id: 'vieja',
    frames: { ini: old },
    arcs: ['rodillaI', 'codoD', 'cuello'],
    dir: 0,
  })!
  expect(sheet).toMatchObject({ id: 'vieja', vista: 'lado', dir: 1, frames: { fin: null } })
  expect(sheet.arcs.map(({ g, s, m }) => [g, s, m])).toEqual([
    ['rodilla', 'I', ''],
    ['codo', 'D', ''],
    ['cadera', 'D', ''],
  ])
  expect(new Set(sheet.arcs.map(arc => arc.id)).size).toBe(3)
  expect(sheet.frames.ini).toEqual({
    ...old,
    hombroD: old.cuello,
    hombroI: old.cuello,
    caderaD: old.cadera,
    caderaI: old.cadera,
  })
})

test('nothing from outside reaches the picture unchecked', () => {
  const attack = '"><image href=x onerror=alert(1)>'
  const sheet = normalizeSheet({
    id: attack,
    nombre: attack,
    suelo: 'playa',
    vista: 'constructor',
    dir: attack,
    frames: {
      ini: { ...pose, manoD: ['1', attack], codoD: [Number.NaN, 3], [attack]: [1, 2] },
      fin: { cadera: [1, 2] },
    },
    items: [
      {
        id: attack,
        t: 'cono',
        x: attack,
        y: '12.5',
        r: null,
        s: -3,
        fx: 7,
        z: attack,
        p: { n: '3', alt: attack, [attack]: 1 },
        att: attack,
        ao: [1],
        cs: 0,
      },
      'cono',
      null,
    ],
    arrows: { length: 1 },
    texts: [{ id: 'a1', s: '  Baja  ', x: 1, y: 2 }, { s: '  ' }, { s: 7 }],
    trails: ['manoD', 'manoD', 'hombroD', attack, 3],
    arcs: [{ id: 'b1', g: 'codo', s: attack, m: 'ba' }, { g: attack }, 4],
    fecha: { toString: attack },
  })!
  expect(sheet).toMatchObject({ id: attack, nombre: attack, suelo: null, vista: 'lado', dir: 1 })
  expect(sheet.frames.fin).toBeNull()
  expect(Object.keys(sheet.frames.ini).sort()).toEqual(
    Object.keys(pose)
      .filter(joint => !/^(mano|codo)D/.test(joint))
      .sort(),
  )
  expect(sheet.items).toEqual([
    {
      id: expect.stringMatching(/^\w{7}$/),
      t: 'cono',
      x: 0,
      y: 12.5,
      r: 0,
      s: 1,
      p: { n: 3 },
      att: null,
      ao: null,
      gD: null,
      gI: null,
    },
  ])
  expect(sheet.arrows).toEqual([])
  expect(sheet.texts).toEqual([{ id: 'a1', s: 'Baja', x: 1, y: 2 }])
  expect(sheet.trails).toEqual(['manoD'])
  expect(sheet.arcs).toEqual([{ id: 'b1', g: 'codo', s: 'D', m: 'ba' }])
  expect(sheet.fecha).toBeUndefined()
})

test('ids always have seven characters', () => {
  expect(Array.from({ length: 500 }, uid).every(id => /^[0-9a-z]{7}$/.test(id))).toBe(true)
})

import { afterEach, expect, test, vi } from 'vitest'
import { THEMES } from './catalog.ts'
import { boardContext } from './context.ts'
import { fitItemsToView, itemsCentre } from './fit.ts'
import { placeTokenLabels } from './labels.ts'
import { buildLegendEntries } from './legend.ts'
import { renderItemsSvg } from './render.ts'
import { resolveAnchors } from './resolve-anchors.ts'
import { sanitizeBoard, sanitizeItems, sanitizeSketch } from './sanitize.ts'
import { renderSketchSvg } from './sketch.ts'

const place = { id: 'a', x: 1, y: 2 }

test.each<[string, unknown, unknown]>([
  [
    'keeps what it does not know',
    { ...place, t: 'tok', kind: 'juez', rot: 0, nuevo: [1] },
    { ...place, t: 'tok', kind: 'juez', rot: 0, nuevo: [1] },
  ],
  ['keeps items of a later version', { id: 'a', t: 'vídeo', src: 1 }, { id: 'a', t: 'vídeo', src: 1 }],
  [
    'removes optional fields of the wrong kind',
    { ...place, t: 'tok', kind: 'gk', rot: 90, s: '3', lo: 5, bp: 9, num: {} },
    { ...place, t: 'tok', kind: 'gk', rot: 90 },
  ],
  ['gives missing fields a default', { ...place, t: 'text' }, { ...place, t: 'text', rot: 0, text: '' }],
  [
    'lets no foreign markup pass as a colour',
    { ...place, t: 'text', rot: 0, text: 'a', color: 'red"/><image href="x"' },
    { ...place, t: 'text', rot: 0, text: 'a' },
  ],
  ['drops an item without a valid position', { id: 'a', t: 'tok', x: '1', y: 2 }, undefined],
  [
    'drops a line that is too long to paint',
    { id: 'a', t: 'line', kind: 'dribble', x1: 0, y1: 0, x2: 1e9, y2: 0 },
    undefined,
  ],
  ['drops a measure without a zone or a size', { id: 'a', t: 'meas', kind: 'area', x: 1, y: 1 }, undefined],
  [
    'removes what an interrupted drag left in a cone',
    { id: 'a', t: 'cone', a: { post: 0 }, b: 3, s: {}, dp: { i: 0 }, pts: [] },
    { id: 'a', t: 'cone', a: { post: 0 }, b: {}, s: {} },
  ],
  ['drops what has no id or no type', { t: 'tok', x: 1, y: 1 }, undefined],
  ['drops what is no item', null, undefined],
])('%s', (_, item, sound) => {
  expect(sanitizeItems([item])).toEqual(sound ? [sound] : [])
})

test('a board keeps its valid fields, and gets defaults for those that it needs', () => {
  const board = {
    id: 'b',
    title: 'x',
    view: 'completo',
    items: [],
    legend: false,
    created: 1,
    updated: 2,
    ex: 'e',
    thumb: 'data:',
  }
  expect(sanitizeBoard(board)).toEqual(board)
  const wrong = { title: 7, items: 'no', hidden: 'gk', grid: 0.001, updated: 1.7e18, sk: { s: 4 } }
  expect(sanitizeBoard({ id: 'b', ...wrong })).toEqual({
    id: 'b',
    title: 'Pizarra',
    view: 'area',
    items: [],
    legend: true,
    created: 0,
    updated: 0,
    sk: { v: 1, s: [] },
  })
  expect(sanitizeSketch({ s: [{ id: 's', t: 'pen', c: 'url(#x)', w: 7, p: [0, 'a'] }], bg: 1 })).toEqual({
    v: 1,
    s: [{ id: 's', t: 'pen' }],
  })
})

test.each([
  ['M0 0L1.5 0L1.5 -2ZM4 4L5 4L5 5Z', true],
  ['m0,0 h1 v.5 q1 1 2 0z', true],
  ['Mi pizarra', false],
  ['M0 0L1', false],
  ['L0 0', false],
])('a fill keeps the path %s: %s', (d, kept) => {
  expect(sanitizeSketch({ s: [{ id: 's', t: 'fl', d }] })?.s[0]?.d).toBe(kept ? d : undefined)
})

afterEach(() => {
  boardContext.board = null
})

test('no value in any field stops the app', () => {
  const values = [
    null,
    undefined,
    '',
    'constructor',
    '__proto__',
    -1,
    0,
    1e9,
    Number.NaN,
    [],
    {},
    [null],
    { id: 'i0' },
    { id: 'i1', k: 99 },
    { id: 'i2', e: '1' },
    true,
  ]
  const fields = {
    tok: 'kind x y rot s num label lp lo la ball bp act ac pg ps pn sc color grp fr lock',
    mat: 'kind x y rot s bz color fr',
    line: 'kind x1 y1 x2 y2 cx cy pts a1 a2 off n ns nt ndx ndy fin cn cf color',
    zone: 'shape x y w h rot name ma md color',
    text: 'x y rot s text color',
    cone: 'a b s pts bis cov reach dp color',
    meas: 'kind z shape x y w h',
  }
  const whole = {
    x: 1,
    y: 2,
    x1: 0,
    y1: 0,
    x2: 5,
    y2: 5,
    w: 3,
    h: 3,
    kind: 'gk',
    label: 'POR',
    a: {},
    b: {},
    s: {},
  }
  const foreign = Object.entries(fields).flatMap(([t, names]) =>
    names
      .split(' ')
      .flatMap(name => values.map(value => ({ ...whole, s: t === 'cone' ? {} : 1, t, [name]: value }))),
  )
  const items = foreign.map((item, i) => ({ ...item, id: `i${i}` }))
  const broken = vi.spyOn(console, 'warn')
  // Boards of 60 items are enough: this is about single values, not about large boards.
  for (let i = 0; i < items.length; i += 60) {
    const board = sanitizeBoard({
      id: 'b',
      view: 'area',
      items: items.slice(i, i + 60),
      sk: { s: [items[i]] },
    })
    boardContext.board = board
    resolveAnchors()
    placeTokenLabels()
    const legend = buildLegendEntries().map(entry => entry.parts(THEMES.dark))
    const markup = `${renderItemsSvg(board.items, THEMES.dark, 1)}${renderSketchSvg(board.sk, THEMES.dark, 1)}`
    expect((markup + JSON.stringify(legend)).match(/NaN|undefined|Infinity/)).toBeNull()
    itemsCentre(board.items)
    fitItemsToView(board.items, 'area')
  }
  expect(broken).not.toHaveBeenCalled()
})

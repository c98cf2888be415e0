import { expect, test } from 'vitest'
import { boardContext, findItem } from '../../model/context.ts'
import { selectItem, session } from '../../model/session.ts'
import { line, material, token, zone } from '../../model/test-items.ts'
import type { ConeItem, LineItem, TokenItem } from '../../model/types.ts'
import { undo } from '../../model/undo.ts'
import { applyToSelection, selectItems } from '../items/selection.ts'
import { lastToast, openTestBoard } from '../items/test-board.ts'
import { COMMANDS, type CommandKey, runMenuAction, runShortcut } from './commands.ts'

const ids = () => boardContext.board!.items.map(({ id }) => id)
const tied = (id: string) => ({ id, k: 'a' }) as const

test('consecutive changes to one selection are one undo step, and each marks the board as unsaved', () => {
  openTestBoard([token('a')])
  selectItem('a')
  const paint = (color: string) => applyToSelection(item => Object.assign(item, { color }))
  paint('#F2C230')
  session.dirty = false
  paint('#D8443A')
  expect([session.undoS.length, session.dirty]).toEqual([1, true])
  undo()
  expect(findItem('a')).toMatchObject({ color: '#FFFFFF' })
  paint('#3FCB8E')
  expect([session.undoS.length, session.redoS.length]).toEqual([1, 0])
})

test('a change reaches a person’s other positions, unless `onlySelected`, and never a locked item', () => {
  const steps = [
    token('a', { pg: 'p', ps: 1 }),
    token('b', { pg: 'p', ps: 2 }),
    token('c', { pg: 'p', ps: 3, lock: true }),
  ]
  openTestBoard([...steps, token('d')])
  selectItem('a')
  applyToSelection(item => Object.assign(item, { color: '#F2C230' }))
  applyToSelection(item => Object.assign(item, { color: '#D8443A' }), true)
  expect(boardContext.board!.items).toMatchObject(
    ['#D8443A', '#F2C230', '#FFFFFF', '#FFFFFF'].map(color => ({ color })),
  )
})

test.each<[CommandKey, Partial<TokenItem>, Partial<TokenItem>]>([
  ['bigger', { s: 2.9 }, { s: 3 }],
  ['bigger', {}, { s: 1.15 }],
  ['smaller', { s: 0.42 }, { s: 0.4 }],
  ['size1', { s: 2 }, { s: undefined }],
  ['rot45', { rot: 315 }, { rot: 0 }],
])('%s: %o becomes %o', (key, before, after) => {
  openTestBoard([token('a', before)])
  selectItem('a')
  runMenuAction(key)
  expect({ s: undefined, ...findItem('a') }).toMatchObject(after)
})

test('a reversed arrow swaps what its ends are tied to; in a pair, it stays on its side of the other', () => {
  openTestBoard([
    line('l', {
      a1: tied('a'),
      off: 0.5,
      pts: [
        { x: 1, y: 1 },
        { x: 2, y: 2 },
      ],
    }),
    token('a'),
  ])
  selectItem('l')
  runMenuAction('flip')
  expect(findItem('l')).toMatchObject({ x1: 10, x2: 0, a2: tied('a'), off: -0.5, pts: [{ x: 2 }, { x: 1 }] })
  expect(findItem('l')).not.toHaveProperty('a1')
})

test('an item that is tied to a locked arrow can be resized only after it has been untied', () => {
  openTestBoard([token('a'), line('l', { a1: tied('a'), a2: { id: 'm', e: '1' }, lock: true })])
  selectItem('a')
  runMenuAction('bigger')
  expect([session.undoS.length, lastToast()]).toEqual([0, expect.stringContaining('pulsa «Soltar»')])
  runMenuAction('unpin')
  runMenuAction('bigger')
  expect(findItem('a')).toHaveProperty('s', 1.15)
  expect(findItem('l')).toHaveProperty('a2')
})

test('front and back change the order of painting', () => {
  openTestBoard([token('a'), token('b', { fr: 4 }), token('c')])
  selectItem('a')
  runMenuAction('front')
  expect([ids(), findItem('a')!.fr]).toEqual([['b', 'c', 'a'], 5])
  runMenuAction('back')
  expect([ids(), findItem('a')!.fr]).toEqual([['a', 'b', 'c'], undefined])
})

test('with several items selected, commands for one item do nothing, and locked items aren’t deleted', () => {
  openTestBoard([token('a'), token('b')])
  selectItems(['a', 'b'])
  expect(runMenuAction('bigger')).toBe(false)
  runMenuAction('group')
  expect(findItem('a')!.grp).toBe(findItem('b')!.grp)
  runMenuAction('lock')
  runMenuAction('del')
  expect([ids(), lastToast()]).toEqual([['a', 'b'], 'Están bloqueados: desbloquéalos para borrarlos'])
  findItem('b')!.lock = undefined
  runMenuAction('del')
  expect(ids()).toEqual(['a'])
})

/** Three positions of one person, with the lines that lead from each to the next. */
function threePositions(): (TokenItem | LineItem)[] {
  return [
    ...[1, 2, 3].map(ps => token(`t${ps}`, { pg: 'p', ps })),
    line('l12', { a1: tied('t1'), a2: tied('t2') }),
    line('l23', { a1: tied('t2'), a2: tied('t3') }),
  ]
}

test.each([
  ['the first position', 't1', ['t2', 't3', 'l23']],
  ['a middle position', 't2', ['t1', 't3', 'l12']],
  ['the last position', 't3', ['t1', 't2', 'l12']],
  ['a line, and with it the position that it leads to,', 'l12', ['t1', 't3', 'l12']],
])('deleting %s leaves the other positions connected', (_, id, left) => {
  openTestBoard(threePositions())
  selectItem(id)
  runMenuAction('del')
  expect(ids()).toEqual(left)
  if (left.includes('l12') && left.includes('t3')) expect(findItem('l12')).toMatchObject({ a2: tied('t3') })
})

test.each([
  ['back', 't2', 't1'],
  ['the same way again', 't1', 't2'],
  ['past a position', 't1', 't3'],
])('deleting a line that leads %s deletes no position', (_, from, to) => {
  openTestBoard([...threePositions(), line('other', { a1: tied(from), a2: tied(to) })])
  selectItem('other')
  runMenuAction('del')
  expect(ids()).toEqual(['t1', 't2', 't3', 'l12', 'l23'])
})

test('deleting a shot cone also deletes its shot', () => {
  const cone: ConeItem = { id: 'c', t: 'cone', color: 'auto', a: { post: 0 }, b: { post: 1 }, s: {} }
  openTestBoard([cone, line('shot', { cn: 'c' }), line('other')])
  selectItem('c')
  runMenuAction('del')
  expect(ids()).toEqual(['other'])
})

test('copies of a group are a group of their own, tied to one another', () => {
  openTestBoard([
    token('a', { grp: 'g', num: 4, pg: 'p', ps: 1, lock: true }),
    line('l', { grp: 'g', a1: tied('a'), a2: tied('x') }),
    zone('z'),
    { id: 'm', t: 'meas', kind: 'area', z: 'z' },
  ])
  selectItems(['a', 'l', 'z', 'm'])
  runMenuAction('dup')
  const [z, , , , , a, l, m] = boardContext.board!.items
  expect(a).toMatchObject({ x: 2, y: 12, num: 4 })
  for (const field of ['pg', 'lock']) expect(a).not.toHaveProperty(field)
  expect(a!.grp).not.toBe('g')
  expect(l).toMatchObject({ grp: a!.grp, x1: 2, x2: 12, a1: tied(a!.id) })
  expect(l).not.toHaveProperty('a2')
  expect(m).toMatchObject({ z: z!.id })
  expect(session.multi).toHaveLength(4)
})

test('a person copied alone gets the next number, and a measure is not copied without its zone', () => {
  openTestBoard([token('a', { num: '7', grp: 'g' }), zone('z'), { id: 'm', t: 'meas', kind: 'area', z: 'z' }])
  selectItem('m')
  runMenuAction('dup')
  expect([ids(), session.undoS]).toEqual([['a', 'z', 'm'], []])
  selectItem('a')
  runMenuAction('dup')
  expect(findItem(session.sel!)).toMatchObject({ x: 1.6, y: 11.6, num: 8 })
  expect(findItem(session.sel!)).not.toHaveProperty('grp')
})

test('a key runs its command; if that doesn’t apply, the browser gets the key, unless it is `owned`', () => {
  openTestBoard([token('a'), material('b')])
  const press = (key: string, more = {}) => {
    const event = { key, ctrlKey: false, metaKey: false, shiftKey: false, prevented: false, ...more }
    runShortcut({ ...event, preventDefault: () => Object.assign(event, { prevented: true }) } as never)
    return event.prevented
  }
  expect([press('c', { ctrlKey: true }), press('d', { ctrlKey: true }), press('q')]).toEqual([
    false,
    true,
    false,
  ])
  selectItem('a')
  expect(press('Delete')).toBe(true)
  expect(ids()).toEqual(['b'])
  press('Z', { metaKey: true })
  expect(ids()).toEqual(['a', 'b'])
  press('Z', { metaKey: true, shiftKey: true })
  expect(ids()).toEqual(['b'])
})

test('no key stands for two commands', () => {
  const keys = Object.values(COMMANDS).flatMap(command => ('keys' in command ? command.keys : []))
  expect(new Set(keys).size).toBe(keys.length)
})

import { expect, test } from 'vitest'
import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import { renumberStepGroups } from '../../model/steps.ts'
import { line, token, zone } from '../../model/test-items.ts'
import type { BoardItem, ConeItem } from '../../model/types.ts'
import { canPaste, copySelection, pasteClip } from './clipboard.ts'
import { selectedItems, selectItems } from './selection.ts'
import { lastToast, openTestBoard } from './test-board.ts'

/** Copies items of one board, opens another and pastes them there. */
function carry(items: BoardItem[], selected: string[], view: 'area' | 'tres' = 'area'): BoardItem[] {
  openTestBoard(items, { view: 'tres' })
  selectItems(selected)
  copySelection()
  const clip = session.clip
  openTestBoard([], { id: 'other', view })
  session.clip = clip
  pasteClip()
  renumberStepGroups()
  return boardContext.board!.items
}

test('what was copied is offered on other boards, once', () => {
  openTestBoard([token('a'), token('b'), token('c')])
  selectItems(['a', 'b', 'c'])
  copySelection()
  expect([canPaste(), lastToast()]).toEqual([
    false,
    '3 elementos copiados: abre otra pizarra y pulsa «Pegar»',
  ])
  boardContext.board!.id = 'other'
  expect(canPaste()).toBe(true)
  pasteClip()
  expect([canPaste(), lastToast()]).toEqual([false, 'Pegados 3 elementos: arrástralos para colocarlos'])
})

test('copies are linked to one another as their originals were, but not to anything else', () => {
  const [token1, step] = [token('a', { pg: 'p', ps: 2 }), token('b', { pg: 'p', ps: 3 })]
  const link = line('l', { a1: { id: 'a', k: 2 }, a2: { id: 'gone', k: 2 }, cn: 'gone', cf: 0.5 })
  const [a, b, l] = carry([token1, step, link], ['a', 'b', 'l'])
  expect(l).toMatchObject({ a1: { id: a!.id, k: 2 } })
  for (const field of ['a2', 'cn', 'cf']) expect(l).not.toHaveProperty(field)
  expect([a, b]).toMatchObject([{ ps: 1 }, { ps: 2 }])
  expect(carry([token1, step], ['a'])[0]).not.toHaveProperty('pg')
})

test('a shot cone that is copied without its people keeps its shape', () => {
  const cone: ConeItem = { id: 'c', t: 'cone', color: 'auto', a: { post: 0 }, b: { post: 1 }, s: { id: 'a' } }
  const items = [token('a', { y: 11 }), cone, line('shot', { cn: 'c' })]
  expect(carry(items, ['c'])[0]).toMatchObject({ a: { post: 0 }, s: {}, pts: [{}, {}, { x: 0, y: 11 }] })
  const [a, copy, shot] = carry(items, ['a', 'c', 'shot'])
  expect([copy, shot]).toMatchObject([{ s: { id: a!.id } }, { cn: copy!.id }])
})

test('a measure of a zone is copied only together with the zone', () => {
  const items = [zone('z'), { id: 'm', t: 'meas', kind: 'area', z: 'z' } as const, token('a')]
  const [z, m] = carry(items, ['z', 'm'])
  expect(m).toMatchObject({ t: 'meas', z: z!.id })
  expect(carry(items, ['m', 'a'])).toHaveLength(1)
  expect(lastToast()).toBe('Pegado 1 elemento: arrástralos para colocarlos')
})

test('copies that are pasted on their own board lie beside their originals', () => {
  const wide = { x: 0, y: 13, w: 50, h: 22 }
  openTestBoard([token('a', { x: 5, y: 5 }), zone('z', wide), { id: 'm', t: 'meas', kind: 'area', z: 'z' }])
  selectItems(['a', 'z', 'm'])
  copySelection()
  pasteClip()
  for (const item of [
    { x: 7, y: 7 },
    { w: 50, h: 22 },
  ])
    expect(selectedItems()).toContainEqual(expect.objectContaining(item))
})

test('pasted items keep their positions, unless the new board’s view doesn’t reach that far', () => {
  expect(carry([token('a', { x: 20, y: 20 })], ['a'])[0]).toMatchObject({ x: 20, y: 20 })
  const far = carry([token('a', { x: 20, y: 20 }), token('b', { x: 20, y: 70 })], ['a', 'b'])
  for (const item of far) expect((item as { y: number }).y).toBeLessThan(27.5)
})

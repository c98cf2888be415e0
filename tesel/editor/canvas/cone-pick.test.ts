import { expect, test, vi } from 'vitest'
import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import { material, token } from '../../model/test-items.ts'
import { lastToast, openTestBoard } from '../items/test-board.ts'
import { pickConeTarget, updateConePicks } from './cone-pick.ts'

vi.stubGlobal('document', { getElementById: () => null })

test('three taps make a shot cone with its shot line; after a wrong tap, a message says what to tap', () => {
  openTestBoard([token('a', { x: 0, y: 15 }), material('m', { x: 8, y: 5 })])
  pickConeTarget({ x: 20, y: 20 })
  expect(lastToast()).toBe('Toca un objeto, una ficha o un palo de la portería')
  pickConeTarget({ x: -3.5, y: 0 })
  pickConeTarget({ x: 8, y: 5 })
  pickConeTarget({ x: 3.6, y: 0 })
  expect(lastToast()).toBe('Toca el balón o la ficha desde donde sale el tiro')
  pickConeTarget({ x: 0, y: 15 })
  const [, , cone, shot] = boardContext.board!.items
  expect(cone).toMatchObject({ t: 'cone', a: { post: 0 }, b: { id: 'm' }, s: { id: 'a' } })
  expect([shot, session.sel, session.conePick]).toMatchObject([{ cn: cone!.id }, cone!.id, []])
})

test('corners picked for a shot cone are forgotten when they leave the board or the tool is put away', () => {
  const board = openTestBoard([token('a', { x: 8, y: 5 }), token('b', { x: 0, y: 15 })])
  session.tool = 'cone:shot'
  pickConeTarget({ x: 8, y: 5 })
  pickConeTarget({ x: 3.6, y: 0 })
  board.items.shift()
  updateConePicks()
  expect(session.conePick).toEqual([{ post: 1 }])
  board.view = 'libre'
  updateConePicks()
  expect(session.conePick).toEqual([])

  pickConeTarget({ x: 0, y: 15 })
  expect(session.conePick).toHaveLength(1)
  session.tool = 'select'
  updateConePicks()
  expect(session.conePick).toEqual([])
})

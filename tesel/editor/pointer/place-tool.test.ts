import { expect, test, vi } from 'vitest'
import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import { token } from '../../model/test-items.ts'
import { pushUndo, trackChange, undo } from '../../model/undo.ts'
import { beginGesture, cancelGesture } from '../canvas/gesture.ts'
import { runMenuAction } from '../commands/commands.ts'
import { openTestBoard } from '../items/test-board.ts'
import { placeToolGesture } from './place-tool.ts'

vi.stubGlobal('document', { getElementById: () => null })

const people = () => boardContext.board!.items.length

/** Presses the field with a person's tool active, and holds it there. */
function press(): void {
  session.tool = 'tok:pl'
  const at = { x: 5, y: 5 }
  beginGesture(placeToolGesture({ field: at, screen: at })!)
}

test('what a press has placed is taken back without a trace, unless something else has been changed since', () => {
  openTestBoard([token('a')])
  Object.assign(session, { redoS: ['later'], dirty: false })
  const takeBack = trackChange(press)!
  cancelGesture()
  takeBack()
  expect([people(), session.undoS, session.redoS, session.dirty]).toEqual([1, [], ['later'], false])

  const takeBackLater = trackChange(press)!
  cancelGesture()
  pushUndo()
  boardContext.board!.items.push(token('b'))
  takeBackLater()
  expect([people(), session.undoS.length]).toEqual([3, 2])
})

test('undo during a press removes only the item that this press has placed', () => {
  openTestBoard([token('a')])
  press()
  cancelGesture()
  const takeBack = trackChange(press)!
  runMenuAction('undo')
  expect([people(), session.drag]).toEqual([2, null])
  takeBack()
  expect(people()).toBe(2)
  undo()
  expect(people()).toBe(1)
})

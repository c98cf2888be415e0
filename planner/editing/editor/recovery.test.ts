import 'fake-indexeddb/auto'
import { expect, test } from 'vitest'
import { keepWork, readWork, type WorkKey } from '../../core/profile/device-work.ts'
import { newWorkKey } from '../../core/profile/editor-handover.ts'
import { createRecovery } from './recovery.ts'

test('the latest unsaved work is kept until it is saved or given up', async () => {
  const key = newWorkKey('tr', 'tree')
  let work: { id: string; name: string; state: object } | undefined
  const recovery = createRecovery(key, () => work)
  const keep = (text?: string) => {
    work = text === undefined ? undefined : { id: '', name: 'Lunes', state: { text } }
    recovery.keep([])
  }
  const kept = async () => ((await readWork(key))?.state as { text: string } | undefined)?.text
  keep('Uno')
  keep('Dos')
  expect(await kept()).toBe('Dos')
  keep()
  expect(await kept()).toBeUndefined()
  keep('Tres')
  recovery.clear()
  expect(await kept()).toBeUndefined()
})

test('a drawing is deleted from the device only once a stored snapshot of its exercise contains it', async () => {
  const [key, drawing] = [newWorkKey('ex', 'tree'), ['tree', 'marta', 'ex x1'] satisfies WorkKey]
  const keepDrawn = (img: unknown) =>
    createRecovery(key, () => ({ id: '', name: '', state: { img } })).keep([drawing])
  void keepWork(drawing, { cur: 0 })
  // A function can't be stored: the device refuses the snapshot.
  keepDrawn(() => {})
  expect([await readWork(key), await readWork(drawing)]).toEqual([undefined, { cur: 0 }])
  keepDrawn('dibujo')
  expect([await readWork(key), await readWork(drawing)]).toMatchObject([
    { state: { img: 'dibujo' } },
    undefined,
  ])
})

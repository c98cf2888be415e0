import { expect, test } from 'vitest'
import { aBlock } from '../../widgets/test-blocks.ts'
import { emptySession, isSessionDirty, type SessionEditorState, sessionChangeLabel } from './session-state.ts'

const rondo = aBlock({ id: 'a', name: 'Rondo' })
const salidas = aBlock({ id: 'b', name: 'Salidas' })
const session = { ...emptySession(), cur: 't1', blocks: [rondo, salidas] }

test.each<[Partial<SessionEditorState>, string]>([
  [{ team: 'Juvenil', date: '2026-03-05' }, 'Equipo'],
  [{ sj: '1', blocks: [] }, 'Sesión'],
  [{ blocks: [rondo, aBlock({ id: 'c' }), salidas] }, 'Añadido «Ejercicio»'],
  [{ blocks: [rondo] }, 'Quitado «Salidas»'],
  [{ blocks: [salidas, rondo] }, 'Movido un ejercicio'],
  [{ blocks: [rondo, { ...salidas, aux: 1 }] }, 'Participantes de «Salidas»'],
  [{ ts: '18:00' }, 'Cambio'],
])('an undo step is named after its most important change: %#', (change, label) => {
  expect(sessionChangeLabel(session, { ...session, ...change })).toBe(label)
})

test('the search for unsaved changes skips blocks that are still the same objects', () => {
  const untouched = new Proxy(rondo, { ownKeys: () => expect.unreachable() })
  const clean = { ...session, blocks: [untouched, salidas] }
  const typed = (name: string) => ({ ...clean, blocks: [untouched, { ...salidas, name }] })
  expect(isSessionDirty({ clean, state: typed('Salidas!') })).toBe(true)
  expect(isSessionDirty({ clean, state: typed('Salidas') })).toBe(false)
})

import 'fake-indexeddb/auto'
import { afterEach, expect, test, vi } from 'vitest'
import { MemoryServer } from '../cloud/memory-client.ts'
import { dropWork, keepWork, readWork } from './device-work.ts'
import { takeEarlierWork } from './earlier-work.ts'
import { unsavedWorkIn } from './editor-handover.ts'

const TREE = 'data/users/u1/a_u1_plan'
const SESSION = `velmar-norba-rec-tr-${TREE}`
const PROFILES = 'velmar-norba-unsaved-u1'

afterEach(() => vi.unstubAllGlobals())

test('what earlier versions kept is taken over once, whatever a killed browser has made of local storage', async () => {
  const work = (name: string, at: number, fields = {}) => ({
    id: '',
    name,
    state: { title: name },
    at,
    ...fields,
  })
  const kept = {
    [SESSION]: { id: '', name: 'first', state: { title: 'first' } },
    [`${SESSION}/a`]: work('large', 2, { state: {}, isApart: true }),
    [`${SESSION}/b`]: work('saved since', 3),
    [`${SESSION}/c`]: work('older', 4),
    [`velmar-norba-rec-ex-${TREE}/d`]: work('exercise', 5),
    [PROFILES]: { at: 6, edits: ['unsent'] },
  }
  const fillLocal = () => {
    const local = new MemoryServer().device().storage
    for (const [key, work] of Object.entries(kept)) local.setItem(key, JSON.stringify(work))
    local.setItem(`${SESSION}/e`, '{')
    vi.stubGlobal('localStorage', local)
    return local
  }
  await keepWork([`${SESSION}/a`, '', ''], { title: 'large' })
  await keepWork(['velmar-norba-rec', '', ''], { [`${SESSION}/b`]: 3 })
  const copies = {
    [`${SESSION}/c`]: work('newer', 7),
    [`${SESSION}/f`]: work('lost', 8),
    [SESSION]: work('old', 0),
  }
  await keepWork(['velmar-norba-rec', '', 'copies'], copies)

  const local = fillLocal()
  await takeEarlierWork()
  const found = await unsavedWorkIn(TREE)
  expect(found.map(({ name, state }) => [name, state])).toEqual(
    ['lost', 'newer', 'large', 'first', 'exercise'].map(title => [title, { title }]),
  )
  expect((await readWork(['u1', '', 'profiles']))?.edits).toEqual(['unsent'])
  expect(local.length).toBe(0)

  for (const { key } of found) await dropWork(key)
  await keepWork(['u1', '', 'profiles'], { at: 9, edits: [] })
  // Nor has it reached the disk that they are gone.
  fillLocal()
  await takeEarlierWork()
  expect(await unsavedWorkIn(TREE)).toEqual([])
  expect((await readWork(['u1', '', 'profiles']))?.edits).toEqual([])
})

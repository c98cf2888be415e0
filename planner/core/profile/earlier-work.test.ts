import 'fake-indexeddb/auto'
import { afterEach, expect, test, vi } from 'vitest'
import { MemoryServer } from '../cloud/memory-client.ts'
import { keepWork, readWork } from './device-work.ts'
import { takeEarlierWork } from './earlier-work.ts'
import { unsavedWorkIn } from './editor-handover.ts'

const TREE = 'data/users/u1/a_u1_plan'
const SESSION_KEY = `velmar-norba-rec-tr-${TREE}`
const PROFILES: Parameters<typeof readWork>[0] = ['u1', '', 'profiles']

afterEach(() => vi.unstubAllGlobals())

test('unsaved work of earlier versions is taken over once, even if a crash brings it back to local storage', async () => {
  const work = (name: string, at?: number) => ({ id: '', name, state: { title: name }, at })
  const kept = {
    [SESSION_KEY]: work('first'),
    [`velmar-norba-rec-ex-${TREE}`]: work('exercise', 5),
    'velmar-norba-unsaved-u1': ['unsent'],
  }
  const fillLocal = () => {
    const local = new MemoryServer().device().storage
    for (const [key, work] of Object.entries(kept)) local.setItem(key, JSON.stringify(work))
    // Work that can't be read is only removed.
    local.setItem(`${SESSION_KEY}/b`, '{')
    vi.stubGlobal('localStorage', local)
    return local
  }
  const local = fillLocal()
  await takeEarlierWork()
  const found = await unsavedWorkIn(TREE)
  expect(found.map(({ name, state }) => [name, state])).toEqual(
    ['first', 'exercise'].map(title => [title, { title }]),
  )
  expect((await readWork(PROFILES))?.edits).toEqual(['unsent'])
  expect(local.length).toBe(0)

  await keepWork(PROFILES, { at: 9, edits: [] })
  fillLocal()
  await takeEarlierWork()
  expect(await unsavedWorkIn(TREE)).toHaveLength(2)
  expect((await readWork(PROFILES))?.edits).toEqual([])
})

import { beforeEach, expect, test, vi } from 'vitest'

let stored: Map<string, string>
let writes: number

/** The editor as a page of its own starts it, over what the device holds. */
async function startPage(draft?: unknown) {
  vi.resetModules()
  if (draft !== undefined)
    stored.set('velmar-fisico-draft', typeof draft === 'string' ? draft : JSON.stringify(draft))
  return { ...(await import('./state.ts')), ...(await import('./store.ts')), ...(await import('./sheet.ts')) }
}

beforeEach(() => {
  vi.useFakeTimers()
  stored = new Map()
  writes = 0
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem(key: string, value: string) {
      writes++
      stored.set(key, value)
    },
  })
  return () => {
    vi.unstubAllGlobals()
    vi.useRealTimers()
  }
})

test('the page starts with the draft, or with the example when there is none to read', async () => {
  const { blank } = await startPage()
  const draft = { ...blank(), nombre: 'Zancada' }
  expect((await startPage(draft)).editor.ex.nombre).toBe('Zancada')
  for (const damaged of ['{"id":', 'null', '"x"', '{"frames":{}}'])
    expect((await startPage(damaged)).editor.ex).toMatchObject({ nombre: 'Sentadilla goblet', sample: true })
})

test('undo keeps 80 steps, a new change empties redo and ends the example', async () => {
  const { editor, snap } = await startPage()
  editor.fut = ['{}']
  for (let step = 0; step < 81; step++) {
    snap()
    editor.ex.nombre = String(step)
  }
  expect(editor.hist).toHaveLength(80)
  expect(JSON.parse(editor.hist[0]!).nombre).toBe('0')
  expect(editor.fut).toEqual([])
  expect(editor.ex.sample).toBe(false)
})

test('a burst of changes writes one draft, 300 ms after the last or when the page is left', async () => {
  const { editor, saveDraft, flushDraft } = await startPage()
  saveDraft()
  vi.advanceTimersByTime(200)
  editor.ex.nombre = 'Última'
  saveDraft()
  vi.advanceTimersByTime(299)
  expect(writes).toBe(0)
  vi.advanceTimersByTime(1)
  expect(writes).toBe(1)
  expect(JSON.parse(stored.get('velmar-fisico-draft')!).nombre).toBe('Última')

  flushDraft()
  expect(writes).toBe(1)
  saveDraft()
  flushDraft()
  vi.advanceTimersByTime(300)
  expect(writes).toBe(2)
})

test('storage answers by kind and tells when it is full', async () => {
  const { store } = await startPage()
  for (const [text, kept] of [
    ['[1]', [1]],
    ['{"a":1}', []],
    ['null', []],
    ['"x"', []],
    ['', []],
    ['[', []],
  ] as const) {
    stored.set('velmar-fisico-lib', text)
    expect(store.get('velmar-fisico-lib', [] as number[])).toEqual(kept)
  }
  expect(store.set('velmar-fisico-lib', [2])).toBe(true)
  vi.stubGlobal('localStorage', {
    setItem: () => {
      throw new Error('QuotaExceededError')
    },
  })
  expect(store.set('velmar-fisico-lib', [3])).toBe(false)
})

test('the end pose begins as a copy of the start pose, once', async () => {
  const { editor, ensureFrame, poseOf, blank } = await startPage()
  editor.ex = blank()
  ensureFrame()
  expect(editor.ex.frames.fin).toBeNull()
  editor.frame = 'fin'
  expect(poseOf('fin')).toBe(editor.ex.frames.ini)
  ensureFrame()
  const end = editor.ex.frames.fin
  expect(end).toEqual(editor.ex.frames.ini)
  expect(end!.manoD).not.toBe(editor.ex.frames.ini.manoD)
  ensureFrame()
  expect(editor.ex.frames.fin).toBe(end)
})

import { beforeEach, expect, test, vi } from 'vitest'

let stored: Map<string, string>

/** Starts the editor as a page of its own, with `stored` as its local storage. */
async function startPage() {
  vi.resetModules()
  return { ...(await import('./state.ts')), ...(await import('./store.ts')), ...(await import('./sheet.ts')) }
}

beforeEach(() => {
  vi.useFakeTimers()
  stored = new Map()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => void stored.set(key, value),
  })
  return () => {
    vi.unstubAllGlobals()
    vi.useRealTimers()
  }
})

test('undo keeps 80 steps; a change empties redo, and the sheet is no longer the example', async () => {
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
  const { editor, saveDraft, flushDraft, draftKeeper } = await startPage()
  const kept: string[] = []
  draftKeeper.keep = ({ nombre }) => kept.push(nombre)
  saveDraft()
  vi.advanceTimersByTime(200)
  editor.ex.nombre = 'Última'
  saveDraft()
  vi.advanceTimersByTime(299)
  expect(kept).toEqual([])
  vi.advanceTimersByTime(1)
  expect(kept).toEqual(['Última'])

  flushDraft()
  expect(kept).toHaveLength(1)
  saveDraft()
  flushDraft()
  vi.advanceTimersByTime(300)
  expect(kept).toHaveLength(2)
})

test('a stored value of the wrong type is ignored, and a full storage is reported', async () => {
  const { store } = await startPage()
  for (const [text, kept] of [
    ['[1]', [1]],
    ['{"a":1}', []],
    ['null', []],
    ['"x"', []],
    ['', []],
    ['[', []],
  ] as const) {
    stored.set('velmar-fisico-grupos', text)
    expect(store.get('velmar-fisico-grupos', [] as number[])).toEqual(kept)
  }
  expect(store.set('velmar-fisico-grupos', [2])).toBe(true)
  vi.stubGlobal('localStorage', {
    setItem: () => {
      throw new Error('QuotaExceededError')
    },
  })
  expect(store.set('velmar-fisico-grupos', [3])).toBe(false)
})

test('the end pose is created once, as a copy of the start pose', async () => {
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

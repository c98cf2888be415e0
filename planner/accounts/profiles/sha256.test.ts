import { createHash } from 'node:crypto'
import { afterEach, expect, test, vi } from 'vitest'
import { sha256 } from './sha256.ts'

afterEach(() => vi.unstubAllGlobals())

test("the digest is the same as Node's, with the browser's own function and without it", async () => {
  // Also lengths around a block's 64 bytes, where the padding needs one block more.
  for (const length of [0, 1, 55, 56, 63, 64, 65, 119, 120, 1000]) {
    const text = Array.from({ length }, (_, i) => String.fromCharCode(33 + ((i * 31) % 90))).join('')
    const digest = createHash('sha256').update(text).digest('hex')
    expect(await sha256(text)).toBe(digest)
    vi.stubGlobal('crypto', {})
    expect(await sha256(text)).toBe(digest)
    vi.unstubAllGlobals()
  }
})

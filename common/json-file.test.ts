import { expect, test, vi } from 'vitest'
import { jsonFileTypes, readJsonFile } from './json-file.ts'

const record = { text: 'a "quoted" \\ {[ ñ ⚽', list: [{ deep: [1, {}] }], none: null }

test.each([
  { app: 'VELMAR', records: [record, {}, record], mixed: [1, 'x', null, [record], record], one: record },
  { records: [{ index: 1 }, { index: 0 }], index: 5 },
  [[record], record],
  'text',
  null,
])('a value comes back from its file, read in pieces of any size: %j', async value => {
  for (const text of [JSON.stringify(value), `\ufeff${JSON.stringify(value, null, 2)}`])
    for (const piece of [1, 2, 7, undefined])
      expect(await readJsonFile(new Blob([text]), piece)).toEqual(value)
})

test('a file that can only be read from its beginning is read whole', async () => {
  const file = new Blob([JSON.stringify([record])])
  file.slice = () =>
    Object.assign(new Blob(), { arrayBuffer: () => Promise.reject(new Error('NotReadableError')) })
  expect(await readJsonFile(file)).toEqual([record])
})

test.each(['', '{', '{"a":[{]}', '{"a":[{}', '{"a":[{"b":}]}', '{"a":[}]}'])('%s is no JSON', async text => {
  await expect(readJsonFile(new Blob([text]))).rejects.toThrow()
})

test('on Android, a field for JSON files takes any file, as the chooser may not know their type', () => {
  vi.stubGlobal('navigator', { userAgent: 'Mozilla/5.0 (Linux; Android 15; K) Chrome/142.0.0.0 Mobile' })
  expect(jsonFileTypes()).toBe('')
  vi.stubGlobal('navigator', { userAgent: 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_5 like Mac OS X)' })
  expect(jsonFileTypes()).toContain('.json')
})

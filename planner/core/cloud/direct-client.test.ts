import { afterEach, expect, test, vi } from 'vitest'
import { directClient } from './direct-client.ts'

const project = { projectId: 'p', apiKey: 'k' }

afterEach(() => vi.unstubAllGlobals())

test('a failed connection is reported as unavailable, even if it fails while the sign-in is renewed', async () => {
  const fetch = vi.fn(() => Promise.reject(new TypeError('Failed to fetch')))
  vi.stubGlobal('fetch', fetch)
  const expired = () => Promise.reject(Object.assign(new Error(), { code: 'auth/network-request-failed' }))
  for (const idToken of [async () => 'token', expired])
    await expect(directClient(project, idToken).ids('a/b/c')).rejects.toMatchObject({ code: 'unavailable' })
  // Without a token nothing is sent.
  expect(fetch).toHaveBeenCalledOnce()
})

test.each([
  ['whole', '[{"document":{"name":"a/b"}}]', ['b']],
  ['empty', '[{"readTime":"2026-03-05T12:00:00Z"}]', []],
  ['ended by an error of the service', '[{"document":{"name":"a/b"}},{"error":{"code":13}}]', 'unavailable'],
  ['cut off in the middle', '[{"document":{"name":"a/b"}},{"docu', 'unavailable'],
])('only a complete answer yields ids; this one is %s', async (_, text, ids) => {
  vi.stubGlobal('fetch', async () => new Response(text))
  const answer = directClient(project, async () => 'token').ids('a/b/c')
  expect(await answer.catch(error => error.code)).toEqual(ids)
})

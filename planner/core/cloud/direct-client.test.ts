import { afterEach, expect, test, vi } from 'vitest'
import { directClient } from './direct-client.ts'

const project = { projectId: 'p', apiKey: 'k' }

afterEach(() => vi.unstubAllGlobals())

test('a failed connection is told, also when the sign-in has to be renewed first', async () => {
  const fetch = vi.fn(() => Promise.reject(new TypeError('Failed to fetch')))
  vi.stubGlobal('fetch', fetch)
  const expired = () => Promise.reject(Object.assign(new Error(), { code: 'auth/network-request-failed' }))
  for (const idToken of [async () => 'token', expired])
    await expect(directClient(project, idToken).ids('a/b/c')).rejects.toMatchObject({ code: 'unavailable' })
  expect(fetch).toHaveBeenCalledOnce()
})

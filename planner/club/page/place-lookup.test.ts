import { afterEach, expect, test, vi } from 'vitest'
import { geocodeAddress, geocodeCache } from './place-lookup.ts'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('each address is looked up once, a second after the one before, whatever its answer', async () => {
  const answers = [
    Response.json([{ lat: '43.2', lon: '-2.9' }]),
    Response.json([]),
    Response.json([], { status: 500 }),
  ]
  const fetch = vi.fn(async () => answers.shift())
  vi.useFakeTimers()
  vi.stubGlobal('fetch', fetch)
  const addresses = ['Mayor 3', 'constructor', '__proto__']

  addresses.forEach(geocodeAddress)
  await vi.advanceTimersByTimeAsync(999)
  expect(fetch).toHaveBeenCalledTimes(1)
  await vi.runAllTimersAsync()
  addresses.forEach(geocodeAddress)
  await vi.runAllTimersAsync()

  expect(fetch).toHaveBeenCalledTimes(3)
  expect([...geocodeCache.getState().values()]).toEqual([{ lat: 43.2, lon: -2.9 }, 'unknown', 'failed'])
})

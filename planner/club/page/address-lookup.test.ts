import { afterEach, expect, test, vi } from 'vitest'
import { geocodeAddress, geocodeCache } from './address-lookup.ts'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
  vi.restoreAllMocks()
})

test('each address is looked up once, even if that fails, one second after the previous one', async () => {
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

test('a service that stays silent is given up after ten seconds, and the next address has its turn', async () => {
  vi.useFakeTimers()
  // Node's own `AbortSignal.timeout` runs on the real clock.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation(milliseconds => {
    const limit = new AbortController()
    setTimeout(() => limit.abort(), milliseconds)
    return limit.signal
  })
  const silence = (_: string, { signal }: RequestInit) =>
    new Promise((_, reject) => signal?.addEventListener('abort', reject))
  vi.stubGlobal('fetch', vi.fn().mockImplementationOnce(silence).mockResolvedValue(Response.json([])))
  const addresses = ['Lezama', 'Zubieta']
  const lookups = () => addresses.map(address => geocodeCache.getState().get(address))

  addresses.forEach(geocodeAddress)
  await vi.advanceTimersByTimeAsync(9999)
  expect(lookups()).toEqual(['searching', 'searching'])
  await vi.advanceTimersByTimeAsync(1)
  expect(lookups()).toEqual(['failed', 'searching'])
  await vi.runAllTimersAsync()
  expect(lookups()).toEqual(['failed', 'unknown'])
})

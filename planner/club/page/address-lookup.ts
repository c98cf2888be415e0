import { createStore } from 'zustand/vanilla'
import { settings } from '../../../common/settings.ts'
import { sleep, taskQueue } from '../../core/base/pace.ts'
import { type AddressSuggestion, firstPosition, type Position, suggestionsOf } from './addresses.ts'

export type Lookup = Position | 'searching' | 'unknown' | 'failed'

const TIME_LIMIT_MS = 10_000
/** The geocoder allows an app one request a second. */
const GEOCODER_PAUSE_MS = 1000

/** What was found for each address, for as long as the app runs. */
export const geocodeCache = createStore<ReadonlyMap<string, Lookup>>(() => new Map())

const geocoderQueue = taskQueue()

/** Looks an address up, once: a failure isn't tried again either. */
export function geocodeAddress(address: string): void {
  if (geocodeCache.getState().has(address)) return
  const keep = (lookup: Lookup) => geocodeCache.setState(cache => new Map(cache).set(address, lookup), true)
  keep('searching')
  void geocoderQueue(async () => {
    const answer = getJson(
      `${settings.geocoder}/search?format=jsonv2&limit=1&q=${encodeURIComponent(address)}`,
    )
    keep(
      await answer.then(
        (places): Lookup => firstPosition(places) ?? 'unknown',
        (): Lookup => 'failed',
      ),
    )
    await sleep(GEOCODER_PAUSE_MS)
  })
}

/** `lang=default` asks for the names used in the place itself: the service doesn't know Spanish, and would answer "Seville". */
export async function suggestAddresses(query: string): Promise<AddressSuggestion[]> {
  return suggestionsOf(
    await getJson(`${settings.placeSuggestions}/api/?lang=default&limit=6&q=${encodeURIComponent(query)}`),
  )
}

export function openMapSearch(place: string): void {
  if (place.trim()) window.open(settings.mapSearch + encodeURIComponent(place.trim()), '_blank', 'noopener')
}

/** Sends a plain request, which includes the Referer: the OpenStreetMap servers refuse requests without it. */
async function getJson(url: string): Promise<unknown> {
  const response = await fetch(url, { signal: AbortSignal.timeout(TIME_LIMIT_MS) })
  if (!response.ok) throw new Error(`The service answered ${response.status}.`)
  return response.json()
}
